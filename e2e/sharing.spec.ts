import type { Page } from '@playwright/test'
import { expect, signIn, test } from './fixtures'
import { loseAnswer } from './seats'

const me = '13800000003'

const cell = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name, exact: true })

/** What the sheet on the page copies. */
const copyLink = async (page: Page) => {
  await cell(page, '复制链接').click()
  await expect(page.getByText('已复制，快去粘贴吧！')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  return page.evaluate(() => navigator.clipboard.readText())
}

test('a copied link opens anywhere, and signing in leads back to it', async ({ page, context, browser, server }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const { userInfo } = (await server.signIn(context, me)) as unknown as { userInfo: { inviteCode: string } }
  await page.goto('/')
  const post = page.getByRole('article').first()
  // Its rendered text is empty until the list has drawn it.
  const words = (await post.locator('p').first().textContent())!.trim().slice(0, 12)
  await post.getByRole('button', { name: '转发' }).click()
  const postLink = await copyLink(page)
  await page.getByText('活动广场').click()
  await page.getByRole('article').filter({ hasText: '￥' }).first().click()
  // Until the party's own code has come, its page has the ordinary bar.
  const heading = page.getByRole('heading', { level: 1 })
  await expect(heading).not.toHaveText('局详情')
  const title = await heading.innerText()
  await page.getByRole('button', { name: /转发/ }).click()
  const partyLink = await copyLink(page)
  expect(partyLink).toContain(`&inviteCode=${userInfo.inviteCode}`)

  const fresh = await (await browser.newContext()).newPage()
  await fresh.goto(partyLink)
  await fresh.getByText('同意并继续').click()
  const party = fresh.getByRole('heading', { name: title })
  await expect(party).toBeVisible()
  await fresh.getByRole('button', { name: '登录', exact: true }).click()
  await signIn(fresh, '13800000004')
  await expect(fresh).toHaveURL(partyLink)
  await expect(party).toBeVisible()
  await expect(fresh.locator('.share-nav')).toContainText('陈一粟')

  await fresh.goto(postLink)
  await expect(fresh.getByText(words).first()).toBeVisible()
  await expect(fresh.locator('.share-nav')).toContainText('陈一粟')
})

test('a post is forwarded as one of my own', async ({ page, context, server }) => {
  await server.signIn(context, me)
  await page.goto('/')
  await page.getByRole('article').first().getByRole('button', { name: '转发' }).click()
  await cell(page, '动态').click()
  await expect(page).toHaveURL(/publish\/dynamic\/index\?dynamicId=\d+&type=3/)
  const publish = async () => {
    await page.locator('textarea').first().fill('这个说得好')
    await page.getByRole('button', { name: '发布', exact: true }).click()
  }
  // Whoever gets no answer, reloads and tries again has one post.
  await loseAnswer(page, '**/api/dynamic/create')
  await publish()
  await expect(page.getByText('网络连接失败')).toBeVisible()
  await page.reload()
  await publish()
  await expect(page.getByText('发布成功')).toBeVisible()
  const own = page.getByRole('article').filter({ hasText: '这个说得好' })
  await expect(own.locator('.share-content')).toBeVisible()
  await expect(own).toHaveCount(1)
})

test('every kind is shared by the means it has, and stands as a card in a chat', async ({ page, context, server }) => {
  await server.signIn(context, me)
  await page.goto('/pages/gallery/index?part=sharing')
  const open = (name: string) => page.locator('.buttons').getByRole('button', { name, exact: true }).click()
  const names = () => page.getByRole('dialog').getByRole('button').allInnerTexts()
  const outside = ['微信好友', '朋友圈', 'QQ好友', 'QQ空间']
  for (const [name, cells] of [
    ['推广', ['海报', '复制链接', ...outside, '取消']],
    ['站点', ['消息', '动态', '保存二维码', '复制链接', ...outside, '取消']],
    ['拼团', ['消息', '动态', '海报', '复制链接', ...outside]],
    ['用户主页', ['消息', '动态', '海报', '复制链接', ...outside, '举报', '加入黑名单', '取消']],
  ] as const) {
    await open(name)
    await expect.poll(names).toEqual(cells)
    if (name !== '用户主页') await page.keyboard.press('Escape')
  }

  // A person is blocked from here, and the next opening knows.
  await cell(page, '加入黑名单').click()
  await page.getByText('确定', { exact: true }).click()
  await expect(page.getByText('拉黑成功')).toBeVisible()
  await open('用户主页')
  await expect(cell(page, '解除黑名单')).toBeVisible()
  await cell(page, '取消').click()

  // The outcome comes after the sheet has closed.
  await open('社群')
  await cell(page, '微信好友').click()
  await expect(page.getByText('邀请你加入城市徒步俱乐部')).toBeVisible()
  await page.getByRole('button', { name: '分享成功' }).click()
  await expect(page.getByText('分享成功')).toBeVisible()

  const cards = page.locator('.chat .share-message')
  await expect(cards.filter({ hasText: '邀请你参与拼团' }).first().getByRole('timer')).toHaveText(/还剩 \d\d:\d\d:\d\d/)
  await cards.filter({ hasText: '邀请您关注站点' }).first().click()
  await expect(page).toHaveURL(/site\/index\?siteId=7000000000000000001/)
  await page.goBack()
  // A link's row opens the link alone.
  await cards.filter({ has: page.locator('.link') }).first().locator('.link').first().click()
  await expect(page).toHaveURL(/webview\/index/)
  await page.goto('/pages/webview/index')
  await expect(page.getByText('这里没有可打开的网页')).toBeVisible()
  // Whoever wrote a link may have written anything.
  await page.goto('/pages/webview/index?url=javascript%3Aalert(1)&type=link')
  await expect(page.getByText('这个链接打不开')).toBeVisible()
  await page.getByRole('button', { name: '返回', exact: true }).last().click()
  await expect(page).not.toHaveURL(/webview/)
})
