/*
 * Browser tests of pinning and hiding a party in a community, watched from both sides. The manager
 * works in the default page through `manage`, while `look` signs somebody else in within a browser
 * context of their own, so the sessions don't mix. What the manager changes reaches the others
 * through the server: a stranger opens the list afterwards, a member reloads a page that is
 * already open.
 */
import type { Browser, Page } from '@playwright/test'
import { expect, test, type LocalServer } from './fixtures'

const communityId = '2000000000000000001'
const parties = `/pages/community/index?communityId=${communityId}&type=lately&tabKey=2`
const hiddenParties = `/pages/community/setting/hidden/party/index?communityId=${communityId}`

/**
 * Leaves out a page that is still in the document but inert. The locator is resolved at each use,
 * so it may be made before the first `goto` and follows later navigation.
 */
const frontOf = (page: Page) => page.locator('.page:not([inert])')

/**
 * `deed` is matched exactly because 置顶 is also part of 取消置顶.
 */
const manage = async (page: Page, deed: string, answer: string) => {
  const front = frontOf(page)
  await front.locator('article', { hasText: '九溪十八涧' }).getByRole('button', { name: '管理' }).click()
  await front.getByRole('menuitem', { name: deed, exact: true }).click()
  await front.getByText(answer, { exact: true }).click()
}

/**
 * The caller has to close the context, which it reaches through `view`.
 */
const look = async (browser: Browser, server: LocalServer, phone: string, address: string) => {
  const other = await browser.newContext({ baseURL: server.url })
  await server.signIn(other, phone)
  const view = await other.newPage()
  await view.goto(address)
  return { view, seen: frontOf(view) }
}

test('a manager pins a party; what was hidden is for managers, by whatever address somebody comes', async ({ browser, context, page, server }) => {
  await server.signIn(context, '13800000002')
  await page.goto(parties)
  // Unpinning comes first, so the party has to be pinned when the test starts; the test leaves it
  // pinned again.
  await manage(page, '取消置顶', '确认取消')
  await expect(page.getByText('取消成功')).toBeVisible()
  await manage(page, '置顶', '确认置顶')
  await expect(page.getByText('置顶成功')).toBeVisible()

  const stranger = await look(browser, server, '13800000004', parties)
  await expect(stranger.seen.locator('.columns article', { hasText: '九溪十八涧' })).toBeVisible()
  await stranger.view.goto(hiddenParties)
  await expect(stranger.seen.getByText('非管理权限!')).toBeVisible()
  // Checked only after the refusal is on screen, since a count of 0 would also hold for a page
  // that is still loading.
  await expect(stranger.seen.locator('article')).toHaveCount(0)
  await stranger.view.context().close()
})

test('a manager hides a party and shows it again, and a member sees it', async ({ browser, context, page, server }) => {
  await server.signIn(context, '13800000002')
  const front = frontOf(page)
  await page.goto(parties)
  const member = await look(browser, server, '13800000003', parties)
  const memberCard = member.seen.locator('.columns article', { hasText: '九溪十八涧' })
  await expect(memberCard).toBeVisible()
  // The card is awaited first, so the missing buttons can't be put down to a list that hasn't
  // loaded.
  await expect(member.seen.getByRole('button', { name: '管理' })).toHaveCount(0)

  await manage(page, '遮蔽', '确认遮蔽')
  await expect(front.locator('.columns article', { hasText: '九溪十八涧' })).toHaveCount(0)
  await member.view.reload()
  // `toBeVisible` fails on several matches, so hidden copies of the empty notice are filtered out.
  await expect(member.seen.getByText('这里什么都没有~').filter({ visible: true })).toBeVisible()

  await page.goto(hiddenParties)
  const hidden = front.locator('article', { hasText: '九溪十八涧' })
  await hidden.getByRole('button', { name: '取消遮蔽' }).click()
  await expect(hidden).toHaveCount(0)
  await member.view.reload()
  await expect(memberCard).toBeVisible()

  // The chat rooms stay narrowed while another tab is in front, and their filter says so.
  const { seen } = member
  const lowest = seen.getByPlaceholder('最低预算')
  await seen.getByRole('tab', { name: '群聊' }).click()
  await seen.getByRole('button', { name: '预算区间' }).click()
  await lowest.fill('900')
  await seen.getByRole('button', { name: '确定' }).click()
  await seen.getByRole('tab', { name: '大厅' }).click()
  await seen.getByRole('tab', { name: '文章' }).click()
  await seen.getByRole('tab', { name: '群聊' }).click()
  // With 900 as the lowest budget no wish is left. The other two tabs were in front meanwhile, and
  // reopening the filter must still show 900.
  await expect(seen.locator('.wish')).toHaveCount(0)
  await seen.getByRole('button', { name: '预算区间' }).click()
  await expect(lowest).toHaveValue('900')
  await member.view.context().close()
})
