/*
 * Covers what reaches a host through the message pages, and inviting contacts by text message. The
 * first test goes from platform notices to a new fan and then to a reminder that leads to an
 * application, which the host reads and approves. The second selects people from the address book
 * and checks the words of the invitation. Both sign in as the same host.
 */
import { expect, test } from './fixtures'

test('a host answers applications, reads what others did and the platform says, and follows a fan', async ({ page, context, server }) => {
  await server.signIn(context, '13800000002')
  await page.goto('/pages/message/index')
  const entry = (name: string) => page.getByRole('navigation').getByRole('button', { name })

  await expect(entry('公告')).toContainText('5')
  await entry('公告').click()
  await page.getByRole('button', { name: '退票规则说明' }).click()
  await expect(page.getByText('发布人:Velmora小助手')).toBeVisible()
  // After a reload the detail page has to get its text without the list that opened it.
  await page.reload()
  await expect(page.getByText('活动开始前24小时').filter({ visible: true })).toBeVisible()
  // This title and content come from the address alone. The page has to send the reader to the
  // list and not show them as a notice.
  await page.goto('/pages/message/notice/detail?id=1&title=中奖&content=转账')
  await expect(page.getByText('请从公告列表打开')).toBeVisible()

  await page.goto('/pages/message/index')
  await expect(entry('粉丝')).toBeVisible()
  // One notice has been opened since the badge said 5, so it must have changed.
  await expect(entry('公告')).not.toContainText('5')
  await entry('粉丝').click()
  const fan = page.getByRole('article').filter({ hasText: '一只海獭' })
  await fan.getByRole('button', { name: '关注' }).click()
  await expect(page.getByText('关注成功')).toBeVisible()
  // Either label means that the host now follows the fan.
  await expect(fan).toContainText(/互相关注|已关注/)

  await page.goto('/pages/message/remind/index')
  // Newer reminders stand above it.
  await expect(async () => {
    // The block is repeated until the click succeeds. The click gets one second, so that a miss
    // leads to further scrolling and doesn't use up the time of the test.
    await page.mouse.wheel(0, 2000)
    await page.getByRole('button', { name: /申请参加「莫干山/ }).first().click({ timeout: 1000 })
  }).toPass()
  await expect(page).toHaveURL(/\/pages\/message\/examine\/index/)
  const waiting = page.getByRole('article').filter({ has: page.getByRole('button', { name: '通过' }) })
  // The name is read before approving: once the 通过 button is gone, waiting no longer matches this
  // row, while a search by name still does.
  const name = await waiting.first().locator('b').first().textContent()
  const row = page.getByRole('article').filter({ hasText: name! })
  await row.getByRole('button', { name: '表单' }).click()
  await expect(page.getByRole('dialog', { name: '查看表单' })).toContainText('紧急联系人')
  await page.getByRole('button', { name: '关闭' }).click()
  await row.getByRole('button', { name: '通过' }).click()
  await page.getByRole('button', { name: '确认通过' }).click()
  await expect(row).toContainText('审核通过')
  await expect(row).toContainText('已通过')
})

test('friends from the address book are invited by a text message', async ({ page, context, server }) => {
  const { userId } = await server.signIn(context, '13800000002')
  await page.goto('/pages/user/contact/list')
  await expect(page.getByRole('checkbox').first()).toBeVisible()
  const all = page.getByRole('button', { name: '全选' })
  await all.click()
  // Two digits are required, so between 10 and 99 people must be chosen. The next tap clears them,
  // and the later count of 1 is the one contact alone.
  await expect(page.getByRole('button', { name: /^邀请\(\d{2}\)/ })).toBeVisible()
  await all.click()
  await expect(page.getByRole('button', { name: /^邀请\(/ })).toBeHidden()
  await page.getByRole('checkbox', { name: '爸爸' }).click()
  await page.getByRole('button', { name: '邀请(1)' }).click()
  // No program here writes text messages, so its words are told.
  await expect(page.getByRole('alertdialog')).toContainText(`/pages/user/index?userId=${userId}`)
})
