import { table } from '@/runtime/table'
import type { Order } from '../wallet/cashier'
import { createUser } from '../user/user'
import type { SignUpRow } from '../party/join'
import type { Party, Session, TicketKind } from '../party/party'
import { cash, codeOf, commission, entry, frozen, membership, OUTSIDE, ownerOf, pelbo, PLATFORM, REWARDS, seat, typed, type Move, type Offer, type Plan, type World } from './world'
import { dayOf } from '../values'

/**
 * Does something at random. Answers the movements that it must have brought about at once, or nothing if
 * it was refused. What follows from a record that has changed is told in `consequences.ts`.
 */
type Action = (world: World) => Promise<Move[] | undefined>

const HOUR = 3_600_000
const prices = [0, 0, 1, 999, 4999, 5000, 12_345]

const nextFriday = (now: number) => {
  const day = new Date(now)
  day.setDate(day.getDate() + ((12 - day.getDay()) % 7))
  return day.setHours(11, 0, 0, 0)
}

const randomDays = (world: World) => {
  const first = 1 + world.whole(3)
  return Array.from({ length: 1 + world.whole(3) }, (_, index) => dayOf(world.core.now() + (first + index) * 24 * HOUR))
}

const randomPlan = (world: World, days = randomDays(world), hasCommunity = !world.whole(2)): Plan => {
  const price = () => world.pick(prices)!
  const isMulti = days.length > 1
  const usual = price()

  const kinds = table<Offer>()
  if (world.whole(2)) {
    kinds['普通票'] = { price: 6001, member: hasCommunity ? 4503 : undefined, group: world.pick([3999, 2001, undefined]) }
    kinds['另一种'] = { price: price() }
  }
  const ticketTypeList = Object.entries(kinds).map(([name, { price, member, group }]) => ({
    name, price: typed(price), quantity: 3, describe: '', typeId: 0,
    communityMemberDiscount: member ? 1 : 0, communityMemberPrice: typed(member ?? 0),
    groupDiscount: group ? 1 : 0, groupPrice: typed(group ?? 0),
  }))
  const ownPrices = days.map(() => (isMulti && world.whole(2) ? price() : 0))
  const [startTime, endTime] = ['19:00:00', '21:00:00'].map((clock) => `${days[0]} ${clock}`)
  return {
    hasCommunity, kinds,
    days: Object.fromEntries(days.map((day, index) => [day, ownPrices[index] || usual])),
    body: {
      partyType: 'good', multiSession: isMulti ? '1' : '0', subject: `晚饭${world.whole(1e9)}`, categoryId: '2',
      resourceList: [{ type: 'image', url: '/local/art/food/1.jpg', name: '', scaling: '' }],
      addressType: 'offline', address: '龙井路', startTime, endTime, price: typed(usual), ticketTypeList,
      canPlayer: world.pick(['0', '6']), formState: '0', formItem: '[]', privacy: 'public', enableCheck: world.pick(['0', '1']),
      // What those get who bring guests.
      promote: {
        zorviMember: 1, zorviMemberRate: 0.1, communityMember: 1, communityMemberRate: world.pick([0.07, 0.25]),
        promoteMember: 1, promoteMemberRate: 0.15, promoters: world.pick(world.people),
      },
      communityId: hasCommunity ? world.communityId : '',
      timeSlotList: isMulti
        ? [{ slotNum: 'A', startTime, endTime, times: days.map((day, index) => ({ day, price: typed(ownPrices[index]!) })) }]
        : [],
    },
  }
}

const session = (world: World) => world.recent<Session & Pick<Party, 'userId'>>(
  'sessionId', 'select partySession.*, party.userId from partySession join party using (partyId) where cancelled = 0')

/** A sign-up that still holds a seat, more often than not. */
const signUp = (world: World) => world.recent<SignUpRow & { host: string }>('joinId', `
  select signUp.*, party.userId host from signUp join party using (partyId)
  where state ${world.whole(5) ? '>= 0' : '< 0'}`)

/** What this person has to pay for a session, or for a kind of its tickets; no number where it isn't for sale. */
const due = ({ core, plans, communityId }: World, userId: string, { partyId, startTime }: Session, kind?: TicketKind) => {
  const { kinds, days, hasCommunity } = plans.get(partyId)!
  if (!kind) return days[dayOf(startTime)] ?? NaN
  const { price = NaN, member } = kinds[kind.name] ?? {}
  const isMember = hasCommunity &&
    core.db.one('select 1 from communityMember where communityId = ? and userId = ?', communityId, userId)
  return isMember && member ? member : price
}

/** The host's word on somebody who wants to come or to leave. */
const decide = async (world: World, word: 'ok' | 'reject') => {
  const found = world.recent<{ recordId: string; host: string }>('recordId', `
    select recordId, party.userId host from application join signUp using (joinId) join party using (partyId)
    where application.state = 0`)
  return found && (await world.tap(found.host, `/api/party/check/${word}`, { id: found.recordId })) ? [] : undefined
}

const kindOf = (world: World, { sessionId }: Session, which = 'not isGone') =>
  world.pick(world.core.db.all<TicketKind>(`select * from ticketKind where sessionId = ? and ${which}`, sessionId))

/** What whoever brought this guest is promised by now. */
const promiseFor = ({ core: { db }, plans }: World, { partyId, inviteCode }: SignUpRow) => {
  const promoter = db.one<{ userId: string; zorviMember: number }>('select * from user where inviteCode = ?', inviteCode)
  const { userId: host, communityId } = db.one<Party>('select * from party where partyId = ?', partyId)!
  if (!promoter || promoter.userId === host) return 0
  const { promoters, ...rates } = plans.get(partyId)!.body.promote as { promoters: string } & Record<string, unknown>
  const percentOf = (group: string) => Number(rates[`${group}Rate`]) * 100
  const isMember = db.one('select 1 from communityMember where userId = ? and communityId = ?', promoter.userId, communityId)
  return Math.max(
    promoter.zorviMember ? percentOf('zorviMember') : 0, isMember ? percentOf('communityMember') : 0,
    promoters === promoter.userId ? percentOf('promoteMember') : 0)
}

const newestSeat = (world: World, userId: string) => {
  const row = world.core.db.one<SignUpRow>('select * from signUp where userId = ? order by joinId desc', userId)!
  world.promised.set(row.joinId, promiseFor(world, row))
  return seat(row.joinId)
}

const newestEntry = ({ core }: World, userId: string) =>
  core.db.one<{ recordId: string }>('select recordId from communityCheck where userId = ? order by recordId desc', userId)!.recordId

/** Pays by wallet or by an order outside; `then` is what the purchase moves besides. */
const purchase = async (world: World, userId: string, path: string, body: object, price: number, then = (): Move[] => []) => {
  const isOutside = !!price && !world.whole(2)
  // What another person earns by is paid with money.
  const takesPelbo = price > 100 && !path.startsWith('/api/community/') && !path.endsWith('with-card')
  const pelboAmount = takesPelbo ? world.pick([0, 0, 1000, 1009, 5])! : 0
  // What is less than a cent pays nothing.
  const money = price - Math.floor(pelboAmount / 10)
  if (!isOutside) world.approve(userId)
  const answer = await world.ask<{ payParam: string } | null>(userId, path, {
    ...body, pelboAmount: typed(pelboAmount), cashAmount: isOutside ? '0' : typed(money),
    tradeAmount: isOutside ? typed(money) : '', tradeChannel: isOutside ? 'alipay' : '',
  })
  if (!answer) return
  const spent = (): Move[] =>
    [[pelbo(userId), PLATFORM, pelboAmount], [isOutside ? OUTSIDE : cash(userId), PLATFORM, money], ...then()]
  if (!answer.data) return spent()
  world.orders.set(answer.data.payParam, spent)
  return []
}

/** One line for each thing that people do with their money. */
export const actions = table<Action>({
  'publishes a party': async (world) => {
    const plan = randomPlan(world)
    const answer = await world.ask<{ partyId: string }>(world.pick(world.hosts)!, '/api/v3/party/create', { ...plan.body, requestKey: plan.body.subject }, 2)
    if (answer) world.plans.set(answer.data.partyId, plan)
    return answer && []
  },
  'changes a party': async (world) => {
    const party = world.recent<Party>('partyId', 'select * from party')
    if (!party) return
    const { days, hasCommunity } = world.plans.get(party.partyId)!
    const plan = randomPlan(world, Object.keys(days), hasCommunity)
    const isDone = await world.tap(party.userId, '/api/v3/party/update', { ...plan.body, partyId: party.partyId })
    if (isDone) world.plans.set(party.partyId, plan)
    return isDone ? [] : undefined
  },

  'signs up': async (world) => {
    const [userId, found] = [world.pick(world.people)!, session(world)]
    if (!found) return
    const kind = kindOf(world, found)
    const price = due(world, userId, found, kind)
    world.approve(userId)
    const given = { form: {}, inviteCode: codeOf(world, world.pick(world.people)!) }
    const isDone = kind
      ? await world.tap(userId, '/api/v3/session/join', { ...given, typeId: kind.typeId })
      : await world.tap(userId, '/api/session/join', { ...given, sessionId: found.sessionId })
    return isDone ? [[cash(userId), newestSeat(world, userId), price]] : undefined
  },
  'opens a group-buy': async (world) => {
    const [userId, found] = [world.pick(world.people)!, session(world)]
    const kind = found && kindOf(world, found, 'groupDiscount')
    if (!kind) return
    world.approve(userId)
    const isDone = await world.tap(userId, '/api/party-group/create', { typeId: kind.typeId, form: {} })
    return isDone ? [[cash(userId), newestSeat(world, userId), world.plans.get(found.partyId)!.kinds[kind.name]?.group ?? NaN]] : undefined
  },
  'joins a group-buy': async (world) => {
    const userId = world.pick(world.people)!
    const group = world.recent<{ groupId: string; amount: number }>(
      'joinId', 'select groupId, amount from signUp where state = -10')
    if (!group) return
    world.approve(userId)
    const isDone = await world.tap(userId, '/api/party-group/join', { groupId: group.groupId, form: {} })
    return isDone ? [[cash(userId), newestSeat(world, userId), group.amount]] : undefined
  },
  'cancels a group-buy': async (world) => {
    const group = world.recent<{ groupId: string; userId: string }>('groupId', 'select * from groupBuy')
    return group && (await world.tap(group.userId, '/api/party-group/cancel', { id: group.groupId })) ? [] : undefined
  },

  'takes an application back': async (world) => {
    const found = signUp(world)
    return found && (await world.tap(found.userId, '/api/session/cancel-join', { id: found.joinId })) ? [] : undefined
  },
  'asks to quit': async (world) => {
    const found = world.recent<SignUpRow>('joinId', 'select * from signUp where state = 1 and amount = 0')
    return found && (await world.tap(found.userId, '/api/session/quit', { joinId: found.joinId })) ? [] : undefined
  },
  'returns a ticket': async (world) => {
    const found = signUp(world)
    const ticket = found && world.core.db.one<{ ticketId: string }>('select * from ticket where joinId = ?', found.joinId)
    if (!ticket || !(await world.tap(found.userId, '/api/user/buy-ticket/refund', { id: ticket.ticketId }))) return
    return [[seat(found.joinId), PLATFORM, Math.round((found.amount * 5) / 100)]]
  },
  'checks a ticket': async (world) => {
    const found = signUp(world)
    const ticket = found && world.core.db.one<{ ticketId: string }>('select * from ticket where joinId = ?', found.joinId)
    if (!ticket) return
    const { host, userId, sessionId } = found
    const isDone = world.whole(2)
      ? await world.tap(host, '/api/user/sell-ticket/check', { sessionId, ticketId: ticket.ticketId })
      : await world.tap(userId, '/api/user/buy-ticket/check', { id: sessionId })
    return isDone ? [] : undefined
  },

  'lets somebody in or go': async (world) => decide(world, 'ok'),
  'refuses an application': async (world) => decide(world, 'reject'),
  'removes a guest': async (world) => {
    const found = signUp(world)
    if (!found) return
    const { host, sessionId, userId } = found
    return (await world.tap(host, '/api/session/remove', { sessionId, userIds: userId })) ? [] : undefined
  },
  'closes a session': async (world) => {
    const found = session(world)
    return found && (await world.tap(found.userId, '/api/session/cancel', { sessionId: found.sessionId })) ? [] : undefined
  },
  'closes a party': async (world) => {
    const found = session(world)
    return found && (await world.tap(found.userId, '/api/v2/party/cancel', { id: found.partyId })) ? [] : undefined
  },
  'ends a session early': async (world) => {
    const found = session(world)
    if (found && !world.whole(3)) world.waitUntil(found.startTime + HOUR)
    return found && (await world.tap(found.userId, '/api/session/confirm', { id: found.sessionId })) ? [] : undefined
  },

  'recharges': async (world) => {
    const [userId, amount] = [world.pick(world.people)!, world.pick([1000, 5005, 20_000])!]
    const order = await world.ask<{ payParam: string }>(
      userId, '/api/asset/recharge', { amount: typed(amount), tradeChannel: 'alipay', paymentInfo: '' })
    if (order) world.orders.set(order.data.payParam, () => [[OUTSIDE, cash(userId), amount]])
    return order && []
  },
  'answers an order outside': async (world) => {
    const order = world.recent<Order>('orderId', "select * from payOrder where state = 'waiting'")
    const outcome = world.pick(['paid', 'paid', 'late', 'refused', 'cancelled'])
    return order && (await world.tap('', `/local/cashier/${order.orderId}`, { outcome })) ? [] : undefined
  },
  'withdraws': async (world) => {
    const [userId, amount] = [world.pick(world.hosts)!, world.pick([1000, 3333])!]
    // It is open on Tuesdays and Fridays.
    if (!world.whole(2)) world.waitUntil(nextFriday(world.core.now()))
    const { db } = world.core
    const payment = { paymentId: userId, userId, tradeChannel: 'alipay', realName: '林', accountNumber: '1' }
    if (!db.one('select 1 from payment where userId = ?', userId)) db.insert('payment', payment)
    world.approve(userId)
    const isDone = await world.tap(userId, '/api/asset/withdraw', { amount: typed(amount), paymentId: userId })
    return isDone ? [[cash(userId), frozen(userId), amount]] : undefined
  },

  'has a withdrawal reviewed': async (world) => {
    const found = world.recent<{ orderId: string; userId: string; amount: number; state: string }>(
      'orderId', "select * from withdrawal where state in ('0', '2')")
    if (!found) return
    const { orderId, userId, amount, state } = found
    const isPassed = !!world.whole(3)
    const kind = state === '0' ? 'withdrawal' : 'payout'
    if (!(await world.ask('', `/local/review/${kind}/${orderId}`, { isPassed }, 2))) return
    if (!isPassed) return [[frozen(userId), cash(userId), amount]]
    return kind === 'payout' ? [[frozen(userId), OUTSIDE, amount]] : []
  },
  'takes commission over': async (world) => {
    const { userId = '' } = world.recent<{ userId: string }>('userId', "select * from asset where assetType = 'commission'") ?? {}
    if (!(await world.ask(userId, '/api/promote/juzhu/commission-to-cash', { commission: '0.37' }))) return
    return [[commission(userId), cash(userId), 37]]
  },

  'turns Pelbo into cash': async (world) => {
    const userId = world.pick(world.people)!
    if (!(await world.ask(userId, '/api/promote/user/pelbo-to-cash', { pelbo: '10.19' }))) return
    return [[pelbo(userId), PLATFORM, 1019], [PLATFORM, cash(userId), 101]]
  },
  'becomes a member for Pelbo': async (world) => {
    const userId = world.pick(world.people)!
    return (await world.tap(userId, '/api/promote/juzhu/active-only-pelbo', {})) ? [[pelbo(userId), PLATFORM, 99_000]] : undefined
  },

  'becomes a Zorvi member': async (world) => purchase(world, world.pick(world.people)!, '/api/promote/juzhu/active', {}, 9900),
  'buys Zorvi cards': async (world) =>
    purchase(world, world.pick(world.people)!, '/api/promote/zorvi-card/buy', { quantity: 2 }, 2 * 6900),
  'uses a Zorvi card': async (world) => {
    const card = world.recent<{ cardId: string; userId: string; price: number }>('cardId', 'select * from zorviCard')
    if (!card) return
    const { cardId, userId: holder, price } = card
    return purchase(world, world.pick(world.people)!, '/api/promote/juzhu/active-with-card', { cardId }, price,
      () => [[PLATFORM, cash(holder), price]])
  },
  'exchanges Pelbo for a card': async (world) => {
    const userId = world.pick(world.people)!
    const isDone = await world.ask(userId, '/api/promote/zorvi-card/buy-only-pelbo', { pelboAmount: '690', quantity: 1 })
    return isDone && [[pelbo(userId), PLATFORM, 69_000]]
  },
  'prices, splits or deletes cards': async (world) => {
    const card = world.recent<{ cardId: string; userId: string }>('cardId', 'select * from zorviCard')
    if (!card) return
    const { cardId, userId } = card
    if (await world.ask(userId, '/api/promote/zorvi-card/delete', { id: cardId })) return []
    await world.ask(userId, '/api/promote/zorvi-card/split', { cardId, splitQuantity: 1 })
    return (await world.tap(userId, '/api/promote/zorvi-card/update-price', { cardId, price: world.pick(['0', '33.33', '69']) })) ? [] : undefined
  },
  'joins a community': async (world) => {
    const { communityId } = world
    return purchase(world, world.pick(world.people)!, '/api/community/join', { communityId, feeDuration: 'month' }, 1990,
      () => membership(world, communityId, 1990))
  },
  'applies to a community': async (world) => {
    const userId = world.pick(world.people)!
    return purchase(world, userId, '/api/community/join', { communityId: world.reviewedId, feeDuration: 'month' }, 1990,
      () => [[PLATFORM, entry(newestEntry(world, userId)), 1990]])
  },
  'decides who joins a community': async (world) => {
    const found = world.recent<{ recordId: string; communityId: string }>('recordId', 'select * from communityCheck')
    const word = world.pick(['ok', 'reject'])
    return found && (await world.tap(ownerOf(world, found.communityId), `/api/community/check/${word}`, { id: found.recordId })) ? [] : undefined
  },
  'stays longer in a community': async (world) => {
    const [communityId, isRenewal] = [world.pick([world.communityId, world.reviewedId])!, !world.whole(2)]
    const price = isRenewal ? 1692 : 1990
    return purchase(world, world.pick(world.people)!, `/api/community/${isRenewal ? 'renew' : 'buy'}`,
      { communityId, feeDuration: 'month' }, price, () => membership(world, communityId, price))
  },
  'leaves a community': async (world) => {
    const id = world.pick([world.communityId, world.reviewedId])!
    return (await world.tap(world.pick(world.people)!, '/api/community/member/quit', { id })) ? [] : undefined
  },
  'hands a community over': async (world) => {
    const [communityId, { db }] = [world.pick([world.communityId, world.reviewedId])!, world.core]
    // A late payment could still reach the former owner just before.
    if (db.one("select 1 from payOrder where state = 'late'")) return
    const body = { communityId, targetUserId: world.pick(world.people) }
    return (await world.tap(ownerOf(world, communityId), '/api/community/member/change-to-quanzhu', body)) ? [] : undefined
  },
  'dismisses a community': async (world) => {
    const owner = ownerOf(world, world.reviewedId)
    if (!(await world.tap(owner, '/api/community/dismiss', { id: world.reviewedId }))) return
    world.reviewedId = world.found('早餐俱乐部', 1, [world.hosts[0]!])
    return []
  },
  'is given a membership': async (world) => {
    const targetUserId = world.pick(world.people)!
    const given = { communityId: world.reviewedId, targetUserId, feeDuration: 'month' }
    const gift = await world.ask<{ recordId: string }>(ownerOf(world, world.reviewedId), '/api/community/invite', given)
    return gift && (await world.tap(targetUserId, '/api/community/invite-join', { id: gift.data.recordId })) ? [] : undefined
  },

  'brings somebody new': async (world) => {
    const inviter = world.pick(world.people)!
    const phone = `137${String(world.whole(1e8)).padStart(8, '0')}`
    const { db, now } = world.core
    // Who has come by an outside account counts once a phone is bound.
    const newcomer = world.whole(2) ? createUser(world.core, { nickname: '新人', invitedBy: inviter }).userId : ''
    const [purpose, path] = newcomer ? ['bind-phone', '/api/user-update/bind-phone'] : ['sign-in', '/api/sign-in/phone-code']
    db.insert('sms', { phone, purpose, code: '1234', tries: 0, createTime: now() })
    const isNew = await world.tap(newcomer, path, { phone, verifyCode: '1234', inviteCode: codeOf(world, inviter) })
    return isNew ? [[REWARDS, pelbo(inviter), 1000]] : undefined
  },

  'lets time pass': async (world) => {
    world.waitUntil(world.core.now() + world.pick([0.2, 1, 4, 12])! * HOUR)
    return []
  },
})
