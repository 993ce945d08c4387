/*
 * Tries sign-in, outside accounts, pay passwords and profiles by sending requests to a server that
 * serve() makes anew for each test. as(core) asks as a stranger, as(core, userId) as that person.
 * Codes are read back from a local route instead of a phone, and time passes by setClock instead
 * of by waiting, so steps around a setClock depend on their order.
 */
import { expect, it } from 'vitest'
import type { Core } from '../core'
import { sendCode } from '../identity/sms'
import { as, serve } from '../testing'
import { createUser } from '../user/user'
import { people } from '../user/people'

/**
 * The order of people matters: the seed of the login routes binds the WeChat sample to the second
 * person and the QQ sample to the third.
 */
const [, ann, bob] = people
const minutes = 60_000

/**
 * The path names the phone but not what the code is for, so a test that has codes of two uses
 * under way must mind when it reads.
 */
const codeFor = async (core: Core, phone: string): Promise<string> =>
  (await as(core).get(`/local/sms/${phone}`)).data['code']

it('signs in by phone code: once each, never by guessing, not after its time', async () => {
  const { core, printed } = serve()
  const ask = as(core)
  const signIn = (verifyCode: string, phone = ann.phone!) => ask.post('/api/sign-in/phone-code', { phone, verifyCode })

  // In spite of its name, isSignUp is 1 for a phone that has an account and 0 for an unknown one.
  expect(await ask.post('/api/send-code/sign-in', { phone: ann.phone })).toMatchObject({ data: { isSignUp: 1 } })
  const code = await codeFor(core, ann.phone!)
  expect(printed.join()).toContain(code)
  // A guess that can't be right by chance: if the real code is 0000, 1111 is tried instead.
  const wrong = code === '0000' ? '1111' : '0000'
  expect(await signIn(wrong)).toMatchObject({ code: 500, msg: '验证码错误' })
  // The wrong try before didn't use the code up; this right one does, so the same code fails two
  // lines below.
  const { data } = await signIn(code)
  expect(core.whose(data['token'])).toBe(ann.userId)
  expect(await signIn(code)).toMatchObject({ code: 500 })

  await ask.post('/api/send-code/sign-in', { phone: ann.phone })
  // The second code was never tried, so its age alone is what gets it refused after eleven
  // minutes.
  core.setClock(core.now() + 11 * minutes)
  expect(await signIn(await codeFor(core, ann.phone!))).toMatchObject({ code: 500 })
})

it('takes ten wrong codes for a phone, however many codes are asked for, and then one every few hours', async () => {
  const { core } = serve()
  const ask = as(core)
  const send = (phone = ann.phone) => ask.post('/api/send-code/sign-in', { phone })
  // An empty argument stands for the right code, read just before the guess; 'none' stands for a
  // wrong one.
  const guess = async (code = '') =>
    ask.post('/api/sign-in/phone-code', { phone: ann.phone, verifyCode: code || await codeFor(core, ann.phone!) })
  // Each round asks for a new code. A count kept with the code would start again each time, so
  // reaching the limit shows that it belongs to the phone.
  for (let round = 0; round < 10; round++) {
    expect(await send()).toMatchObject({ code: 200 })
    expect(await guess('none')).toMatchObject({ msg: '验证码错误' })
  }
  const spent = { msg: '验证码错误次数过多,请稍后再试' }
  // Once the tries are spent even the right code is refused, and no new one is sent.
  expect([await guess(), await send()]).toMatchObject([spent, spent])
  // Another phone, and what else this one proves, have tries of their own.
  expect(await send(bob.phone)).toMatchObject({ code: 200 })
  expect(await as(core, ann.userId).post('/api/send-code/set-pay-password')).toMatchObject({ code: 200 })
  // These 150 minutes give back a single try. The wrong guess spends it, so the right code after
  // it is refused until another 150 minutes have passed.
  core.setClock(core.now() + 150 * minutes)
  await send()
  expect(await guess('none')).toMatchObject({ msg: '验证码错误' })
  expect(await guess()).toMatchObject(spent)
  core.setClock(core.now() + 150 * minutes)
  await send()
  expect(await guess()).toMatchObject({ code: 200 })
})

it('lets people sign in on a device of theirs while a stranger guesses', async () => {
  const { core } = serve()
  // This row makes the client 'phone' a device of ann's, so her codes there are sent and checked
  // under the use 'sign-in on phone', while the stranger's go by plain 'sign-in'.
  core.db.insert('chatDevice', { clientId: 'phone', userId: ann.userId })
  const [stranger, own] = [as(core), as(core, '', [], 'phone')]
  const { phone } = ann
  await own.post('/api/send-code/sign-in', { phone })
  // Read before the stranger asks for a code too, since the local route can't be told which of the
  // two is wanted.
  const verifyCode = await codeFor(core, phone!)
  await stranger.post('/api/send-code/sign-in', { phone })
  for (let round = 0; round < 10; round++) await stranger.post('/api/sign-in/phone-code', { phone, verifyCode: 'none' })
  // The stranger brings the code made for ann's device and is refused; the same code then works on
  // that device, whose tries are untouched.
  expect(await stranger.post('/api/sign-in/phone-code', { phone, verifyCode })).toMatchObject({ msg: '验证码错误次数过多,请稍后再试' })
  expect(await own.post('/api/sign-in/phone-code', { phone, verifyCode })).toMatchObject({ code: 200 })
  // Nobody else's account opens more easily there.
  for (let round = 0; round < 10; round++) await own.post('/api/send-code/sign-in', { phone: bob.phone })
  // The device isn't bob's, so both clients ask under plain 'sign-in' and share one count: ten
  // wrong codes from the stranger stop the other client as well.
  for (let round = 0; round < 10; round++) await stranger.post('/api/sign-in/phone-code', { phone: bob.phone, verifyCode: 'none' })
  expect(await own.post('/api/send-code/sign-in', { phone: bob.phone })).toMatchObject({ code: 500 })
})

it('signs up an unknown phone, and ends a session with its chat token', async () => {
  const { core } = serve()
  const phone = '13912345678'
  const ask = as(core)
  expect(await ask.post('/api/send-code/sign-in', { phone })).toMatchObject({ data: { isSignUp: 0 } })
  // With an unknown phone the right code creates the account, and the token returned is already
  // that of the new user.
  const { data } = await ask.post('/api/sign-in/phone-code', { phone, verifyCode: await codeFor(core, phone) })
  const userId = core.whose(data['token'])
  const me = as(core, userId)
  expect(await me.get('/api/user/base-info')).toMatchObject({ data: { phone, userId } })
  const chatToken = (await me.get('/api/user/rong-cloud-token')).data as string
  expect(core.whoseChat(chatToken)).toBe(userId)
  // The two kinds of token aren't interchangeable: a chat token opens no session.
  expect(core.whose(chatToken)).toBe('')
  await me.post('/api/user/logout')
  // The chat token is made from the session's token, so signing out ends both.
  expect(core.whoseChat(chatToken)).toBe('')
  expect(await me.get('/api/user/base-info')).toMatchObject({ code: 401 })
})

it('knows outside accounts with a phone, without one, and not at all', async () => {
  const { core } = serve()
  const ask = as(core)
  // The samples come in a fixed order: bound, phoneless, unknown, other. The first three are used
  // here, and accounts[2] further down is the unknown one.
  const accounts = (await ask.get('/local/accounts/weixin')).data as { openId: string; unionId: string }[]
  const [bound, phoneless, unknown] = await Promise.all(accounts.map(async ({ openId, unionId }) =>
    (await ask.post('/api/sign-in/open', { openName: 'wechat', openId, unionId })).data as Record<string, string>))
  expect(core.whose(bound.token)).toBe(ann.userId)
  expect(bound.bindPhone).toBe(1)
  expect(phoneless.bindPhone).toBe(0)
  // Without a user there is no token. The ids come back instead, to be sent again together with a
  // phone and its code.
  expect(unknown).toEqual({ openName: 'wechat', openId: accounts[2].openId, unionId: accounts[2].unionId })
  expect(await ask.post('/api/sign-in/open', { openName: 'wechat', openId: 'made-up' })).toMatchObject({ code: 500 })

  // The phone-less one binds a phone of its own, not somebody else's.
  const me = as(core, core.whose(phoneless.token))
  // Refused before a code goes out, because the number has an account already.
  expect(await me.post('/api/send-code/bind-phone', { phone: bob.phone })).toMatchObject({ code: 500 })
  const phone = '13911112222'
  await me.post('/api/send-code/bind-phone', { phone })
  expect(await me.post('/api/user-update/bind-phone', { phone, verifyCode: await codeFor(core, phone) })).toMatchObject({ code: 200 })
  expect(await me.get('/api/user/account-info')).toMatchObject({ data: { phone, setPayPassword: '0' } })

  // Bound is bound: another number would open the wallet to whoever holds the unlocked phone.
  const other = '13955556666'
  expect(await me.post('/api/send-code/bind-phone', { phone: other })).toMatchObject({ msg: '您已绑定手机号' })
  // The route above won't send this code, so it is made directly. The refusal that follows then
  // comes from the binding route itself, even with the right code in hand.
  sendCode(core, other, 'bind-phone')
  const again = (to: string, verifyCode: string) => me.post('/api/user-update/bind-phone', { phone: to, verifyCode })
  expect(await again(other, await codeFor(core, other))).toMatchObject({ msg: '您已绑定手机号' })
  // Repeating the phone already bound succeeds without a code, because the handler returns before
  // it checks one.
  expect(await again(phone, '')).toMatchObject({ code: 200 })
  expect(await me.get('/api/user/account-info')).toMatchObject({ data: { phone } })

  // The unknown one signs up by phone and is known from then on.
  const fresh = '13933334444'
  await ask.post('/api/send-code/sign-in', { phone: fresh })
  // The ids from the failed sign-in travel along with the phone, which ties the outside account to
  // the new user.
  await ask.post('/api/sign-up/open-phone', { ...unknown, phone: fresh, verifyCode: await codeFor(core, fresh) })
  expect(await ask.post('/api/sign-in/open', unknown)).toMatchObject({ data: { bindPhone: 1 } })
})

it('counts wrong pay passwords down, locks for half an hour, and opens again by a code', async () => {
  const { core } = serve()
  const me = as(core, ann.userId)
  const check = async (password: string) => (await me.get(`/api/pay-password/check-pay-password/${password}`)).data
  // A right password reports the full five tries, which is where the countdown below starts.
  expect(await check('123456')).toEqual({ success: true, count: 5 })
  for (const count of [4, 3]) expect(await check('000000')).toEqual({ success: false, count })
  // Changing it is no way round the count.
  expect(await me.post('/api/pay-password/update', { oldPassword: '000000', password: '111111' }))
    .toMatchObject({ msg: '原支付密码错误,您还可以输入2次' })
  for (const count of [1, 0]) expect(await check('000000')).toEqual({ success: false, count })
  // With no tries left the right password fails too.
  expect(await check('123456')).toEqual({ success: false, count: 0 })
  core.setClock(core.now() + 29 * minutes)
  expect(await check('123456')).toMatchObject({ success: false })

  // A code by phone ends the lock early, in this order: send the code, check it, then create the
  // password. Creating it without the check is refused.
  expect(await me.post('/api/pay-password/create', { password: '654321' })).toMatchObject({ msg: '请先验证手机号' })
  await me.post('/api/send-code/set-pay-password')
  await me.post('/api/check-code/set-pay-password', { verifyCode: await codeFor(core, ann.phone!) })
  // Five digits are refused without using up the proof of the phone, so the next call with six
  // still succeeds.
  expect(await me.post('/api/pay-password/create', { password: '65432' })).toMatchObject({ code: 500 })
  expect(await me.post('/api/pay-password/create', { password: '654321' })).toMatchObject({ code: 200 })
  expect(await check('654321')).toEqual({ success: true, count: 5 })

  for (let round = 0; round < 5; round++) await check('000000')
  // The second lock ends by time alone, with no code: 29 minutes were too few above, 31 are
  // enough.
  core.setClock(core.now() + 31 * minutes)
  expect(await check('654321')).toMatchObject({ success: true })
})

it('lets a first pay password follow a fresh proof of the phone only', async () => {
  const { core } = serve()
  const create = (me: ReturnType<typeof as>) => me.post('/api/pay-password/create', { password: '654321' })
  const refused = { msg: '请先验证手机号' }
  // The local route signs up without a code, so these people have a phone but haven't proved it
  // yet.
  const signUp = async (phone: string) => as(core, (await as(core).post('/local/sign-in', { phone })).data['userId'])

  const phone = '13912345678'
  const me = await signUp(phone)
  expect(await create(me)).toMatchObject(refused)
  await me.post('/api/send-code/set-pay-password')
  await me.post('/api/check-code/set-pay-password', { verifyCode: await codeFor(core, phone) })
  expect(await create(me)).toMatchObject({ code: 200 })
  // One proof is good for one password; a second needs a new code.
  expect(await create(me)).toMatchObject(refused)

  const bind = async (own: string) => {
    // Made without a phone, so that the binding which follows is what proves it.
    const newcomer = as(core, createUser(core, {}).userId)
    await newcomer.post('/api/send-code/bind-phone', { phone: own })
    await newcomer.post('/api/user-update/bind-phone', { phone: own, verifyCode: await codeFor(core, own) })
    return newcomer
  }
  expect(await create(await bind('13911112222'))).toMatchObject({ code: 200 })
  const slow = await bind('13933334444')
  // The proof has an age limit as well: eleven minutes after binding it no longer counts.
  core.setClock(core.now() + 11 * minutes)
  expect(await create(slow)).toMatchObject(refused)
})

it('shows a person to others without their phone, real name or whereabouts', async () => {
  const { core } = serve()
  const { data } = await as(core).get(`/api/home-page/user/${ann.userId}`)
  expect(data).toMatchObject({ nickname: ann.nickname, follow: 0 })
  // Whoever adds a field here shows it to strangers.
  expect(Object.keys(data).sort()).toEqual([
    'address', 'age', 'avatar', 'constellation', 'cover', 'describe', 'describeHtml', 'distance', 'fansNum', 'follow',
    'followNum', 'marriageDesc', 'nickname', 'occupation', 'online', 'professionName', 'regionName', 'school', 'sex',
    'sexDesc', 'tag', 'textIntroduce', 'userId',
  ])
  expect(data['address']).toBe('浙江省/杭州市/西湖区')
  // The owner's own record does hold what the list above leaves out, such as phone and birthday.
  const own = (await as(core, ann.userId).get('/api/user/base-info')).data
  expect(own).toMatchObject({ phone: ann.phone, birthday: ann.birthday, professionId: ann.professionId, tag: ann.tag })

  const me = as(core, bob.userId)
  // The value itself isn't looked into, only compared: following changes it, and following again,
  // which undoes it, brings the first value back.
  const relation = async () => (await me.get(`/api/user/check-relationship/${ann.userId}`)).data
  const before = await relation()
  core.setClock(core.now() + 10 * minutes)
  const online = async (userId: string) => (await as(core).get(`/api/home-page/user/${userId}`)).data['online']
  // Asked only so that bob has been active just now; ann has sent nothing for ten minutes and
  // shows as offline.
  await relation()
  expect([await online(ann.userId), await online(bob.userId)]).toEqual([0, 1])
  await me.post('/api/user/follow', { id: ann.userId })
  expect(await relation()).not.toBe(before)
  await me.post('/api/user/follow', { id: ann.userId })
  expect(await relation()).toBe(before)
  expect(await me.post('/api/user-update/sex', { sex: 'female' })).toMatchObject({ msg: '不可再次修改' })
})
