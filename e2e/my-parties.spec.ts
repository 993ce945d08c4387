/*
 * Follows one paid application from the guest's withdrawal to the host's closing of the session,
 * with two people signed in at the same time in separate contexts. The host is first turned away
 * because a seat is taken, the guest then withdraws and is repaid, and the same button now closes
 * the session. In the end both find the cancelled entry in their lists and delete it.
 */
import { expect, test } from './fixtures'
import { be, held, type Scene } from './seats'

test('a guest takes back a paid application, the host closes the session, and both see it', async ({ browser, baseURL, context, page, server }) => {
  const scene = await server.enter<Scene>('applied')
  expect((await held(server, scene.guest)).balance).toBe('150.00')
  await be(context, scene.guest)
  const hostContext = await browser.newContext({ baseURL })
  await be(hostContext, scene.host)
  const hostPage = await hostContext.newPage()
  // Pages left behind stay in the document but are inert, so searches are kept to the page in
  // front.
  const front = page.locator('.page:not([inert])')
  const hostFront = hostPage.locator('.page:not([inert])')

  // Somebody has a seat: it can't be closed yet.
  await hostPage.goto('/pages/user/party/index?state=0')
  await hostFront.getByRole('button', { name: '关闭' }).click()
  await expect(hostFront.getByText('24小时')).toBeVisible()
  await hostFront.getByText('我知道了').click()
  // Whoever invites earns by who comes.
  await hostFront.getByRole('button', { name: '邀请' }).click()
  await expect(hostPage).toHaveURL(/siteShare\/index\?type=1&inviteCode=\w+/)
  await hostPage.goBack()

  await page.goto('/pages/user/party/index')
  await expect(front.getByText('待审核')).toBeVisible()
  await front.getByRole('button', { name: '取消报名' }).click()
  await front.getByText('确定', { exact: true }).click()
  await expect(front.getByText('~ 暂无记录 ~')).toBeVisible()
  // 150.00 plus the 50.00 paid makes 200.00 again.
  expect(await held(server, scene.guest)).toEqual({ balance: '200.00', signUps: [[-2, 0, '50.00']] })

  // This page was loaded while the seat was taken. After the reload the same button asks for
  // confirmation and no longer shows the 24-hour notice.
  await hostPage.reload()
  await hostFront.getByRole('button', { name: '关闭' }).click()
  await hostFront.getByText('确定', { exact: true }).click()
  await expect(hostFront.getByText('~ 暂无记录 ~')).toBeVisible()

  // A cancelled entry has left the current view, so the filter is switched before it can be
  // deleted. The filter button bears the name of its present choice, which is why two names are
  // accepted.
  for (const list of [front, hostFront]) {
    await list.getByRole('button', { name: /^(全部|未开始)/ }).first().click()
    await list.getByRole('menuitemradio', { name: '已取消' }).click()
    await expect(list.getByText('取消时间')).toBeVisible()
    await list.getByRole('button', { name: '删除记录' }).click()
    await list.getByText('确定', { exact: true }).click()
    await expect(list.getByText('~ 暂无记录 ~')).toBeVisible()
  }
  await hostContext.close()
})
