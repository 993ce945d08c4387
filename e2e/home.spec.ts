import type { Page } from '@playwright/test'
import { expect, keep, test } from './fixtures'

const cards = (page: Page) => page.locator('.party-list article')

test.beforeEach(({ context }) => keep(context, { agreement: true }))

test('a stranger browses the parties, page after page, and opens one', async ({ page, server: _ }) => {
  await page.goto('/pages/index/index')
  await page.getByText('活动广场').click()
  await expect(cards(page)).toHaveCount(10)
  // Odd places stand left, even ones right, in the order of the answer.
  await expect(page.locator('.columns > div').first().locator('article')).toHaveCount(5)
  await page.locator('.party-list .scroll').evaluate((list) => list.scrollTo(0, list.scrollHeight))
  await expect(cards(page)).not.toHaveCount(10)
  const title = await cards(page).first().locator('h3').textContent()
  await cards(page).first().getByRole('link', { name: title ?? '', exact: true }).press('Enter')
  await expect(page).toHaveURL(/party\/index\?(partyId|sessionId)=\d{19}/)
  // Whoever thinks better of signing in is still there, however often.
  for (let times = 0; times < 3; times++) {
    await page.getByRole('button', { name: '私信' }).click()
    await expect(page).toHaveURL(/login\/index/)
    await page.goBack()
    await expect(page).toHaveURL(/party\/index/)
  }
  await page.goBack()
  await expect(cards(page).first().locator('h3')).toHaveText(title ?? '')
})

test('the communities are those of the person, or those a stranger has looked at', async ({ page, context, server }) => {
  const strip = page.locator('.strip button')
  await keep(context, { communityLists: [{ communityId: '1', name: '周末徒步俱乐部', avatar: '', role: 'visitor' }] })
  await page.goto('/pages/index/index')
  await expect(strip).toHaveText(['发现社群', '周末徒步俱...'])
  await strip.last().click()
  await expect(page).toHaveURL(/community\/view\/index\?communityId=1/)

  await server.signIn(context, '13800000001')
  await page.goto('/pages/index/index')
  await expect(strip).not.toHaveCount(2)
})

test('a feed that can’t be read offers another try', async ({ page, server: _ }) => {
  await page.route('**/api/v2/index/party-list', (route) => route.abort())
  await page.goto('/pages/index/index')
  await page.getByText('活动广场').click()
  await expect(page.getByRole('button', { name: '重新加载' })).toBeVisible()
  await page.unroute('**/api/v2/index/party-list')
  await page.getByRole('button', { name: '重新加载' }).click()
  await expect(cards(page)).toHaveCount(10)
})
