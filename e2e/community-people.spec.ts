/*
 * Browser tests of how managers handle the people of a community: muting, naming guests, ordering
 * them and writing to them. `visit` gives a second person a browser context and thus a session of
 * their own, while `act` picks a deed from one person's menu. The first test has two managers work
 * at the same time, the second follows a message from the owner's page to a guest's.
 */
import type { Browser, Page } from '@playwright/test'
import { expect, test, type LocalServer } from './fixtures'

const community = 'communityId=2000000000000000001'
const [owner, deputy, guest] = ['13800000002', '13800000001', '13800000011']
const place = '/pages/community/setting/member'

/**
 * `:visible` leaves out rows that are in the document but not shown.
 */
const rows = (page: Page, name: string) => page.locator('.user-list:visible').filter({ hasText: name })
/**
 * Without `confirm` the question stays open, which the first test uses to let the deputy act in
 * between.
 */
const act = async (page: Page, name: string, deed: string, confirm?: string) => {
  await rows(page, name).getByRole('button', { name: '管理' }).click()
  await page.getByRole('menuitem', { name: deed, exact: true }).click()
  if (confirm) await page.getByRole('button', { name: confirm }).click()
}

const visit = async (browser: Browser, server: LocalServer, phone: string, address: string) => {
  const own = await browser.newContext({ baseURL: server.url })
  await server.signIn(own, phone)
  const opened = await own.newPage()
  await opened.goto(address)
  return opened
}

test('two managers decide about the same people', async ({ page, context, server, browser }) => {
  await server.signIn(context, owner)
  const other = await visit(browser, server, deputy, `${place}/member?${community}`)
  await page.goto(`${place}/index?${community}`)
  await page.getByRole('button', { name: '成员', exact: true }).click()

  // The owner is being asked whether to mute somebody whom the deputy mutes meanwhile: both get what they asked for.
  await act(page, '胶片先生', '禁言')
  await act(other, '胶片先生', '禁言', '确认禁言')
  await expect(other.getByText('禁言成功')).toBeVisible()
  await page.getByRole('button', { name: '确认禁言' }).click()
  await expect(page.getByText('禁言成功')).toBeVisible()
  await act(page, '程橙橙', '设为嘉宾', '确定')
  // Whoever becomes a guest leaves this list of members.
  await expect(rows(page, '程橙橙')).toHaveCount(0)

  await other.goto(`${place}/forbidden?${community}`)
  await rows(other, '胶片先生').getByRole('button', { name: '解除禁言' }).click()
  await other.getByRole('button', { name: '确定' }).click()
  await expect(rows(other, '胶片先生')).toHaveCount(0)
})

test('a manager names guests, puts them into order and writes to them', async ({ page, context, server, browser }) => {
  await server.signIn(context, owner)
  await page.goto(`${place}/special?${community}`)
  // An array checks number and order together: exactly two rows, 顾北 before 江左.
  await expect(page.locator('.user-list')).toHaveText([/顾北/, /江左/])
  await page.getByRole('button', { name: '嘉宾', exact: true }).click()
  await page.getByRole('radio', { name: '讲师' }).click()
  await page.getByRole('button', { name: '完成' }).click()
  await expect(page.getByRole('button', { name: '讲师', exact: true })).toBeVisible()

  await page.getByRole('button', { name: '排序' }).click()
  // The last handle belongs to 江左, so one step up turns 顾北, 江左 into 江左, 顾北. The new order is saved
  // only after 完成 and the confirmation.
  await page.getByRole('button', { name: '拖动排序' }).last().press('ArrowUp')
  await page.getByRole('button', { name: '完成' }).click()
  await page.getByRole('button', { name: '确认保存' }).click()
  await expect(page.locator('.user-list:visible')).toHaveText([/江左/, /顾北/])

  // The waiting starts before the clicks, since a download that began earlier than the listener
  // would be missed. It is awaited only after them.
  const download = page.waitForEvent('download')
  await page.getByRole('button', { name: '导出表单' }).click()
  await page.getByRole('button', { name: '去分享' }).click()
  expect((await download).suggestedFilename()).toBe('form.xlsx')

  await page.getByRole('button', { name: '群发' }).click()
  // One box for each of the two guests, hence the 2 in the button's name once all are chosen.
  await expect(page.getByRole('checkbox')).toHaveCount(2)
  await page.getByRole('button', { name: '全选' }).click()
  await page.getByRole('button', { name: '群发消息 (2)' }).click()
  await page.getByPlaceholder('输入群发内容...').fill('周六七点,地铁口见')
  await page.getByRole('button', { name: '发送', exact: true }).click()
  await expect(page.getByText('发送成功')).toBeVisible()
  // The guest signs in only now, so the message has to be found in the list and not just arrive
  // live.
  const reader = await visit(browser, server, guest, '/pages/message/index')
  await expect(reader.getByText('周六七点,地铁口见')).toBeVisible()
})
