/*
 * Publishes parties and changes them through the server's routes, then checks what sessions,
 * tickets, chats and wallets have become. The tests start from a valid form, `form` for one
 * session or `multi` for several, and override only what they are about. open() gives a fresh core
 * with helpers that create, list and buy. For a change, the slots are read back from the server
 * first, since the stored days in them are told from added ones by their joinNum. The tests of
 * closed series and the last one also run the publish form's own code, so that the form and the
 * server are held to the same rules.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { renewed, standing } from '@/components/publish/party/loading'
import { planTimes } from '@/components/calendar/sessions'
import { formOf, payloadOf } from '@/components/publish/party/record'
import type { PartyInfo, SessionInfo, TimeSlot } from '@contracts/party'
import { approve } from '../identity/pay-password'
import { people } from '../user/people'
import { as, serve } from '../testing'
import type { Party } from './party'

const DAY = 86_400_000
const day = (ahead: number) => new Date(Date.now() + ahead * DAY).toLocaleDateString('sv')
/**
 * Its 8 places fit the 10 seats of `form`; a test that lowers the seats or adds kinds has to keep
 * the sum within them.
 */
const kind = { typeId: 0, name: '标准票', price: 50, quantity: 8, describe: '', communityMemberDiscount: 0, communityMemberPrice: 0, groupDiscount: 0, groupPrice: 0, groupSize: 2 }
/**
 * Valid as it stands, and free: there is neither a price nor a kind. Each refusal below changes a
 * field or two of it, so the message can only come from that change.
 */
const form = {
  partyType: 'good', multiSession: '0', totalSession: 1, timeSlotList: [] as object[], price: '', categoryId: '2', subject: '一锅热汤',
  resourceList: [{ type: 'image', url: '/local/art/food/1.jpg', name: 'a', scaling: '4,3' }],
  startTime: `${day(1)} 19:00:00`, endTime: `${day(1)} 21:00:00`, addressType: 'offline', address: '浙江省/杭州市/西湖区/龙井路',
  website: '', streetNumber: '', longitude: '', latitude: '', describe: '', describeHtml: '<p>吃饭</p>', canPlayer: '10', formState: '0', formItem: '[]',
  privacy: 'public', enableCheck: '0', ticketTypeList: [] as object[], publicShowState: 0,
  promote: { communityMember: 0, communityMemberRate: '', zorviMember: 0, zorviMemberRate: '', promoteMember: 0, promoteMemberRate: '', promoters: '' },
}
/**
 * `ahead` lists days counted from today, the first of which also sets the clock times. A session
 * runs from 22:00 to 02:00 on the next day, so a length taken from the clock times alone would
 * come out negative. An empty joinNum marks a day as new to the server.
 */
const slot = (ahead: number[], more: object = {}) => ({
  slotNum: 'A', totalSession: ahead.length, startTime: `${day(ahead[0]!)} 22:00:00`, endTime: `${day(ahead[0]! + 1)} 02:00:00`, repeatType: 'custom',
  repeatParam: '', times: ahead.map((each) => ({ day: day(each), price: 0, joinNum: '', ticketTypeList: [] })), ...more,
})
/**
 * The kind stands at the party and not in the sessions, which take it over because none of them
 * has kinds of its own. The party's own times can be empty, as only the slots are read for several
 * sessions.
 */
const multi = { ...form, multiSession: '1', startTime: '', endTime: '', timeSlotList: [slot([1, 2, 3])], ticketTypeList: [kind] }

/** Verified and a Zorvi member; the other is neither. */
const [host, plain, guest] = [people[1]!, people[3]!, people[5]!].map(({ userId }) => userId) as [string, string, string]

const open = () => {
  const { core } = serve()
  // A refusal carries no party, so partyId is then an empty string and the caller can still
  // compare code and msg.
  const create = async (body: object, userId = host) => {
    const { code, msg, data } = await as(core, userId).post('/api/v3/party/create', body)
    return { code, msg, partyId: (data as { partyId?: string } | null)?.partyId ?? '' }
  }
  // Asks without a user, so this is what the public list shows. Cancelled and dropped sessions are
  // missing from it, and places in it shift accordingly.
  const sessions = async (partyId: string) => {
    const { data } = await as(core).post('/api/home-page/party/session-list', { partyId, pageNum: 1, pageSize: 50 })
    return (data as { list: SessionInfo[] }).list
  }
  const slots = async (partyId: string) => (await as(core, host).get(`/api/v3/party/time-slot/${partyId}`)).data as TimeSlot[]
  // Buys the first kind that the session sells. It suits only sessions with kinds, as a free one
  // has no typeId to send; those are joined by their sessionId.
  const buy = async (sessionId: string, userId = guest) => {
    const { data } = await as(core).get(`/api/v3/session/list-ticket-type/${sessionId}`)
    core.transaction(() => approve(core, userId))
    return as(core, userId).post('/api/v3/session/join', { typeId: (data as { typeId: string }[])[0]?.typeId, form: {} })
  }
  return { core, create, sessions, slots, buy }
}

describe('publishing', () => {
  it('makes a party, corrects it while its host has no answer, and shows it to everybody', async () => {
    const { core, create, sessions } = open()
    const { partyId } = await create({ ...multi, requestKey: 'a' })
    const [{ sessionId }] = (await sessions(partyId)) as [SessionInfo]
    // Shows that the chat is there under the session's own id, so that its absence further down
    // means something.
    expect(await as(core, guest).get(`/api/group-chat/info/${sessionId}`)).toMatchObject({ code: 200 })
    // The same requestKey makes this a correction of the first party, not a second one. The three
    // sessions give way to the single one of `form`, and the chat of the first session goes with
    // them.
    expect((await create({ ...form, requestKey: 'a' })).partyId).toBe(partyId)
    expect(core.db.all('select * from partySession where partyId = ?', partyId)).toHaveLength(1)
    expect(core.db.all('select * from chatGroup join chatMember using (groupId) where groupId = ?', sessionId)).toEqual([])
    const { data } = await as(core).get(`/api/home-page/party/${partyId}`)
    expect(data as PartyInfo).toMatchObject({ subject: form.subject, categoryName: '美食', price: '0', canPlayer: 10, userId: host })
  })

  it('gives every session a length of its own and the kinds of the party', async () => {
    const { create, sessions, buy } = open()
    const found = await sessions((await create(multi)).partyId)
    // From 22:00 to 02:00 is four hours, which each day must get from its own start and not from
    // the end of the slot's first session.
    expect(found.map(({ price, startTime, endTime }) => [price, Number(endTime) - Number(startTime)])).toEqual(Array(3).fill(['50', 4 * 3_600_000]))
    expect(await buy(found[1]!.sessionId)).toMatchObject({ code: 200, data: { amount: '50' } })
  })

  it('sells in each session what the host has seen there', async () => {
    const { create, sessions } = open()
    const planned = slot([1, 2, 3])
    // Only the middle session goes without kinds. Since others have their own, readPlan doesn't
    // fill the gap with the party's kind, and the session is free.
    const timeSlotList = [{ ...planned, times: planned.times.map((time, index) => ({ ...time, ticketTypeList: index === 1 ? [] : [kind] })) }]
    const found = await sessions((await create({ ...multi, timeSlotList })).partyId)
    expect(found.map(({ price }) => price)).toEqual(['50', '0', '50'])
  })

  it.each([
    ['请输入标题', { subject: ' ' }],
    ['请选择图片', { resourceList: [] }],
    ['请选择地址', { address: '' }],
    ['请输入网址', { addressType: 'online' }],
    ['请选择开始时间', { startTime: '' }],
    ['结束时间不能小于开始时间', { endTime: form.startTime }],
    ['活动时间已过,请重新选择', { startTime: `${day(-2)} 19:00:00`, endTime: `${day(-2)} 21:00:00` }],
    ['活动时间已过,请重新选择', { multiSession: '1', timeSlotList: [slot([-1, 2])] }],
    ['席位最多设置2999人', { canPlayer: '3000' }],
    ['席位不得小于票种数', { canPlayer: '7', ticketTypeList: [kind] }],
    ['金额不正确', { price: '-1' }],
    ['优惠价须大于0且低于票价', { ticketTypeList: [{ ...kind, groupDiscount: 1, groupPrice: 50 }] }],
    ['票种不能超过50种', { ticketTypeList: Array.from({ length: 51 }, (_, place) => ({ ...kind, name: `票${place}` })) }],
    ['请先选择社群', { privacy: 'community-can' }],
    ['请先设置场次', { multiSession: '1' }],
  ])('refuses with "%s"', async (msg, change) => {
    // Several rows sit right at a limit: an end equal to the start, 3000 seats where 2999 are
    // allowed, 7 seats for 8 tickets, a group price equal to the normal one, and 51 kinds where 50
    // may be. The slot with days -1 and 2 shows that a single past day is enough to refuse them
    // all.
    expect(await open().create({ ...form, ...change })).toMatchObject({ code: 500, msg })
  })

  it('lets only verified members charge or hold several sessions', async () => {
    const { create } = open()
    const msg = '请先完成实名认证并激活Zorvi会员'
    expect(await create(form, plain)).toMatchObject({ code: 200 })
    expect(await create({ ...form, price: '10' }, plain)).toMatchObject({ msg })
    // Without kinds these sessions cost nothing, so it is their number alone that is refused.
    expect(await create({ ...multi, ticketTypeList: [] }, plain)).toMatchObject({ msg })
  })
})

describe('a closed series', () => {
  afterEach(() => void vi.useRealTimers())
  // Only Date is replaced; real timers keep running, so awaited work still finishes. day() reads
  // the replaced Date too, so after one call a further noon(9) counts from the day that the first
  // one set.
  const noon = (ahead: number) => vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${day(ahead)}T12:00+08:00`) })
  const sold = (price: number) => [{ ...kind, price }]

  /** Three days in a row, of which the second costs something else; `close` ends them all. */
  const held = async (change: object) => {
    // `change` reaches the slot alone, mostly for its repeatType; without it the days count as
    // chosen by hand.
    const opened = open()
    const planned = slot([1, 2, 3], change)
    const times = planned.times.map((time, index) => ({ ...time, ticketTypeList: sold(index === 1 ? 80 : 50) }))
    const { partyId } = await opened.create({ ...multi, ticketTypeList: sold(50), timeSlotList: [{ ...planned, times }] })
    const me = as(opened.core, host)
    return {
      ...opened, partyId,
      close: () => me.post('/api/v2/party/cancel', { id: partyId }),
      // Turns the stored slots into what the publish form would hold, which is the input that
      // standing and renewed work on.
      read: async () => formOf('good', { timeSlotList: await opened.slots(partyId) }).timeSlotList[0]!,
      // The list is fetched anew for each call, so `place` counts among the sessions that are
      // still held, not among the three planned.
      cancel: async (place: number) => me.post('/api/session/cancel', { sessionId: (await opened.sessions(partyId))[place]!.sessionId }),
    }
  }
  // Takes the first kind for the price, which is enough as each session here sells just one.
  const pricesOf = (times: TimeSlot['times']) => times.map(({ day: date, ticketTypeList }) => [date, Number(ticketTypeList![0]!.price)])

  it('is published again as it was, each session at its own price, also one that was cancelled before', async () => {
    const { create, sessions, close, read, cancel } = await held({ repeatType: 'day' })
    await cancel(1)
    // standing leaves out the day that was cancelled, so two of the three remain.
    expect(standing(await read())).toMatchObject({ totalSession: 2, times: [{ day: day(1) }, { day: day(3) }] })
    await close()
    // Who only changes its words holds nothing again.
    expect(standing(await read())).toMatchObject({ totalSession: 0, times: [] })
    // Unlike standing, renewed brings back all three days, the one cancelled beforehand included.
    // Its price of 80 must return to the middle place and not slide to a neighbour. The first day
    // is still to come, so the start time is kept.
    const again = renewed(await read())
    expect(again).toMatchObject({ totalSession: 3, startTime: `${day(1)} 22:00` })
    const { partyId } = await create({ ...multi, timeSlotList: [again] })
    expect((await sessions(partyId)).map(({ price }) => price)).toEqual(['50', '80', '50'])
  })

  it('asks for new days where its first is past; its sessions keep their prices', async () => {
    const { close, read } = await held({ repeatType: 'day' })
    noon(2)
    await close()
    const again = renewed(await read())
    // At noon of the second day the first is over, so the start is left for the host to fill in,
    // while the three sessions and their prices are remembered.
    expect(again).toMatchObject({ totalSession: 3, startTime: '', endTime: '' })
    const times = planTimes({ ...again, startTime: `${day(9)} 20:00`, endTime: `${day(9)} 21:00` })
    // The prices go by place in the series and not by date: 50, 80 and 50 land on the new days in
    // that order.
    expect(pricesOf(times)).toEqual([[day(9), 50], [day(10), 80], [day(11), 50]])
  })

  it('keeps of days chosen by hand those to come', async () => {
    const { close, read } = await held({})
    // Worked out before the clock is moved, because day() would afterwards count from the moved
    // date.
    const days = [day(2), day(3)]
    noon(2)
    await close()
    const again = renewed(await read())
    // At noon of the second day its session at 22:00 is still ahead, so two days stay, with the
    // prices 80 and 50 that were theirs.
    expect(again).toMatchObject({ totalSession: 2, startTime: expect.stringContaining('22:00') })
    expect(pricesOf(again.times)).toEqual([[days[0], 80], [days[1], 50]])
    noon(9)
    // Once all the days are past there is none to keep, so the host starts from an empty list,
    // though the count of three remains.
    expect(renewed(await read())).toMatchObject({ totalSession: 3, startTime: '', times: [] })
  })
})

describe('changing a party', () => {
  it('keeps sessions, tickets and what was paid; refuses to drop or move what somebody has joined', async () => {
    const { core, create, sessions, slots, buy } = open()
    const { partyId } = await create(multi)
    const before = await sessions(partyId)
    await buy(before[1]!.sessionId)
    const [stored] = await slots(partyId)
    // These are numbers and not empty strings, even for a day that nobody has joined, which is how
    // sessionsIn knows the days as stored when they are sent back.
    expect(stored!.times.map(({ joinNum }) => joinNum)).toEqual([0, 1, 0])

    const update = (timeSlotList: object[], userId = host) =>
      as(core, userId).post('/api/v3/party/update', { ...multi, partyId, timeSlotList, subject: '改了名字' })
    expect(await update([stored!], guest)).toMatchObject({ msg: '只有局主可以操作' })
    const taken = { msg: '当前时间段已有成员报名,不可删除' }
    // Keeps only the first day and so drops the second, which has a guest.
    expect(await update([{ ...stored!, times: [stored!.times[0]] }])).toMatchObject(taken)
    // The slot's clock time holds for all its days, so an hour earlier would also move the session
    // that somebody has joined.
    expect(await update([{ ...stored!, startTime: `${day(1)} 21:00:00` }])).toMatchObject(taken)
    // The refused changes must leave nothing half done: the same sessions stand in the same order.
    expect((await sessions(partyId)).map(({ sessionId }) => sessionId)).toEqual(before.map(({ sessionId }) => sessionId))

    // The sold kind goes, another comes; one day is dropped, another added.
    const other = { ...kind, name: '早鸟票', price: 30 }
    const times = [...stored!.times.slice(0, 2), { day: day(5), price: '', joinNum: '', ticketTypeList: [] }]
    // Swapping the kind is allowed even where a ticket was sold. The two days that stay keep their
    // session ids, and the guest's ticket keeps the 50.00 that was paid, though the session now
    // sells at 30.
    expect(await update([{ ...stored!, times: times.map((time) => ({ ...time, ticketTypeList: [other] })) }])).toMatchObject({ code: 200 })
    const after = await sessions(partyId)
    expect(after.slice(0, 2).map(({ sessionId }) => sessionId)).toEqual(before.slice(0, 2).map(({ sessionId }) => sessionId))
    expect(after.map(({ price }) => price)).toEqual(['30', '30', '30'])
    const { data } = await as(core).get(`/local/person/${guest}`)
    expect((data as { signUps: { amount: string }[] }).signUps).toContainEqual(expect.objectContaining({ amount: '50.00', state: 1 }))
  })

  it('holds a cancelled day again once the host adds it, and not with any other change', async () => {
    const { core, create, sessions, slots } = open()
    const { partyId } = await create(multi)
    const daysOf = async () => (await sessions(partyId)).map(({ startTime }) => new Date(Number(startTime)).toLocaleDateString('sv'))
    const update = (given: object) => as(core, host).post('/api/v3/party/update', { ...multi, partyId, timeSlotList: [given] })
    // Read before the cancellation, so that the first update sends back a day that the server has
    // since given up.
    const [opened] = await slots(partyId)
    await as(core, host).post('/api/session/cancel', { sessionId: (await sessions(partyId))[1]!.sessionId })

    // A form that was opened before the day was cancelled.
    expect(await update(opened!)).toMatchObject({ code: 200 })
    // The old form sends the day with its joinNum, as one the server knows, so it isn't taken as a
    // wish to hold it again.
    expect(await daysOf()).toEqual([day(1), day(3)])
    const [stored] = await slots(partyId)
    expect(stored).toMatchObject({ totalSession: 2, cancelledDays: [day(2)], times: [{ day: day(1) }, { day: day(3) }] })
    // The empty joinNum is what tells this day from the one in the old form: the host has added
    // it.
    const added = { day: day(2), price: '', joinNum: '', ticketTypeList: [] }
    expect(await update({ ...stored!, times: [...stored!.times, added] })).toMatchObject({ code: 200 })
    expect(await daysOf()).toEqual([day(1), day(2), day(3)])
    // Changing a party is no way around the rule for new ones: an added day must lie ahead.
    expect(await update({ ...stored!, times: [...stored!.times, { ...added, day: day(-1) }] })).toMatchObject({ msg: '活动时间已过,请重新选择' })
  })

  it('ends the chat of a day that its host takes out; one that was left over can be left and dismissed', async () => {
    const { core, create, sessions, slots } = open()
    const { partyId } = await create(multi)
    // A session's chat has the session's id, so the same value serves for both.
    const { sessionId: groupId } = (await sessions(partyId))[1]!
    const state = async () => (await as(core, host).get(`/api/group-chat/info/${groupId}`)).data as object
    expect(await state()).toMatchObject({ state: '1', dismiss: 0 })
    const [stored] = await slots(partyId)
    const timeSlotList = [{ ...stored!, times: stored!.times.toSpliced(1, 1) }]
    expect(await as(core, host).post('/api/v3/party/update', { ...multi, partyId, timeSlotList })).toMatchObject({ code: 200 })
    expect(await state()).toMatchObject({ state: '-2', memberNum: 0 })

    // Sets up by hand a chat that is still open with members though its session is gone, which the
    // routes above don't leave behind.
    core.db.run("update chatGroup set state = '1' where groupId = ?", groupId)
    for (const userId of [host, guest]) core.db.insert('chatMember', { groupId, userId })
    expect(await as(core, guest).post('/api/group-chat/quit', { id: groupId })).toMatchObject({ code: 200 })
    // The guest is out and only the host remains, who is now offered to dismiss the chat.
    expect(await state()).toMatchObject({ dismiss: 1, memberNum: 1 })
    expect(await as(core, host).post('/api/group-chat/dismiss', { groupId })).toMatchObject({ code: 200 })
  })

  it('is free once it sells no kinds, and keeps a place for whoever has one', async () => {
    const { core, create, sessions, slots, buy } = open()
    const { partyId } = await create(multi)
    const [first] = await sessions(partyId)
    for (const { userId } of people.slice(5, 7)) await buy(first!.sessionId, userId)
    const [stored] = await slots(partyId)
    const update = (change: object) => as(core, host).post('/api/v3/party/update', { ...multi, partyId, timeSlotList: [stored], ...change })
    const fewer = { ...kind, quantity: 1 }
    // Gives all the days of the slot the same kinds. To make the party free, its own kinds have to
    // be emptied as well, or sessions without kinds would take those over.
    const withKinds = (kinds: object[]) => [{ ...stored!, times: stored!.times.map((time) => ({ ...time, ticketTypeList: kinds })) }]
    expect(await update({ canPlayer: '1', ticketTypeList: [], timeSlotList: withKinds([]) })).toMatchObject({ msg: '已有2人报名,席位不能更少' })
    // Two tickets of this kind are sold in the first session, so one place is too few, even though
    // the party has seats enough.
    expect(await update({ timeSlotList: withKinds([fewer]) })).toMatchObject({ msg: '「标准票」已售出2张,数量不能更少' })
    // Two seats for two guests is the lowest number that passes.
    expect(await update({ canPlayer: '2', ticketTypeList: [], timeSlotList: withKinds([]) })).toMatchObject({ code: 200 })
    expect((await sessions(partyId)).map(({ price }) => price)).toEqual(['0', '0', '0'])
  })

  it('gives whoever waits in a group-buy the money back when its kind is no longer sold', async () => {
    const { core, create, sessions } = open()
    // Two kinds of 4 places come to 8, which the 10 seats of `form` can hold; with the usual 8
    // each the party would be refused.
    const inGroup = { ...kind, quantity: 4, groupDiscount: 1, groupPrice: 40 }
    const { partyId } = await create({ ...form, ticketTypeList: [inGroup, { ...inGroup, name: '早鸟票' }] })
    const [{ sessionId }] = (await sessions(partyId)) as [SessionInfo]
    const { data: kinds } = await as(core).get(`/api/v3/session/list-ticket-type/${sessionId}`)
    const openers = people.slice(5, 7).map(({ userId }) => userId)
    for (const [index, userId] of openers.entries()) {
      core.transaction(() => approve(core, userId))
      // Each opener takes another kind, so that removing one kind touches only one of the two
      // groups.
      const { typeId } = (kinds as { typeId: string }[])[index]!
      expect(await as(core, userId).post('/api/party-group/create', { typeId, form: {} })).toMatchObject({ code: 200 })
    }
    expect(await as(core, host).post('/api/v3/party/update', { ...form, partyId, ticketTypeList: [inGroup] })).toMatchObject({ code: 200 })
    const flows = (userId: string) => core.db.all('select amount from flow where userId = ? and comment like ? order by flowId', userId, `%${form.subject}`)
    // The group price of 40 yuan was taken from both. Only the second, whose kind is gone, has it
    // back; the first still waits in a group that can go on.
    expect(openers.map(flows)).toEqual([[{ amount: -4000 }], [{ amount: -4000 }, { amount: 4000 }]])
  })

  it('frees a single session whose kinds are taken away, also when it is saved again', async () => {
    const { core, create, sessions, slots, buy } = open()
    const { partyId } = await create(multi)
    const update = (given: object) => as(core, host).post('/api/v3/party/update', { ...multi, partyId, timeSlotList: [given] })
    const [stored] = await slots(partyId)
    // The others send the kinds they have, so the empty one stays free and isn't given the party's
    // kind.
    await update({ ...stored!, times: stored!.times.map((time, index) => ({ ...time, ticketTypeList: index === 1 ? [] : time.ticketTypeList })) })
    const [saved] = await slots(partyId)
    // Saving what was read back must not fill the free session again, and the added day brings a
    // kind of its own.
    expect(await update({ ...saved!, times: [...saved!.times, { day: day(5), price: '', joinNum: '', ticketTypeList: [kind] }] })).toMatchObject({ code: 200 })
    const found = await sessions(partyId)
    expect(found.map(({ price }) => price)).toEqual(['50', '0', '50', '50'])
    const freeOne = found[1]!.sessionId
    expect(await as(core).get(`/api/home-page/session/${freeOne}`)).toMatchObject({ data: { priceType: '', price: '0' } })
    expect(await as(core, guest).post('/api/session/join', { sessionId: freeOne, form: {} })).toMatchObject({ code: 200, data: { amount: '0' } })
    expect(await buy(found[3]!.sessionId)).toMatchObject({ data: { amount: '50' } })
  })

  it('changes nothing of any party that its host opens and saves again, some ended early', async () => {
    const { core } = serve()
    const { db, now } = core
    // Ends past sessions a minute sooner, so their length no longer matches their slot's. Saving
    // must not stretch them back to it.
    db.run('update partySession set endTime = endTime - 60000 where endTime < ?', now())
    for (const { partyId, userId, subject } of db.all<Party>('select * from party')) {
      const me = as(core, userId)
      const read = async <Data = object>(path: string) => (await me.get(`/api/${path}/${partyId}`)).data as Data
      // Compares whole rows of the party, its sessions and their kinds. Null and the empty string
      // count as the same, since a form can't tell them apart.
      const stored = () => ['party', 'partySession', 'ticketKind join partySession using (sessionId)'].map((tables) =>
        db.all(`select * from ${tables} where partyId = ?`, partyId)
          .map((row) => Object.fromEntries(Object.entries(row).map(([name, value]) => [name, value ?? '']))))
      const before = stored()
      // Built from what the server offers for editing, so a value that one of these routes loses
      // on the way shows up as a difference in the rows.
      const opened = formOf('good', {
        ...(await read('v2/party/info')),
        promote: await read('v2/party/promote-config'),
        timeSlotList: await read('v3/party/time-slot'),
        ticketTypeList: await read('v3/party/list-ticket-type'),
        formItem: await read('v2/party/form-item'),
      })
      // The subject is passed along as the message, to tell which party of the loop has failed.
      expect(await me.post('/api/v3/party/update', { ...payloadOf(opened), partyId }), subject).toMatchObject({ code: 200 })
      expect(stored(), subject).toEqual(before)
    }
  })
})
