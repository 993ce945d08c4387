import { addressCity, timediff, transitionTimestamp } from '@/common/filters'
import { isOn, numFormat } from '@/common/utils'
import type { JoinPrivacy, MyPartyInfo } from '@contracts/party'

export const audiences: { id: JoinPrivacy; name: string }[] = [
  { id: 'public', name: '公开' },
  { id: 'private', name: '私密' },
  { id: 'fans-can', name: '对粉丝可见' },
]

/** How the sign-up or the session stands. */
export const stateText = ({ role, joinState, joinStateDesc, sessionStateDesc }: Pick<MyPartyInfo, 'role' | 'joinState' | 'joinStateDesc' | 'sessionStateDesc'>) =>
  role === 'master' || String(joinState) === '1' ? sessionStateDesc : joinStateDesc

/** Where it is held, before its time. */
export const placeMark = ({ addressType, address }: Pick<MyPartyInfo, 'addressType' | 'address'>) => {
  if (addressType === 'online') return '线上·'
  return addressType === 'offline' && address ? `${addressCity(address)}·` : ''
}

export const placeText = (row: Pick<MyPartyInfo, 'partyType' | 'addressType' | 'address'>) =>
  row.partyType === 'good' ? placeMark(row) : ''

/** First and last day; a line breaks between them, never within one. */
export const daysText = (...days: [first: string, last: string]) => days.join('—').replace(/[-/]/g, '$&\u2060')

export const timeText = (row: MyPartyInfo, isSeries: boolean) => {
  if (!isSeries || row.partyType === 'fast') return placeText(row) + timediff(row.startTime)
  const day = (time: MyPartyInfo['startTime']) => transitionTimestamp(time, 'YYYY-MM-DD')
  return placeText(row) + daysText(day(row.startTime), day(row.endTime))
}

export const costText = ({ price }: MyPartyInfo) => (Number(price) > 0 ? `¥ ${numFormat(price)}` : '免费')

/** A session among those of its party, which has its name above them all. */
export const sessionText = (row: MyPartyInfo) => {
  const seen = { 'public': '公开', 'private': '私密', 'fans-can': '粉丝可见' }[row.joinPrivacy]
  return `${seen} | ${isOn(row.multiSession) ? `第${row.sessionNum}场` : '单场'} · ${costText(row)}`
}

export const tagsText = (row: MyPartyInfo) =>
  `${row.role === 'master' && row.sessionPrivacy === 'private' ? '私密 | ' : ''}单场 ${costText(row)}`

export const badgeOf = (role: MyPartyInfo['role']) =>
  role === 'master' ? { src: '/static/img/my/party-master.png', alt: '局主' } : { src: '/static/img/my/party-member.png', alt: '参与' }

export const coverOf = ({ resourceList }: Pick<MyPartyInfo, 'resourceList'>) =>
  resourceList?.[0]?.url || '/static/img/my/user/cover_default.png'
