/*
 * Plays purchases, recharges and password changes through the browser and compares what the page
 * says with what the server has booked. The usual path signs in, opens the gallery's pay section,
 * picks a purchase and a way of paying, then ends either with the wallet's password or with a
 * button of the outside cashier. The helpers wallet and paid read the server's side afterwards, so
 * a success notice alone proves nothing. Later tests delay, abort or replace single requests, most
 * of all the lookup at request/settle, to see that no payment is made twice, forgotten or credited
 * to the wrong purchase. Routes must be in place before the tap that sends the request.
 */
import type { Locator, Page, Route } from '@playwright/test'
import { codeOn, expect, keep, signIn, test, type LocalServer } from './fixtures'
import { button, loseAnswer } from './seats'

/**
 * Amounts are strings with two decimals, and money going out carries a minus, as in -50.00. Tests
 * compare them as text, so no rounding comes in. The comment is what ties a flow to a purchase.
 */
interface Wallet {
  cashMoney: string
  flows: { assetType: string; amount: string; comment: string }[]
}

const gallery = '/pages/gallery/index?part=pay'
/**
 * Stays inside the pay section and asks for the whole name, so a longer label that contains it is
 * not pressed.
 */
const open = (page: Page, name: string) =>
  page.locator('[data-section=pay]').getByRole('button', { name, exact: true }).click()
const payButton = (page: Page) => page.getByRole('button', { name: '去支付' })
const password = (page: Page) => page.getByRole('textbox', { name: '支付密码' })
/**
 * The outcome is the label of a button in the dialog, such as 确认付款 or 取消支付.
 */
const cashier = (page: Page, outcome: string) => page.getByRole('dialog').getByRole('button', { name: outcome }).click()

/**
 * Asks the server anew on each call, so a result kept from earlier can serve as the state before a
 * payment.
 */
const wallet = (server: LocalServer, userId: string) => server.get<Wallet>(`/local/wallet/${userId}`)
/** What was paid for something, by the server's own books. */
const paid = async (server: LocalServer, userId: string, comment: string) =>
  (await wallet(server, userId)).flows.filter((flow) => flow.comment === comment).map(({ amount }) => amount)

/** A late payment arrives when the test says so, however slow the machine is. */
const payLate = async (server: LocalServer, page: Page) => {
  // Both shifts count from the present time, not from each other. Called at 12:00, the first sets
  // the server to 11:00, and the returned function later sets it to about 13:00.
  const shift = (minutes: number) => server.post('/local/clock', { now: Date.now() + minutes * 60_000 })
  // The cashier's request must be answered before the clock moves, or the payment would be put off
  // by the shifted time. The listener is set up before the tap for the same reason as any wait:
  // the answer may be quick.
  const answered = page.waitForResponse((response) => response.request().method() === 'POST' && response.url().includes('/local/cashier/'))
  await cashier(page, '稍后到账')
  await answered
  // With the clock an hour back, time spent by the test does not bring the payment any closer to
  // arriving.
  await shift(-60)
  // The payment stays open until the caller runs this function.
  return () => shift(60)
}

/**
 * An ordinary click would wait for the button to be enabled and uncovered. These taps are meant
 * for moments when it is neither.
 */
const tapAnyway = (button: Locator) => button.dispatchEvent('click')

test('the wallet pays after the right password, and what was shown', async ({ server, context, page }) => {
  const { userId } = await server.signIn(context, '13800000005')
  await page.goto(gallery)
  await open(page, '加入社群')
  await page.getByRole('radio', { name: '季费' }).click()
  await expect(page.getByText('待支付 50.00 元')).toBeVisible()
  // The second falls on what the first has opened.
  await payButton(page).dblclick({ delay: 60 })

  await password(page).fill('111111')
  await page.getByRole('button', { name: '重新输入' }).click()
  // A wrong password must leave no flow behind, and the field is emptied for the next try.
  expect(await paid(server, userId, '加入社群')).toEqual([])
  await expect(password(page)).toHaveValue('')
  // No button follows: the sixth digit sends the password by itself.
  await password(page).fill('123456')
  await expect(page.getByText('加入成功')).toBeVisible()
  // One flow in spite of the double click, and for the 50.00 that was shown.
  expect(await paid(server, userId, '加入社群')).toEqual(['-50.00'])
})

test('five wrong passwords lock the wallet, also for the right one', async ({ server, context, page }) => {
  const { userId } = await server.signIn(context, '13800000005')
  await page.goto(gallery)
  await open(page, '加入社群')
  await payButton(page).click()
  // Four wrong tries count down from 4 to 1. The fifth stands outside the loop because it brings
  // another message and no way to enter the password again.
  for (const left of ['您还可以输入4次', '您还可以输入3次', '您还可以输入2次', '您还可以输入1次']) {
    await password(page).fill('000000')
    await expect(page.getByRole('alertdialog')).toContainText(left)
    await page.getByRole('button', { name: '重新输入' }).click()
  }
  await password(page).fill('000000')
  await expect(page.getByRole('alertdialog')).toContainText('支付密码错误已达5次')
  // More than one button may carry this name, and Playwright refuses to act on several matches.
  // The last in document order is taken.
  await page.getByRole('button', { name: '返回' }).last().click()
  await expect(password(page)).toBeHidden()

  await open(page, '加入社群')
  await payButton(page).click()
  // This is the right password. It gets the same refusal as the wrong ones, so the lock holds
  // across a newly opened sheet.
  await password(page).fill('123456')
  await expect(page.getByRole('alertdialog')).toContainText('支付密码错误已达5次')
  expect(await paid(server, userId, '加入社群')).toEqual([])
})

test('an outside payment counts only once it is paid, however it ends', async ({ server, context, page }) => {
  const { userId } = await server.signIn(context, '13800000005')
  const before = await wallet(server, userId)
  await page.goto(gallery)
  for (const outcome of ['付款失败', '取消支付']) {
    await open(page, '激活会员')
    await page.getByRole('radio', { name: '支付宝' }).click()
    await expect(page.getByText('待支付 65.67 元')).toBeVisible()
    await payButton(page).click()
    await cashier(page, outcome)
    await expect(page.getByText('支付失败')).toBeVisible()
    // The whole wallet is compared, so neither the balance nor the list of flows may have changed.
    expect(await wallet(server, userId)).toEqual(before)
  }
  await open(page, '激活会员')
  // No way of paying is picked here: the sheet is expected to keep 支付宝 from the last round.
  await payButton(page).click()
  await expect(page.getByRole('dialog', { name: '支付宝' })).toContainText('65.67')
  await cashier(page, '确认付款')
  await expect(page.getByText('激活成功')).toBeVisible()
  expect(await paid(server, userId, '激活Zorvi会员')).toEqual(['-333.30'])
  // The purchase is booked as a flow, but the money came from outside, so the cash balance stays
  // as it was.
  expect((await wallet(server, userId)).cashMoney).toBe(before.cashMoney)
})

test('until a payment has ended no second one is sent, though the sheet is opened again', async ({
  server,
  context,
  page,
}) => {
  const { userId } = await server.signIn(context, '13800000002')
  const sent: string[] = []
  // Each purchase is noted and then held for 800 ms, which leaves time to open the sheet again
  // while the request is under way.
  await page.route('**/api/promote/zorvi-card/buy', async (route) => {
    sent.push(route.request().postData() ?? '')
    await new Promise((resolve) => setTimeout(resolve, 800))
    await route.continue()
  })
  await page.goto(gallery)
  // Opens the sheet again, expects its button to be disabled and labelled as paying, presses it
  // regardless and closes the sheet.
  const reopen = async () => {
    const sheet = page.locator('[data-section=pay]').getByRole('button', { name: '购买3张Zorvi卡' })
    await tapAnyway(sheet)
    const button = page.getByRole('button', { name: '正在支付…' })
    await expect(button).toBeDisabled()
    await tapAnyway(button)
    await tapAnyway(page.getByRole('button', { name: '关闭' }))
  }

  await open(page, '购买3张Zorvi卡')
  await page.getByRole('radio', { name: '微信' }).click()
  await payButton(page).dblclick()
  // The first reopening follows straight after the double click, with the request delayed. The
  // second comes when the cashier has put the payment off. Both must find it still running.
  await reopen()
  const arrive = await payLate(server, page)
  await reopen()
  await arrive()
  await expect(page.getByText('购买成功')).toBeVisible()
  // Two clicks and two forced taps may send one request between them.
  expect(sent).toHaveLength(1)
  expect(await paid(server, userId, '购买Zorvi卡')).toEqual(['-333.30'])
})

test('a shared card with a price is paid by its receiver', async ({ server, context, page }) => {
  const { userId } = await server.signIn(context, '13800000005')
  await page.goto(gallery)
  await open(page, '用完的卡')
  await page.getByRole('button', { name: '免费激活' }).click()
  await expect(page.getByRole('alertdialog')).toContainText('没有多余的Zorvi卡啦')
  await page.getByRole('button', { name: '确定' }).click()
  // The alert has to be gone first, or the click in the corner could land on it instead of
  // dismissing the card beneath.
  await expect(page.getByRole('alertdialog')).toHaveCount(0)
  await page.mouse.click(10, 10)
  await open(page, '付费的卡')
  await page.getByRole('button', { name: '立即支付激活' }).click()
  await expect(page.getByText('待支付 69.00 元')).toBeVisible()
  await payButton(page).click()
  await password(page).fill('123456')
  await expect(page.getByRole('heading', { name: '激活成功' })).toBeVisible()
  expect(await paid(server, userId, '激活Zorvi卡')).toEqual(['-69.00'])
})

test('somebody without money, phone or pay password gets them one after the other, and pays', async ({
  server,
  context,
  page,
}) => {
  await keep(context, { agreement: true })
  await page.goto('/pages/login/index?code=wechat-open-unknown')
  await page.waitForURL('**/pages/index/index*')
  // This person came in through the login page and not through signIn, which would have returned
  // the id, so it is read from what the app stored.
  const userId = await page.evaluate(() => JSON.parse(localStorage.getItem('velmora:userInfo')!).userId as string)
  const phone = '13900000001'

  await page.goto(gallery)
  await open(page, '加入社群')
  await payButton(page).click()
  await page.getByRole('button', { name: '去充值' }).click()
  // Below the minimum of 10, so the recharge is refused. The button's label follows the amount
  // typed, which is why it is looked up by ￥5.00 and later by ￥20.00.
  await page.getByPlaceholder('自定义输入金额').fill('5')
  await page.getByRole('button', { name: '确认充值 ￥5.00' }).click()
  await expect(page.getByText('充值最小10元')).toBeVisible()
  await page.getByPlaceholder('自定义输入金额').fill('20')
  await page.getByRole('button', { name: '确认充值 ￥20.00' }).click()
  await cashier(page, '确认付款')
  await expect(page.getByText('充值成功')).toBeVisible()
  expect((await wallet(server, userId)).cashMoney).toBe('20.00')

  // The sheet has waited.
  await expect(page.getByRole('radio', { name: '钱包余额' })).toContainText('20.00')
  // Now that there is money, the same button leads on to binding a phone and then to setting a pay
  // password.
  await payButton(page).click()
  // Dropping the first digit leaves ten, which is refused before any code is sent.
  await page.getByPlaceholder('请输入手机号码').fill(phone.slice(1))
  await page.getByRole('button', { name: '下一步' }).click()
  await expect(page.getByText('手机号输入错误')).toBeVisible()
  await page.getByPlaceholder('请输入手机号码').fill(phone)
  await page.getByRole('button', { name: '下一步' }).click()
  await expect(page.getByRole('button', { name: /再次发送/ })).toBeDisabled()
  await page.getByRole('textbox', { name: '验证码' }).fill(await codeOn(page))
  await expect(page.getByText('绑定成功')).toBeVisible()
  // Typed key by key, so that the field can drop the letters as they come. What remains is 246802,
  // the password used for paying below.
  await page.getByPlaceholder('请输入6位支付密码').pressSequentially('24x68x02')
  await page.getByRole('button', { name: '下一步' }).click()
  await expect(page.getByText('设置成功')).toBeVisible()

  await payButton(page).click()
  await password(page).fill('246802')
  await expect(page.getByText('加入成功')).toBeVisible()
  // The 20.00 recharged less the 20.00 for joining; the refused 5 has added nothing.
  expect((await wallet(server, userId)).cashMoney).toBe('0.00')
})

test('a forgotten pay password is replaced after a code', async ({ server, context, page }) => {
  const phone = '13800000005'
  await server.signIn(context, phone)
  await page.goto(gallery)
  await open(page, '支付密码')
  // A wrong password comes first because its dialog is the one that offers 忘记密码.
  await password(page).fill('000000')
  await page.getByRole('button', { name: '忘记密码' }).click()
  // The name is matched as a substring, so a countdown at 59 or at 52 will do and the check does
  // not hang on the exact second.
  await expect(page.getByRole('button', { name: '再次发送（5' })).toBeDisabled()
  await page.getByRole('textbox', { name: '验证码' }).fill(await codeOn(page))
  // Five digits, one short, must be refused without using up the code, which is not entered a
  // second time.
  await page.getByPlaceholder('请输入6位支付密码').fill('97531')
  await page.getByRole('button', { name: '下一步' }).click()
  await expect(page.getByText('请填写支付密码')).toBeVisible()
  await page.getByPlaceholder('请输入6位支付密码').fill('975310')
  await page.getByRole('button', { name: '下一步' }).click()
  await expect(page.getByText('设置成功')).toBeVisible()
  await open(page, '支付密码')
  await password(page).fill('975310')
  // The new password is proved by using it: the section's output reports the success.
  await expect(page.locator('[data-section=pay] output')).toHaveText('setPayOk')
})

test('a reload or another window never makes a payment forgotten', async ({ server, context, page }) => {
  const { userId } = await server.signIn(context, '13800000002')
  await page.goto(gallery)
  const buy = async () => {
    await open(page, '购买3张Zorvi卡')
    await page.getByRole('radio', { name: '微信' }).click()
    await payButton(page).click()
  }
  await buy()
  // A page of the same context shares storage with the first, as a second window of the same
  // browser does.
  const other = await context.newPage()
  await other.goto(gallery)
  await open(other, '加入社群')
  await payButton(other).click()
  await expect(other.getByText('另一个窗口正在支付')).toBeVisible()

  const arrive = await payLate(server, page)
  // The reload wipes the page's memory, so the running payment has to be known from something that
  // outlasts it.
  await page.reload()
  await open(page, '购买3张Zorvi卡')
  await expect(page.getByRole('button', { name: '正在支付…' })).toBeDisabled()
  // Nothing is pressed after this. The page has to notice by itself that the payment has arrived.
  await arrive()
  await expect(page.getByText('上一笔支付已完成')).toBeVisible()
  expect(await paid(server, userId, '购买Zorvi卡')).toEqual(['-333.30'])

  // What nobody has confirmed yet is called off.
  await page.reload()
  await buy()
  // The reload below must come after the cashier has opened, or there would be no unconfirmed
  // payment to call off.
  await expect(page.getByRole('dialog', { name: '微信支付' })).toBeVisible()
  await page.reload()
  // This works only if the pay button is free again. Were the old payment still held as running,
  // the click inside would find no 去支付.
  await buy()
  await cashier(page, '取消支付')
  await expect(page.getByText('支付失败')).toBeVisible()
})

test('going back ends a payment that is not confirmed, and leaves the way free for the next', async ({
  server,
  context,
  page,
}) => {
  await server.signIn(context, '13800000005')
  await page.goto('/pages/index/index')
  // Goes through the app's own navigation, so that going back returns within the app. With void,
  // evaluate does not wait for what navigateTo returns.
  const enter = () => page.evaluate((route) => void window.velmora.go.navigateTo(route), gallery)
  await enter()
  await open(page, '激活会员')
  await page.getByRole('radio', { name: '支付宝' }).click()
  await payButton(page).click()
  await expect(page.getByRole('dialog', { name: '支付宝' })).toBeVisible()
  // The first step back closes the payment and stays on the gallery, as the address shows. Leaving
  // the page takes another one.
  await page.goBack()
  await expect(page.getByText('支付失败')).toBeVisible()
  await expect(page).toHaveURL(/gallery/)

  // The page is left while the wallet is being asked.
  let answer = () => {}
  // Holds one request until answer is called. With times set to 1, the wallet request of the later
  // payment passes freely.
  await page.route('**/api/user/account-info', async (route) => {
    await new Promise<void>((resolve) => (answer = resolve))
    await route.continue()
  }, { times: 1 })
  await open(page, '加入社群')
  const asked = page.waitForRequest('**/api/user/account-info')
  await payButton(page).click()
  // Going back before the request is out would test something else, namely leaving before the
  // wallet was asked.
  await asked
  await page.goBack()
  await expect(page).toHaveURL(/index\/index/)
  // The late answer belongs to a sheet that is gone. It may neither open anything nor block the
  // payment that follows.
  answer()
  await enter()
  await open(page, '加入社群')
  await payButton(page).click()
  await expect(password(page)).toBeVisible()
})

test('a recharge that is left while it is prepared opens no cashier, and the next one does', async ({ server, context, page }) => {
  await server.signIn(context, '13800000005')
  await page.goto('/pages/index/index')
  const recharge = async (amount: string) => {
    await page.evaluate(() => void window.velmora.go.navigateTo('/pages/user/wallet/recharge/index'))
    await page.getByPlaceholder('自定义输入金额').fill(amount)
    await page.getByRole('button', { name: /确认充值/ }).click()
  }
  // The promise's own resolve serves as the handler, so held yields the route itself and the
  // request stays pending until someone continues it.
  const held = new Promise<Route>((resolve) => void page.route('**/api/**/recharge*', resolve, { times: 1 }))
  await recharge('20')
  const route = await held
  await page.goBack()
  await expect(page).toHaveURL(/index\/index/)
  // The wait comes first in the list and is therefore listening before the request goes on.
  // Comparing with the held request keeps other traffic from ending it.
  await Promise.all([page.waitForEvent('requestfinished', (request) => request === route.request()), route.continue()])
  await recharge('30')
  // The dialog must be that of the second recharge; a late one for 20 would show the wrong amount.
  await expect(page.getByRole('dialog')).toContainText('30.00')
})

/**
 * The wallet is picked each time because the sheet may still hold another choice. It returns once
 * the password is typed, and callers wait for the outcome themselves.
 */
const pay = async (page: Page, what: string) => {
  await open(page, what)
  await page.getByRole('radio', { name: '钱包余额' }).click()
  await payButton(page).click()
  await password(page).fill('123456')
}

/** Nobody can be asked how a transfer ended. */
const loseSettling = (page: Page, answer = (route: Route) => route.abort()) =>
  page.route('**/api/request/settle', answer, { times: 2 })

test('a payment whose answer got lost is looked up: done, it counts, and the next one is another', async ({ server, context, page }) => {
  const { userId } = await server.signIn(context, '13800000003')
  const renewals = () => paid(server, userId, '社群会员')
  await page.goto(gallery)
  await loseAnswer(page, '**/api/community/renew')
  await pay(page, '续费社群')
  // The answer to the renewal was lost, but the lookup still works here, so the page can report
  // success without paying again.
  await expect(page.getByText('续费成功')).toBeVisible()
  expect(await renewals()).toHaveLength(1)

  await loseAnswer(page, '**/api/community/renew')
  // Now the lookup fails as well, and the page has to say that it does not know.
  await loseSettling(page)
  await pay(page, '续费社群')
  await expect(page.getByRole('alertdialog')).toContainText('支付结果未知')
  await page.getByRole('button', { name: '查看钱包' }).click()
  await expect(page).toHaveURL(/wallet/)
  await page.goBack()
  // No other way of paying begins before.
  await open(page, '续费社群')
  await page.getByRole('radio', { name: '微信' }).click()
  await payButton(page).click()
  await expect(page.getByRole('alertdialog')).toContainText('上一笔支付已成功')
  await button(page, '知道了').click()
  // One from the first renewal and one just found by the lookup. The attempt with 微信 was stopped
  // and has added none.
  expect(await renewals()).toHaveLength(2)

  await loseAnswer(page, '**/api/community/renew')
  // A café's network answers everything with its own page.
  await loseSettling(page, (route) => route.fulfill({ contentType: 'text/html', body: '<p>欢迎使用无线网络</p>' }))
  await pay(page, '续费社群')
  await expect(page.getByRole('alertdialog')).toContainText('支付结果未知')
  // The two spoiled lookups are behind it, so the one after the reload reaches the server and
  // reports the payment unasked.
  await page.reload()
  await expect(page.getByText('上一笔支付已完成')).toBeVisible()
  expect(await renewals()).toHaveLength(3)
  await pay(page, '续费社群')
  await expect(page.getByText('续费成功')).toBeVisible()
  // Once the lost payment is settled, the same purchase counts as a new one: three before, four
  // now.
  expect(await renewals()).toHaveLength(4)
})

test('a lost payment waits for its own person, and keeps nobody else from paying', async ({ server, context, page }) => {
  // The whole session is kept, since it is put back into the browser further down.
  const first = await server.signIn(context, '13800000003')
  await page.goto(gallery)
  await loseAnswer(page, '**/api/community/renew')
  await loseSettling(page)
  await pay(page, '续费社群')
  await expect(page.getByRole('alertdialog')).toContainText('支付结果未知')

  // The next person comes while it is being looked up.
  let answer = () => {}
  await page.route('**/api/request/settle', async (route) => {
    // The server answers at once, but the page gets that answer only when the test releases it, by
    // which time somebody else is signed in.
    const response = await route.fetch()
    await new Promise<void>((resolve) => (answer = resolve))
    await route.fulfill({ response })
  }, { times: 1 })
  const asked = page.waitForRequest('**/api/request/settle')
  await page.goto('/pages/login/index')
  await asked
  await signIn(page, '13800000005')
  await expect(page).toHaveURL(/index\/index/)
  await page.evaluate((route) => void window.velmora.go.navigateTo(route), gallery)
  await pay(page, '加入社群')
  await expect(page.getByText('加入成功')).toBeVisible()
  const answered = page.waitForResponse('**/api/request/settle')
  answer()
  await (await answered).finished()
  // Waiting for this person's own notice to go gives a wrong one time to appear before the next
  // line looks for it.
  await expect(page.getByText('加入成功')).toBeHidden()
  await expect(page.getByText('上一笔支付已完成')).toBeHidden()

  // Puts the first person's session back, each entry as JSON under the app's prefix. The page load
  // that follows picks it up.
  await page.evaluate((session) => {
    for (const [key, value] of Object.entries(session)) localStorage.setItem(`velmora:${key}`, JSON.stringify(value))
  }, first)
  await page.goto(gallery)
  await expect(page.getByText('上一笔支付已完成')).toBeVisible()
  // Still one flow: looking the payment up has not made it again.
  expect(await paid(server, first.userId, '社群会员')).toHaveLength(1)
})

test('a lost payment for one community is never taken for another’s', async ({ server, context, page }) => {
  const { userId } = await server.signIn(context, '13800000015')
  await page.goto('/pages/community/list/index')
  // The button is sought inside the article with the community's name, as other articles have one
  // with the same label.
  const join = (name: string) => page.locator('article', { hasText: name }).getByRole('button', { name: '加入' })
  await loseAnswer(page, '**/api/community/join')
  await loseSettling(page)
  await join('城市徒步俱乐部').click()
  await payButton(page).click()
  await password(page).fill('123456')
  await expect(page.getByRole('alertdialog')).toContainText('支付结果未知')
  await button(page, '知道了').click()

  await join('飞盘有时').click()
  await payButton(page).click()
  // Pressing pay for the second community first reports how the first one ended. That success must
  // not pass for joining the second.
  await expect(page.getByRole('alertdialog')).toContainText('上一笔支付已成功')
  await button(page, '知道了').click()
  // The turn of the last one ends a moment after its dialog.
  await expect(async () => {
    // The block is repeated until it holds, so the sheet is opened only when it is not there yet.
    // The short timeouts keep one attempt from eating up the time for the others.
    if (!(await payButton(page).isVisible())) await join('飞盘有时').click({ timeout: 1000 })
    await expect(payButton(page)).toBeVisible({ timeout: 1000 })
  }).toPass()
  await payButton(page).click()
  await password(page).fill('123456')
  await expect(page.getByText('成功加入')).toBeVisible()
  // Two flows, one for each community.
  expect(await paid(server, userId, '加入社群')).toHaveLength(2)
})

test('a payment that was called undone is not made later, beside the one that took its place', async ({ server, context, page }) => {
  const { userId } = await server.signIn(context, '13800000003')
  await page.goto(gallery)
  // Stands in until the route below replaces it with a function that delivers the captured
  // request.
  let arrive = () => Promise.resolve('')
  await page.route('**/api/community/renew', async (route) => {
    const request = route.request()
    // Sends the same request again from outside the page, like one that was stuck on the way and
    // reaches the server late.
    arrive = async () => (await page.request.fetch(request)).text()
    // The server has not seen the request yet, so the lookup can call the payment undone.
    await route.abort()
  }, { times: 1 })
  await pay(page, '续费社群')
  await expect(page.getByRole('alertdialog')).toContainText('支付未完成')
  await button(page, '知道了').click()
  await open(page, '续费社群')
  await page.getByRole('radio', { name: '微信' }).click()
  await payButton(page).click()
  await cashier(page, '确认付款')
  await expect(page.locator('[data-section=pay] output')).toHaveText('successBuy')
  // Delivered after the second payment has succeeded, the old request is refused as cancelled, and
  // the wallet is not charged.
  expect(await arrive()).toContain('该操作已取消')
  expect(await paid(server, userId, '社群会员')).toEqual([])
})

test('a backend that can tell nothing of lost answers leaves it to the person', async ({ server, context, page }) => {
  const { userId } = await server.signIn(context, '13800000005')
  // There is no limit on this route, so each lookup in this test gets a 404.
  await page.route('**/api/request/settle', (route) => route.fulfill({ status: 404 }))
  await loseAnswer(page, '**/api/community/join')
  await page.goto(gallery)
  await pay(page, '加入社群')
  await expect(page.getByRole('alertdialog')).toContainText('支付结果未知')
  await button(page, '知道了').click()
  // The person may try again, and the server's own check on membership keeps the second attempt
  // from being charged.
  await pay(page, '加入社群')
  await expect(page.getByText('您已加入该社群')).toBeVisible()
  expect(await paid(server, userId, '加入社群')).toEqual(['-20.00'])
})

test('what went through although its answer got lost is not begun again', async ({ server, context, page }) => {
  const { userId } = await server.signIn(context, '13800000005')
  // Both losses are arranged up front; the card's activation comes only at the end of the test.
  for (const path of ['pelbo-to-cash', 'active-with-card']) await loseAnswer(page, `**/${path}`)
  await page.goto('/pages/user/pelbo/toCash')
  const amount = page.getByPlaceholder('请输入Pelbo数量')
  // The amount is the same in both rounds. The count must still rise from 1 to 2: a lost answer is
  // not repeated, and a second wish is not mistaken for the first.
  for (const exchanges of [1, 2]) {
    await amount.fill('100')
    await page.getByRole('button', { name: '确认兑换现金' }).click()
    await expect(amount).toHaveValue('')
    expect(await paid(server, userId, 'Pelbo兑换现金')).toHaveLength(exchanges)
    await expect(page.getByText('兑换成功', { exact: true })).toBeHidden()
  }

  await page.goto(gallery)
  await open(page, '赠送的卡')
  // Waiting for the failure puts the second tap after the loss and not beside the first request.
  const lost = page.waitForEvent('requestfailed')
  await page.getByRole('button', { name: '免费激活' }).click()
  await lost
  await page.getByRole('button', { name: '免费激活' }).click()
  await expect(page.getByRole('heading', { name: '激活成功' })).toBeVisible()
})
