/*
 * Checks the sign-up form and the list of people in the gallery at the points where timing and
 * length cause trouble. The first test holds back the phone number the form looks up, types
 * meanwhile, then submits and reads the handed-over answers from the section. The second rewrites
 * the server's answers to carry very long names and measures the layout.
 */
import { expect, test } from './fixtures'
import { holdBack } from './seats'

test('a sign-up form asks what is required, keeps what was typed and hands everything over', async ({
  page,
  context,
  server,
}) => {
  await server.signIn(context, '13800000003')
  // Must be in place before the form opens, since that is when the number is fetched. The returned
  // function lets the answer through.
  const answer = await holdBack(page, '**/api/user/phone-real')

  await page.goto('/pages/gallery/index')
  const section = page.locator('[data-section=forms]')
  await section.getByRole('button', { name: '填写报名表单' }).click()
  const form = page.getByRole('dialog', { name: '填写报名表单' })
  const field = (name: string) => form.getByRole('textbox', { name })

  await field('姓名').fill('小满')
  // The name is typed while the number is still outstanding. When it arrives, it may fill its own
  // field but not reset the name.
  await expect(field('手机')).toHaveValue('')
  answer()
  await expect(field('手机')).toHaveValue('13800000003')
  await expect(field('姓名')).toHaveValue('小满')

  // The keyboard's own key goes on to the next field; a pasted number loses its country's code.
  await field('姓名').press('Enter')
  await expect(field('手机')).toBeFocused()
  await field('手机').fill('+86 138 0000 0003')
  await expect(field('手机')).toHaveValue('13800000003')

  await form.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('请填写年龄', { exact: true })).toBeVisible()
  // A refused form stays open and puts the cursor into the field that is missing.
  await expect(field('年龄')).toBeFocused()
  await expect(form).toBeVisible()

  await field('年龄').fill('29')
  await form.getByRole('button', { name: '提交' }).click()
  await expect(form).toBeHidden()
  // The person's name comes with their badges; an optional question without an answer is left out.
  await expect(section.getByRole('heading', { name: '林小满' })).toBeVisible()
  await expect(section.locator('dt')).toHaveText(['姓名:', '手机', '年龄'])
  await expect(section.locator('dd')).toHaveText(['小满', '13800000003', '29'])

  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  // The last copy button belongs to the last row, the age.
  await section.getByRole('button', { name: '复制' }).last().click()
  await expect(page.getByText('年龄复制成功')).toBeVisible()
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('29')
})

test('a very long name leaves room for what stands beside it', async ({ page, context, server }) => {
  await server.signIn(context, '13800000003')
  await page.route('**/api/home-page/user-f*', async (route) => {
    const response = await route.fetch()
    // Each nickname in the body becomes 40 characters long, five repeated eight times, while the
    // rest of the real answer stays.
    const text = (await response.text()).replace(/"nickname":"[^"]*"/g, `"nickname":"${'很长的名字'.repeat(8)}"`)
    await route.fulfill({ response, body: text })
  })
  await page.goto('/pages/gallery/index?part=people')
  const names = page.locator('.person-text')
  // The count is awaited because all() takes what is there at that moment, and an empty list would
  // let the loop pass unchecked.
  await expect(names).toHaveCount(5)
  for (const name of await names.all()) {
    // The badges' room for a finger reaches a little further.
    expect(await name.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBeLessThan(4)
  }
})
