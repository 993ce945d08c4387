/*
 * Takes the app through consent and every way of signing in: by phone code, through WeChat's
 * authorize page, and with outside accounts in different states. Success is judged twice, by the
 * page or tab that follows and by what `stored` finds in the browser's local storage. Consent
 * comes first: its own group starts without it, while others put it in place with `keep` before
 * the first page opens. Signing in asks for a separate tick on the login page.
 */
import type { Page } from '@playwright/test'
import { codeOn, expect, keep, test } from './fixtures'

/**
 * A missing key reads as null, because the text 'null' is parsed in its place; a check for null
 * therefore means that nothing was saved.
 */
const stored = (page: Page, key: string) =>
  page.evaluate((name) => JSON.parse(localStorage.getItem(`velmora:${name}`) ?? 'null') as unknown, key)

/**
 * Needs a code already on the page, so it comes after 下一步. The digits go in as single key presses,
 * as a person would type them.
 */
const typeCode = async (page: Page) => page.getByLabel('验证码', { exact: true }).pressSequentially(await codeOn(page))

/**
 * Returns an expectation with no matcher yet: nothing is checked until a call such as `toHaveText`
 * is added and awaited.
 */
const onTab = (page: Page) => expect(page.locator('.tab[aria-current=page]'))

test.describe('consent', () => {
  test.use({ agreed: false })

  // `server` goes unused here but is still named, because Playwright sets up a fixture for the
  // tests that ask for it.
  test('asks the phone for nothing before it is given', async ({ page, context, server: _ }) => {
    // Runs before the page's own scripts at each load, so no early call slips past. The count
    // lives in `sessionStorage` to outlast the change of address; an absent count reads as 0, and
    // the first call makes it 1.
    await context.addInitScript(() => {
      const asked = () => sessionStorage.setItem('asked', String(Number(sessionStorage.getItem('asked')) + 1))
      // The browser's function works only when called on `navigator.geolocation`, hence the
      // `bind`. Calls are counted and then passed on, so locating still works after consent.
      const find = navigator.geolocation.getCurrentPosition.bind(navigator.geolocation)
      navigator.geolocation.getCurrentPosition = (...given) => {
        asked()
        find(...given)
      }
    })
    const asked = () => page.evaluate(() => Number(sessionStorage.getItem('asked')))
    const told: string[] = []
    page.on('request', (request) => {
      // Playwright gives header names in lower case. A request counts as telling if either value
      // is filled in.
      const { 'terminal-imei': phone, 'terminal-latitude': place } = request.headers()
      if (phone || place) told.push(request.url())
    })
    for (const address of ['/', '/pages/discover/nearby/index?type=near']) {
      await page.goto(address)
      await expect(page.getByText('同意并继续')).toBeVisible()
      // Longer than what the launch leaves for later.
      await page.waitForTimeout(1500)
      expect([await asked(), told]).toEqual([0, []])
    }
    await page.getByText('同意并继续').click()
    // Proves that the counters do notice something; without this, the zeros above could come from
    // a probe that never fires. Polling allows for work that the launch puts off.
    await expect.poll(asked).toBeGreaterThan(0)
    await expect.poll(() => told.length).toBeGreaterThan(0)
  })

  test('asks for consent at every launch until it is accepted', async ({ page, server: _ }) => {
    await page.goto('/')
    // Looking around without agreeing lets the visitor in for this launch only, so the next `goto`
    // asks again.
    await page.getByText('随便看看').click()
    await onTab(page).toHaveText('Velmora')
    await page.goto('/')
    await page.getByRole('link', { name: '《隐私政策》' }).click()
    await expect(page).toHaveURL(/company\/index\?type=privacy/)
    await page.goBack()
    await page.getByText('同意并继续').click()
    await onTab(page).toHaveText('Velmora')
    await page.goto('/')
    // Waiting for the tab shows that the app has started; the absence checked next would also hold
    // on a page still blank.
    await onTab(page).toHaveText('Velmora')
    await expect(page.getByText('同意并继续')).toHaveCount(0)
  })

  test('asks for it over whatever page is opened first', async ({ page, server: _ }) => {
    const address = '/pages/user/index?userId=1'
    await page.goto(address)
    await page.getByRole('link', { name: '《用户协议》' }).click()
    await expect(page).toHaveURL(/company\/index\?type=service/)
    // The agreement itself must be readable without the question lying over it. Going back brings
    // the question up again, since reading is not accepting.
    await expect(page.getByText('同意并继续')).toHaveCount(0)
    await page.goBack()
    await page.getByText('随便看看').click()
    await expect(page.getByText('同意并继续')).toHaveCount(0)
    await page.reload()
    await page.getByText('同意并继续').click()
    await expect(page).toHaveURL(/user\/index\?userId=1/)
    await page.reload()
    // The page has to be there before the missing question means anything.
    await expect(page.locator('.page')).toBeVisible()
    await expect(page.getByText('同意并继续')).toHaveCount(0)
  })
})

test('a browser signed in through WeChat shows the page again that one came from', async ({ page, server: _ }) => {
  const address = '/pages/discover/nearby/index?type=near'
  await page.goto(address)
  // `state` carries the address to return to. `URLSearchParams` escapes its question mark and
  // equals sign, so it arrives as one value. The app was opened beforehand, and `page.url()`
  // supplies the origin for `redirect_uri`.
  await page.goto(`/local/wechat/authorize?${new URLSearchParams({
    redirect_uri: new URL('/pages/login/index', page.url()).href,
    state: address,
  })}`)
  await page.getByRole('link').first().click()
  await expect(page).toHaveURL(/nearby\/index\?type=near/)
  expect(await stored(page, 'userInfo')).toMatchObject({ userId: expect.any(String) as unknown })
})

test('signs in by phone code and returns to the page that asked', async ({ page, context, server: _ }) => {
  await keep(context, { agreement: true })
  await page.goto('/pages/my/index')
  await page.goto('/pages/user/ticket/index')
  await expect(page).toHaveURL(/login\/index/)
  await page.getByLabel('手机号登录').click()
  // Ten digits, one short of a full number. This message comes while the box is still unticked, so
  // the number is checked before the consent.
  await page.getByPlaceholder('请输入手机号码').fill('1380000000')
  await page.getByText('下一步').click()
  await expect(page.getByText('手机号输入错误')).toBeVisible()
  // Country code, spaces and hyphen are dropped: the stored phone at the end is 13800000001.
  await page.getByPlaceholder('请输入手机号码').fill('+86 138 0000-0001')
  await page.getByText('下一步').click()
  await expect(page.getByText('请先同意用户协议与隐私政策后继续')).toBeVisible()
  await page.getByText('登录即表明同意').click()
  await page.getByText('下一步').click()

  await expect(page.getByRole('heading', { name: '登录Velmora' })).toBeVisible()
  // Three digits typed and cleared again must not get in the way of the full code that follows.
  await page.getByLabel('验证码', { exact: true }).pressSequentially('000')
  await page.getByLabel('验证码', { exact: true }).fill('')
  await typeCode(page)
  await onTab(page).toHaveText('Velmora')
  expect(await stored(page, 'userInfo')).toMatchObject({ phone: '13800000001' })
  expect(await stored(page, 'rongToken')).toMatchObject({ token: expect.any(String) as unknown })
  expect(await stored(page, 'token')).toEqual(expect.any(String))
})

test.describe('with an outside account', () => {
  test.beforeEach(async ({ page, context, server: _ }) => {
    await keep(context, { agreement: true })
    await page.goto('/pages/index/index')
    await page.locator('.tab', { hasText: '我的' }).click()
    await page.goto('/pages/login/index')
    // The tick belongs to the page as loaded, so a test that reloads has to set it again.
    await page.getByText('登录即表明同意').click()
  })

  test('signs in at once where a phone is bound', async ({ page }) => {
    await page.getByRole('button', { name: '微信登录' }).click()
    // The menu's accounts stand for different cases: the first has a phone bound, the second lacks
    // one, and the third, used for QQ below, is not known at all.
    await page.getByRole('menuitem').first().click()
    await onTab(page).toHaveText('Velmora')
    expect(await stored(page, 'userInfo')).toMatchObject({ userId: expect.any(String) as unknown })
  })

  test('binds a missing phone first, whatever other windows open, and isn’t signed in when that is given up', async ({ page, context }) => {
    const start = async () => {
      await page.getByRole('button', { name: '微信登录' }).click()
      await page.getByRole('menuitem').nth(1).click()
      await expect(page.getByRole('heading', { name: '绑定Velmora' })).toBeVisible()
    }
    const askCode = async () => {
      await page.getByPlaceholder('请输入手机号码').fill('13977770001')
      await page.getByText('下一步').click()
      // Focus in the code field shows that the next step is open and that typing can begin.
      await expect(page.getByLabel('验证码', { exact: true })).toBeFocused()
    }
    await start()
    await askCode()
    await page.getByLabel('返回').last().click()
    await expect(page.getByRole('button', { name: '微信登录' })).toBeVisible()
    // Backing out of the binding must leave no token behind, or the person would count as signed
    // in without a phone.
    expect(await stored(page, 'token')).toBeNull()

    await start()
    await askCode()
    // Reloading halfway also leads back to the login page, and the whole way is started over.
    await page.reload()
    await expect(page).toHaveURL(/login\/index/)

    await page.getByText('登录即表明同意').click()
    await start()
    await askCode()
    // Both windows share one context and so one local storage. The second must see nobody signed
    // in while the first is still binding, and opening it must not spoil the code awaited there.
    const second = await context.newPage()
    await second.goto('/pages/my/index')
    await expect(second.getByRole('button', { name: '登录/注册' })).toBeVisible()
    await page.bringToFront()
    await typeCode(page)
    await onTab(page).toHaveText('Velmora')
    expect(await stored(page, 'userInfo')).toMatchObject({ phone: '13977770001' })
    await page.reload()
    // Still there after a reload, so the token was saved and not just held in memory.
    expect(await stored(page, 'token')).toBeTruthy()
  })

  test('signs up an account that nobody knows with a phone', async ({ page }) => {
    await page.getByLabel('QQ登录').click()
    await page.getByRole('menuitem').nth(2).click()
    await expect(page.getByRole('heading', { name: '登录Velmora' })).toBeVisible()
    await page.getByPlaceholder('请输入手机号码').fill('13977770002')
    await page.getByText('下一步').click()
    // The heading turns from 登录 to 注册 once the number is sent: only then is it clear that the
    // phone is new as well.
    await expect(page.getByRole('heading', { name: '注册Velmora' })).toBeVisible()
    await typeCode(page)
    await onTab(page).toHaveText('Velmora')
    expect(await stored(page, 'userInfo')).toMatchObject({ phone: '13977770002' })
  })
})
