import type { Browser, Locator, Page } from '@playwright/test'
import { expect, test, type LocalServer } from './fixtures'
import { holdBack, loseAnswer } from './seats'

const [host, fan, stranger] = ['13900000001', '13900000002', '13900000003']
const pictures = ['public/static/party_list_default.png', 'public/static/img/common/user_bg.jpg']

// Picking asks for the camera too.
test.use({ permissions: ['camera', 'geolocation'] })

/** 48 million dots, more than phones can show of others. */
const blank = 'UklGRh4AAABXRUJQVlA4TBEAAAAvP9/bBQdQ5CIXuf+BiOh/AAA='
const large = { name: 'large.webp', mimeType: 'image/webp', buffer: Buffer.from(blank, 'base64') }

/** A browser shows none that says it is a photo. */
const drawing = { name: 'drawing.svg', mimeType: 'image/svg+xml', buffer: Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 3"><path d="M0 0h4v3H0z"/></svg>') }

/** As a phone's own format is to another one's browser. */
const foreign = { name: 'photo.heic', mimeType: 'image/heic', buffer: Buffer.from('none that this browser knows') }

const choose = async (page: Page, button: Locator, files: string[] | (typeof large)[]) => {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button.click()])
  await chooser.setFiles(files)
}

const feedOf = async (browser: Browser, server: LocalServer, phone: string) => {
  const context = await browser.newContext({ baseURL: server.url, viewport: { width: 375, height: 812 }, reducedMotion: 'reduce' })
  await server.signIn(context, phone)
  const page = await context.newPage()
  await page.goto('/pages/index/index')
  await page.getByText('最新', { exact: true }).click()
  return page.locator('.feed')
}

const words = (page: Page) => page.getByPlaceholder('记录此刻生活，分享给有趣的人看…')
const send = (page: Page) => page.getByRole('button', { name: '发布', exact: true }).last()

const begin = async (page: Page, kind: string) => {
  await page.getByLabel('发布').click()
  await page.getByRole('button', { name: kind, exact: true }).click()
  await expect(page).toHaveURL(/publish\/dynamic/)
}

const showToFans = async (page: Page) => {
  await page.getByRole('button', { name: '全部可见' }).click()
  await page.getByRole('radio', { name: '粉丝可见' }).click()
  await page.getByRole('button', { name: '确认保存' }).click()
}

test('large photos hold up nobody who has gone back meanwhile', async ({ page, context, server }) => {
  await server.enter('writer')
  await server.signIn(context, host)
  await page.goto('/pages/index/index')
  await begin(page, '动态')
  // The first is made smaller once somebody has gone back, the second never.
  let count = 0
  let goOn = () => {}
  const isBack = new Promise<void>((resolve) => (goOn = resolve))
  await page.route('**/shrink.worker*', (route) => {
    if (++count === 1) return isBack.then(() => route.continue())
  })
  await choose(page, page.getByRole('button', { name: '图片', exact: true }), [large, { ...large, name: 'other.webp' }])
  await expect(page.getByText('图片处理中')).toBeVisible()
  await page.goBack()
  goOn()
  await expect.poll(() => count).toBe(2)
  await expect(page.getByText('图片处理中')).toHaveCount(0)
  await page.getByRole('button', { name: '我的', exact: true }).click()
  await expect(page).toHaveURL(/my\/index/)
})

test('posts for fans reach them and nobody else', async ({ page, context, server, browser }) => {
  await server.enter('writer')
  const { userId } = await server.signIn(context, host)
  await page.goto('/pages/index/index')

  // The tap that opens the page picks for it.
  await page.getByLabel('发布').click()
  await choose(page, page.getByRole('button', { name: '图片', exact: true }), pictures.slice(0, 1))
  await words(page).fill('山顶的风很大')
  const letUp = await holdBack(page, '**/local/oss/')
  await choose(page, page.getByRole('button', { name: '添加图片' }), [large, foreign, drawing])
  await expect(page.getByText('1张图片无法打开，没有添加')).toBeVisible()
  await showToFans(page)
  await page.getByRole('button', { name: '你在哪里?' }).click()
  await page.getByRole('radio', { name: '外滩' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('上海市 · 外滩')).toBeVisible()

  // A push opens its page while a photo goes up, then the answer gets lost: all is kept, and further taps make no second post.
  await send(page).click()
  await server.post('/local/push', { userId, payload: { targetType: 'party', action: 'homepage', extra: '{"partyId":1}' } })
  await expect(page).toHaveURL(/pages\/party\/index/)
  await loseAnswer(page, '**/api/dynamic/create')
  letUp()
  await expect(page.getByText('网络连接失败')).toBeVisible()
  await page.goBack()
  await expect(words(page)).toHaveValue('山顶的风很大')
  await expect(page.getByRole('button', { name: '粉丝可见' })).toBeVisible()
  await send(page).dblclick()
  await expect(page).toHaveURL(/pages\/index\/index/)
  await expect(page.locator('.feed article').filter({ hasText: '山顶的风很大' })).toHaveCount(1)

  await begin(page, '动态')
  await words(page).fill('一起来吃饭')
  await page.getByRole('button', { name: '推荐活动' }).click()
  await page.getByRole('button', { name: '山脚下的晚饭' }).dblclick()
  await expect(words(page)).toHaveValue('一起来吃饭')
  await page.getByRole('button', { name: '链接' }).click()
  await expect(page.getByText('不支持同时关联多项内容')).toBeVisible()
  await showToFans(page)
  await send(page).click()
  await expect(page).toHaveURL(/pages\/index\/index/)

  const seen = await feedOf(browser, server, fan)
  await expect(seen.locator('article')).toHaveText([/一起来吃饭.*山脚下的晚饭/s, /山顶的风很大.*上海市/s])
  const shown = seen.locator('article').last().locator('img[src*="/local/oss/"]:not([data-missing], [data-coming])')
  await expect(shown).toHaveCount(3)
  const others = await feedOf(browser, server, stranger)
  await expect(others).toContainText('暂无动态')

  // What comes from elsewhere isn't drawn at all.
  const write = await server.as(host)
  const resourceList = [{ type: 'image', url: `data:image/webp;base64,${blank}` }]
  await write('/api/dynamic/create', { categoryName: 'dynamic', type: 'image', content: '一张白纸', privacy: 'all', resourceList })
  await others.page().reload()
  await others.page().getByText('最新', { exact: true }).click()
  await expect(others.locator('article').filter({ hasText: '一张白纸' }).locator('img[data-missing]')).toBeVisible()
})

test('an article for a private community waits until its rights are known', async ({ page, context, server }) => {
  const { communityId } = await server.enter<{ communityId: string }>('writer')
  await server.signIn(context, host)
  let answer = () => {}
  await page.route('**/community/info-drafts/*', async (route) => {
    await new Promise<void>((resolve) => (answer = resolve))
    await route.continue()
  })
  await page.goto(`/pages/publish/dynamic/index?categoryName=article&communityId=${communityId}&isCommunity=1`)
  await choose(page, page.getByRole('button', { name: '添加封面' }), pictures.slice(1))
  await page.getByRole('button', { name: '完成' }).click()
  await page.getByPlaceholder('请输入标题').fill('写给秋天')
  await page.getByRole('button', { name: '图文编辑' }).click()
  await page.getByRole('textbox', { name: '请输入内容' }).click()
  await page.keyboard.type('叶子落了')
  await page.getByRole('button', { name: '保存' }).click()

  const created = page.waitForRequest('**/api/dynamic/create')
  await send(page).click()
  answer()
  expect((await created).postDataJSON()).toMatchObject({
    communityId, title: '写给秋天', privacy: 'community-can', publicShowState: 1, resourceList: [{ type: 'image' }],
  })
  await expect(page.getByText('发布成功')).toBeVisible()
})

test('a link is read, named and added to what was written', async ({ page, context, server }) => {
  await server.enter('writer')
  await server.signIn(context, host)
  await page.goto('/pages/index/index')
  await begin(page, '链接')
  await page.getByPlaceholder('请填写链接').fill('https://reading.example.com/autumn')
  await page.getByRole('button', { name: '解析链接' }).click()
  await page.getByRole('button', { name: '编辑解析标题' }).click()
  await page.getByPlaceholder('请填写标题').fill('秋天的书单')
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByRole('button', { name: '图标' }).click()
  await page.getByRole('button', { name: '文章' }).dblclick()
  await page.getByRole('button', { name: '添加', exact: true }).dblclick()
  await words(page).fill('慢慢读')
  await send(page).click()
  await expect(page.locator('.feed article')).toHaveText(/慢慢读.*秋天的书单/s)
})
