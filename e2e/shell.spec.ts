import { expect, keep, test } from './fixtures'

test('the browser’s buttons and a reload find every page again', async ({ page, context, server }) => {
  await server.signIn(context, '13800000001')
  await page.goto('/pages/index/index')
  await page.locator('.tab', { hasText: '我的' }).click()
  await page.getByLabel('发布').click()
  await expect(page).toHaveURL(/tabBarPopUp/)
  await page.reload()
  await expect(page).toHaveURL(/tabBarPopUp/)
  await page.goBack()
  await expect(page.locator('.tab[aria-current=page]')).toHaveText('我的')
  await page.goForward()
  await expect(page).toHaveURL(/tabBarPopUp/)
  await page.goBack()
  await expect(page).toHaveURL(/my\/index/)
})

test.describe('at launch', () => {
  test.beforeEach(async ({ context }) => keep(context, { agreement: true }))

  test('an interrupted party form can be picked up or dropped', async ({ page, context, server }) => {
    await server.signIn(context, '13800000001')
    await page.goto('/pages/index/index')
    const draft = { name: 'x', content: '{}', sysCreate: 0, type: 'party-good' }
    await page.evaluate((value) => localStorage.setItem('velmora:global_draft', JSON.stringify(value)), draft)
    await page.reload()
    await page.getByRole('button', { name: '恢复' }).click()
    await expect(page).toHaveURL(/publish\/good/)
    await page.goto('/pages/index/index')
    await page.getByRole('button', { name: '不要了' }).click()
    await expect
      .poll(() => page.evaluate(() => localStorage.getItem('velmora:global_draft')))
      .toBeNull()
  })

  test('a lost connection is told, after two seconds', async ({ page, context, server: _ }) => {
    await page.goto('/pages/index/index')
    await expect(page.getByRole('navigation')).toBeVisible()
    // The dialog is a page of its own; its code has to be there before the connection goes.
    await page.waitForLoadState('networkidle')
    await context.setOffline(true)
    await expect(page.getByText('网络断开,请检查网络')).toBeVisible({ timeout: 5000 })
    await context.setOffline(false)
  })
})

test.describe('an update', () => {
  const offer = (answer: object) => ({ code: 200, msg: '', data: { state: 'need-update', updateType: 'wgt', version: '9.1', ...answer } })

  for (const [name, downloadUrl, word] of [
    ['comes over an encrypted connection only', 'http://updates.invalid/app.wgt', '安装更新失败'],
    ['that isn’t there is told', '/local/none.wgt', '下载更新文件失败'],
    ['that its publisher didn’t sign is refused', '/static/logo.png', '安装更新失败'],
  ] as const) {
    test(name, async ({ page, context, server: _ }) => {
      await keep(context, { agreement: true })
      await page.route('**/api/configure/check-version', (route) => route.fulfill({ json: offer({ downloadUrl }) }))
      await page.goto('/pages/index/index')
      await expect(page.getByText('V9.1版本更新啦')).toBeVisible()
      await page.getByRole('button', { name: '立即更新' }).click()
      await expect(page.getByText(word)).toBeVisible()
      await expect(page.getByText('请稍候')).toHaveCount(0)
    })
  }

  test('that is forced can’t be put off', async ({ page, context, server: _ }) => {
    await keep(context, { agreement: true })
    await page.route('**/api/configure/check-version', (route) =>
      route.fulfill({ json: offer({ state: 'forced-update', downloadUrl: '/x' }) }))
    await page.goto('/pages/index/index')
    await expect(page.getByRole('button', { name: '立即更新' })).toBeVisible()
    await expect(page.getByRole('button', { name: '以后再说' })).toHaveCount(0)
    await page.goBack()
    await expect(page.getByRole('button', { name: '立即更新' })).toBeVisible()
  })
})
