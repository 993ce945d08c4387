import type { BrowserContext, Page } from '@playwright/test'
import { expect, keep, test } from './fixtures'

const ann = { phone: '13800000003', userId: '1000000000000000005', name: '林小满' }
const bob = { phone: '13800000010', userId: '1000000000000000019', name: 'Momo在路上' }

const tab = (page: Page, name: string) => page.getByRole('tab', { name })

test('a stranger looks around among communities and people', async ({ page, context, server: _ }) => {
  await keep(context, { agreement: true })
  await page.goto('/pages/discover/index')
  const communities = page.getByRole('article')
  await expect(communities).toHaveCount(10)
  await tab(page, '同城').click()
  await expect(communities).not.toHaveCount(10)

  await tab(page, '附近Velmoran').click()
  const person = page.getByRole('link').filter({ hasText: '粉丝' }).first()
  await expect(person).toContainText('上海市')
  await person.click()
  await expect(page).toHaveURL(/user\/index\?userId=\d{19}/)
  await expect(page.getByText('+关注')).toBeVisible()
  await tab(page, '资料').click()
  await expect(page.getByText('基本信息')).toBeVisible()
  await page.getByText('+关注').click()
  await expect(page.getByText('请先登录')).toBeVisible()
  await expect(page).toHaveURL(/login\/index/)
})

test('two people follow each other, and both see it', async ({ browser, page, context, server }) => {
  const other: BrowserContext = await browser.newContext()
  await server.signIn(context, ann.phone)
  await server.signIn(other, bob.phone)

  await page.goto(`/pages/user/index?userId=${bob.userId}`)
  await page.getByText('+关注').click()
  await expect(page.getByRole('button', { name: '已关注' })).toBeVisible()

  const otherPage = await other.newPage()
  await otherPage.goto('/pages/user/fanList/index?type=fans')
  const fan = otherPage.getByRole('article').filter({ hasText: ann.name })
  await fan.getByRole('button', { name: '关注', exact: true }).click()
  await expect(fan.getByRole('button', { name: '互相关注' })).toBeVisible()
  await other.close()

  await page.goto('/pages/user/mutualFollowList/index')
  const friend = page.getByRole('article').filter({ hasText: bob.name })
  await friend.getByRole('button', { name: '私信' }).click()
  await expect(page).toHaveURL(new RegExp(`message/chat/index\\?userId=${bob.userId}`))

  // Whom one blocks follows one no longer; one's own follow stays.
  await page.goto(`/pages/user/index?userId=${bob.userId}`)
  await page.getByRole('button', { name: '更多' }).click()
  await page.getByText('加入黑名单').click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('拉黑成功')).toBeVisible()
  await expect(page.getByRole('button', { name: '已关注' })).toBeVisible()
  await page.goto('/pages/user/mutualFollowList/index')
  await expect(page.getByText('暂无关注')).toBeVisible()
})

test('people nearby are narrowed by their home, which is asked for once', async ({ page, context, server }) => {
  await server.signIn(context, ann.phone)
  await page.goto('/pages/discover/nearby/index')
  const people = page.locator('.user-card')
  await expect(people).toHaveCount(20)

  await page.getByRole('button', { name: '筛选' }).click()
  await page.getByText('Ta来自哪里').click()
  await page.getByRole('button', { name: '浙江省' }).click()
  // Two quick taps are one answer: the list below stays open.
  await page.getByRole('button', { name: '杭州市' }).dblclick()
  await expect(page.getByRole('button', { name: 'Ta来自哪里 杭州市' })).toBeVisible()
  await page.getByRole('button', { name: '完成' }).click()
  await expect(people).not.toHaveCount(20)
  await expect(people.filter({ hasText: '山野阿澈' })).toBeVisible()
  await expect(page).toHaveURL(/discover\/nearby/)
})

test('a list of one’s own city says that the position is missing, and is there once that is allowed', async ({ page, context, server }) => {
  await server.signIn(context, ann.phone)
  await context.clearPermissions()
  const missing = page.getByText('无法获取您的位置信息')
  await page.goto('/pages/community/list/index')
  await tab(page, '同城').click()
  await expect(missing).toBeVisible()

  const communityId = '2000000000000000001'
  await page.goto(`/pages/community/index?communityId=${communityId}`)
  for (const [name, request] of [['活动', 'party-list'], ['群聊', 'talk-list']] as const) {
    await tab(page, name).click()
    await tab(page, '同城').click()
    await expect(missing).toBeVisible()
    await context.grantPermissions(['geolocation'])
    const asked = page.waitForResponse((response) => response.url().includes(`/home-page/community/${request}`))
    await page.getByRole('button', { name: '重新定位' }).click()
    await asked
    await expect(missing).toBeHidden()
    await context.clearPermissions()
  }
})
