import { readFile } from 'node:fs/promises'
import type { BrowserContext } from '@playwright/test'
import { expect, keep, test } from './fixtures'
import { holdBack } from './seats'

/** Puts a version in place in which every script and style has another name, and none has its old one. */
const replaceVersion = async (context: BrowserContext) => {
  const renamed = (text: string) => text.replace(/-([\w-]{8})\.(js|css)\b/g, '-$1-new.$2')
  await context.route(/\/(pages\/.*)?$/, async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, body: renamed(await response.text()) })
  })
  await context.route(/\/assets\/.*\.(js|css)$/, async (route) => {
    const [, name, isNew, kind] = /\/assets\/(.*?)(-new)?\.(js|css)$/.exec(route.request().url())!
    if (!isNew) return route.fulfill({ status: 404 })
    const body = renamed(await readFile(`dist/assets/${name}.${kind}`, 'utf8'))
    await route.fulfill({ body, contentType: kind === 'js' ? 'text/javascript' : 'text/css' })
  })
}

test('the browser’s buttons and a reload find every page again', async ({ page, context, server }) => {
  await server.signIn(context, '13800000001')
  await page.goto('/pages/index/index')
  const mine = page.locator('.tab', { hasText: '我的' })
  // Its former icon is seen until the other has come.
  const bring = await holdBack(page, '**/tabbar5-1.png')
  await mine.click()
  await expect(mine).toHaveAttribute('aria-current', 'page')
  await expect(mine.locator('img')).toBeVisible()
  bring()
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

for (const reload of ['before the browser moves', 'as it begins to']) test(`a browser that is slow to go back disturbs nobody who goes on, nor does a reload ${reload}`, async ({ page, context, server }) => {
  await server.signIn(context, '13800000001')
  await page.addInitScript(() => {
    const move = history.go.bind(history)
    history.go = (steps) => void setTimeout(() => {
      if (!document.documentElement.classList.contains('reloads')) return move(steps)
      // The browser drops the one or the other.
      location.reload()
      setTimeout(() => move(steps), 10)
    }, 1300)
  })
  await page.goto('/pages/index/index')
  const front = page.locator('.page:not([inert])')
  const open = async (address: string) => {
    await page.evaluate((to) => void window.velmora.go.navigateTo(to), address)
    await expect(front).toHaveAttribute('data-route', address)
  }
  const goOn = async (address: string) => {
    await front.getByLabel('返回').first().click()
    await open(address)
  }
  await open('/pages/user/fav/index')
  await goOn('/pages/user/wallet/index')
  await expect(page).toHaveURL(/wallet/)
  if (reload === 'as it begins to') await page.evaluate(() => document.documentElement.classList.add('reloads'))
  await goOn('/pages/my/setting/index')
  await goOn('/pages/user/draft/index')
  if (reload === 'before the browser moves') await page.evaluate(() => void setTimeout(() => location.reload()))
  // The address follows last.
  await expect(page).toHaveURL(/draft/)
  await expect(front).toHaveAttribute('data-route', '/pages/user/draft/index')
  await page.goBack()
  await expect(front).toHaveAttribute('data-route', '/pages/index/index')
})

test('a reload that takes the browser back to the entry just left, emptied, leaves no page twice', async ({ page, context, server }) => {
  await server.signIn(context, '13800000001')
  await page.goto('/pages/index/index')
  const front = page.locator('.page:not([inert])')
  for (const route of ['/pages/my/setting/index', '/pages/user/wallet/index', '/pages/user/draft/index']) {
    await page.evaluate((to) => void window.velmora.go.navigateTo(to), route)
    await expect(front).toHaveAttribute('data-route', route)
    await expect(page).toHaveURL(new RegExp(route))
  }
  const name = 'velmora:on-the-way'
  await page.evaluate(() => void window.velmora.go.navigateBack())
  const way = await page.waitForFunction((key) => {
    const text = sessionStorage.getItem(key)
    return text && location.pathname.includes('wallet') && (JSON.parse(text) as { isOver: boolean }).isOver && text
  }, name)
  const kept = await way.jsonValue()
  await page.goForward()
  await page.evaluate(([key, text]) => {
    history.replaceState(null, '')
    addEventListener('pagehide', () => sessionStorage.setItem(key!, text!))
  }, [name, kept as string])
  await page.reload()
  await expect(front).toHaveAttribute('data-route', '/pages/user/wallet/index')
  await expect.poll(() => page.evaluate(() => window.navigation!.currentEntry!.index)).toBe(2)
  await page.goBack()
  await expect(front).toHaveAttribute('data-route', '/pages/my/setting/index')

  // The reload emptied this entry while the next page opened above it.
  await page.evaluate(([key, text]) => {
    history.replaceState(null, '')
    addEventListener('pagehide', () => sessionStorage.setItem(key!, JSON.stringify({ ...JSON.parse(text!), time: Date.now() })))
  }, [name, kept as string])
  await page.reload()
  await expect(front).toHaveAttribute('data-route', '/pages/user/wallet/index')
  await page.goBack()
  await expect(front).toHaveAttribute('data-route', '/pages/my/setting/index')
})

test('a reload that the browser puts into the entry above, without telling so, costs no Back', async ({ page, context, server }) => {
  await server.signIn(context, '13800000001')
  await page.goto('/pages/index/index')
  const front = page.locator('.page:not([inert])')
  const [setting, draft] = ['/pages/my/setting/index', '/pages/user/draft/index']
  for (const route of [setting, draft]) {
    await page.evaluate((to) => void window.velmora.go.navigateTo(to), route)
    await expect(page).toHaveURL(new RegExp(route))
  }
  const name = 'velmora:on-the-way'
  const kept = await page.evaluate((key) => JSON.parse(sessionStorage.getItem(key)!) as object, name)
  await page.goBack()
  // Another document above the entry of the settings, which takes itself for that entry.
  await page.goto(`${setting}?above`)
  await expect(front).toHaveAttribute('data-route', setting)
  await page.evaluate(([key, way, address]) => {
    history.replaceState(null, '', address)
    addEventListener('pagehide', () => sessionStorage.setItem(key, JSON.stringify({ ...way, oldest: -1, time: Date.now() })))
  }, [name, kept, setting] as const)
  await page.reload()
  await expect(page).toHaveURL(/draft/)
  await page.goBack()
  await expect(front).toHaveAttribute('data-route', setting)
  // Coming back from elsewhere is no step past it.
  await page.goto('/static/party_list_default.png')
  await page.goBack()
  await expect(front).toHaveAttribute('data-route', setting)
  await page.evaluate(() => void setTimeout(() => history.back(), 50))
  await expect(front).toHaveAttribute('data-route', '/pages/index/index')
})

test('a page opened while a slow reload is under way is there after it, and each Back counts', async ({ page, context, server }) => {
  await server.signIn(context, '13800000001')
  await page.goto('/pages/index/index')
  const front = page.locator('.page:not([inert])')
  const setting = '/pages/my/setting/index'
  await page.evaluate((to) => void window.velmora.go.navigateTo(to), setting)
  await expect(page).toHaveURL(new RegExp(setting))
  // By then nothing is left to be told of the page's opening.
  await page.route(new RegExp(setting), async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1500))
    await route.continue()
  })
  await page.evaluate(() => {
    setTimeout(() => location.reload())
    setTimeout(() => void window.velmora.go.navigateTo('/pages/user/draft/index'))
    setTimeout(() => void window.velmora.go.navigateTo('/pages/user/fav/index'), 300)
  })
  await page.waitForEvent('load')
  await expect(front).toHaveAttribute('data-route', '/pages/user/fav/index')
  await expect(page).toHaveURL(/fav/)
  await page.goBack()
  await expect(front).toHaveAttribute('data-route', '/pages/user/draft/index')
  // The entries below belong to the document before: the app starts anew there.
  await page.goBack()
  await expect(front).toHaveAttribute('data-route', setting)
  await page.goBack()
  await expect(front).toHaveAttribute('data-route', '/pages/index/index')
})

test('the feed of the home page is on its way before the scripts are, once, and in nobody else’s name', async ({ page, context, server }) => {
  await server.signIn(context, '13800000001')
  const asked: string[] = []
  page.on('request', (request) => {
    if (request.url().endsWith('dynamic-list')) asked.push(request.headers().token!)
  })
  const post = page.locator('.feed article').first()
  await page.goto('/pages/index/index')
  await expect(post).toBeVisible()
  const [token] = asked.splice(0)

  await page.route(/\/assets\/index-.*\.js/, async (route) => {
    await expect.poll(() => asked).toEqual([token])
    await route.continue()
  })
  await page.reload()
  await expect(post).toBeVisible()
  await page.waitForLoadState('networkidle')
  expect(asked).toEqual([token])

  await page.unrouteAll()
  await page.evaluate(() => localStorage.removeItem('velmora:token'))
  await page.reload()
  await expect.poll(() => asked).toEqual([token, ''])
})

test('going forward opens nothing that a person who signed out may not see', async ({ page, context, server }) => {
  await server.signIn(context, '13800000001')
  await page.goto('/pages/index/index')
  await page.evaluate(() => void window.velmora.go.navigateTo('/pages/user/fav/index'))
  await expect(page).toHaveURL(/user\/fav/)
  await page.goBack()
  await page.evaluate(() => ['token', 'userInfo'].forEach((key) => localStorage.removeItem(`velmora:${key}`)))
  await page.reload()
  await page.goForward()
  await expect(page).toHaveURL(/login\/index/)
  await page.getByLabel('返回').click()
  await expect(page).toHaveURL(/pages\/index\/index/)
})

test('a page that opens over a question takes its place, and whoever declines a login gets past it', async ({ page, context, server }) => {
  const { token } = await server.signIn(context, '13800000001')
  await page.goto('/pages/my/index')
  const open = (route: string) => page.evaluate((to) => void window.velmora.go.navigateTo(to), route)
  const question = page.getByRole('alertdialog')
  const ask = async () => {
    await page.locator('.page:not([inert])').getByText('退出登录').click()
    await expect(question).toBeVisible()
  }
  await open('/pages/my/setting/index')
  await ask()
  await open('/pages/user/fav/index')
  await expect(page).toHaveURL(/user\/fav/)
  await page.goBack()
  await expect(page).toHaveURL(/my\/setting/)
  await ask()
  await page.reload()
  await expect(page).toHaveURL(/my\/setting/)
  await ask()

  // The session ends elsewhere.
  await page.route('**/api/**', async (route) => {
    const isOver = route.request().headers().token === token
    await (isOver ? route.fulfill({ json: { code: 401, msg: '请先登录', data: null } }) : route.continue())
  })
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect(page).toHaveURL(/login\/index/)
  await expect(question).toHaveCount(0)
  // The settings ask for it again at once.
  await expect(async () => {
    await page.goBack()
    await expect(page).toHaveURL(/pages\/my\/index/, { timeout: 1500 })
  }).toPass()
})

test('the browser’s Back closes what lies above a page first', async ({ page, context, server: _ }) => {
  await keep(context, { agreement: true })
  await page.goto('/pages/index/index')
  await page.locator('.tab', { hasText: '消息' }).click()
  await page.getByText('登录即表明同意').click()
  await page.getByRole('button', { name: '微信登录' }).click()
  await expect(page.getByRole('menu')).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('menu')).toHaveCount(0)
  await expect(page).toHaveURL(/login\/index/)

  // On the first page a phone's browser asks what is open to close, as it does at this key where the app doesn't hear it.
  await page.goto('/pages/index/index')
  const cross = page.getByRole('button', { name: '关闭' })
  await page.getByRole('button', { name: '查看第1张图片' }).first().click()
  await expect(cross).toBeVisible()
  await page.evaluate(() => addEventListener('keydown', (event) => event.stopPropagation(), { capture: true, once: true }))
  await page.keyboard.press('Escape')
  await expect(cross).toHaveCount(0)
})

test('a page that can’t be loaded leads back, and a refused one says so once', async ({ page, context, server }) => {
  await server.signIn(context, '13800000002')
  await page.goto('/pages/my/index')
  await page.waitForLoadState('networkidle')
  await context.route('**/assets/**', (route) => route.abort())
  await page.evaluate(() => window.velmora.go.navigateTo('/pages/user/wallet/index'))
  await expect(page.getByText('页面没有打开')).toBeVisible()
  await page.getByRole('button', { name: '返回' }).filter({ visible: true }).click()
  await expect(page).toHaveURL(/pages\/my\/index/)
  await context.unroute('**/assets/**')

  // A line that breaks while the app starts leaves nobody before its logo.
  for (const part of [/assets\/app.*\.js$/, /assets\/app.*\.css$/]) {
    await context.route(part, (route) => route.abort())
    await page.reload()
    await expect(page.getByText('页面没有打开')).toBeVisible()
    await context.unroute(part)
    await page.getByRole('button', { name: '重新加载' }).click()
    await expect(page.locator('.tab[aria-current=page]')).toHaveText('我的')
    await expect(page.getByText('页面没有打开')).toBeHidden()
  }

  await page.goto('/pages/community/index?communityId=999')
  await page.getByText('社群不存在').first().waitFor()
  expect(await page.getByText('社群不存在').count()).toBe(1)
})

test('an app that is open while a newer version is put in place asks to go on with that one', async ({ page, context, server }) => {
  await server.signIn(context, '13800000001')
  await page.goto('/pages/user/wallet/recharge/index')
  const field = page.getByRole('textbox')
  await field.fill('88')
  await page.waitForLoadState('networkidle')
  await replaceVersion(context)
  const open = (route: string) => page.evaluate((to) => void window.velmora.go.navigateTo(to), route)
  await open('/pages/user/draft/index')
  await expect(page.getByText('没有保存的内容会丢失')).toBeVisible()
  await expect(page.getByText('页面没有打开')).toHaveCount(0)
  await page.getByRole('button', { name: '以后再说' }).click()
  await expect(page.getByText('页面没有打开')).toBeVisible()
  await page.goBack()
  await expect(field).toHaveValue('88')

  await open('/pages/user/draft/index')
  await page.getByRole('alertdialog').getByRole('button', { name: '重新加载' }).click()
  await expect(page.getByText('周末看日出')).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL(/recharge/)
  await expect(field).toBeVisible()
})

test('a tab that only the newer version has asks for that each time it is opened', async ({ page, context, server }) => {
  await server.signIn(context, '13800000003')
  await page.goto('/pages/community/index?communityId=2000000000000000003')
  const tab = (name: string) => page.getByRole('tab', { name, exact: true })
  await expect(tab('活动')).toBeVisible()
  await page.waitForLoadState('networkidle')
  await replaceVersion(context)
  for (let tap = 1; tap <= 2; tap += 1) {
    await tab('活动').click()
    await page.getByRole('button', { name: '以后再说' }).click()
    await tab('大厅').click()
    await expect(page.getByRole('alertdialog')).toHaveCount(0)
  }
})

test('a full storage is told; neither that nor a blocked one keeps anybody out', async ({ page, browser, server }) => {
  await page.goto('/static/logo.png')
  await page.evaluate(() => {
    localStorage.removeItem('velmora:agreement')
    for (let text = 'x'.repeat(1 << 20), count = 0; text; count++) {
      try {
        localStorage.setItem(String(count), text)
      } catch {
        text = text.slice(0, text.length >> 1)
      }
    }
  })
  await page.goto('/')
  await page.getByText('同意并继续').click()
  await expect(page.getByText('存储空间已满')).toBeVisible()
  await expect(page.locator('.tab[aria-current=page]')).toHaveText('Velmora')

  const other = await browser.newPage()
  await other.addInitScript(() => {
    const refuse = () => {
      throw new DOMException('blocked with all cookies', 'SecurityError')
    }
    for (const name of ['localStorage', 'sessionStorage']) Object.defineProperty(window, name, { get: refuse })
    window.BroadcastChannel = refuse as never
  })
  await other.goto(server.url)
  await other.getByText('同意并继续').click()
  await expect(other.locator('.tab[aria-current=page]')).toHaveText('Velmora')
})

test.describe('at launch', () => {
  test.beforeEach(async ({ context }) => keep(context, { agreement: true }))

  test('an interrupted party form can be picked up or dropped', async ({ page, context, server }) => {
    await server.signIn(context, '13800000001')
    await page.goto('/pages/index/index')
    const draft = { name: 'x', content: '{}', sysCreate: 0, type: 'party-good' }
    const update = { state: 'forced-update', updateType: 'wgt', version: '9.1', downloadUrl: '/x' }
    await page.route('**/api/configure/check-version', (route) => route.fulfill({ json: { code: 200, msg: '', data: update } }))
    await page.evaluate((value) => localStorage.setItem('velmora:global_draft', JSON.stringify(value)), draft)
    await page.reload()
    await page.getByRole('button', { name: '恢复' }).click()
    // The next question comes above what the answer opens.
    await expect.poll(() => page.evaluate(() => (history.state as { pages: { address: string }[] }).pages.at(-2)?.address)).toMatch(/publish\/good/)
    await expect(page.getByText('V9.1版本更新啦')).toBeVisible()
    await page.unroute('**/api/configure/check-version')
    await page.goto('/pages/index/index')
    await page.getByRole('button', { name: '不要了' }).click()
    await expect
      .poll(() => page.evaluate(() => localStorage.getItem('velmora:global_draft')))
      .toBeNull()
  })

  test('a lost connection is told, after two seconds', async ({ page, context, server: _ }) => {
    await page.goto('/pages/index/index')
    await expect(page.getByRole('navigation')).toBeVisible()
    await page.evaluate(() => void window.velmora.go.navigateTo('/pages/login/index'))
    await expect(page.getByText('微信登录', { exact: true })).toBeVisible()
    await context.setOffline(true)
    await expect(page.getByText('网络断开,请检查网络')).toBeVisible({ timeout: 5000 })
    await context.setOffline(false)
    // Hasty presses don't get past a question.
    await page.evaluate(() => {
      history.back()
      history.back()
    })
    await page.waitForTimeout(500)
    await expect(page).toHaveURL(/confirmModal/)
    await page.getByRole('button', { name: '确定' }).click()
    await expect(page).toHaveURL(/login\/index/)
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

  test('that is signed is installed, and the app starts again', async ({ page, context, server: _ }) => {
    await keep(context, { agreement: true })
    const latest = { code: 200, msg: '', data: { state: 'latest' } }
    let answer: object = offer({ downloadUrl: '/local/package' })
    await page.route('**/api/configure/check-version', (route) => route.fulfill({ json: answer }))
    await page.goto('/pages/index/index')
    await page.getByRole('button', { name: '立即更新' }).click()
    answer = latest
    await page.waitForEvent('load')
    await expect(page.locator('nav.tab-bar')).toBeVisible()
    await expect(page.getByText('安装更新')).toHaveCount(0)
  })

  test('that is forced can’t be put off', async ({ page, context, server: _ }) => {
    await keep(context, { agreement: true })
    await page.route('**/api/configure/check-version', (route) =>
      route.fulfill({ json: offer({ state: 'forced-update', downloadUrl: '/x' }) }))
    await page.goto('/pages/index/index')
    await expect(page.getByRole('button', { name: '立即更新' })).toBeVisible()
    await expect(page.getByRole('button', { name: '以后再说' })).toHaveCount(0)
    await page.goBack()
    await expect(page.getByRole('button', { name: '立即更新' })).toBeVisible()
    // Nor by what a push opens.
    await page.evaluate(() => void window.velmora.go.navigateTo('/pages/party/index', 'partyId=3000000000000000001'))
    await expect(page.locator('.page[data-route="/pages/party/index"]')).toBeVisible()
    await expect(page.getByRole('button', { name: '立即更新' })).toBeVisible()
  })
})
