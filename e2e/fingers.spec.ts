import { codeOn, expect, test } from './fixtures'

test.use({ hasTouch: true, isMobile: true })

test('a double tap leaves open what it opens, and going back brings up no keyboard', async ({ page, context, server }) => {
  await server.signIn(context, '13800000002')
  await page.goto('/pages/user/index?userId=1000000000000000005')
  const picture = page.getByRole('button', { name: '查看第1张图片' }).first()
  const viewer = page.getByRole('dialog', { name: '查看图片' })
  const close = viewer.getByRole('button', { name: '关闭' })
  // Once its code is there, it opens under the second tap.
  await picture.tap()
  await close.tap()
  await expect(viewer).toHaveCount(0)
  const { x, y } = (await picture.boundingBox())!
  await page.evaluate(() => addEventListener('pointerdown', ({ timeStamp }) => {
    const { dataset } = document.documentElement
    dataset.pause = String(timeStamp - Number(dataset.tapped ?? 0))
    dataset.tapped = String(timeStamp)
  }))
  // A busy machine can take so long between them that they are two taps.
  for (let isDouble = false; !isDouble;) {
    if (await viewer.count()) await close.tap()
    await expect(viewer).toHaveCount(0)
    await page.waitForTimeout(500)
    await page.touchscreen.tap(x + 20, y + 20)
    await page.waitForTimeout(120)
    await page.touchscreen.tap(x + 20, y + 20)
    isDouble = Number(await page.locator('html').getAttribute('data-pause')) < 350
    await page.waitForTimeout(700)
  }
  await expect(close).toBeVisible()
  // Later a tap on the picture does close it.
  await page.touchscreen.tap(180, 400)
  await expect(viewer).toHaveCount(0)

  // Nor does it cover a page that opens above.
  await picture.tap()
  await expect(close).toBeVisible()
  await page.evaluate(() => void window.velmora.go.navigateTo('/pages/my/setting/account/setPay/verify'))
  await expect(viewer).toHaveCount(0)
  const digits = page.getByLabel('验证码', { exact: true })
  await expect(digits).toBeFocused()
  await digits.pressSequentially(await codeOn(page))
  await expect(page.getByLabel('支付密码', { exact: true })).toBeFocused()
  await page.goBack()
  await expect(page).toHaveURL(/setPay\/verify/)
  // The focus has settled on the page that has come back.
  await expect(page.locator('.page:not([inert]) :focus')).toHaveCount(1)
  await expect(digits).not.toBeFocused()
})
