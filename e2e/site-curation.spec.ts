/*
 * Takes one site through the owner's browser context and then through a visitor's, so that each
 * decision is checked where it was made and again from outside. The steps build on one another:
 * the same two wishes are looked for by name to the end, and the notice must exist before the
 * visitor opens its page.
 */
import { expect, test } from './fixtures'
import { loseAnswer } from './seats'

test('the owner of a site pins, hides and announces; a visitor sees what is left and searches it', async ({ page, context, server, browser, baseURL }) => {
  const site = 'siteId=7000000000000000001'
  const [pinned, hidden, news] = ['找人一起练负重', '春天去徽州走一段古道', '山里下雪了']
  await server.signIn(context, '13800000002')

  await page.goto(`/pages/site/partyWish/index?${site}`)
  // A locator is looked up anew at each use, so this one helper still works after `goto` has moved
  // to another page.
  const room = (name: string) => page.getByRole('article').filter({ hasText: name })
  // Waiting for the success text, such as 置顶成功 for 置顶, keeps the next step from starting before
  // the deed is done.
  const decide = async (name: string, deed: string, confirm: string) => {
    await room(name).getByLabel('管理').click()
    await page.getByRole('menuitem', { name: deed, exact: true }).click()
    await page.getByRole('button', { name: confirm }).click()
    await expect(page.getByText(`${deed}成功`)).toBeVisible()
  }
  await decide(pinned, '置顶', '确认置顶')
  await decide(hidden, '遮蔽', '确认遮蔽')
  await expect(room(hidden)).toHaveCount(0)

  await page.goto(`/pages/site/setting/hidden/wish/index?${site}`)
  await room(hidden).getByText('修改时长').click()
  await room(hidden).getByText('遮蔽一周').click()
  await page.getByRole('button', { name: '确认遮蔽' }).click()
  // A moment after a week is chosen, less than seven full days remain, so 6 is expected.
  await expect(room(hidden).getByText(/遮蔽剩余6天/)).toBeVisible()

  await page.goto(`/pages/site/setting/top/index?${site}`)
  await expect(page.getByRole('article').first()).toContainText(pinned)

  await page.goto(`/pages/site/notice/index?${site}`)
  await page.getByText('创建站点公告').click()
  await page.getByPlaceholder('创建您的站点公告吧').fill(news)
  // Whoever goes back without an answer sees that it is there, and writes it no second time.
  await loseAnswer(page, '**/api/site/notice/create')
  // Names match by substring unless `exact` is set, and 创建 is also the beginning of 创建站点公告.
  await page.getByRole('button', { name: '创建', exact: true }).click()
  await expect(page.getByText('网络连接失败')).toBeVisible()
  await page.goBack()
  // An exact count would show a second copy of the notice, which looking at the first article
  // alone would not.
  await expect(page.getByRole('checkbox')).toHaveCount(4)
  await expect(page.getByRole('article').first()).toContainText(news)

  const visit = await browser.newContext({ baseURL })
  await server.signIn(visit, '13800000009')
  const visitor = await visit.newPage()
  await visitor.goto(`/pages/site/notice/index?${site}`)
  await expect(visitor.getByText(news)).toBeVisible()
  // The news has to be visible first: a count of zero would also hold on a page that has not
  // loaded yet.
  await expect(visitor.getByText('创建站点公告')).toHaveCount(0)
  await visitor.goto(`/pages/site/partyWish/index?${site}`)
  await expect(visitor.getByText(pinned)).toBeVisible()
  await expect(visitor.getByText(hidden)).toHaveCount(0)
  await visitor.goto(`/pages/site/search/index?${site}`)
  await visitor.getByRole('tab', { name: '活动' }).click()
  await visitor.getByPlaceholder('搜人、搜社群、搜活动').fill('九溪')
  await expect(visitor.getByText('九溪十八涧轻装徒步')).toBeVisible()
  await visit.close()
})
