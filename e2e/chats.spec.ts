/*
 * Plays conversations through the chat pages as two people would see them, one browser context for
 * each. One side writes while the other has the message list or the chat open, so new rows, badges
 * and cards must appear without a reload. The unread numbers build on each other through the first
 * test, so a message added there changes the counts further down.
 */
import type { Page } from '@playwright/test'
import { findBrowser } from '../scripts/browser'
import { expect, test } from './fixtures'

// The fake device stands in for a microphone and the permission is given beforehand, so recording
// starts without a prompt.
test.use({
  permissions: ['geolocation', 'microphone'],
  launchOptions: { executablePath: findBrowser({ withCamera: true }), args: ['--use-fake-device-for-media-stream'] },
})

const picture = 'public/static/party_list_default.png'

const say = async (page: Page, text: string) => {
  await page.getByLabel('消息', { exact: true }).fill(text)
  await page.getByRole('button', { name: '发送', exact: true }).click()
}

test('two people talk: words, a picture, a voice; each one sees at once what is new', async ({ server, context, browser }) => {
  const there = await browser.newContext({ baseURL: server.url })
  await server.signIn(context, '13900000011')
  const other = await server.signIn(there, '13900000012')
  const reader = await there.newPage()
  await reader.goto('/pages/message/index')
  const page = await context.newPage()
  await page.goto(`/pages/message/chat/index?userId=${other.userId}`)

  // Phones still compose the last word when the button is tapped.
  const field = page.getByLabel('消息', { exact: true })
  const keyboard = await context.newCDPSession(page)
  for (const [word, send] of [['button', () => page.getByText('发送', { exact: true }).click()], ['key', () => field.press('Enter')]] as const) {
    await field.pressSequentially('by the ')
    // Leaves the word in composition, not yet committed to the field. Both the button and the
    // Enter key must send it with the rest and leave nothing behind.
    await keyboard.send('Input.imeSetComposition', { text: word, selectionStart: word.length, selectionEnd: word.length })
    await send()
    await expect(page.getByText(`by the ${word}`, { exact: true })).toBeVisible()
    await expect(field).toHaveValue('')
  }
  await say(page, '周末一起去看展吗 😀')
  await page.getByLabel('更多').click()
  // Waiting begins before the click, or the event could pass unnoticed.
  const choosing = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '照片' }).click()
  await (await choosing).setFiles(picture)
  await expect(page.getByLabel('查看图片')).toBeVisible()
  await page.getByLabel('说话').click()
  await page.getByText('按住 说话').hover()
  await page.mouse.down()
  // Recording has begun once this shows, so the time that follows counts towards its length.
  await expect(page.getByText('松开 结束')).toBeVisible()
  // Anything shorter than a second is not sent.
  await page.waitForTimeout(1100)
  await page.mouse.up()
  await expect(page.getByText(/\d''/)).toBeVisible()

  const row = reader.locator('.lists .row').first()
  await expect(row).toContainText('[语音]')
  // Two composed texts, one typed text, the picture and the voice.
  await expect(row.locator('.badge')).toHaveText('5')
  const tab = reader.locator('.tab-bar .badge')
  // Together with the greeting that everybody finds who is new.
  await expect(tab).toHaveText('6')
  await reader.reload()
  // The same number must come from what is stored, not just from what was counted as it arrived.
  await expect(row.locator('.badge')).toHaveText('5')
  await row.click()
  await expect(reader.getByText('周末一起去看展吗 😀')).toBeVisible()
  await expect(reader.getByLabel('查看图片')).toBeVisible()
  await expect(reader.getByText(/\d''/)).toBeVisible()
  await say(reader, '好呀')
  // Narrowed to the message itself, because the log for screen readers holds the same words.
  await expect(page.locator('.message').getByText('好呀')).toBeVisible()
  // Screen readers are told what comes, not what was there.
  await expect(page.getByRole('log')).toHaveText(/: 好呀$/)
  // The reader's log stays empty: the five messages were there when the chat opened, and one's own
  // answer is not announced.
  await expect(reader.getByRole('log')).toBeEmpty()

  await reader.goBack()
  await expect(row).toContainText('好呀')
  await expect(row.locator('.badge')).toHaveCount(0)
  // Opening the chat takes its five off the six, and the greeting remains.
  await expect(tab).toHaveText('1')
  await there.close()
})

test('a post goes as a card to those with whom one has talked last', async ({ server, context, page, browser }) => {
  const there = await browser.newContext({ baseURL: server.url })
  const { userId } = await server.signIn(context, '13800000003')
  await server.signIn(there, '13800000008')
  const reader = await there.newPage()
  // The chat is open before anything is shared, so the card has to turn up in it live.
  await reader.goto(`/pages/message/chat/index?userId=${userId}`)
  await page.goto('/pages/index/index')
  await page.getByRole('article').first().getByRole('button', { name: '转发' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '消息', exact: true }).click()
  await expect(page).toHaveURL(/siteShare/)
  // What is being shared must outlast a reload of the page where the receivers are chosen.
  await page.reload()
  for (const name of ['山野阿澈', '阿布咖啡']) await page.getByRole('checkbox', { name }).click()
  await page.getByRole('button', { name: /分享 ?\(2\)/ }).click()
  await expect(page.getByText('分享成功')).toBeVisible()
  await expect(reader.locator('.share-message')).toBeVisible()
  await there.close()
})
