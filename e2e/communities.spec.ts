/*
 * Follows membership of a community through the pages: applying, paying, being admitted,
 * publishing, leaving, and being given a place. Where a second person is needed, the owner acts
 * either straight at the service through `server.as` or in a browser context of their own. The
 * tests on outside payment hold requests back with `page.route`, which fixes the order of payment,
 * reload and answer. Those orders are what is being tested, so the waits between the steps must
 * stay.
 */
import { expect, swipe, test } from './fixtures'
import { pickTimes } from './seats'

const films = '2000000000000000009'
const owner = '13800000014'

interface Wallet {
  cashMoney: string
}

test('a stranger applies to a community that asks, charges and chooses, and is admitted', async ({ page, context, server }) => {
  const { userId } = await server.signIn(context, '13800000005')
  // The service gives the amount as text. It is asked directly, so the check does not depend on
  // what a page shows.
  const money = async () => Number((await server.get<Wallet>(`/local/wallet/${userId}`)).cashMoney)
  const before = await money()
  const button = (name: string) => page.getByRole('button', { name, exact: true })

  await page.goto('/pages/community/list/index')
  await page.getByRole('heading', { name: '放映室' }).click()
  await expect(page.getByText('加入社群需通过审核')).toBeVisible()
  await button('收费进入社群').click()

  await page.getByRole('textbox', { name: '姓名' }).fill('陈一一')
  await page.getByRole('textbox', { name: '手机' }).fill('13800000005')
  await button('提交').click()
  // Name and phone are not enough: the community's own question has to be answered too, and the
  // message names it.
  await expect(page.getByText('请填写最近看过什么片子')).toBeVisible()
  await page.getByRole('textbox', { name: '最近看过什么片子' }).fill('一一')
  await button('提交').click()

  await expect(page.getByText('待支付 20.00 元')).toBeVisible()
  await button('去支付').click()
  // No outside channel was chosen, so the wallet pays and asks for its password.
  await page.getByRole('textbox', { name: '支付密码' }).fill('123456')
  await expect(page.getByText('等待管理员审核')).toBeVisible()
  await button('确定').click()
  // The fee is taken when applying, before anybody has decided. The comparison is approximate
  // because decimal fractions are not exact in floating point.
  expect(await money()).toBeCloseTo(before - 20)

  await button('收费进入社群').click()
  // A second try while the first is pending leads to this notice and not to another payment.
  await expect(page.getByText('您的入群申请正在审核中')).toBeVisible()

  const ask = await server.as(owner)
  const { list } = await ask<{ list: { recordId: string; userId: string }[] }>('/api/community/check/list-new', { communityId: films })
  // Others may be waiting as well, so the record is looked up by the applicant's user id.
  await ask('/api/community/check/ok', { id: list.find((check) => check.userId === userId)?.recordId })
  await page.goto(`/pages/community/index?communityId=${films}`)
  await expect(button('发布')).toBeVisible()
})

test('a member publishes a party in the community, says who may know of the membership, and leaves', async ({ page, context, server }) => {
  await server.signIn(context, '13800000010')
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await page.goto(`/pages/community/index?communityId=${films}`)
  await page.getByRole('tab', { name: '活动' }).click()
  await button('发布').click()
  await button('快速活动').click()
  await page.getByPlaceholder('输入标题，最长30字符').fill('片尾曲之后')
  await pickTimes(page)
  await page.getByRole('radio', { name: '线上' }).click()
  await page.getByPlaceholder('请填写活动网址').fill('https://velmora.example/film')
  await page.getByRole('textbox', { name: '席位' }).fill('10')
  await page.getByRole('textbox', { name: '介绍' }).fill('再聊一会儿')
  await page.getByRole('radio', { name: '非公开' }).click()
  await button('创建活动').click()
  await button('确定').click()
  await expect(page).toHaveURL(/pages\/party\/index/)
  await button('返回').last().click()
  // The party was made non-public, yet the community it was published in lists it.
  await expect(page.getByText('片尾曲之后')).toBeVisible()

  await page.goto('/pages/user/community/index')
  // A swipe brings the tab beside the current one, a tap any.
  await expect(page.getByText('晨跑小分队')).toBeVisible()
  await swipe(page, { x: 40, y: 500, xDistance: 300 })
  await expect(page.getByRole('tab', { name: '我管理的' })).toHaveAttribute('aria-selected', 'true')
  await page.getByRole('tab', { name: '热门社群' }).click()
  await page.getByRole('tab', { name: '我加入的' }).click()
  // A locator is resolved anew at each use, so after saving it finds the button with its new
  // picture.
  const eye = page.getByRole('article').filter({ hasText: '放映室' }).getByRole('button', { name: '谁可见' })
  await eye.click()
  await page.getByRole('radio', { name: '私密' }).click()
  await button('确认保存').click()
  await expect(eye.locator('img')).toHaveAttribute('src', /eye2/)

  await page.goto(`/pages/community/index?communityId=${films}`)
  await page.getByRole('tab', { name: '简介' }).click()
  await button('查看更多').click()
  await expect(page.getByText('加入社群需通过审核')).toBeVisible()
  await button('返回').last().click()
  await button('更多').click()
  await page.getByRole('menuitem', { name: '退出社群' }).click()
  await button('确定').click()
  // The offer to join is back, which shows that the membership has ended.
  await expect(button('加入')).toBeVisible()
})

// This is the community that charges 20.00 and asks for approval in the first test. A gift skips
// both: the form is still filled in, but "joined" follows at once.
test('a membership is given in a chat and taken up there', async ({ page, context, server, browser }) => {
  await server.signIn(context, '13800000005')
  const button = (name: string) => page.getByRole('button', { name, exact: true })

  const other = await browser.newContext({ baseURL: server.url, viewport: { width: 375, height: 812 }, reducedMotion: 'reduce' })
  await server.signIn(other, owner)
  const giver = await other.newPage()
  await giver.goto(`/pages/community/index?communityId=${films}`)
  await giver.getByRole('button', { name: '更多' }).click()
  await giver.getByRole('menuitem', { name: '赠送会员资格' }).click()
  await giver.getByRole('radio', { name: '月度' }).click()
  await giver.getByRole('button', { name: '去邀请' }).click()
  await giver.getByPlaceholder('搜索').fill('苏打绿洲')
  await giver.getByRole('checkbox', { name: '苏打绿洲' }).click()
  await giver.getByRole('button', { name: /^分享/ }).click()
  await expect(giver.getByText('分享成功')).toBeVisible()

  await page.goto('/pages/message/index')
  // Two different texts: the row in the message list says 你, the card inside the chat says 您.
  await page.getByText('邀请你加入社群').click()
  await page.getByText('邀请您加入社群').click()
  await page.getByRole('textbox', { name: '姓名' }).fill('苏雨')
  await page.getByRole('textbox', { name: '手机' }).fill('13800000005')
  await button('提交').click()
  await expect(page.getByText('已加入')).toBeVisible()
})

test('what is paid outside is the community’s for which it was meant, also after a reload', async ({ page, context, server }) => {
  await server.signIn(context, '13800000015')
  await page.goto('/pages/community/list/index')
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const join = (name: string) => page.getByRole('article').filter({ hasText: name }).getByRole('button', { name: '加入' })
  await join('城市徒步俱乐部').click()
  await page.getByRole('radio', { name: '支付宝' }).click()
  // Becomes the resolver once the request is caught; calling it then lets the request go on. With
  // `times: 1` a later request to join is not held.
  let prepare = () => {}
  await page.route('**/api/community/join', async (route) => {
    await new Promise<void>((resolve) => (prepare = resolve))
    await route.continue()
  }, { times: 1 })
  // Listening starts before the click, so the request cannot slip by.
  const asked = page.waitForRequest('**/api/community/join')
  await button('去支付').click()
  await asked
  // Tries to join a second community while the first payment is being prepared. A dispatched click
  // skips the check whether something covers the button. The attempt must be turned down, and must
  // not change which community the money is for.
  await join('飞盘有时').dispatchEvent('click')
  await expect(page.getByText('正在支付，请稍候')).toBeVisible()
  prepare()
  await button('确认付款').click()
  // Names the first community, not the one clicked in between.
  await expect(page.getByText('成功加入城市徒步俱乐部')).toBeVisible()
  await button('关闭').click()

  await page.getByRole('heading', { name: '飞盘有时' }).click()
  await button('收费进入社群').click()
  await page.getByRole('radio', { name: '支付宝' }).click()
  await button('去支付').click()
  // The money comes only after the page has read how things stand.
  const answered = page.waitForResponse((response) => response.request().method() === 'POST' && response.url().includes('/local/cashier/'))
  await button('稍后到账').click()
  await answered
  await page.reload()
  // Right after the reload the page still offers to join, as the payment has not arrived. The
  // notice that follows must come by itself, without another click.
  await expect(button('收费进入社群')).toBeVisible()
  await expect(page.getByText('上一笔支付已完成')).toBeVisible()
  await button('进入社群').click()
  await expect(page).toHaveURL(/community\/index/)
})

test('a list offers no more what turns out to be paid after a reload', async ({ page, context, server }) => {
  await server.signIn(context, '13800000015')
  await page.goto('/pages/community/list/index')
  const row = page.getByRole('article').filter({ hasText: '飞盘有时' })
  const join = row.getByRole('button', { name: '加入', exact: true })
  await join.click()
  await page.getByRole('radio', { name: '支付宝' }).click()
  await page.getByRole('button', { name: '去支付' }).click()
  // The button is waited for but not clicked. It shows that the payment has been set up, so there
  // is something to find after the reload.
  const pay = page.getByRole('button', { name: '确认付款' })
  await expect(pay).toBeVisible()
  // The cashier hears of it only after the list has been read anew.
  let arrive = () => {}
  const listed = new Promise<void>((resolve) => (arrive = resolve))
  // The route belongs to the page and stays in force across the reload. A request to the cashier
  // waits for `listed` and then goes on with a body that says "paid".
  await page.route('**/local/cashier/*', async (route) => {
    await listed
    await route.continue({ postData: { outcome: 'paid' } })
  })
  await page.reload()
  // The list has now been read with the payment still open, so it offers to join. Calling `arrive`
  // before this point could let the payment win, and the change from one state to the other would
  // not be tested.
  await expect(join).toBeVisible()
  arrive()
  // The row has to change in place, with no further reload.
  await expect(row).toContainText('已加入')
})
