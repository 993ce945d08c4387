/*
 * Holds the app to limits on download size, on time until something is seen, and on how long the
 * main thread may be blocked. Two functions are written to run inside the browser: one taps
 * through and reports times, the other reports the longest task. The tests pass them to
 * `page.evaluate` and compare the results with fixed bounds.
 */
import type { Page } from '@playwright/test'
import { gzipSync } from 'node:zlib'
import { expect, keep, test } from './fixtures'

// Tests running side by side would take processor time from each other and spoil the measurements.
// In serial mode a failure also skips the tests after it.
test.describe.configure({ mode: 'serial' })
test.beforeEach(({ context }) => keep(context, { agreement: true }))

/**
 * These settings go through the DevTools protocol, which needs Chromium. Rate 4 makes the
 * processor four times slower.
 */
const asPhone = async (page: Page) => {
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  // Every start is a first one.
  await session.send('Network.enable')
  await session.send('Network.setCacheDisabled', { cacheDisabled: true })
}

test('the first load is small', async ({ page, server: _ }) => {
  let size = 0
  // The listener has to be there before `goto`, or the first scripts would go uncounted. Each body
  // is compressed here, so the sum does not depend on whether the server compresses.
  page.on('response', async (response) => {
    if (/\.js$/.test(new URL(response.url()).pathname)) size += gzipSync(await response.body()).length
  })
  await page.goto('/pages/index/index')
  await expect(page.getByRole('navigation')).toBeVisible()
  await page.waitForLoadState('networkidle')
  expect(size).toBeLessThan(200_000)
  // If no script were counted, the size would stay 0 and the upper limit would pass without
  // proving anything.
  expect(size).toBeGreaterThan(0)
})

/** Taps as soon as there is something to tap, and tells how long what it leads to took. */
const tapThrough = async () => {
  // This helper sits inside because `evaluate` sends only the function's own source to the
  // browser, where nothing from this module exists. It looks once a frame and has no time limit of
  // its own. With the default empty text, the first element that fits the selector is taken.
  const seen = async (selector: string, text = '') => {
    for (;;) {
      const found = [...document.querySelectorAll<HTMLElement>(selector)].find((one) => one.textContent?.includes(text))
      if (found) return found
      await new Promise(requestAnimationFrame)
    }
  }
  const tab = await seen('button', '活动广场')
  tab.click()
  const title = await seen('.party-list h3')
  // `performance.now()` counts from the start of the navigation, so this is already the whole wait
  // for the first card. The page needs a difference: tapped at 2900 and seen at 3100 gives 200.
  const card = performance.now()
  // Nobody reads a card and taps it at once.
  await new Promise((resolve) => setTimeout(resolve, 1500))
  const start = performance.now()
  title.click()
  await seen('[data-route="/pages/party/index"] h1')
  return { card, opened: performance.now() - start }
}

/** In milliseconds. */
const CARD = 1500
const PAGE = 300

test('cards and pages come quickly on a phone’s processor', async ({ page, server: _ }) => {
  test.setTimeout(180_000)
  await asPhone(page)
  // The quickest of some tries: what else the machine does only ever slows one. A busy machine gets more of them.
  let card = Infinity
  let opened = Infinity
  // At least 5 and at most 25 tries, going on past five only while one of the best times is still
  // over its limit. With 1400 and 320 after five tries a sixth follows; if that one opens the page
  // in 290, the loop ends. The two best times may come from different tries.
  for (let count = 0; count < 5 || (count < 25 && (card >= CARD || opened >= PAGE)); count++) {
    // Returning at `commit` lets `tapThrough` start looking while the page is still loading;
    // waiting for the load event could make the card seem later than it was.
    await page.goto('/pages/index/index', { waitUntil: 'commit' })
    const found = await page.evaluate(tapThrough)
    card = Math.min(card, found.card)
    opened = Math.min(opened, found.opened)
  }
  console.log(`first card after ${Math.round(card)} ms, page after ${Math.round(opened)} ms`)
  expect(card).toBeLessThan(CARD)
  expect(opened).toBeLessThan(PAGE)
})

/** The longest time in which a page could do nothing else. */
const longestTask = () =>
  new Promise<number>((resolve) => {
    const tell = (list: PerformanceObserverEntryList) => resolve(Math.max(...list.getEntries().map(({ duration }) => duration)))
    // `buffered` also hands over tasks that ended before the observer existed, so this can be
    // asked after the page has settled.
    new PerformanceObserver(tell).observe({ type: 'longtask', buffered: true })
    // Without a long task the observer never calls back, so after a second the answer is 0. Once
    // the promise is resolved, this later call changes nothing.
    setTimeout(resolve, 1000, 0)
  })

test('no text of somebody else keeps a page busy', async ({ page, context, server }) => {
  const { author, dynamicId } = await server.enter<{ author: { userId: string }; dynamicId: string }>('long-texts')
  await server.signIn(context, '13900000002')
  const opened: [address: string, words: string, tab?: string][] = [
    ['/pages/index/index', 'aاaا'],
    [`/pages/dynamic/index?dynamicId=${dynamicId}`, 'aاaا'],
    [`/pages/message/chat/index?userId=${author.userId}`, '看完了吗'],
    [`/pages/user/index?userId=${author.userId}`, 'aاaا', '资料'],
  ]
  for (const [address, words, tab] of opened) {
    // Each `goto` loads a new document, so the tasks measured belong to this address alone.
    await page.goto(address)
    if (tab) await page.getByText(tab, { exact: true }).click()
    await expect(page.getByText(words).filter({ visible: true }).first()).toBeVisible()
    expect(await page.evaluate(longestTask), address).toBeLessThan(1000)
  }
})

test('nor do many of the longest messages that come at once', async ({ page, context, server, browser }) => {
  const there = await browser.newContext({ baseURL: server.url })
  const author = await server.signIn(there, '13900000011')
  const reader = await server.signIn(context, '13900000012')
  const writer = await there.newPage()
  await writer.goto('/pages/index/index')
  await page.goto(`/pages/message/chat/index?userId=${author.userId}`)
  // The chat has to be open before anything is sent, so that the messages arrive at a page already
  // showing it.
  await expect(page.getByLabel('消息', { exact: true })).toBeVisible()
  await writer.evaluate(async (targetId) => {
    const say = (content: string) => window.velmora.rong.sendMsg({ type: 1, targetId, messageType: 'RC:TxtMsg', content: { content } })
    // That is 120 messages of 5000 characters each, all under way together. The short one goes out
    // only after they have all been sent, so seeing it marks the end of the flood.
    await Promise.all(Array.from({ length: 120 }, () => say('aا'.repeat(2500))))
    await say('看完了吗')
  }, reader.userId)
  await expect(page.locator('.message', { hasText: '看完了吗' })).toBeInViewport({ timeout: 30_000 })
  expect(await page.evaluate(longestTask)).toBeLessThan(1000)
})
