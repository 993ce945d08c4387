/*
 * Browser tests of what has to survive a detour: a scroll position, the truth of a list reached by
 * going back, and a login code whose first use broke off. Each one sets up a state, disturbs it
 * through another tab, another person's browser or a failed request, and then looks at the first
 * page again. `heightOf` serves the scrolling test, which compares positions before and after.
 */
import type { Locator } from '@playwright/test'
import { codeOn, expect, test } from './fixtures'
import { be, type Scene } from './seats'

/** How far down the screen it stands, once the page has come to rest. */
const heightOf = async (item: Locator) => {
  // NaN is never less than 1, so the first reading cannot pass, nor can one taken while the item
  // has no box. Readings of 300 and then 300.4, 400 ms apart, differ by 0.4 and return 300.4.
  let last = NaN
  await expect.poll(async () => {
    const [former, now] = [last, (await item.boundingBox())?.y ?? NaN]
    last = now
    return Math.abs(now - former)
  }, { intervals: [400] }).toBeLessThan(1)
  return last
}

test('the reader of a site keeps their place: in each tab, and when a post far down is recommended', async ({ page, context, server }) => {
  await server.signIn(context, '13800000002')
  const post = await server.as('13800000002')
  for (let number = 10; number < 30; number++) {
    // The remainder gives posts of unequal height: number 12 has no extra line, 13 has one, 15 has
    // three. A place worked out from equal rows would be off.
    const content = `第${number}次进山\n${'一路都是桂花\n'.repeat(number % 4)}`
    await post('/api/dynamic/create', { categoryName: 'dynamic', type: 'text', communityId: '2000000000000000001', content, privacy: 'all', publicShowState: 1 })
  }
  await page.goto('/pages/site/index?siteId=7000000000000000001')
  await page.getByRole('tab', { name: '最新' }).click()
  const posts = page.locator('.posts article.post')
  const menus = page.locator('.posts').getByLabel('管理')
  const seen = 7
  await expect(posts.nth(seen + 1)).toBeAttached()
  await menus.nth(seen).scrollIntoViewIfNeeded()
  const row = posts.nth(seen)
  const before = await heightOf(row)

  await page.getByRole('tab', { name: '活动' }).click()
  // The other tab must really have shown its content before the way back, or nothing would have
  // been left and restored.
  await expect(page.getByText(/\d 浏览/).first()).toBeVisible()
  await page.getByRole('tab', { name: '动态' }).click()
  expect(Math.abs((await heightOf(row)) - before)).toBeLessThan(10)

  await menus.nth(seen).click()
  await page.getByRole('menuitem', { name: '推荐', exact: true }).click()
  // Listening starts before the click, since a quick response could otherwise pass unnoticed; the
  // height is measured only after the list has been fetched again.
  const renewed = page.waitForResponse(/site.*dynamic.*list|dynamic-list/)
  await page.getByRole('button', { name: '确认推荐' }).click()
  await renewed
  expect(Math.abs((await heightOf(row)) - before)).toBeLessThan(10)
})

test('whoever comes back to their parties finds what the host has decided meanwhile', async ({ page, context, server, browser, baseURL }) => {
  const { guest, host } = await server.enter<Scene>('applied')
  await be(context, guest)
  await page.goto('/pages/user/party/index')
  const party = page.getByRole('article').first()
  await expect(party).toContainText('待审核')
  await party.locator('h3, b').first().click()
  await expect(page).toHaveURL(/party\/index\?sessionId/)
  // A context of its own keeps the host's session apart from the guest's. Made by hand, it needs
  // `baseURL` passed in for the relative addresses below.
  const hostContext = await browser.newContext({ baseURL })
  await be(hostContext, host)
  const hostPage = await hostContext.newPage()
  await hostPage.goto('/pages/message/examine/index')
  await hostPage.getByRole('button', { name: '通过', exact: true }).click()
  await hostPage.getByText('确认通过').click()
  await expect(hostPage.getByText('审核通过')).toBeVisible()
  await hostContext.close()
  // The decision has opened the party once more.
  await page.waitForTimeout(1000)
  // Two steps back, one for each time the party was opened, lead to the list again.
  await page.goBack()
  await page.waitForTimeout(500)
  await page.goBack()
  await expect(party).not.toContainText('待审核')
})

test('a code that has opened a session serves again when the rest could not be read', async ({ page, server: _ }) => {
  await page.goto('/pages/login/index')
  await page.getByLabel('手机号登录').click()
  await page.getByPlaceholder('请输入手机号码').fill('13800000005')
  await page.getByText('登录即表明同意').click()
  await page.getByText('下一步').click()
  const code = await codeOn(page)
  // Only the first request is cut off, so the second attempt with the same code can go through.
  await page.route('**/api/user/base-info', (route) => route.abort(), { times: 1 })
  const field = page.getByLabel('验证码', { exact: true })
  await field.pressSequentially(code)
  await expect(page.getByText('网络连接失败')).toBeVisible()
  // Removing and retyping the last digit completes the code anew: 4821 becomes 482, then 4821.
  await field.press('Backspace')
  await field.pressSequentially(code.slice(-1))
  await expect(page).not.toHaveURL(/login/)
})
