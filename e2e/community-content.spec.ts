import { expect, test } from './fixtures'

const communityId = '2000000000000000001'
const home = `/pages/community/index?communityId=${communityId}`

test('a manager pins, hides and shows again; a member sees it, and a stranger only what the community lets out', async ({ browser, baseURL, context, page, server }) => {
  await server.signIn(context, '13800000002')
  const front = page.locator('.page:not([inert])')
  const manage = async (subject: string, deed: string, answer: string) => {
    await front.locator('article', { hasText: subject }).getByRole('button', { name: '管理' }).click()
    await front.getByRole('menuitem', { name: deed, exact: true }).click()
    await front.getByText(answer, { exact: true }).click()
  }
  const look = async (phone: string) => {
    const other = await browser.newContext({ baseURL })
    await server.signIn(other, phone)
    const view = await other.newPage()
    await view.goto(`${home}&type=lately&tabKey=2`)
    return { view, seen: view.locator('.page:not([inert])') }
  }

  await page.goto(`${home}&type=lately&tabKey=2`)
  const card = front.locator('.columns article', { hasText: '九溪十八涧' })
  await manage('九溪十八涧', '取消置顶', '确认取消')
  await expect(page.getByText('取消成功')).toBeVisible()
  await manage('九溪十八涧', '置顶', '确认置顶')
  await expect(page.getByText('置顶成功')).toBeVisible()

  const member = await look('13800000003')
  const memberCard = member.seen.locator('.columns article', { hasText: '九溪十八涧' })
  await expect(memberCard).toBeVisible()
  await expect(member.seen.getByRole('button', { name: '管理' })).toHaveCount(0)

  await manage('九溪十八涧', '遮蔽', '确认遮蔽')
  await expect(card).toHaveCount(0)
  await member.view.reload()
  await expect(member.seen.getByText('这里什么都没有~').filter({ visible: true })).toBeVisible()

  await page.goto(`/pages/community/setting/hidden/party/index?communityId=${communityId}`)
  const hidden = front.locator('article', { hasText: '九溪十八涧' })
  await hidden.getByRole('button', { name: '取消遮蔽' }).click()
  await expect(hidden).toHaveCount(0)
  await member.view.reload()
  await expect(memberCard).toBeVisible()

  // What was hidden is for the managers, by whatever address somebody comes.
  const stranger = await look('13800000004')
  await expect(stranger.seen.locator('.columns article', { hasText: '九溪十八涧' })).toBeVisible()
  await stranger.view.goto(`/pages/community/setting/hidden/party/index?communityId=${communityId}`)
  await expect(stranger.view.getByText('非管理权限!')).toBeVisible()
  await expect(stranger.seen.locator('article')).toHaveCount(0)
  for (const { view } of [member, stranger]) await view.context().close()
})
