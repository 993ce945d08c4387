/*
 * Follows shared records through both ends of a chat: messageOf writes the message and cardOf
 * reads one back into a card. The first half checks which type and fields a record is sent with,
 * and when nothing is sent. The second half feeds cardOf with contents written by hand, among them
 * gifts in different states and fields of the wrong type.
 */
import { expect, it } from 'vitest'
import { cardOf, idOf } from './chatCard'
import { messageOf } from './contents'

/**
 * Leaves out the invite code, which only the party's message takes from this argument.
 */
const contentOf = (kind: string, record: object) => messageOf(kind, record)?.content

// toEqual on the whole content also pins the gaps: no picture and no bright points arrive as empty
// texts, not as missing keys.
it('a party is sent whole, with nothing left out', () => {
  const party = {
    subject: '徒步', partyStartTime: Date.parse('2026-01-02T03:04+08:00'), address: '浙江省/杭州市/西湖区/龙井路',
    partyType: 'good', partyId: '1', sessionId: '2', multiSession: 0, resourceList: [],
  }
  // Backends send flags as text, too.
  for (const multiSession of [0, '0']) expect(messageOf('1', { ...party, multiSession }, 'CODE')).toEqual({
    messageType: 'QVT:NewParty',
    content: {
      partyIcon: '', partyTitle: '徒步', time: '2026-01-02 03:04', loca: '杭州市龙井路', bright: '', partyType: 'good',
      partyId: '1', sessionId: '2', isSession: '', inviteCode: 'CODE',
    },
  })
})

// Only video and link posts keep their own type, and the category wins for articles.
it.each([
  ['dynamic', 'video', 'video'],
  ['dynamic', 'link', 'link'],
  ['dynamic', 'image', 'dynamic'],
  ['article', 'video', 'article'],
])('a post of category %s and type %s is sent as %s', (categoryName, type, dynamicType) => {
  const content = contentOf('3', { dynamicId: '1', categoryName, type, targetExtra: '{}' })
  expect(content).toMatchObject({ dynamicType })
  // Asks for the key itself, since messageOf would turn an undefined value into an empty text and
  // keep the key.
  expect('targetExtra' in content!).toBe(dynamicType === 'link')
})

// A bound may be empty text, and 50 equals '50'; a single known bound says nothing.
it.each([
  [{ costMin: '', costMax: '' }, '预算待商议'],
  [{ costMin: 50, costMax: '50' }, '预算 ￥ 50'],
  [{ costMin: 50, costMax: 80 }, '预算 ￥ 50 ~ 80'],
  [{ costMin: '', costMax: 80 }, ''],
])('a chat room with the budget %o says "%s"', (costs, money) => {
  // A start without an end makes no range, hence the empty time. The kind is empty too, so the
  // room is found by its talkId alone.
  const startTime = Date.parse('2026-01-02T00:00+08:00')
  expect(contentOf('', { talkId: '1', startTime, ...costs })).toMatchObject({ money, time: '' })
})

it('a record with a chat room is that room, except for what is always itself', () => {
  // Holds the ids for kinds 12 and 31 as well, so those two pass the check for the id that their
  // cards open.
  const record = { talkId: '1', cardId: '2', communityId: '3' }
  expect(['1', '3', '51', '12', '31'].map((kind) => messageOf(kind, record)?.messageType)).toEqual([
    'QVT:PartyWish', 'QVT:PartyWish', 'QVT:PartyWish', 'QVT:ZorviCard', 'QVT:Community',
  ])
  expect(messageOf('32', {})).toBeUndefined()
})

it('what was left for another card makes none', () => {
  expect(messageOf('1', { dynamicId: '1', content: '下雨了' })).toBeUndefined()
})

const hour = 3_600_000
/**
 * The end lies one minute short of six hours: at 0, 5 hours 59 minutes are left, which rounds down
 * to 5.
 */
const gift = { communityIcon: '/a.png', communityName: '徒步', communityTime: 6 * hour - 60_000, money: '19.90', costType: 'month' }

// At 7 hours the end has passed while the state is still 0, so the negative rest is raised to 0
// hours.
it.each([
  ['open', 0, 0, '激活倒计时：5小时'],
  ['past its end, not yet told', 0, 7 * hour, '激活倒计时：0小时'],
  ['used', '1', 0, '激活倒计时：已激活'],
  ['expired', -1, 0, '激活倒计时：已过期'],
  ['not known yet', undefined, 0, '激活倒计时：'],
])('a gift that is %s says so', (_, state, now, line) => {
  expect(cardOf(gift, { state, now })?.below).toContain(line)
})

// State 0 would show a countdown for a paid gift; the price 0.00 removes it. The lines are joined
// so that one pattern covers them all.
it('a free gift names neither worth nor end', () => {
  expect(cardOf({ ...gift, money: '0.00' }, { state: 0, now: 0 })?.below?.join()).not.toMatch(/赠送您|激活倒计时/)
})

it('what others wrote breaks no card and adds to no address', () => {
  // The text null is valid JSON but no link, and an object as title reads as no words.
  expect(cardOf({ dynamicId: '1', dynamicType: 'link', targetExtra: 'null', title: { a: 1 } })).toMatchObject({ title: '', link: undefined })
  expect(cardOf({ partyId: '1', partyType: 'other' })).toBeUndefined()
  expect(cardOf({})).toBeUndefined()
  // The marks & and = are escaped, so the value stays one parameter and can't add a second
  // partyId.
  expect(idOf({ partyId: '1&partyId=2' }, 'partyId')).toBe('1%26partyId%3D2')
})
