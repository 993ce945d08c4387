import { expect, it } from 'vitest'
import { people } from '../user/people'
import { as, serve } from '../testing'

/** The next Tuesday, as the server counts days. */
const tuesday = (hour: number, minute = 0) => {
  const day = new Date()
  day.setDate(day.getDate() + ((9 - day.getDay()) % 7 || 7))
  return day.setHours(hour, minute, 0, 0)
}

const start = async () => {
  const { core } = serve()
  core.setClock(tuesday(11))
  const { userId } = people[4]
  const me = as(core, userId)
  const [{ paymentId }] = (await me.get('/api/user/payment/list')).data as { paymentId: string }[]
  const held = async () => {
    const { cashMoney, cashFreeze } = (await me.get('/api/asset/info')).data as Record<string, string>
    return [cashMoney, cashFreeze].map(Number)
  }
  const approve = () => me.get('/api/pay-password/check-pay-password/123456')
  const withdraw = (amount: string) => me.post('/api/asset/withdraw', { amount, paymentId })
  const decide = (kind: string, id: string, isPassed: boolean, reason = '') =>
    me.post(`/local/review/${kind}/${id}`, { isPassed, reason })
  return { core, userId, me, held, approve, withdraw, decide }
}

it('takes a request only within its limits and hours, from a known person, and keeps the approval until then', async () => {
  const { core, userId, held, approve, withdraw } = await start()
  // What the demo world's parties bring in by the Wednesday is there from the start.
  const wednesday = tuesday(11) + 86_400_000
  core.setClock(wednesday)
  const before = await held()
  core.setClock(tuesday(11))
  const [cash] = before
  expect(await withdraw('10')).toMatchObject({ msg: '请先验证支付密码' })
  await approve()
  for (const amount of ['9.99', '50000.01', '1e3', '10.005', '-10', (cash + 0.01).toFixed(2)]) {
    expect(await withdraw(amount), amount).not.toMatchObject({ code: 200 })
  }
  for (const time of [tuesday(9, 59), tuesday(17), wednesday]) {
    core.setClock(time)
    await approve()
    expect((await withdraw('10')).msg).toContain('提现时间')
  }
  core.setClock(tuesday(16, 59))
  core.db.run("update user set realState = '1' where userId = ?", userId)
  expect((await withdraw('10')).msg).toContain('实名认证')
  core.db.run("update user set realState = '2' where userId = ?", userId)
  expect(await held()).toEqual(before)

  await approve()
  expect(await withdraw(cash.toFixed(2))).toMatchObject({ code: 200 })
  expect(await held()).toEqual([0, cash])
})

it('keeps the money frozen until it has been paid, and gives it back when it was not', async () => {
  const { me, held, approve, withdraw, decide } = await start()
  const [cash, frozen] = await held()
  const ask = async () => {
    await approve()
    return (await withdraw('20')).data['orderId'] as string
  }
  const stateOf = async (id: string) => (await me.get(`/api/asset/withdraw-detail/${id}`)).data
  const [paid, refused, failed] = [await ask(), await ask(), await ask()]
  expect(await held()).toEqual([cash - 60, frozen + 60])

  await decide('withdrawal', paid, true)
  expect(await held()).toEqual([cash - 60, frozen + 60])
  expect(await decide('withdrawal', paid, false)).toMatchObject({ msg: '该提现已处理' })
  await decide('payout', paid, true)
  await decide('withdrawal', refused, false, '姓名不符')
  expect(await decide('payout', refused, false)).toMatchObject({ msg: '该提现已处理' })
  await decide('withdrawal', failed, true)
  await decide('payout', failed, false)
  expect(await held()).toEqual([cash - 20, frozen])

  expect(await stateOf(paid)).toMatchObject({ state: '1', rejectReason: '' })
  expect(await stateOf(refused)).toMatchObject({ state: '-1', rejectReason: '姓名不符' })
  expect(await stateOf(failed)).toMatchObject({ state: '-2' })
  const { list } = (await me.post('/api/asset/flow-list', { assetType: 'cash' })).data as { list: object[] }
  expect(list.slice(0, 2)).toEqual([1, 2].map(() => expect.objectContaining({ amount: '20.00', secondTradeType: 'withdraw-fail' })))
})

it('moves money once for one request', async () => {
  const { me, held, approve } = await start()
  const [{ paymentId }] = (await me.get('/api/user/payment/list')).data as { paymentId: string }[]
  const [cash, frozen] = await held()
  const ask = async (amount: string) => {
    await approve()
    return me.post('/api/asset/withdraw', { amount, paymentId, requestKey: 'a' })
  }
  const first = await ask('20')
  expect(await ask('20')).toEqual(first)
  expect(await ask('30')).toMatchObject({ msg: '该操作已完成,请重新发起' })
  expect(await held()).toEqual([cash! - 20, frozen! + 20])
})
