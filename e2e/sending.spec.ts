import type { BrowserContext, Page } from '@playwright/test'
import sharp from 'sharp'
import { expect, test } from './fixtures'

/** A line that can fall silent without either side noticing, or carry no more word of what was sent. */
const spoilLine = async (context: BrowserContext) => {
  const line = { isDead: false, losesSent: false, refuses: false }
  await context.routeWebSocket(/\/local\/im/, (page) => {
    const service = page.connectToServer()
    page.onMessage((text) => {
      const { id, ask } = JSON.parse(String(text)) as { id: number; ask: string }
      if (line.refuses && ask === 'send') page.send(JSON.stringify({ id, error: { code: 20000, message: 'no' } }))
      else if (!line.isDead) service.send(text)
    })
    service.onMessage((text) => line.isDead || (line.losesSent && String(text).includes('RC:ImgMsg')) || page.send(text))
  })
  return line
}

const say = async (page: Page, text: string) => {
  await page.getByLabel('消息', { exact: true }).fill(text)
  await page.getByRole('button', { name: '发送', exact: true }).click()
}

const said = (page: Page) => page.locator('.page:visible .message .bubble')
const waiting = (page: Page) => page.getByRole('button', { name: '正在发送' })

test('what is written on a dead line stands in its place until it has gone out, once and in order', async ({ server, context, browser }) => {
  const there = await browser.newContext({ baseURL: server.url })
  const writer = await server.signIn(context, '13900000011')
  const reader = await server.signIn(there, '13900000012')
  const line = await spoilLine(context)
  const page = await context.newPage()
  const chat = `/pages/message/chat/index?userId=${reader.userId}`
  await page.goto(chat)
  const other = await there.newPage()
  await other.goto(`/pages/message/chat/index?userId=${writer.userId}`)
  await say(page, '零')
  await expect(said(other)).toHaveText(['零'])

  line.isDead = true
  for (const text of ['一', '二', '三']) await say(page, text)
  await expect(said(page)).toHaveText(['零', '一', '二', '三'])
  await page.reload()
  await expect(said(page)).toHaveText(['零', '一', '二', '三'])
  await expect(waiting(page)).toHaveCount(3)
  await page.goto('/pages/index/index')
  await page.goto(chat)
  await expect(said(page)).toHaveText(['零', '一', '二', '三'])
  await expect(said(other)).toHaveText(['零'])

  line.isDead = false
  await page.reload()
  await expect(said(other)).toHaveText(['零', '一', '二', '三'])
  await expect(waiting(page)).toHaveCount(0)
  await expect(said(page)).toHaveText(['零', '一', '二', '三'])
  await there.close()
})

test('what waits for the line leads the list of chats, and what one window removes no other one sends', async ({ server, context, browser }) => {
  const there = await browser.newContext({ baseURL: server.url })
  const writer = await server.signIn(context, '13900000011')
  const reader = await server.signIn(there, '13900000012')
  const line = await spoilLine(context)
  const [page, second, other] = [await context.newPage(), await context.newPage(), await there.newPage()]
  await other.goto(`/pages/message/chat/index?userId=${writer.userId}`)
  await say(other, '在吗')
  // A clock that is a day late puts nothing above what was said before.
  await page.clock.setFixedTime(new Date(Date.now() - 86_400_000))
  for (const window of [page, second]) {
    await window.goto(`/pages/message/chat/index?userId=${reader.userId}`)
    await expect(said(window)).toHaveText(['在吗'])
  }

  line.isDead = true
  for (const text of ['一', '二']) await say(page, text)
  for (const window of [page, second]) await expect(said(window)).toHaveText(['在吗', '一', '二'])
  await waiting(second).first().click()
  await second.getByRole('menuitem', { name: '删除' }).click()
  for (const window of [page, second]) await expect(said(window)).toHaveText(['在吗', '二'])
  await second.goto('/pages/message/index')
  await expect(second.locator('.lists .row').first()).toContainText('[待发送] 二')
  line.isDead = false
  await expect(said(other)).toHaveText(['在吗', '二'], { timeout: 30_000 })
  await expect(second.getByText('[待发送]')).toBeHidden()
  await expect(waiting(page)).toHaveCount(0)
  await expect(said(page)).toHaveText(['在吗', '二'])
  await there.close()
})

test('a picture whose upload hangs, and whose answers get lost, stands once at both ends', async ({ server, context, browser }) => {
  const there = await browser.newContext({ baseURL: server.url })
  const writer = await server.signIn(context, '13900000011')
  const reader = await server.signIn(there, '13900000012')
  const line = await spoilLine(context)
  const page = await context.newPage()
  await page.goto(`/pages/message/chat/index?userId=${reader.userId}`)
  const other = await there.newPage()
  await other.goto(`/pages/message/chat/index?userId=${writer.userId}`)
  await say(page, '看')
  await expect(said(other)).toHaveText(['看'])

  await page.getByLabel('更多').click()
  // Nothing comes of the first two uploads, and no answer of the third. The other store answers, and then the line falls silent.
  let uploads = 0
  await page.route('**/local/im/files**', async (route) => {
    if (route.request().method() === 'POST' && ++uploads < 4) {
      if (uploads === 3) await route.fetch().then(() => route.abort())
      return
    }
    line.losesSent = true
    await route.continue()
  })
  const choosing = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '照片' }).click()
  // Its thumbnail would be too much for a message if it were as long.
  const noise = { type: 'gaussian' as const, mean: 128, sigma: 60 }
  const buffer = await sharp({ create: { width: 50, height: 3000, channels: 3, background: 'white', noise } }).png().toBuffer()
  await (await choosing).setFiles({ name: 'long.png', mimeType: 'image/png', buffer })
  await expect.poll(() => uploads).toBe(1)
  await page.reload()
  await expect.poll(() => uploads).toBe(2)
  await waiting(page).click()
  await page.getByRole('menuitem', { name: '重新发送' }).click()
  await expect(other.getByLabel('查看图片')).toHaveCount(1)
  await expect(page.getByLabel('查看图片')).toHaveCount(1)
  await expect(waiting(page)).toHaveCount(1)
  await page.reload()
  await expect(waiting(page)).toHaveCount(1)
  line.losesSent = false
  await page.reload()
  await expect(waiting(page)).toHaveCount(0)
  await expect(page.getByLabel('查看图片')).toHaveCount(1)
  await expect(other.getByLabel('查看图片')).toHaveCount(1)
  await there.close()
})

test('in a group, what was refused is sent again or removed; a card shared without a connection follows later', async ({ server, context, page }) => {
  await server.signIn(context, '13800000007')
  const line = await spoilLine(context)
  await page.goto('/pages/message/index')
  await page.getByRole('button', { name: '群聊一起去贡嘎' }).click()
  await expect(page).toHaveURL(/message\/group\/index/)
  const chat = page.url()
  await expect(page.locator('.message').first()).toBeVisible()

  line.refuses = true
  for (const text of ['甲', '乙']) await say(page, text)
  const refused = page.getByRole('button', { name: '发送失败' })
  await expect(refused).toHaveCount(2)
  await page.reload()
  await expect(refused).toHaveCount(2)
  line.refuses = false
  await refused.first().click()
  await page.getByRole('menuitem', { name: '删除' }).click()
  await expect(refused).toHaveCount(1)
  await refused.click()
  await page.getByRole('menuitem', { name: '重新发送' }).click()
  await expect(refused).toHaveCount(0)
  await expect(waiting(page)).toHaveCount(0)
  await expect(said(page).last()).toHaveText('乙')
  await expect(said(page).filter({ hasText: /^甲$/ })).toHaveCount(0)

  await page.goto('/pages/index/index')
  await page.getByRole('article').first().getByRole('button', { name: '转发' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '消息', exact: true }).click()
  await page.getByRole('checkbox', { name: '一起去贡嘎' }).click()
  line.isDead = true
  await page.getByRole('button', { name: /分享 ?\(1\)/ }).click()
  await expect(page.getByText('恢复后会自动发送')).toBeVisible({ timeout: 30_000 })
  await expect(page).toHaveURL(/pages\/index\/index/)
  await page.goto(chat)
  await expect(waiting(page)).toHaveCount(1)
  line.isDead = false
  await page.reload()
  await expect(waiting(page)).toHaveCount(0)
  await expect(page.locator('.share-message')).toBeVisible()
})
