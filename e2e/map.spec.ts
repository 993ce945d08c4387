/*
 * Tests the gallery's map section: picking a place, what happens when the map service or the
 * permission to locate is missing, and showing a fixed place. Each test starts signed in on the
 * gallery page, and those that pick open the picker first. `confirmed` closes the round by
 * pressing 确定 and reading the chosen record, which the section prints as JSON, so the checks
 * compare data and not only what is drawn.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './fixtures'

test.beforeEach(async ({ context, page, server }) => {
  await server.signIn(context, '13800000001')
  await page.goto('/pages/gallery/index')
})

const section = (page: Page) => page.locator('[data-section=map]')
const openPicker = (page: Page) => section(page).getByRole('button', { name: '选择地点' }).click()
const rows = (page: Page) => section(page).getByRole('radio')

const drag = async (page: Page) => {
  // The grip is 60 px left of the pin and 40 px below its top, so that the map is dragged and not
  // the pin. From there it moves 80 px right and 50 px down.
  const { x, y } = (await section(page).locator('.pin').boundingBox())!
  await page.mouse.move(x - 60, y + 40)
  await page.mouse.down()
  await page.mouse.move(x + 20, y + 90, { steps: 6 })
  // Checked while the button is still down, as the pin is lifted only during a drag.
  await expect(section(page).locator('.pin')).toHaveClass(/lifted/)
  await page.mouse.up()
}

const confirmed = async (page: Page) => {
  await section(page).getByRole('button', { name: '确定' }).click()
  return JSON.parse(await section(page).locator('output').innerText()) as Record<string, string>
}

test('a place is found around the person, by its name and by dragging', async ({ page }) => {
  await openPicker(page)
  await expect(section(page).getByRole('heading', { name: '当前地址:新天地' })).toBeVisible()
  await expect(rows(page).first()).toContainText('上海市/上海市/黄浦区/马当路')
  // The device says 121.4737, 31.2304; the map shows that place here.
  expect(await confirmed(page)).toEqual({
    longitude: '121.478223',
    latitude: '31.228458',
    name: '新天地',
    province: '上海市',
    city: '上海市/上海市',
    district: '黄浦区',
    addressText: '上海市/上海市/黄浦区/马当路',
  })

  await openPicker(page)
  // The places nearby must have arrived first, so that the single row expected next is the work of
  // the search.
  await expect(rows(page)).not.toHaveCount(0)
  await section(page).getByRole('searchbox').fill('河坊')
  await expect(rows(page)).toHaveCount(1)
  await rows(page).first().click()
  await expect(rows(page).first()).toBeChecked()
  await drag(page)

  // The region is that of the map's centre, and each place has its own; name and address wait for a choice.
  await expect(rows(page).filter({ hasText: '浙江省/杭州市/上城区/河坊街' })).toHaveCount(1)
  await expect(rows(page).filter({ hasText: '浙江省/杭州市/西湖区/北山街' })).toHaveCount(1)
  const record = await confirmed(page)
  expect(record).toMatchObject({
    name: '河坊街',
    province: '浙江省',
    city: '浙江省/杭州市',
    district: '上城区',
    addressText: '浙江省/杭州市/上城区/河坊街',
  })
  // The map follows the mouse right and down, so its centre moves west and north: longitude falls
  // and latitude rises, while name and address stay those of the chosen row.
  expect(Number(record.longitude)).toBeLessThan(120.171)
  expect(Number(record.latitude)).toBeGreaterThan(30.24)
})

test('the mask goes when the map service fails, and a drag then changes nothing', async ({ page }) => {
  let fail = () => {}
  // The promise hands its `resolve` to `fail` at once, before any request. The route then holds
  // its answer until `fail()` is called; otherwise the mask could be gone before it is looked for.
  const failing = new Promise<void>((resolve) => (fail = resolve))
  await page.route('**/local/map/v3/geocode/regeo?*', async (route) => {
    await failing
    await route.fulfill({ status: 500 })
  })
  await openPicker(page)
  await expect(page.getByText('定位中···')).toBeVisible()
  fail()
  await expect(page.getByText('定位中···')).toBeHidden()
  await section(page).locator('.tiles').hover()
  await page.mouse.down()
  await page.mouse.move(100, 300, { steps: 4 })
  await page.mouse.up()
  // Joining the values gives an empty text only if each field is empty, so neither the failed
  // lookup nor the drag has left half a place behind.
  expect(Object.values(await confirmed(page)).join('')).toBe('')
})

test.describe('without the permission to locate', () => {
  // The list replaces the permissions granted otherwise; without geolocation in it, the browser
  // refuses to locate.
  test.use({ permissions: ['camera'] })

  test('the picker asks for it, and declining leads back', async ({ page }) => {
    await openPicker(page)
    await expect(page.getByText('使用页面需要定位权限，才能正常使用！')).toBeVisible()
    await expect(page.getByText('定位中···')).toBeHidden()
    await page.getByRole('button', { name: '取消' }).click()
    await expect(page.getByText('访问位置被拒绝')).toBeVisible()
    // Declining leaves the gallery altogether, not just the picker.
    await expect(page).not.toHaveURL(/gallery/)
  })
})

test('a place is shown on a map that leads to the map app', async ({ page }) => {
  await section(page).getByRole('button', { name: '查看地点' }).click()
  const place = page.getByRole('dialog', { name: '上海市 · 外滩' })
  // Longitude stands before latitude, and the comma between them is escaped as %2C.
  await expect(place.getByRole('link')).toHaveAttribute('href', /position=121\.4905%2C31\.2397&name=/)
  await expect(place.locator('.leaflet-marker-icon')).toBeVisible()
  await place.getByRole('button', { name: '返回' }).click()
  await expect(place).toBeHidden()
  // 返回 closes only the dialog; the page beneath stays where it was.
  await expect(page).toHaveURL(/gallery/)
})
