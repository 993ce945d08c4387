import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { showPictureToCamera, showToCamera, withCamera } from './camera'
import { expect as usual, test } from './fixtures'

test.use(withCamera)

// Small machines need long for each picture of the camera.
test.describe.configure({ timeout: 180_000 })
const expect = usual.configure({ timeout: 40_000 })

/** How shared links begin, as the app itself has learnt it. */
const knownLinks = async (page: Page) => {
  const stored = () => page.evaluate(() => localStorage.getItem('velmora:configParams'))
  await expect.poll(stored).not.toBeNull()
  return JSON.parse((await stored())!) as Record<string, string>
}

const front = (page: Page) => page.locator('.page:not([inert])')

test.beforeEach(async ({ context, page, server }) => {
  await showToCamera()
  await server.signIn(context, '13800000001')
  await page.goto('/pages/gallery/index')
})

test('what a member scans leads where it says', async ({ page }) => {
  const links = await knownLinks(page)
  const cases: [text: string, address: string][] = [
    [`${links['party.homepage.h5.url']}11`, '/pages/party/index?partyId=11'],
    ['{"sessionId":"18","App":"Velmora"}', '/pages/user/ticket/check/user?sessionId=18'],
    ['a text of no use', '/pages/gallery/index'],
  ]
  for (const [text, address] of cases) {
    await test.step(address, async () => {
      // As in the first moment after the very first start.
      await page.evaluate(() => localStorage.removeItem('velmora:configParams'))
      await showToCamera(text)
      const opened = page.waitForURL('**/components/scan/scanCode**')
      await page.getByRole('button', { name: '扫一扫' }).click()
      await opened
      await expect(page).toHaveURL(address)
      // One page opened, and the scanner closed.
      if (address !== '/pages/gallery/index') await page.goBack()
      await expect(page).toHaveURL('/pages/gallery/index')
    })
  }
})

test('a host checks one ticket after the other, each once', async ({ page }) => {
  await showToCamera('{"ticketId":"5","App":"Velmora"}')
  await page.getByRole('button', { name: '局主验票' }).click()
  await expect(page.getByText('扫码签到')).toBeVisible()
  await expect(page).toHaveURL('/pages/user/ticket/check/master?sessionId=3001&ticketId=5')

  // The ticket just checked is still before the camera and isn't checked again.
  await page.goBack()
  await expect(page).toHaveURL(/scanCode/)
  await expect(front(page).locator('video.ready')).toBeVisible()
  await page.waitForTimeout(1500)
  await expect(page).toHaveURL(/scanCode/)

  await page.goBack()
  await showToCamera('{"ticketId":"6","App":"Velmora"}')
  await page.getByRole('button', { name: '局主验票' }).click()
  await expect(page).toHaveURL('/pages/user/ticket/check/master?sessionId=3001&ticketId=6')
})

test('the code on a saved poster leads to what was shared', async ({ context, page, server }) => {
  test.slow()
  const { partyId } = await server.enter<{ partyId: string }>('join-free')
  const { userId } = await server.signIn(context, '13800000001')
  const posters: [address: string, share: string][] = [
    [`/pages/party/index?partyId=${partyId}`, '转发'],
    // With a face over the middle of its code.
    [`/pages/user/index?userId=${userId}`, '更多'],
  ]
  for (const [address, share] of posters) {
    await test.step(address, async () => {
      await page.goto(address)
      await front(page).getByRole('button', { name: share }).first().click()
      const saved = page.waitForEvent('download')
      await page.getByRole('button', { name: '海报' }).click()
      const poster = await (await saved).path()

      await showPictureToCamera(page, await readFile(poster))
      await page.goto('/pages/gallery/index')
      await page.getByRole('button', { name: '扫一扫' }).click()
      await expect(page).toHaveURL(address)
    })
  }
})

test('the scanner of the my page leads to the host sales page in its place', async ({ page }) => {
  await page.getByRole('button', { name: '扫一扫' }).click()
  await front(page).getByRole('button', { name: '进入局主验票' }).click()
  await expect(page).toHaveURL('/pages/user/master/index')
  await page.goBack()
  await expect(page).toHaveURL('/pages/gallery/index')
})

test.describe('without the camera', () => {
  test.use({ permissions: ['geolocation'] })

  test('a question leads to the settings, and the scanner says how to go on', async ({ page }) => {
    await page.getByRole('button', { name: '扫一扫' }).click()
    await expect(page.getByText('请允许获取摄像头权限,更好的体验Velmora')).toBeVisible()
    await page.getByRole('button', { name: '取消' }).click()
    await expect(page).toHaveURL('/pages/gallery/index')

    // Refused only when the camera is asked for.
    await page.goto('/components/scan/scanCode')
    await expect(page.getByText('无法使用相机')).toBeVisible()
  })
})
