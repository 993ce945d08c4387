/*
 * Browser tests of the chat across devices and windows. A browser context stands for a device, two
 * pages of one context for two windows that share storage. `open` signs a phone number in and
 * opens a page, and messages are written either through the form with `say` or in bulk with
 * `write`. The tests then cut connections, hold locks or refuse requests, and check that each side
 * still ends up with the right messages and counts.
 */
import type { BrowserContext, Page } from '@playwright/test'
import { expect, keep, signIn, test, type LocalServer } from './fixtures'

const host = '13800000002'
const friend = '13800000003'

const say = async (page: Page, text: string) => {
  await page.getByLabel('消息', { exact: true }).fill(text)
  await page.getByRole('button', { name: '发送', exact: true }).click()
}

/**
 * Signs in before the page exists, so its first load is already signed in. The address is made
 * complete with `server.url` and doesn't depend on a base address of the context.
 */
const open = async (server: LocalServer, context: BrowserContext, phone: string, path: string) => {
  const { userId } = await server.signIn(context, phone)
  const page = await context.newPage()
  await page.goto(server.url + path)
  return { userId, page }
}

/** Many messages from one person to another, as after some busy days. */
const write = (page: Page, to: string, count: number) =>
  page.evaluate(async ([targetId, number]) => {
    // Each message is awaited before the next is sent, which keeps the order that the test
    // compares later.
    for (let i = 1; i <= number; i++) {
      await window.velmora.rong.sendMsg({ type: 1, targetId, messageType: 'RC:TxtMsg', content: { content: `No. ${i}.` } })
    }
  }, [to, count] as const)

const rows = (page: Page) => page.locator('.lists .row')

test('a new device has every conversation, and reads older messages as one scrolls', async ({ server, browser }) => {
  const [here, there] = [await browser.newContext(), await browser.newContext()]
  const writer = await open(server, here, friend, '/pages/index/index')
  // Only the host's id is wanted here; their device is opened after the messages have been
  // written.
  const { userId } = await server.post<{ userId: string }>('/local/sign-in', { phone: host })
  await write(writer.page, userId, 105)

  const { page } = await open(server, there, host, '/pages/message/index')
  await expect(rows(page)).toHaveCount(9)
  // The conversation with the latest message comes first, so this is the one with the friend.
  await rows(page).first().click()
  await expect(page.locator('.message', { hasText: 'No. 105.' })).toBeVisible()
  const chat = page.locator('.messages')
  // Older messages are loaded in parts, so one turn of the wheel may not reach the oldest.
  // `toPass` repeats the whole block, and the short timeout lets the next turn come soon.
  await expect(async () => {
    await chat.hover()
    await page.mouse.wheel(0, -5000)
    await expect(page.getByText('阿澈,周六的徒步还有位置吗?')).toBeVisible({ timeout: 300 })
  }).toPass()
  const held = await page.evaluate(async (from) => {
    // `toId` holds the other person of the conversation, even for messages which that person
    // wrote.
    const all = await window.velmora.SQLite.executeSQL<{ content: string }>(
      "SELECT content FROM tb_message WHERE toId = ? AND type = '1' ORDER BY sentTime", [from])
    return all.map(({ content }) => content)
  }, writer.userId)
  expect(held).toHaveLength(110)
  // 110 messages are 5 from before and the 105 new ones. Without the first 5 the rest must run
  // from No. 1. to No. 105., so nothing is missing, doubled or out of order.
  expect(held.slice(5)).toEqual(Array.from({ length: 105 }, (_, i) => `No. ${i + 1}.`))

  // Whoever writes and leaves doesn't wait for files that another window has.
  await writer.page.goto(`/pages/message/chat/index?userId=${userId}`)
  // A static file of the same origin is enough: it shares locks and broadcast channels with the
  // app's window without running the app.
  const other = await there.newPage()
  await other.goto(`${server.url}/static/logo.png`)
  await other.evaluate(() => new Promise<void>((resolve) => {
    // The outer promise resolves when the lock is granted. The inner one never does, so the lock
    // is held until the page closes.
    void navigator.locks.request('velmora-sqlite', () => new Promise(() => resolve()))
    const words = new BroadcastChannel('velmora-sqlite')
    words.postMessage('')
    // As long as it says so, it is waited for.
    setInterval(() => words.postMessage('working'), 500)
  }))
  await say(page, '先走了')
  await say(page, '明天见')
  // The lock is still held at this point, so both messages had to go out without it.
  await expect(writer.page.locator('.message', { hasText: '明天见' })).toBeVisible()
  await there.close()
  await here.close()
})

test('two windows of one browser show the same; a deleted conversation is gone', async ({ server, context }) => {
  const { userId } = await server.post<{ userId: string }>('/local/sign-in', { phone: friend })
  const chat = `/pages/message/chat/index?userId=${userId}`
  const { page } = await open(server, context, host, chat)
  const second = await context.newPage()
  let isCut = false
  let cut = () => {}
  // Has to be set before the page loads, so that its first connection already runs through here.
  // While `isCut` is true, each new attempt is closed at once and the window stays offline.
  await second.routeWebSocket(/\/local\/im/, (line) => {
    if (isCut) return void line.close()
    const service = line.connectToServer()
    // Replaced at each connection, so that calling it ends the latest one on both sides.
    cut = () => void Promise.all([service.close(), line.close()])
  })
  await second.goto(chat)
  await expect(second.getByText('要!需要自己带登山杖吗')).toBeVisible()
  await say(page, '从第一个窗口')
  await expect(second.getByText('从第一个窗口')).toBeVisible()
  await say(second, '从第二个窗口')
  await expect(page.getByText('从第二个窗口')).toBeVisible()
  // The window that sent the message must not show it a second time when it comes back from the
  // other one.
  await expect(page.getByText('从第一个窗口')).toHaveCount(1)

  // What only one of them hears of, the other finds when it is connected again.
  isCut = true
  // The flag is already set at this point. In the other order the window could reconnect at once
  // and hear the message live.
  cut()
  await say(page, '第二个窗口没听到')
  // The message must have been sent before the second window may connect again, or it could still
  // arrive live instead of being fetched.
  await expect(page.locator('.message', { hasText: '没听到' }).getByLabel('正在发送')).toHaveCount(0)
  isCut = false
  await expect(second.getByText('第二个窗口没听到')).toBeVisible()

  await page.goto('/pages/message/index')
  await expect(rows(page)).toHaveCount(9)
  const row = page.locator('.swipe-row', { hasText: '第二个窗口没听到' })
  await row.getByText('删除').click()
  await page.getByRole('button', { name: '确认' }).click()
  // One of nine conversations is gone, and the reload shows that it doesn't come back.
  await expect(rows(page)).toHaveCount(8)
  await page.reload()
  await expect(rows(page)).toHaveCount(8)
  await page.goto(chat)
  await say(page, '重新开始')
  await expect(page.getByText('重新开始')).toBeVisible()
  // Only the new message: writing to the same person again must not bring the deleted history
  // back.
  await expect(page.locator('.message')).toHaveCount(1)
})

test('a sign-in that was cut short before the chat token came has its chat all the same', async ({ server, context, page }) => {
  await keep(context, { agreement: true })
  let isCut = true
  // The flag is read at each request, so changing it is enough to let the token through later.
  await context.route('**/api/user/rong-cloud-token', (route) => (isCut ? route.abort() : route.fallback()))
  await page.goto(`${server.url}/pages/login/index`)
  await signIn(page, host)
  // The user is stored although the token was refused. This is the half-finished sign-in that the
  // test is about.
  await expect.poll(() => page.evaluate(() => !!localStorage.getItem('velmora:userInfo'))).toBe(true)
  await page.goto('/pages/message/index')
  // The token was still refused while the message page loaded the first time, so the reload is
  // what has to fetch it.
  isCut = false
  await page.reload()
  await expect(rows(page)).toHaveCount(9)
})

test('what is read on one device is not counted on the other any more', async ({ server, context, browser }) => {
  const there = await browser.newContext()
  const [{ page }, { page: other }] = [
    await open(server, context, host, '/pages/message/index'), await open(server, there, host, '/pages/message/index'),
  ]
  const badges = other.locator('.lists .badge')
  await expect(badges).toHaveCount(8)
  // The other device is never reloaded: opening one conversation here must take its badge from 8
  // to 7 there, the next from 7 to 6.
  for (const [text, left] of [['飞盘队服', 7], ['审核消息', 6]] as const) {
    await rows(page).filter({ hasText: text }).click()
    await expect(badges).toHaveCount(left)
    // The list must have been left before going back, or `goBack` would leave the list itself.
    await expect(page).not.toHaveURL(/message\/index/)
    await page.goBack()
  }
  await there.close()
})
