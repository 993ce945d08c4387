import { expect, test } from './fixtures'
import { holdBack } from './seats'

const room = '6000000000000000001'

test('somebody is asked out of a room and applies to come back', async ({ server, browser }) => {
  const [here, there] = [await browser.newContext(), await browser.newContext()]
  await server.signIn(here, '13800000007')
  await server.signIn(there, '13800000002')
  const [owner, guest] = [await here.newPage(), await there.newPage()]
  await guest.goto('/pages/message/index')
  const row = guest.getByRole('button', { name: /群聊一起去贡嘎/ })
  await row.click()
  await expect(guest.getByText('日照金山 (')).toBeVisible()

  await owner.goto(`/pages/message/group/index?groupId=${room}`)
  await expect(owner.getByText('日照金山 (')).toBeVisible()
  // What came while the guest looked on is read.
  await owner.getByLabel('消息', { exact: true }).fill('到齐了')
  await owner.getByLabel('消息', { exact: true }).press('Enter')
  await expect(guest.locator('.message').getByText('到齐了')).toBeVisible()
  await guest.goBack()
  await expect(row).toContainText('到齐了')
  await expect(row.locator('.badge')).toHaveCount(0)
  await row.click()
  await owner.getByRole('button', { name: '聊天室设置' }).click()
  await owner.getByRole('button', { name: '查看' }).click()
  await owner.getByRole('button', { name: '选择山野阿澈' }).click()
  await owner.getByRole('button', { name: '请出局' }).click()
  await owner.getByRole('alertdialog').getByRole('button', { name: '确定' }).click()
  const members = owner.getByRole('article').filter({ visible: true })
  await expect(members.filter({ hasText: '山野阿澈' })).toHaveCount(0)
  const left = await members.count()
  await owner.goBack()
  await expect(owner.getByText(`群成员 (${left})`)).toBeVisible()

  // The notice leads the guest to the way back in, and the owner to the application.
  await expect(guest).toHaveURL(new RegExp(`group/setting/index\\?talkId=${room}$`))
  await guest.getByRole('button', { name: '申请加群' }).click()
  await expect(guest.getByText('申请成功')).toBeVisible()
  await expect(owner).toHaveURL(/message\/examine\/index/)
  await here.close()
  await there.close()
})

test('a room renamed by its owner is called so in the list of conversations, and is shut once dissolved', async ({ server, context, page }) => {
  await server.signIn(context, '13800000007')
  await page.goto('/pages/message/index')
  await page.getByRole('button', { name: '群聊一起去贡嘎' }).click()
  await expect(page.getByText('日照金山 (')).toBeVisible()
  await page.getByRole('button', { name: '聊天室设置' }).click()
  await page.getByText('更改群名').click()
  await page.getByRole('textbox', { name: '群名称' }).fill('贡嘎见')
  await page.getByRole('button', { name: '确认修改' }).click()
  await expect(page.getByText('贡嘎见 (')).toBeVisible()
  await page.goBack()
  const row = page.getByRole('button', { name: '群聊贡嘎见' })
  await row.click()
  await expect(page.getByText('贡嘎见 (')).toBeVisible()
  await page.getByRole('button', { name: '聊天室设置' }).click()
  await page.getByRole('button', { name: '解散群聊' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: '确认' }).click()
  await expect(page).toHaveURL(/pages\/message\/index/)
  await row.click()
  await expect(page.getByText('该群组已解散').first()).toBeVisible()
})

test('an outsider is sent back from a room’s settings, also with a question open at that moment', async ({ server, context, page }) => {
  await server.signIn(context, '13800000009')
  await page.goto('/pages/message/index')
  const answer = await holdBack(page, `**/api/**/${room}*`)
  await page.evaluate((id) => void window.velmora.go.navigateTo('/pages/message/group/setting/view', `groupId=${id}`), room)
  await page.getByRole('button', { name: '举报' }).click()
  await expect(page.getByText('要举报这个群吗')).toBeVisible()
  answer()
  await expect(page.getByText('未报名,您还不是成员')).toBeVisible()
  await expect(page).toHaveURL(/pages\/message\/index/)
})
