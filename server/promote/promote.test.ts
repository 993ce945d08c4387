/*
 * Tests invitation rewards, the handling of card groups and buying cards with Pelbo, all through
 * the API on the seeded demo world. The people and card ids come from the seeds, so changes there
 * shift the numbers expected here. Where seeded figures already exist, the tests compare the rise
 * and not the total.
 */
import { expect, it } from 'vitest'
import { people } from '../user/people'
import { as, serve } from '../testing'

/**
 * These are the ids that the seed of promote gives the second person's groups: 3 free cards, 2 at
 * 69.00, and a group with none left.
 */
const [gift, forSale, empty] = [1, 3, 5].map((last) => `400000000000000000${last}`)
const info = async (who: ReturnType<typeof as>) =>
  (await who.get('/api/promote/user/info')).data as Record<'pelboMoney' | 'pelboTotal' | 'clickNum' | 'registerNum', unknown>

it('rewards an invitation once the new account has a phone, and only a new one', async () => {
  const { core } = serve()
  const inviter = as(core, people[0].userId)
  const { inviteCode } = (await inviter.get('/api/user/base-info')).data as { inviteCode: string }
  // The first person has rewards and clicks from the seed, so only what is added to these counts.
  const before = await info(inviter)
  // The count is the total since before, not since the last call; each reward is 10 Pelbo.
  const expectRewards = async (count: number) => {
    const { registerNum, pelboTotal, pelboMoney } = await info(inviter)
    expect(Number(registerNum) - Number(before.registerNum)).toBe(count)
    expect(Number(pelboTotal) - Number(before.pelboTotal)).toBe(count * 10)
    expect(Number(pelboMoney) - Number(before.pelboMoney)).toBe(count * 10)
  }
  // A client without a user, as somebody who hasn't signed in.
  const stranger = as(core)
  const codeFor = async (phone: string) => ((await stranger.get(`/local/sms/${phone}`)).data as { code: string }).code
  const byPhone = async (phone: string) => {
    await stranger.post('/api/send-code/sign-in', { phone })
    expect(await stranger.post('/api/sign-in/phone-code', { phone, verifyCode: await codeFor(phone), inviteCode }))
      .toMatchObject({ code: 200 })
  }

  await byPhone('13900000001')
  await expectRewards(1)
  core.setClock(core.now() + 120_000)
  // This phone has its account since the first sign-in, so the invite code sent along brings
  // nothing more.
  await byPhone('13900000001')
  await byPhone('13800000009')
  await expectRewards(1)

  // Signing in this way creates an account without a phone, so the reward has to wait until one is
  // bound.
  const sent = { authCode: 'wechat-open-unknown', appId: 'localwechatapp', inviteCode }
  const { token } = (await stranger.post('/api/sign-in/wxweb', sent)).data as { token: string }
  await expectRewards(1)
  const guest = as(core, core.whose(token))
  await guest.post('/api/send-code/bind-phone', { phone: '13900000002' })
  const binding = { phone: '13900000002', verifyCode: await codeFor('13900000002') }
  // Sending the same binding twice succeeds both times but must pay only once.
  for (let sending = 0; sending < 2; sending++) {
    expect(await guest.post('/api/user-update/bind-phone', binding)).toMatchObject({ code: 200 })
  }
  await expectRewards(2)

  const click = (who: typeof guest, code = inviteCode) => who.post('/api/promote/user/click', { inviteCode: code })
  expect(await click(stranger)).toMatchObject({ data: { nickname: people[0].nickname } })
  // The inviter's own visit isn't counted, so the two clicks raise the number by 1.
  await click(inviter)
  expect(Number((await info(inviter)).clickNum) - Number(before.clickNum)).toBe(1)
  expect(await click(stranger, '')).toMatchObject({ code: 404 })
})

it('lets holders price, split and delete their own cards, while a shared link keeps its group', async () => {
  const { core } = serve()
  const holder = as(core, people[1].userId)
  const post = (path: string, body: object, who = holder) => who.post(`/api/promote/zorvi-card/${path}`, body)
  const groups = async () => ((await post('list', { pageNum: 1, pageSize: 10 })).data as { list: object[] }).list

  expect(await post('update-price', { cardId: forSale, price: 12.5 })).toMatchObject({ code: 200 })
  // 100000 yuan is just above the limit of 99999.99; the others are no valid price.
  for (const price of [-5, '', 100_000, 'x']) {
    expect(await post('update-price', { cardId: forSale, price })).toMatchObject({ code: 500 })
  }
  // Two of the three gift cards go to a new group, which leaves 1 under the shared id.
  expect(await post('split', { cardId: gift, splitQuantity: 2 })).toMatchObject({ code: 200 })
  // With one card left, 2 is too many; the others aren't whole numbers of at least 1.
  for (const splitQuantity of [0, -1, 1.5, 2]) {
    expect(await post('split', { cardId: gift, splitQuantity })).toMatchObject({ code: 500 })
  }
  // Splitting off everything is accepted but changes nothing, so the list below has no fourth
  // group.
  expect(await post('split', { cardId: gift, splitQuantity: 1 })).toMatchObject({ code: 200 })
  expect(await post('delete', { id: gift })).toMatchObject({ code: 500 })
  expect(await post('delete', { id: empty })).toMatchObject({ code: 200 })
  // Newest first: the group split off has a new id and leads, while the gift group, seeded first,
  // comes last under its old id.
  expect(await groups()).toEqual([
    { cardId: expect.any(String), price: '0.00', remainQuantity: 2 },
    { cardId: forSale, price: '12.50', remainQuantity: 2 },
    { cardId: gift, price: '0.00', remainQuantity: 1 },
  ])

  const other = as(core, people[2].userId)
  // Somebody else's group is answered as missing, not as forbidden.
  expect(await post('update-price', { cardId: forSale, price: 0 }, other)).toMatchObject({ code: 404 })
  expect(await post('split', { cardId: forSale, splitQuantity: 1 }, other)).toMatchObject({ code: 404 })
})

it('takes the Pelbo price of every card', async () => {
  const { core } = serve()
  const stranger = as(core, people[3].userId)
  const me = as(core, people[6].userId)
  const buy = (pelboAmount: unknown, quantity: unknown) =>
    me.post('/api/promote/zorvi-card/buy-only-pelbo', { pelboAmount, quantity })
  for (const [path, body] of [['-only-pelbo', { pelboAmount: '690' }], ['', { pelboAmount: '690', cashAmount: 0 }]] as const) {
    expect(await stranger.post(`/api/promote/zorvi-card/buy${path}`, { ...body, quantity: '1' }))
      .toMatchObject({ msg: '激活Zorvi会员后才可购买Zorvi卡' })
  }
  // The price that the buyer saw is compared before the balance is touched, so this fails on the
  // price although 100 cards would be too dear as well.
  expect(await buy('1', '100')).toMatchObject({ msg: '价格已更新' })
  // The seed leaves this person 1200.00 Pelbo: two cards cost 1380, one costs 690 and leaves the
  // 510.00 below.
  expect(await buy('690', '2')).toMatchObject({ msg: '余额不足' })
  expect(await buy('690', '1')).toMatchObject({ code: 200 })
  expect(await info(me)).toMatchObject({ pelboMoney: '510.00' })
  expect(await me.get('/api/promote/juzhu/info')).toMatchObject({ data: { remainQuantity: 1 } })
})
