import type { Page } from '@playwright/test'
import { gzipSync } from 'node:zlib'
import { expect, keep, test } from './fixtures'

test.describe.configure({ mode: 'serial' })
test.beforeEach(({ context }) => keep(context, { agreement: true }))

const asPhone = async (page: Page) => {
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 })
}

test('the first load is small', async ({ page, server: _ }) => {
  let size = 0
  page.on('response', async (response) => {
    if (/\.js$/.test(new URL(response.url()).pathname)) size += gzipSync(await response.body()).length
  })
  await page.goto('/pages/index/index')
  await expect(page.getByRole('navigation')).toBeVisible()
  await page.waitForLoadState('networkidle')
  expect(size).toBeLessThan(200_000)
  expect(size).toBeGreaterThan(0)
})

test('cards and pages come quickly on a phone’s processor', async ({ page, server: _ }) => {
  await asPhone(page)
  const measure = async () => {
    await page.goto('/pages/index/index', { waitUntil: 'commit' })
    await page.getByText('活动广场').click()
    await page.locator('.party-list article').first().waitFor()
    const card = await page.evaluate(() => performance.now())
    const opened = await page.evaluate(async () => {
      const start = performance.now()
      document.querySelector<HTMLElement>('.party-list h3')!.click()
      while (!document.querySelector('[data-route="/pages/party/index"] .scroller > *')) {
        await new Promise(requestAnimationFrame)
      }
      return performance.now() - start
    })
    return { card, opened }
  }
  // The quickest of some tries: what else the machine does only ever slows one.
  const tries = [await measure(), await measure(), await measure()]
  const card = Math.min(...tries.map((one) => one.card))
  const opened = Math.min(...tries.map((one) => one.opened))
  console.log(`first card after ${Math.round(card)} ms, page after ${Math.round(opened)} ms`)
  expect(card).toBeLessThan(1500)
  expect(opened).toBeLessThan(300)
})
