import { expect, it } from 'vitest'
import { as, serve } from '../testing'
import { communities } from '../community/seed'
import { people } from '../user/people'

const paid = { tradeChannel: '', tradeAmount: '' }
const [gift, forSale, empty] = [1, 3, 5].map((last) => `400000000000000000${last}`)

const start = (person: number) => {
  const { core } = serve()
  const { userId } = people[person]
  const me = as(core, userId)
  const held = async () => {
    const { cashMoney } = (await me.get('/api/asset/info')).data as { cashMoney: string }
    const { pelboMoney, juzhuActive } = (await me.get('/api/promote/user/info')).data as Record<string, string>
    return { cashMoney, pelboMoney, juzhuActive }
  }
  const check = () => me.get('/api/pay-password/check-pay-password/123456')
  const answer = (order: { data: { payParam: string } }, outcome: string) =>
    me.post(`/local/cashier/${order.data.payParam}`, { outcome })
  return { core, me, held, check, answer }
}

it('takes a price as it was split, after the pay password, and never another one', async () => {
  const { me, held, check } = start(3)
  const before = await held()
  expect(before).toMatchObject({ pelboMoney: '1200.00', juzhuActive: 0 })
  const active = (body: object) => me.post('/api/promote/juzhu/active', { ...paid, ...body })

  expect(await active({ pelboAmount: 500, cashAmount: '49.00' })).toMatchObject({ msg: '请先验证支付密码' })
  await check()
  expect(await active({ pelboAmount: 500, cashAmount: '48.99' })).toMatchObject({ msg: '价格已更新,请重新支付' })
  // Half a cent of Pelbo pays no cent.
  expect(await active({ pelboAmount: 0.05, cashAmount: '98.99' })).toMatchObject({ msg: '价格已更新,请重新支付' })
  expect(await active({ pelboAmount: '1300.00', cashAmount: 0 })).toMatchObject({ code: 500 })
  expect(await held()).toEqual(before)

  expect(await active({ pelboAmount: 500, cashAmount: '49.00' })).toMatchObject({ code: 200, data: null })
  const after = await held()
  expect(after).toMatchObject({ pelboMoney: '700.00', juzhuActive: 1 })
  expect((Number(before.cashMoney) - Number(after.cashMoney)).toFixed(2)).toBe('49.00')
  expect(await active({ pelboAmount: 0, cashAmount: '99' })).toMatchObject({ msg: '您已激活' })
})

it('takes Pelbo and delivers when an outside order is paid, and gives the money back when it is too late', async () => {
  const { me, held, answer } = start(4)
  const buy = () => me.post('/api/promote/juzhu/active', {
    pelboAmount: '333.30', cashAmount: 0, tradeChannel: 'alipay', tradeAmount: '65.67',
  }) as Promise<{ data: never }>
  const before = await held()
  const [first, second] = [await buy(), await buy()]
  expect(await held()).toEqual(before)
  await answer(first, 'paid')
  expect(await held()).toEqual({ ...before, pelboMoney: '0.00', juzhuActive: 1 })
  await answer(second, 'paid')
  const { cashMoney } = await held()
  expect((Number(cashMoney) - Number(before.cashMoney)).toFixed(2)).toBe('65.67')
})

it('lets a card activate as many people as it holds, and pays its holder', async () => {
  const { core, me, check } = start(3)
  const use = (cardId: string, cashAmount: unknown) =>
    me.post('/api/promote/juzhu/active-with-card', { cardId, cashAmount, ...paid })
  expect(await use(empty, 0)).toMatchObject({ msg: '没有多余的Zorvi卡啦' })
  expect(await use(forSale, 0)).toMatchObject({ msg: '价格已更新,请重新支付' })
  const pelbo = { cardId: forSale, pelboAmount: 690, cashAmount: 0, ...paid }
  expect(await me.post('/api/promote/juzhu/active-with-card', pelbo)).toMatchObject({ msg: '不支持使用Pelbo支付' })
  await check()
  expect(await use(forSale, '69.00')).toMatchObject({ code: 200 })
  expect(await me.get(`/api/promote/zorvi-card/info/${forSale}`)).toMatchObject({ data: { remainQuantity: 1 } })
  expect((await me.get(`/local/wallet/${people[1].userId}`)).data['flows']).toContainEqual(
    expect.objectContaining({ comment: 'Zorvi卡收益', amount: '69.00' }))
  const other = as(core, people[5].userId)
  expect(await other.post('/api/promote/juzhu/active-with-card', { cardId: gift, cashAmount: 0, ...paid }))
    .toMatchObject({ code: 200 })
})

it('credits the holder of a card with what was paid, not with what the card costs by then', async () => {
  const { core, me, answer } = start(3)
  const card = { cardId: forSale, cashAmount: '0', tradeChannel: 'alipay', tradeAmount: '69.00' }
  const order = await me.post('/api/promote/juzhu/active-with-card', card)
  core.db.run('update zorviCard set price = 9999999 where cardId = ?', forSale)
  await answer(order, 'paid')
  const flows = (await me.get(`/local/wallet/${people[1].userId}`)).data['flows'] as { comment: string; amount: string }[]
  expect(flows.filter(({ comment }) => comment === 'Zorvi卡收益').map(({ amount }) => amount)).toEqual(['69.00'])
})

it('sells memberships at the price of their duration, and renewals at their rebate', async () => {
  const { core, me, check } = start(30)
  const { communityId } = communities[8]
  core.db.run('delete from communityMember where communityId = ? and userId = ?', communityId, people[30].userId)
  core.db.run('update community set enableCheck = 0 where communityId = ?', communityId)
  const pay = async (action: string, body: object) => {
    await check()
    return me.post(`/api/community/${action}`, { communityId, returnUrl: '', ...paid, ...body })
  }
  const end = async (name: string) => {
    const fees = (await me.get(`/api/community/community-fee/${communityId}`)).data as
      { feeDuration: string; expireTime: number; price: string }[]
    return fees.find(({ feeDuration }) => feeDuration === name)!.expireTime
  }
  const month = await end('month')

  expect(await pay('buy', { feeDuration: 'month', cashAmount: '20.00' })).toMatchObject({ msg: '您还没有加入该社群' })
  expect(await pay('join', { feeDuration: 'week', cashAmount: '0.00' })).toMatchObject({ msg: '请选择套餐' })
  expect(await pay('join', { feeDuration: 'year', cashAmount: '20.00' })).toMatchObject({ code: 500 })
  expect(await pay('join', { feeDuration: 'month', cashAmount: '20.00' })).toMatchObject({ code: 200 })
  expect(await pay('join', { feeDuration: 'month', cashAmount: '20.00' })).toMatchObject({ msg: '您已加入该社群' })
  expect(await end('month')).toBeGreaterThan(month)
  expect(await pay('renew', { cashAmount: '20.00' })).toMatchObject({ code: 500 })
  expect(await pay('renew', { cashAmount: '17.00' })).toMatchObject({ code: 200 })

  // A discount that nobody has set takes nothing off.
  core.db.run('update communityFee set rebate = 0 where communityId = ?', communityId)
  expect(await pay('renew', { cashAmount: '0' })).toMatchObject({ code: 500 })
  expect(await pay('renew', { cashAmount: '20.00' })).toMatchObject({ code: 200 })

  const outside = { feeDuration: 'month', cashAmount: '0', tradeAmount: '20.00', tradeChannel: 'alipay' }
  expect(Object.keys((await pay('buy', outside)).data)).toEqual(['payParam'])
})

it.each([
  ['free, whatever prices were typed once', 0, '0.00', { code: 200 }],
  ['paid, also before it has a price', 1, '0.00', { msg: '请选择套餐' }],
])('takes a community as %s', async (_, feeState, cashAmount, answer) => {
  const { core, me } = start(30)
  const { communityId } = communities[feeState ? 1 : 0]
  core.db.run('update community set feeState = ? where communityId = ?', feeState, communityId)
  core.db.run('delete from communityMember where communityId = ? and userId = ?', communityId, people[30].userId)
  expect(await me.post('/api/community/join', { communityId, feeDuration: 'month', cashAmount, ...paid }))
    .toMatchObject(answer)
})

it('turns Pelbo into cash cut to the cent, or into a membership', async () => {
  const { me, held } = start(3)
  const exchange = async (pelbo: string) => (await me.post('/api/promote/user/pelbo-to-cash', { pelbo })).code
  const before = await held()
  for (const amount of ['0', '-1', '0.05', '1e2', '1200.01']) expect(await exchange(amount), amount).not.toBe(200)
  expect(await held()).toEqual(before)
  expect(await exchange('10.19')).toBe(200)
  const after = await held()
  expect(after.pelboMoney).toBe('1189.81')
  expect((Number(after.cashMoney) - Number(before.cashMoney)).toFixed(2)).toBe('1.01')

  expect(await me.post('/api/promote/juzhu/active-only-pelbo')).toMatchObject({ code: 200 })
  expect(await held()).toEqual({ ...after, pelboMoney: '199.81', juzhuActive: 1 })
  expect(await me.post('/api/promote/juzhu/active-only-pelbo')).toMatchObject({ msg: '您已激活' })
  const poor = start(4)
  expect(await poor.me.post('/api/promote/juzhu/active-only-pelbo')).toMatchObject({ msg: '余额不足' })
  expect(await poor.held()).toMatchObject({ juzhuActive: 0 })
})
