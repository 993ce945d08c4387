import type { PartyInfo } from '@contracts/party'
import { addressCity, getMomentDate } from '@/common/utils'
import { getConfigParams } from '@/store/state'
import { at, avatar, bar, below, block, code, column, drawPoster, line, picture } from './draw'
import { cardName } from './names'

const dateLine = ({ partyType, addressType, startTime, website, address }: PartyInfo) => {
  const date = getMomentDate(startTime)
  if (partyType === 'fast') return date
  if (addressType === 'online') return website ? `${date} ·${website}` : date
  return address ? `${date} · ${addressCity(address, 100)}` : date
}

const gold = '#F7BE6F'
const rule = (gap: number) => bar(below(gap, 118), 513, 3, ['#FCE0A8', gold])

export const partyPoster = async (party: PartyInfo) => {
  const params = await getConfigParams()
  const host = (await cardName(party)) || party.nickname
  const body = party.partyType === 'fast' ? party.describe : party.brightPoints
  const words = { width: 476, isCentred: true }

  return drawPoster('/static/img/common/share__dynamicBg.png', 750, 1624, [
    picture(at(87, 211), party.resourceList?.[0]?.url, 577, 378, { radius: 24, instead: '/static/party_list_default.png' }),
    avatar(at(306, 508), party.avatar, 140, 4),
    line(at(375, 671), host, { size: 40, color: '#ffffff', isCentred: true }, 540),
    line(at(375, 721), '邀请您参加活动', { size: 28, color: '#ffffff', isCentred: true }),
    column(at(0, 769), 750, 470, [
      line(below(5, 375), dateLine(party), { size: 28, color: '#C4C4C4', isCentred: true }, 476),
      rule(22),
      block(below(30, 375), party.subject, { ...words, size: 36, color: gold }),
      Boolean(body) && rule(30),
      Boolean(body) && block(below(24, 375), body, { ...words, size: 26, color: '#C4C4C4', lines: 5 }),
    ]),
    code(at(500, 1260), params['party.homepage.h5.url'] + party.partyId, 140),
  ])
}
