import type { Page } from '@playwright/test'
import { codeOn, expect, keep, test, type LocalServer } from './fixtures'

const host = { userId: '1000000000000000003', name: '山野阿澈', phone: '13800000002' }
const gift = '4000000000000000001'

const rewards = async (server: LocalServer) =>
  (await server.get<{ flows: { comment: string }[] }>(`/local/wallet/${host.userId}`)).flows
    .filter(({ comment }) => comment === '邀请好友奖励').length

const signIn = async (page: Page, phone: string) => {
  await page.getByRole('button', { name: '登录 / 注册' }).click()
  await page.getByPlaceholder('请输入手机号码').fill(phone)
  await page.getByRole('button', { name: '下一步' }).click()
  await page.getByLabel('验证码', { exact: true }).pressSequentially(await codeOn(page))
}

test('an invite link in a fresh browser makes a member of its reader, who can then invite', async ({ server, page }) => {
  const { userInfo } = await server.post<{ userInfo: { inviteCode: string } }>('/local/sign-in', { phone: host.phone })
  const before = await rewards(server)
  await page.goto(`/pages/promote/index?inviteCode=${userInfo.inviteCode}`)
  await expect(page.getByRole('heading', { name: host.name })).toBeVisible()
  await signIn(page, '13900000077')
  await expect(page.getByRole('heading', { name: '邀请好友得Pelbo' })).toBeVisible()
  await expect(page.getByRole('img', { name: '二维码' })).toBeVisible()
  expect(await rewards(server)).toBe(before + 1)

  await page.getByRole('tab', { name: '邀请Zorvi认证' }).click()
  await expect(page.getByRole('button', { name: '前往激活' })).toBeVisible()
})

test('a member prices and splits cards, and whoever opens the link of one becomes a member', async ({ server, context, page, browser, baseURL }) => {
  await server.signIn(context, host.phone)
  await page.goto('/pages/user/zorviCard/index')
  const groups = page.getByRole('article')
  const forSale = groups.filter({ hasText: '69.00' })
  await forSale.getByRole('button', { name: '修改转售价' }).click()
  await page.getByRole('textbox').fill('12.5')
  await page.getByRole('button', { name: '确定' }).click()
  const priced = groups.filter({ hasText: '12.50' })
  await expect(priced).toContainText('剩余 2 张')
  await priced.getByRole('button', { name: '拆分' }).click()
  await page.getByRole('textbox').fill('1')
  await page.getByRole('button', { name: '确定' }).click()
  await expect(priced).toHaveText([/剩余 1 张/, /剩余 1 张/])

  const visit = await browser.newContext({ baseURL })
  await keep(visit, { agreement: true })
  const visitor = await visit.newPage()
  await visitor.goto(`/pages/promote/zorviCard/index?cardId=${gift}`)
  await expect(visitor.getByText('赠送给您一张Zorvi卡')).toBeVisible()
  await signIn(visitor, '13900000078')
  await visitor.getByRole('button', { name: 'Zorvi卡邀请' }).click()
  await visitor.getByRole('button', { name: '免费激活' }).click()
  await visitor.getByRole('button', { name: '去推广邀请' }).click()
  await expect(visitor.getByRole('article')).toContainText('剩余 3 张')
  await visit.close()
})
