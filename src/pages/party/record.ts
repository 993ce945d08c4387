import { isOn, tagsIn } from '@/common/utils'
import type { Flag, Id } from '@contracts/common'
import type { PartyInfo } from '@contracts/party'
import type { Query } from '@/runtime'

/** What the tabs of a party's page share. The id that the page wasn't opened with is filled in later. */
export interface PartyIds {
  partyId: Id
  sessionId: Id
  /** The id that the page was opened with: the party as a whole, or one of its sessions. */
  dataKey: 'partyId' | 'sessionId'
}

export const openedIds = ({ partyId = '', sessionId = '' }: Query): PartyIds => ({
  partyId,
  sessionId,
  dataKey: partyId ? 'partyId' : 'sessionId',
})

/** A party's record with what its page works out of it. */
export interface PartyRecord extends PartyInfo {
  tag_list?: string[]
  /** Whether the viewer is the host. */
  is_main: 0 | 1
}

export const partyRecord = (info: PartyInfo, dataKey: PartyIds['dataKey'], viewerId: Id): PartyRecord => ({
  ...info,
  resourceList: info.resourceList ?? [],
  ...(info.tag && { tag_list: tagsIn(info.tag) }),
  is_main: viewerId && String(info.userId) === String(viewerId) ? 1 : 0,
  sessionState: (dataKey === 'partyId' && info.sessionState) || info.state,
})

/** The host comes first, and whoever stood there takes the host's place. */
export const hostFirst = <Row extends { userId: Id }>(rows: Row[], hostId: Id) => {
  const place = rows.findLastIndex(({ userId }) => String(userId) === String(hostId))
  const ordered = [...rows]
  if (place > 0) [ordered[0], ordered[place]] = [rows[place]!, rows[0]!]
  return ordered
}

export const seatsText = ({ joinPlayer, canPlayer }: Pick<PartyInfo, 'joinPlayer' | 'canPlayer'>) =>
  Number(canPlayer) > 0 ? `${joinPlayer}/${canPlayer}` : `${joinPlayer}`

/** Whether its tickets come in kinds, each at a price of its own. */
export const hasKinds = ({ priceType }: Partial<PartyInfo>) => priceType === 'ticket-type'

/**
 * Of several ticket kinds, the record tells the lowest price; where it tells none, they aren't free. Of several sessions
 * it tells the price of one: the party as a whole has none.
 */
export const priceText = (party: Pick<PartyInfo, 'price' | 'priceType' | 'multiSession'>, dataKey: PartyIds['dataKey']) => {
  if (dataKey === 'partyId' && isMultiSession(party)) return ''
  if (Number(party.price) > 0) return `￥${party.price}${hasKinds(party) ? '起' : ''}`
  return hasKinds(party) ? '' : '免费'
}

/** Without a scheme of its own an address is one of the web. */
export const webAddress = (website: string) => (/^http/i.test(website) ? website : `http://${website}`)

export const isMultiSession = ({ multiSession }: { multiSession: Flag }) => isOn(multiSession)
