/*
 * Plays both sides of a membership at once, with the community's manager in `page` and the site's
 * owner in a context of their own, since each has to answer what the other asks. The community
 * gets in once by applying and once by being invited, and between the two it leaves by itself.
 * Each part needs the state the one before it left behind, so the order cannot be changed.
 */
import { expect, keep, test } from './fixtures'

test('a community applies to a site, is let in, leaves, and comes back when it is invited', async ({ page, context, browser, baseURL, server }) => {
  await server.signIn(context, '13800000008')
  const communityId = '2000000000000000007'
  const siteId = '7000000000000000001'
  const other = await browser.newContext({ baseURL })
  await keep(other, { agreement: true })
  await server.signIn(other, '13800000002')
  const owner = await other.newPage()

  await page.goto(`/pages/community/site/index?communityId=${communityId}`)
  await page.getByRole('button', { name: '申请加入站点' }).click()
  await page.getByRole('button', { name: '周末去山里' }).click()
  // The button's name carries the number chosen, so finding it also proves that exactly one site
  // was picked.
  await page.getByRole('button', { name: '已选1站 · 发起申请' }).click()
  await expect(page.getByRole('dialog')).toContainText('等待站长审核')
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByRole('button', { name: '周末去山里' })).toContainText('申请中')

  await owner.goto(`/pages/site/setting/index?siteId=${siteId}`)
  await owner.getByRole('button', { name: '加入审核' }).click()
  // The filter uses the community's name and not its state, so the same locator still matches once
  // 通过 has become 已通过.
  const application = owner.getByRole('article').filter({ hasText: '手冲研究所' })
  await application.getByRole('button', { name: '通过' }).click()
  await owner.getByRole('button', { name: '确认通过' }).click()
  await expect(application).toContainText('已通过')

  // The approval happened in the other context, so this side loads the page again to see the
  // outcome.
  await page.goto(`/pages/community/site/index?communityId=${communityId}`)
  const site = page.getByRole('article').filter({ hasText: '周末去山里' })
  await site.getByRole('button', { name: '退出站点' }).click()
  await page.getByRole('button', { name: '确认退出' }).click()
  await expect(site).toHaveCount(0)

  await owner.goto(`/pages/site/setting/invite/index?siteId=${siteId}`)
  await owner.getByRole('tab', { name: '热门' }).click()
  await owner.getByRole('checkbox', { name: '手冲研究所' }).click()
  await owner.getByRole('button', { name: '已选1个 · 发起邀请' }).click()
  await expect(owner.getByRole('dialog')).toContainText('等待社群管理审核')

  await page.goto(`/pages/community/audit/index?communityId=${communityId}`)
  const invitation = page.getByRole('article').filter({ hasText: '周末去山里' })
  await invitation.getByRole('button', { name: '通过' }).click()
  await expect(invitation).toContainText('已通过')

  // Being removed by the owner is the other way out, and it puts the community back outside the
  // site, where the test began.
  await owner.goto(`/pages/site/setting/manage/index?siteId=${siteId}`)
  const row = owner.getByRole('article').filter({ hasText: '手冲研究所' })
  await row.getByRole('button', { name: '移出站点' }).click()
  await owner.getByRole('button', { name: '确定' }).click()
  await expect(row).toHaveCount(0)
  await other.close()
})
