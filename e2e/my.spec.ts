/*
 * Edits a profile field by field, walks back through the pages that show it, and signs out. The
 * first half expects the new name, birthday and tag to appear on pages that were opened before the
 * change. The second half expects the name and the login entries to be gone from local storage and
 * from the screen, even after going back.
 */
import { expect, test } from './fixtures'

test('somebody changes who they are, and leaves nothing of it when they sign out', async ({ context, page, server }) => {
  await server.signIn(context, '13800000003')
  await page.goto('/pages/my/index')
  const front = page.locator('.page:not([inert])')
  await expect(front.getByRole('heading', { name: '林小满' })).toBeVisible()
  // At least one favourite is needed: 12收藏 matches, 0收藏 doesn't.
  await expect(front.getByRole('button', { name: '收藏' })).toHaveText(/^[1-9]\d*收藏$/)

  await front.getByRole('button', { name: '主页', exact: true }).click()
  await front.getByRole('button', { name: '编辑资料' }).click()
  await front.getByRole('button', { name: '昵称' }).click()
  await front.getByRole('textbox', { name: '昵称' }).fill('小满不加糖')
  await front.getByRole('button', { name: '确认修改' }).click()
  await front.getByText('确定', { exact: true }).click()
  await expect(front.getByRole('button', { name: '昵称 小满不加糖' })).toBeVisible()

  // The birthday is kept by leaving its page.
  await front.getByRole('button', { name: '生日' }).click()
  // Only the year is picked. Month and day stay at 06-06, hence Gemini and 1998-06-06.
  await front.getByRole('option', { name: '1998' }).click()
  await expect(front.getByText('双子座')).toBeVisible()
  await page.goBack()
  await expect(front.getByRole('button', { name: '生日 1998-06-06' })).toBeVisible()

  await front.getByRole('button', { name: '个人标签' }).click()
  await front.getByRole('button', { name: '露营' }).click()
  await front.getByRole('button', { name: '确认' }).click()
  await front.getByText('确定', { exact: true }).click()
  // The new tag comes last, whatever tags stood before it.
  await expect(front.getByRole('button', { name: /^个人标签.*露营$/ })).toBeVisible()

  await page.goBack()
  // Neither page is loaded again on the way back, so each must have taken over the new name by
  // itself.
  await expect(front.getByRole('heading', { name: /^小满不加糖 女/ })).toBeVisible()
  await page.goBack()
  await expect(front.getByRole('heading', { name: '小满不加糖', exact: true })).toBeVisible()

  await front.getByRole('button', { name: '设置' }).click()
  await front.getByRole('button', { name: '退出登录' }).click()
  await front.getByText('确定', { exact: true }).click()
  await expect(page).toHaveURL(/pages\/index\/index/)
  // Keys and values are joined into one text, so a leftover is found in either. Other entries may
  // stay.
  const left = await page.evaluate(() => Object.entries(localStorage).flat().join())
  expect(left).not.toMatch(/小满|velmora:(token|userInfo|rongToken)/)
  await page.getByRole('button', { name: '我的' }).click()
  await expect(front.getByRole('button', { name: '登录/注册' })).toBeVisible()
  // Going back after signing out mustn't bring the old profile into view again.
  await page.goBack()
  await expect(page.getByText('小满不加糖')).toBeHidden()
})
