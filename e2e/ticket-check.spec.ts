/*
 * Follows a ticket after its purchase, with a guest and a host at work: it is scanned at the door,
 * earns the host money, or is given back. Each test enters a prepared scene on the test server,
 * puts a person of it into a browser context with `be` and then works the pages. Where host and
 * guest act side by side, the host gets a context through `open`. Later steps of a test rest on
 * what earlier ones left on the server, so their order matters.
 */
import type { Browser } from '@playwright/test'
import { showPictureToCamera, withCamera } from './camera'
import { expect, test } from './fixtures'
import { be, held, loseAnswer, type Person, type Scene } from './seats'

test.use(withCamera)

/**
 * A context of its own keeps this person's cookies and storage apart from the guest's. `be` runs
 * before the first page exists, so the app loads as that person from the start. Closing the
 * context is left to the caller.
 */
const open = async (browser: Browser, baseURL: string | undefined, who: Person, address: string) => {
  const context = await browser.newContext({ baseURL, permissions: ['camera'] })
  await be(context, who)
  const page = await context.newPage()
  await page.goto(address)
  return page
}

test('the host scans a ticket once, whatever becomes of the answer', async ({ page, context, server, browser, baseURL }) => {
  test.slow()
  const found = await server.enter<Scene>('already-joined')
  await be(context, found.guest)
  await page.goto('/pages/user/ticket/index')
  const front = page.locator('.page:not([inert])')
  await front.getByRole('button', { name: '山脚下的晚饭' }).click()
  // The code is cut from the guest's screen before the host's page opens, so that it is there to
  // be read at the first scan.
  await showPictureToCamera(page, await front.getByAltText('票券二维码').screenshot())

  const host = await open(browser, baseURL, found.host, '/pages/user/master/index')
  const hostFront = host.locator('.page:not([inert])')
  const scan = () => hostFront.getByRole('button', { name: '扫码验票' }).click()
  // The answer is lost: scanned again, the ticket still lets its holder in.
  await loseAnswer(host, '**/sell-ticket/check')
  await scan()
  await hostFront.getByRole('button', { name: '确定' }).click()
  await expect(host).toHaveURL(/scanCode/)
  // After the lost answer the host is still on the scanning page; one step back leads to the
  // button for the second scan.
  await host.goBack()
  await scan()
  await expect(hostFront.getByText('有效票')).toBeVisible()
  await expect(hostFront.getByText('客人小周')).toBeVisible()
  // Loaded again, the page doesn't check the ticket again.
  await host.reload()
  await expect(hostFront.getByText('有效票')).toBeVisible()
  // Going on with the same picture before the camera checks the same ticket once more. This time
  // the earlier check counts, and the ticket is reported as used.
  await hostFront.getByRole('button', { name: '继续验票' }).click()
  await expect(hostFront.getByText('票券已使用')).toBeVisible()
  await host.goBack()
  await expect(host).toHaveURL(/scanCode/)
  await host.goBack()
  await hostFront.getByRole('button', { name: '山脚下的晚饭' }).click()
  await hostFront.getByRole('button', { name: '验票记录' }).click()
  await expect(hostFront.getByRole('link').filter({ hasText: '客人小周' })).toContainText('已验票')

  // The guest's page was loaded before the scan. After the reload it still offers the refund, but
  // asking for it is answered with the ticket's new state.
  await page.reload()
  await front.getByRole('button', { name: '申请退票' }).click()
  await expect(page.getByRole('status').getByText('已验票')).toBeVisible()
  await host.context().close()
})

test('what a session has earned reaches the host\'s wallet after its end', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('already-joined')
  await be(context, found.host)
  const front = page.locator('.page:not([inert])')
  await page.goto('/pages/user/master/index')
  await expect(front.getByRole('button', { name: '未结算' })).toContainText('50.00')
  await front.getByRole('button', { name: '未结算' }).click()
  // Nothing of it has been received yet, nor a fee taken.
  await expect(front.getByRole('button', { name: '山脚下的晚饭' })).toHaveText(/\D50\.00\D*$/)
  await page.goBack()
  // Moves the server's clock 48 hours ahead; the browser's stays as it is, so the page needs the
  // reload to get the new figures.
  await server.post('/local/clock', { now: Date.now() + 48 * 3_600_000 })
  await page.reload()
  // Of the 50.00 a fee of 5% is kept: 50.00 - 2.50 = 47.50.
  await expect(front.getByRole('button', { name: '已结算' })).toContainText('47.50')
  await front.getByRole('button', { name: '已结算' }).click()
  await expect(front.getByRole('button', { name: '山脚下的晚饭' })).toContainText('+47.50手续费 2.50')
  expect((await held(server, found.host)).balance).toBe('47.50')
})

test('a paid ticket is given back for its price less the fee, a free one when the host agrees', async ({ page, context, server, browser, baseURL }) => {
  const found = await server.enter<Scene>('holds-tickets')
  await be(context, found.guest)
  await page.goto('/pages/user/ticket/index')
  const front = page.locator('.page:not([inert])')
  await front.getByRole('button', { name: '票价' }).click()
  await front.getByRole('button', { name: '申请退票' }).click()
  await expect(front.getByText('且将收取票价的5.0%作为手续费.')).toBeVisible()
  await front.getByRole('button', { name: '确认退票' }).click()
  await expect(front.getByAltText('您已退票')).toBeVisible()

  await page.goBack()
  await front.getByRole('button', { name: '免费' }).click()
  await front.getByRole('button', { name: '申请退票' }).click()
  const form = page.getByRole('dialog', { name: '退出当前局' })
  await form.getByRole('radio', { name: '行程有变' }).click()
  await form.getByRole('button', { name: '提交' }).click()
  await front.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('提交成功,等待审核')).toBeVisible()

  // The free ticket belongs to the second session of the scene, so its request waits in that
  // session's list of members.
  const host = await open(browser, baseURL, found.host, `/pages/user/party/member?sessionId=${found.sessionIds[1]}`)
  await host.getByRole('article').filter({ hasText: '客人小周' }).getByRole('button', { name: '通过' }).click()
  await host.getByRole('button', { name: '确定' }).click()
  await expect(host.getByText('已通过').first()).toBeVisible()
  await host.context().close()

  // The decision has opened its own page above.
  await page.goto('/pages/user/ticket/index')
  await front.getByRole('tab', { name: '已退票' }).click()
  await expect(front.getByRole('button', { name: '山脚下的晚饭' })).toHaveCount(2)
  const quit = -3
  // The paid ticket brings back 50.00 - 2.50 = 47.50, which lifts the balance from 150.00 to
  // 197.50; the free one adds nothing. Both sign-ups stay on record with the price they were made
  // at.
  expect(await held(server, found.guest)).toEqual({ balance: '197.50', signUps: [[quit, 0, '50.00'], [quit, 0, '0.00']] })
})
