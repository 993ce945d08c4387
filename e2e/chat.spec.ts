/*
 * Tests messaging below the chat pages: messages are sent and stored rows are read through the
 * objects that the app puts on `window.velmora`. Two browser contexts stand for two people, since
 * contexts share no storage, while two pages of one context stand for two tabs of one person.
 * `start` signs a context in before its page opens, and its user id then addresses `send` and
 * `textsFrom`. Arrival takes time, so most results are polled for.
 */
import type { BrowserContext, Page } from '@playwright/test'
import type { SQLite } from '../src/common/sqlite'
import type { rong } from '../src/common/im'
import type { go } from '../src/common/navigation'
import { expect, keep, test, type LocalServer } from './fixtures'

/**
 * Types for the callbacks that run in the browser. The imports are types only, so none of the
 * app's code is loaded into the test process.
 */
declare global {
  interface Window {
    velmora: { go: typeof go; rong: typeof rong; SQLite: typeof SQLite }
  }
}

const start = async (server: LocalServer, context: BrowserContext, phone: string) => {
  const { userId } = await server.signIn(context, phone)
  const page = await context.newPage()
  await page.goto('/pages/index/index')
  return { userId, page }
}

/**
 * The callback runs in the page and cannot see the test's variables, so the values are handed over
 * as an argument.
 */
const send = (page: Page, targetId: string, text: string) =>
  page.evaluate(
    ([to, content]) =>
      window.velmora.rong.sendMsg({ type: 1, targetId: to, messageType: 'RC:TxtMsg', content: { content } }),
    [targetId, text] as const,
  )

/**
 * In the reader's table `toId` holds the id of the other person, also for messages received. The
 * rows come in the order of their ids, so comparing the whole list shows a lost, doubled or
 * misplaced message.
 */
const textsFrom = (page: Page, userId: string) =>
  page.evaluate(async (from) => {
    const rows = await window.velmora.SQLite.executeSQL<{ content: string }>(
      "SELECT content FROM tb_message WHERE toId = ? AND type = '1' ORDER BY id",
      [from],
    )
    return rows.map(({ content }) => content)
  }, userId)

const unread = (page: Page) => page.locator('.tab-bar .badge')

test('a message reaches the other person, is stored and counted, and is there after a reload', async ({
  server,
  browser,
}) => {
  const [here, there] = [await browser.newContext(), await browser.newContext()]
  const writer = await start(server, here, '13900000011')
  const reader = await start(server, there, '13900000012')

  // The greeting that everybody finds who is new.
  await expect(unread(reader.page)).toHaveText('1')
  // The quotation marks in the text have to survive sending and storing.
  await send(writer.page, reader.userId, '周末一起去"看展"吗?')
  await expect.poll(() => textsFrom(reader.page, writer.userId)).toEqual(['周末一起去"看展"吗?'])
  await expect(unread(reader.page)).toHaveText('2')

  await reader.page.reload()
  await expect.poll(() => textsFrom(reader.page, writer.userId)).toEqual(['周末一起去"看展"吗?'])
  // Still the greeting and one message: a reload must not count what is stored a second time.
  await expect(unread(reader.page)).toHaveText('2')

  // What comes while the app is closed is there when it opens again.
  await reader.page.close()
  // The reader has no page open now, but the context lives on and keeps its storage for the next
  // page.
  await send(writer.page, reader.userId, '我买好票了')
  const page = await there.newPage()
  await page.goto('/pages/index/index')
  await expect.poll(() => textsFrom(page, writer.userId)).toEqual(['周末一起去"看展"吗?', '我买好票了'])
  await here.close()
  await there.close()
})

test('a message goes out once when the connection breaks before the answer', async ({ server, browser }) => {
  const [here, there] = [await browser.newContext(), await browser.newContext()]
  let breaks = false
  // Has to be in place before `start` opens the page, or the connection would bypass it. What the
  // page sends passes through untouched; what the service sends goes through the handler below.
  await here.routeWebSocket(/\/local\/im/, (line) => {
    const service = line.connectToServer()
    service.onMessage((text) => {
      if (!breaks) return line.send(text)
      // Swallows one message from the service and cuts both ends. The flag is cleared first, so
      // the connection that follows is left alone.
      breaks = false
      void service.close()
      void line.close()
    })
  })
  const writer = await start(server, here, '13900000011')
  const reader = await start(server, there, '13900000012')
  await send(writer.page, reader.userId, 'one')
  // From here the next word from the service is lost. The page cannot tell whether "two" arrived
  // and has to send it again without the reader storing it twice.
  breaks = true
  await send(writer.page, reader.userId, 'two')
  await send(writer.page, reader.userId, 'three')
  await expect.poll(() => textsFrom(reader.page, writer.userId)).toEqual(['one', 'two', 'three'])
  await here.close()
  await there.close()
})

test('tabs share the database, and the second takes over when the first closes', async ({ server, browser }) => {
  const [here, there] = [await browser.newContext(), await browser.newContext()]
  const writer = await start(server, here, '13900000011')
  const first = await start(server, there, '13900000012')
  // Waits until the first tab has answered a query, so its database is open before the second tab
  // starts.
  await expect.poll(() => textsFrom(first.page, writer.userId)).toEqual([])
  const second = await there.newPage()
  await second.goto('/pages/index/index')
  await expect.poll(() => textsFrom(second, writer.userId)).toEqual([])

  await send(writer.page, first.userId, 'one')
  await expect.poll(() => textsFrom(second, writer.userId)).toEqual(['one'])

  // A phone stops what nobody looks at; a browser puts aside what one has left, to bring it back later.
  const holders = () => second.evaluate(async () => (await navigator.locks.query()).held!.length)
  await expect.poll(holders).toBe(1)
  for (const page of [first.page, second]) {
    await page.evaluate(() => {
      // An own property hides the getter of the prototype. It is configurable so that it can be
      // deleted further down, which makes the real value show again.
      Object.defineProperty(document, 'hidden', { configurable: true, value: true })
      document.dispatchEvent(new Event('visibilitychange'))
    })
  }
  await expect.poll(holders).toBe(0)
  await second.evaluate(() => {
    Reflect.deleteProperty(document, 'hidden')
    document.dispatchEvent(new Event('visibilitychange'))
  })
  // Not polled: the query itself has to wait until the tab has the database back.
  expect(await textsFrom(second, writer.userId)).toEqual(['one'])
  expect(await holders()).toBe(1)
  // `persisted` says that the page is being kept for a later return. The lock must be let go even
  // then, and the next query must get it back.
  await second.evaluate(() => dispatchEvent(new PageTransitionEvent('pagehide', { persisted: true })))
  await expect.poll(holders).toBe(0)
  expect(await textsFrom(second, writer.userId)).toEqual(['one'])

  await first.page.close()
  await send(writer.page, first.userId, 'two')
  await expect.poll(() => textsFrom(second, writer.userId)).toEqual(['one', 'two'])
  await here.close()
  await there.close()
})

// The party id is above 2^53 and stands in `extra` as a bare number. Read as a JavaScript number
// it would be rounded, and the address would not end in the same digits.
test('a push notice opens its page, signed in or not', async ({ server, context, browser }) => {
  const payload = { targetType: 'party', action: 'homepage', extra: '{"partyId":1765432109876543211}' }
  /** Pages begin to listen a moment after their start, so the notice is sent until one hears it. */
  const opensParty = (page: Page, to: { userId?: string }) =>
    expect(async () => {
      // Without a `userId` the notice still has to reach the page that is not signed in. The short
      // timeout below lets `toPass` send again soon.
      await server.post('/local/push', { ...to, payload })
      await expect(page).toHaveURL(/pages\/party\/index\?partyId=1765432109876543211$/, { timeout: 1000 })
    }).toPass()

  const { userId, page } = await start(server, context, '13900000012')
  await opensParty(page, { userId })

  const stranger = await browser.newContext()
  await keep(stranger, { agreement: true })
  const other = await stranger.newPage()
  await other.goto('/pages/index/index')
  await opensParty(other, {})
  await stranger.close()
})
