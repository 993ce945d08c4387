/*
 * Checks that personal records stay in step with what somebody does: search words, browsing
 * history, favourites and the schedule. The first test goes from list to detail page and back, and
 * expects the list to reflect what was done there. It also records request paths, to prove what
 * was or wasn't asked of the server. The second test folds the calendar and moves to a free day
 * without it unfolding.
 */
import type { Page } from '@playwright/test'
import { expect, swipe, test } from './fixtures'

const ann = '13800000003'
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })
/**
 * Pages underneath may have a back button too, so the visible one is picked.
 */
const back = (page: Page) => page.getByRole('button', { name: '返回' }).filter({ visible: true }).click()

test('what is searched for, opened and kept is found again', async ({ page, context, server }) => {
  await server.signIn(context, ann)
  await page.goto('/pages/search/index')
  const asked: string[] = []
  // Recording starts once the page is open. The same list serves twice: to show that switching to
  // this tab doesn't fetch the dynamics, and later to wait for a favourite to be taken off.
  page.on('request', (request) => asked.push(new URL(request.url()).pathname))
  await tab(page, 'Velmoran').click()
  await expect(page.getByText('Velmoran推荐')).toBeVisible()
  await expect(page.locator('.user-card').first()).toBeVisible()
  expect(asked).not.toContain('/api/find/dynamic-list')

  const field = page.getByRole('searchbox')
  await field.fill('徒步')
  await tab(page, '活动').click()
  await page.getByRole('button', { name: /九溪十八涧/ }).click()
  await expect(page).toHaveURL(/party\/index\?partyId=/)
  await expect(page.getByRole('heading', { name: /九溪十八涧/ })).toBeVisible()
  await back(page)
  // Coming back from the party must not empty the search field.
  await expect(field).toHaveValue('徒步')

  await page.goto('/pages/user/browse/index')
  const seen = page.getByRole('article')
  await expect(seen.first()).toContainText('九溪十八涧')
  await seen.first().getByText('删除记录').click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('删除成功')).toBeVisible()
  await expect(seen.first()).not.toContainText('九溪十八涧')

  // Taken off on its own page, a favourite isn't put back from the list.
  await page.goto('/pages/user/fav/index')
  const kept = page.getByRole('article').filter({ hasText: '莲花山日出瑜伽' })
  await kept.getByText('莲花山日出瑜伽').click()
  await expect(page).toHaveURL(/party\/index/)
  await page.getByRole('button', { name: /感兴趣/ }).filter({ visible: true }).click()
  // Going back before the request is sent would test the list against a change that hasn't been
  // made yet.
  await expect.poll(() => asked.includes('/api/v2/party/collect')).toBe(true)
  await back(page)
  await expect(kept).toBeHidden()
  const first = page.getByRole('article').first()
  // Which favourite stands first isn't fixed, so its own words are kept and the first row must
  // then read differently.
  const words = await first.innerText()
  await first.getByText('取消收藏').click()
  await expect(page.getByText('取消成功')).toBeVisible()
  await expect(first).not.toHaveText(words)
})

test('the schedule names each day, and stays folded on a free one', async ({ page, context, server }) => {
  await server.signIn(context, ann)
  await page.goto('/pages/user/schedule/plan/index')
  await expect(page.getByText('(今天)')).toBeVisible()
  const calendar = page.getByRole('region', { name: '日历' })
  // The swipe goes up by 300 pixels. The calendar has to be folded before the weeks change, as the
  // check further down is that it stays so.
  await swipe(page, { x: 180, y: 600, yDistance: -300 })
  await expect(calendar).toHaveClass(/folded/)
  // Weeks go by until one has nothing planned.
  const next = calendar.getByRole('button', { name: '下一周' })
  // The number of steps is fixed: twelve weeks are 84 days, and the test relies on that day being
  // free.
  for (let week = 0; week < 12; week++) await next.press('Enter')
  await expect(page.getByAltText('这一天没有活动')).toBeVisible()
  await expect(calendar).toHaveClass(/folded/)
  await page.getByRole('button', { name: '今日活动' }).click()
  await expect(page).toHaveURL(/schedule\/today/)
})
