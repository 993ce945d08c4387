import { approve } from '../identity/pay-password'
import { meet } from '../meet'
import type { Core } from '../core'
import { as } from '../testing'
import { move } from '../wallet/assets'

/** One movement of cents, from one place to another. */
export type Move = [from: string, to: string, amount: number]

// The places where money lies. A person's have the names of their assets.
export const cash = (userId: string) => `cash ${userId}`
export const pelbo = (userId: string) => `pelbo ${userId}`
export const commission = (userId: string) => `commission ${userId}`
export const frozen = (userId: string) => `frozen ${userId}`
/** What was paid for an application to a community that nobody has decided yet. */
export const entry = (recordId: string) => `entry ${recordId}`
/** What a guest has paid and the host hasn't got yet. */
export const seat = (joinId: string) => `seat ${joinId}`
export const OUTSIDE = 'outside'
export const PLATFORM = 'platform'
/** Where the Pelbo for invitations come from: all that the platform gives for nothing. */
export const REWARDS = 'pelbo for invitations'

/** Yuan as a form sends them. */
export const typed = (cents: number) => (cents / 100).toFixed(2)

export interface Offer {
  price: number
  /** Members of the community and buyers in a group pay less, where these are set. */
  member?: number
  group?: number
}

/** What a host has sent last: what a guest is to pay follows from it alone. */
export interface Plan {
  body: Record<string, unknown>
  hasCommunity: boolean
  /** By name. */
  kinds: Record<string, Offer>
  /** By day, where the party sells no kinds. */
  days: Record<string, number>
}

const randomFrom = (seed: number) => () => {
  seed = (seed + 0x6d2b79f5) | 0
  let mixed = Math.imul(seed ^ (seed >>> 15), 1 | seed)
  mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
  return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
}

export const codeOf = ({ core }: World, userId: string) =>
  core.db.one<{ inviteCode: string }>('select inviteCode from user where userId = ?', userId)!.inviteCode

/** What those above a person get of the fee that the platform has kept of an income. */
export const commissions = ({ core: { db } }: World, userId: string, fee: number) => {
  const moves: Move[] = []
  let below = userId
  for (const part of [5, 10]) {
    const found = db.one<{ invitedBy: string }>('select invitedBy from user where userId = ? and zorviMember = 1', below)
    below = found?.invitedBy ?? ''
    const isMember = db.one('select 1 from user where userId = ? and zorviMember = 1', below)
    if (isMember) moves.push([PLATFORM, commission(below), Math.floor(fee / part)])
    else break
  }
  return moves
}

export const ownerOf = ({ core }: World, communityId: string) =>
  core.db.one<{ userId: string }>("select userId from communityMember where communityId = ? and role = 'quanzhu'", communityId)!.userId

/** What a member has paid goes to the owner, less 5 %. */
export const membership = (world: World, communityId: string, paid: number, from = PLATFORM): Move[] => {
  const [owner, fee] = [ownerOf(world, communityId), Math.round((paid * 5) / 100)]
  return [[from, PLATFORM, paid], [PLATFORM, cash(owner), paid - fee], ...commissions(world, owner, fee)]
}

/** People who act at random, always the same for one seed. */
export class World {
  readonly people: string[]
  readonly hosts: string[]
  readonly communityId: string
  /** Its managers decide who joins. */
  reviewedId: string
  readonly plans = new Map<string, Plan>()
  /** How many percent of a seat's price go to whoever brought the guest: fixed by the sale. */
  readonly promised = new Map<string, number>()
  /** What paying an order outside is to bring about, by the order's id. */
  readonly orders = new Map<string, () => Move[]>()
  private readonly random: () => number

  constructor(readonly core: Core, seed: number) {
    this.random = randomFrom(seed)
    core.setClock(new Date('2031-03-04T10:00').getTime())
    const { db } = core
    this.people = Array.from({ length: 7 }, (_, index) =>
      meet(core, { nickname: `人${index}`, phone: `1390000000${index}`, money: 500, hasPassword: false }).userId)
    this.hosts = this.people.slice(0, 2)
    for (const userId of this.hosts) db.run("update user set realState = '2', realName = '林', zorviMember = 1 where userId = ?", userId)
    for (const userId of this.people) move(core, userId, { assetType: 'pelbo', amount: 150_000, comment: '' })
    // Everybody was invited by the next one, who earns with them.
    this.people.forEach((userId, index) => db.run('update user set invitedBy = ? where userId = ?', this.people[index + 1] ?? '', userId))
    this.communityId = this.found('晚饭俱乐部', 0, [...this.hosts, this.people[2]!])
    this.reviewedId = this.found('早餐俱乐部', 1, [this.hosts[0]!])
  }

  found(name: string, enableCheck: 0 | 1, people: string[]) {
    const { db, id } = this.core
    const communityId = id()
    db.insert('community', { communityId, name, avatar: '', shareState: 1, feeState: 1, continueFeeState: 1, openMemberState: 1, enableCheck })
    db.insert('communityFee', { communityId, feeDuration: 'month', price: 1990, rebate: 85 })
    for (const [index, userId] of people.entries()) {
      db.insert('communityMember', { communityId, userId, role: index ? 'member' : 'quanzhu', nickname: '', joinTime: 0 })
    }
    return communityId
  }

  whole(below: number) {
    return Math.floor(this.random() * below)
  }

  pick<T>(from: readonly T[]) {
    return from[this.whole(from.length)]
  }

  /** One of the newest rows; ids ascend. */
  recent<Row>(id: string, sql: string) {
    return this.pick(this.core.db.all<Row>(`${sql} order by ${id} desc limit 8`))
  }

  /** Whether the request was granted. A finger often taps twice: that must change nothing. */
  async tap(userId: string, path: string, body: object) {
    return !!(await this.ask(userId, path, body, this.whole(4) ? 1 : 2))
  }

  /** The first answer's data, or nothing if it was refused. */
  async ask<Data = unknown>(userId: string, path: string, body: object, times = 1) {
    const me = as(this.core, userId)
    const [answer] = await Promise.all(Array.from({ length: times }, () => me.post(path, body)))
    return answer!.code === 200 ? { data: answer!.data as Data } : undefined
  }

  waitUntil(time: number) {
    if (time > this.core.now()) this.core.setClock(time)
    this.core.tick()
  }

  /** The password that a payment asks for. */
  approve(userId: string) {
    this.core.transaction(() => approve(this.core, userId))
  }
}
