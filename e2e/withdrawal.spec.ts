/*
 * Moves money out of a wallet and turns two other balances into cash, then holds the amounts on
 * the pages against the server's own record of the wallet. The withdrawal passes through the
 * choice of an account, the password and a review, and ends with a failed payment that must undo
 * it. It depends on the server's clock, which is therefore set before the page opens.
 */
import { codeOn, expect, test } from './fixtures'
import { loseAnswer } from './seats'

interface Wallet {
  cashMoney: string
  cashFreeze: string
}

/** Withdrawals are taken on Tuesdays, by the server's clock in Shanghai. */
const nextTuesday = () => {
  const day = new Date()
  // Tuesday is day 2, so 9 minus today's number, modulo 7, is the way there. From a Friday (5)
  // that is 4 days; on a Tuesday it is 7 % 7 = 0, and `|| 7` makes it a full week, so the result
  // is never today.
  day.setUTCDate(day.getUTCDate() + ((9 - day.getUTCDay()) % 7 || 7))
  // 3:00 UTC is 11:00 in Shanghai, so it is Tuesday in both. `setUTCHours` returns the
  // milliseconds that the server's clock is given.
  return day.setUTCHours(3, 0, 0, 0)
}

test('money goes to the account that was picked, also after a reload and a wrong password, and comes back when it is refused', async ({
  server,
  context,
  page,
}) => {
  const phone = '13800000005'
  const { userId } = await server.signIn(context, phone)
  await server.post('/local/clock', { now: nextTuesday() })
  // Kept as the exact string, to be compared with the balance once the withdrawal has failed.
  const { cashMoney } = await server.get<Wallet>(`/local/wallet/${userId}`)
  await page.goto('/pages/user/wallet/index')
  const withdraw = page.getByRole('button', { name: '提现', exact: true })
  // Whoever has no pay password yet gets one first.
  await page.route('**/api/user/account-info', async (route) => {
    const response = await route.fetch()
    const answer = (await response.json()) as { data: object }
    await route.fulfill({ response, json: { ...answer, data: { ...answer.data, setPayPassword: '0' } } })
  }, { times: 1 })
  await withdraw.click()
  await expect(page).toHaveURL(/setPay\/verify/)
  await page.goBack()
  // The changed answer was given just once. This tap gets the real one and goes on to the
  // withdrawal.
  await withdraw.click()
  await page.getByRole('button', { name: /pay5@/ }).click()
  await page.getByRole('button', { name: '添加收款账户' }).click()
  await page.getByLabel('收款账户').fill('second@velmora.example')
  await page.getByRole('button', { name: '获取验证码' }).click()
  await expect(page.getByText('发送成功')).toBeVisible()
  await page.getByLabel('短信验证').fill(await codeOn(page))
  await page.getByRole('button', { name: '确认添加' }).click()
  await page.getByRole('button', { name: /second@/ }).click()
  await expect(page).toHaveURL(/withDraw\/index/)
  await page.reload()

  await page.getByRole('textbox', { name: '请输入提现金额' }).fill('20')
  await page.getByRole('button', { name: '确认申请' }).click()
  await expect(page.getByText('2.00 (0.006)')).toBeVisible()
  const password = page.getByRole('textbox', { name: '支付密码' })
  await password.fill('000000')
  await page.getByRole('button', { name: '重新输入' }).click()
  // Set up after the wrong password has been dealt with, so it is the accepted request whose
  // answer gets lost. The 20.00 frozen below shows that it was taken, and taken once.
  await loseAnswer(page, '**/api/asset/withdraw')
  await password.fill('123456')
  await page.getByRole('button', { name: '查看详情' }).click()
  await expect(page.getByText('申请已提交,等待人工审核')).toBeVisible()
  await expect(page.getByText('second@velmora.example', { exact: true }).filter({ visible: true })).toBeVisible()
  expect(await server.get(`/local/wallet/${userId}`)).toMatchObject({ cashFreeze: '20.00' })

  const review = page.getByRole('form', { name: '本地审核' })
  await review.getByRole('button', { name: '通过' }).click()
  await expect(page.getByText('申请已通过')).toBeVisible()
  // The first tap brings up the field for the reason, the second one below sends it.
  await review.getByRole('button', { name: '打款失败' }).click()
  await review.getByLabel('原因').fill('账户已注销')
  await review.getByRole('button', { name: '打款失败' }).click()
  await expect(page.getByText('账户已注销')).toBeVisible()
  // The whole 20.00 is back in the balance, with no fee kept, and nothing is frozen any more.
  expect(await server.get(`/local/wallet/${userId}`)).toMatchObject({ cashMoney, cashFreeze: '0.00' })
})

test('Pelbo and commission become cash, to the cent that was shown', async ({ server, context, page }) => {
  const { userId } = await server.signIn(context, '13800000002')
  const cash = async () => Number((await server.get<Wallet>(`/local/wallet/${userId}`)).cashMoney)
  const before = await cash()
  await page.goto('/pages/user/pelbo/index')
  await page.getByRole('button', { name: '兑换现金' }).click()
  const pelbo = page.getByRole('textbox', { name: '请输入Pelbo数量' })
  // One hundredth more than there is: the 233.11 left at the end and the 100.19 exchanged make
  // 333.30.
  await pelbo.fill('333.31')
  await page.getByRole('button', { name: '确认兑换现金' }).click()
  await expect(page.getByText('您输入Pelbo数量超过现有数量')).toBeVisible()
  await pelbo.fill('100.19')
  // Ten Pelbo make one yuan, and 100.19 / 10 = 10.019 is cut to 10.01, not rounded up to 10.02.
  // The same 10.01 has to arrive in the wallet.
  await expect(page.getByText('Pelbo折合约:10.01元')).toBeVisible()
  await page.getByRole('button', { name: '确认兑换现金' }).click()
  await expect(page.getByText('Pelbo 233.11')).toBeVisible()
  expect(await cash()).toBeCloseTo(before + 10.01, 5)

  await page.goto('/pages/user/commission/toCash')
  await page.getByRole('button', { name: '全部划入' }).click()
  const commission = Number(await page.getByRole('textbox', { name: '请输入佣金金额' }).inputValue())
  // The amount is whatever the page filled in. Were it zero, the transfer would prove nothing and
  // the checks below would still hold.
  expect(commission).toBeGreaterThan(0)
  await page.getByRole('button', { name: '确认划转' }).click()
  await expect(page.getByText('佣金 0.00')).toBeVisible()
  expect(await cash()).toBeCloseTo(before + 10.01 + commission, 5)
  await page.getByRole('button', { name: '佣金明细' }).click()
  await expect(page.getByText(`-${commission.toFixed(2)}`)).toBeVisible()
})
