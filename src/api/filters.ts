import type { Id } from '@contracts/common'
import type { Sex } from '@contracts/user'

export interface Search {
  keyword: string
}

/** Which people; a field left out or empty does not narrow. */
export interface PeopleFilter {
  /** The tab of the discover page that asks. */
  nav?: number
  type?: string
  regionId?: Id
  ageMin?: number | string
  ageMax?: number | string
  sex?: Sex
}

/** Which wishes: by budget and region. */
export interface WishFilter {
  type?: string
  costMin?: number | string
  costMax?: number | string
  regionId?: Id
}

/** Which communities: "city" goes with `regionId`, "category" with `categoryId`. */
export interface CommunityFilter {
  nav?: number
  type?: string
  keyword?: string
  regionId?: Id
  categoryId?: Id
}

/** Which group-buys; an empty `sessionId` means every session of the party. */
export interface GroupFilter {
  partyId: Id
  sessionId: Id
  excludeGroupId?: Id
}
