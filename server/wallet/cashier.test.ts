import { expect, it } from 'vitest'
import { completions, createOrder } from './cashier'
import { refuse } from '../refusal'
import { as, serve } from '../testing'
import { people } from '../user/people'

const [, ann] = people

const start = () => {
  const { core } = serve()
  const me = as(core, ann.userId)
  const money = async () => Number((await me.get('/api/asset/info')).data['cashMoney'])
  const recharge = async (amount: unknown) =>
    (await me.post('/api/asset/recharge', { amount, tradeChannel: 'alipay', paymentInfo: '' })).data['payParam'] as string
  const answer = async (order: string, outcome: string) =>
    (await me.post(`/local/cashier/${order}`, { outcome })).data['state'] as string
  return { core, me, money, recharge, answer }
}

it('credits a recharge exactly once, and only when it is paid', async () => {
  const { core, money, recharge, answer } = start()
  const before = await money()
  const order = await recharge('50.05')
  expect(await money()).toBe(before)
  expect(await Promise.all([answer(order, 'paid'), answer(order, 'paid'), answer(order, 'cancelled')]))
    .toEqual(['paid', 'paid', 'paid'])
  expect(await money()).toBeCloseTo(before + 50.05, 5)

  for (const outcome of ['refused', 'cancelled']) {
    const other = await recharge(10)
    expect([await answer(other, outcome), await answer(other, 'paid')]).toEqual([outcome, outcome])
  }
  expect(await money()).toBeCloseTo(before + 50.05, 5)

  const late = await recharge(30)
  expect(await answer(late, 'late')).toBe('late')
  expect(await money()).toBeCloseTo(before + 50.05, 5)
  core.setClock(core.now() + 6000)
  expect(await money()).toBeCloseTo(before + 80.05, 5)
  core.setClock(core.now() + 6000)
  expect(await money()).toBeCloseTo(before + 80.05, 5)
})

it('keeps the balance of the moment with each outside payment, and shows as a gain what is in the wallet', async () => {
  const { me, money, recharge, answer } = start()
  const before = await money()
  await answer(await recharge(20), 'paid')
  await answer(await recharge(30), 'paid')
  const { list } = (await me.post('/api/asset/third-flow-list', { assetType: 'cash' })).data as
    { list: { moneyBalance: string; amount: string }[] }
  const balances = list.map(({ moneyBalance }) => moneyBalance).sort((one, other) => Number(one) - Number(other))
  expect(balances).toEqual([before + 20, before + 50].map((sum) => sum.toFixed(2)))
  expect(list.map(({ amount }) => amount).sort()).toEqual(['20.00', '30.00'])
})

it('gives the money back where what was paid for is gone', async () => {
  const { core, money, answer } = start()
  const before = await money()
  completions.seat = ({ db }, { userId }) => {
    db.run("update user set school = 'changed' where userId = ?", userId)
    refuse('名额已满')
  }
  const { payParam } = createOrder(core, {
    userId: ann.userId, kind: 'seat', subject: '票', amount: 1200, tradeChannel: 'wxpay',
  })
  expect(await answer(payParam, 'paid')).toBe('refunded')
  expect(await money()).toBeCloseTo(before + 12, 5)
  expect(core.db.one('select school from user where userId = ?', ann.userId)).toEqual({ school: '' })
})
