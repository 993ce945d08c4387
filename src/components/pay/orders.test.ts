/*
 * Checks which request each kind of order turns into, and what comes back from it. The API
 * functions run down to the http layer, where one shared mock records the path and body and
 * answers null unless a test sets another answer. A base order is varied per case and sent with or
 * without a payment channel.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { http } from '@/common/http'
import { formOf, sendOrder, type Mode, type Order } from './orders'

const post = vi.fn().mockResolvedValue(null)
// Both http methods lead to the same mock, so a case needn't know which one its API function uses.
vi.spyOn(http, 'post').mockImplementation(post)
vi.spyOn(http, 'make').mockImplementation(post)
// Clears the recorded calls but keeps the null answer; calls[0] would otherwise belong to an
// earlier case.
beforeEach(() => void post.mockClear())

const form = { phone: '13800000001', realName: '沈静', email: '', weixin: '' }
const answers = [{ name: '职业', value: '编辑' }]
const order = (mode: Mode, changes: Partial<Order> = {}): Order => ({
  mode,
  due: '99.00',
  pelbo: '333.30',
  worth: '33.33',
  rest: '65.67',
  usesPelbo: true,
  quantity: '3',
  cardId: '7',
  communityId: '5',
  feeDuration: 'month',
  form: formOf({ ...form, formItem: answers }),
  needsForm: true,
  ...changes,
})
const sent = async (mode: Mode, channel?: 'alipay' | 'wxpay', changes?: Partial<Order>) => {
  await sendOrder(order(mode, changes), { tradeChannel: channel })
  return post.mock.calls[0]?.slice(0, 2)
}
const inWallet = { cashAmount: '65.67', tradeAmount: '', tradeChannel: '' }
const outside = (page: string) =>
  ({ cashAmount: '0', tradeAmount: '65.67', tradeChannel: 'wxpay', returnUrl: page })

// A renewal from the wallet sends no feeDuration, while join carries the form because needsForm is
// set.
it.each<[Mode, string, object]>([
  ['join', 'community/join', { communityId: '5', feeDuration: 'month', returnUrl: '', form: formOf({ ...form, formItem: answers }) }],
  ['buy', 'community/buy', { communityId: '5', feeDuration: 'month', returnUrl: '' }],
  ['reNew', 'community/renew', { communityId: '5', returnUrl: '' }],
  ['activate', 'promote/juzhu/active', { pelboAmount: '333.30' }],
  ['cards', 'promote/zorvi-card/buy', { pelboAmount: '333.30', quantity: '3' }],
  ['card', 'promote/juzhu/active-with-card', { cardId: '7' }],
])('pays "%s" from the wallet', async (mode, path, body) => {
  expect(await sent(mode)).toEqual([`/api/${path}`, { ...inWallet, ...body }])
})

// join still sends its form although needsForm is off, since a channel alone is enough. Unused
// Pelbo go as the number 0 for activate, but as the text 0.00 for cards.
it.each<[Mode, string, object]>([
  ['join', '/pages/discover/index', { communityId: '5', feeDuration: 'month', form: formOf(form) }],
  ['buy', '/pages/discover/index', { communityId: '5', feeDuration: 'month' }],
  ['reNew', '/pages/discover/index', { communityId: '5', feeDuration: 'month' }],
  ['activate', '/pages/my/setting/authMaster/index', { pelboAmount: 0 }],
  ['cards', '/pages/user/promote/index', { pelboAmount: '0.00', quantity: '3' }],
  ['card', '/pages/discover/index', { cardId: '7' }],
])('asks for an outside payment of "%s"', async (mode, page, body) => {
  const changes = { usesPelbo: false, needsForm: false, form: formOf(form) }
  expect((await sent(mode, 'wxpay', changes))?.[1]).toEqual({ ...outside(page), ...body })
})

// For reNew the answer's alipay is overwritten by the chosen wxpay; activate isn't of a community,
// so the channel its answer names stays.
it.each<[Mode, object, string]>([
  ['join', { payParam: 'order' }, 'wxpay'],
  ['reNew', { payParam: 'order', tradeChannel: 'alipay' }, 'wxpay'],
  ['activate', { payParam: 'order', tradeChannel: 'alipay' }, 'alipay'],
])('opens the chosen payment service for "%s", the named one for the others', async (mode, answer, tradeChannel) => {
  post.mockResolvedValueOnce(answer)
  expect(await sendOrder(order(mode), { tradeChannel: 'wxpay' })).toEqual({ payParam: 'order', tradeChannel })
})

it('writes the answers of a form as JSON text once', () => {
  const text = JSON.stringify(answers)
  expect(formOf({ ...form, formItem: answers }).formItem).toBe(text)
  // Text passes through as it is; stringifying it again would wrap it in quotes.
  expect(formOf({ ...form, formItem: text }).formItem).toBe(text)
  expect(formOf(form).formItem).toBe('[]')
})
