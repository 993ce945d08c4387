/*
 * Checks long lists, and a link inside a text, against the gallery page and a faked income
 * endpoint. The list test drives one section through paging, an empty result and two kinds of
 * failure, each step starting from the state the last one left. The other two tests replace
 * network answers, so that their outcome depends on the page alone.
 */
import { expect, keep, test } from './fixtures'

test('a list reads on as it is scrolled, and again when a page failed', async ({ page, context }) => {
  await keep(context, { agreement: true })
  await page.goto('/pages/gallery/index?part=lists')
  const section = page.locator('[data-section=lists]')
  const rows = section.locator('.row:visible')
  const scrollToEnd = () => rows.last().scrollIntoViewIfNeeded()

  await expect(rows).toHaveCount(10)
  // Pages hold ten rows and the last one five. Waiting for each count before scrolling again makes
  // `rows.last()` the newest row, not the one already in view.
  for (const count of [20, 30, 40, 45]) {
    await scrollToEnd()
    await expect(rows).toHaveCount(count)
  }
  await expect(section.getByText('已经全部加载完毕')).toBeAttached()
  await section.getByLabel('回到顶部').click()
  await expect(rows.first()).toBeInViewport()

  await section.getByText('空列表').click()
  await expect(section.getByText('暂无活动')).toBeVisible()

  await section.getByText('断网').click()
  await section.getByText('重新加载').click()
  await expect(rows).toHaveCount(10)

  await section.getByText('第二页失败').click()
  // A failed second page leaves the first ten rows standing; the retry adds to them and does not
  // start over.
  await expect(rows).toHaveCount(10)
  await scrollToEnd()
  await section.getByText('加载失败，点击重试').click()
  await expect(rows).toHaveCount(20)
})

test('a link in a text opens its page whole, within the app', async ({ page, context, server }) => {
  await server.signIn(context, '13800000001')
  // The second parameter matters: an address cut off at the ampersand would not match the route,
  // and 'outside' would never appear.
  const link = 'https://example.com/?a=1&b=2'
  await context.route(link, (route) => route.fulfill({ contentType: 'text/html', body: 'outside' }))
  await page.goto('/pages/gallery/index?part=texts')
  await page.getByRole('link', { name: '这里' }).click()
  await expect(page.frameLocator('iframe').getByText('outside')).toBeVisible()
  await expect(page.getByText('在浏览器中打开')).toBeVisible()
})

test('a session that brought income twice stands in the records twice', async ({ page, context, server }) => {
  await server.signIn(context, '13800000002')
  const record = { sessionId: '4000000000000000001', subject: '九溪徒步', multiSession: 0, sessionNum: 1, fee: '0.50' }
  // All 31 records share one `sessionId` and differ only in amount and time, so a list that told
  // rows apart by session would lose some.
  const incomes = Array.from({ length: 31 }, (_, i) => ({ ...record, amount: `${i + 1}.00`, createTime: Date.now() - i * 60_000 }))
  await page.route('**/api/user/sell-ticket/settle-list', async (route) => {
    const { pageNum, pageSize } = route.request().postDataJSON() as { pageNum: number; pageSize: number }
    // Pages count from 1. With a `pageSize` of 30, page 1 brings +1.00 to +30.00 and page 2 only
    // +31.00. The fixed `pages: 2` is right for sizes from 16 to 30.
    const list = incomes.slice((pageNum - 1) * pageSize, pageNum * pageSize)
    await route.fulfill({ json: { code: 200, msg: '', data: { list, total: 31, pages: 2 } } })
  })
  await page.goto('/pages/user/master/settleRecord/index?type=settle')
  await page.getByText('+30.00').scrollIntoViewIfNeeded()
  await expect(page.getByText('+31.00')).toBeVisible()
})
