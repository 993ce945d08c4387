import type { DynamicInfo, DynamicPrivacy } from '@contracts/dynamic'
import { getAddress, getDistance } from '@/store/state'
import { isRecord, readJson, typedText } from '../media/document'

export interface OutsideLink {
  linkTitle: string
  icon: string
  link: string
}

/** The link of a post; none where the text is empty or holds anything else. */
export const readLink = (targetExtra: string | null | undefined): OutsideLink | undefined => {
  const record = readJson(targetExtra ?? '')
  if (!isRecord(record) || typeof record.link !== 'string') return undefined
  const { linkTitle, icon, link } = record
  return { linkTitle: typeof linkTitle === 'string' ? linkTitle : '', icon: typeof icon === 'string' ? icon : '', link }
}

export const isForward = ({ targetType }: Pick<DynamicInfo, 'targetType'>) => Boolean(targetType)

/** What a post says in its own words, as plain text. */
export const wordsOf = (content: string | null | undefined) => typedText(content ?? '').replaceAll('&amp;', '&')

/** Text that takes more lines than these is folded, however few its characters are. */
export const foldedLines = 3

export const privacyIcon = (privacy: DynamicPrivacy) => {
  const place = ['all', 'community-can', 'fans-can', 'fans-follow', 'only-me'].indexOf(privacy)
  return place < 0 ? '' : `/static/img/publish/select${place + 1}.png`
}

/** Who can see a post of the named author. */
export const audience = (privacy: DynamicPrivacy, name: string, communityName = '') =>
  ({
    'all': 'Velmora站内和站外所有人',
    'community-can': `${communityName}社群内的所有人`,
    'fans-can': `所有关注${name}的人`,
    'fans-follow': `所有和${name}互相关注的人`,
    'only-me': `只有${name}能看到`,
  })[privacy] ?? ''

/** The city of a post's place and, where it is known, how far away that is. */
export const placeLine = ({ address, distance }: Pick<DynamicInfo, 'address' | 'distance'>) =>
  [getAddress(address), getDistance(distance)].filter(Boolean).join(' · ')
