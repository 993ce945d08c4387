import { expect, it } from 'vitest'
import { as, serve } from '../testing'
import { people } from '../user/people'

const [, ann, bob, nameless] = people

it('adds a payout account for a verified person with the code sent to their own phone', async () => {
  const { core } = serve()
  const me = as(core, ann.userId)
  const accounts = async () => (await me.get('/api/user/payment/list')).data as { paymentId: string; accountNumber: string }[]
  const add = (given: object) =>
    me.post('/api/user/payment/create', { tradeChannel: 'alipay', bankCode: '', bankSubName: '', ...given })
  const before = await accounts()

  await me.post('/api/send-code/create-payment')
  const verifyCode = (await me.get(`/local/sms/${ann.phone}`)).data['code'] as string
  const refused: [object, string][] = [
    [{ accountNumber: 'ann@pay', verifyCode: verifyCode === '0000' ? '1111' : '0000' }, '验证码错误'],
    [{ accountNumber: ' ', verifyCode }, '请填写收款账户'],
    [{ accountNumber: 'a'.repeat(31), verifyCode }, '内容太长'],
    [{ accountNumber: before[0].accountNumber, verifyCode }, '该收款账户已添加'],
    [{ accountNumber: 'ann@pay', verifyCode, tradeChannel: 'bank' }, '目前仅支持支付宝账户'],
  ]
  for (const [given, msg] of refused) expect(await add(given)).toMatchObject({ msg })
  expect(await accounts()).toEqual(before)

  expect(await add({ accountNumber: 'ann@pay', verifyCode })).toMatchObject({ code: 200 })
  const added = (await accounts()).at(-1)!
  expect(added).toEqual({
    paymentId: expect.any(String), accountNumber: 'ann@pay', realName: ann.realName,
    tradeChannel: 'alipay', tradeChannelDesc: '支付宝',
  })

  await as(core, bob.userId).post('/api/user/payment/delete', { id: added.paymentId })
  expect(await accounts()).toHaveLength(2)
  await me.post('/api/user/payment/delete', { id: added.paymentId })
  expect(await accounts()).toEqual(before)

  const unknown = as(core, nameless.userId)
  expect(await unknown.post('/api/send-code/create-payment')).toMatchObject({ msg: '请先进行实名认证' })
  expect(await unknown.post('/api/user/payment/create', { accountNumber: 'x', tradeChannel: 'alipay' }))
    .toMatchObject({ msg: '请先进行实名认证' })
})
