import type { Browser, Page } from '@playwright/test'
import { expect, signIn, test, type LocalServer } from './fixtures'
import { loseAnswer } from './seats'

const author = '13900000001'
const reader = '13900000002'

const feed = (page: Page) => page.locator('.feed article')

const openAs = async (browser: Browser, server: LocalServer, phone: string) => {
  const context = await browser.newContext({ baseURL: server.url, viewport: { width: 375, height: 812 }, reducedMotion: 'reduce' })
  await server.signIn(context, phone)
  const page = await context.newPage()
  await page.goto('/pages/index/index')
  return page
}

const write = async (page: Page, text: string) => {
  await page.getByPlaceholder('留下您的神评论吧！').fill(text)
  await page.getByRole('button', { name: '发表', exact: true }).click()
}

test('two people talk below a post, until its author deletes it from every list', async ({ browser, server }) => {
  await server.enter('posts')
  const page = await openAs(browser, server, reader)
  const card = feed(page).filter({ hasText: '今天的晚霞' })
  await card.getByRole('button', { name: '点赞' }).click()
  await expect(card.getByRole('button', { pressed: true })).toHaveText('1')
  await card.getByText('今天的晚霞').click()
  await expect(page).toHaveURL(/dynamic\/index\?dynamicId=\d+/)
  await expect(page.getByText('~ 赶快来评论一下吧 ~')).toBeVisible()

  // A comment whose answer was lost can be sent again, and stands there once; another text is another one.
  await page.getByRole('button', { name: '发布评论' }).click()
  await loseAnswer(page, '**/api/dynamic/comment')
  await write(page, '抬头了,真好看')
  await expect(page.getByText('网络连接失败')).toBeVisible()
  await page.getByRole('button', { name: '发布评论' }).click()
  const written = page.getByPlaceholder('留下您的神评论吧！')
  await expect(written).toHaveValue('抬头了,真好看')
  await write(page, '在哪里拍的')
  const comments = page.locator('article.comment')
  await expect(comments).toHaveText([/读者小周.*抬头了,真好看/, /在哪里拍的/])
  await page.getByRole('button', { name: '发布评论' }).click()
  await write(page, '抬头了,真好看')
  await expect(written).toBeHidden()
  await comments.last().getByText('在哪里拍的').click({ delay: 600 })
  await page.getByText('删除', { exact: true }).click()
  await expect(comments).toHaveText([/抬头了,真好看/])

  const other = await openAs(browser, server, author)
  const own = feed(other).filter({ hasText: '今天的晚霞' })
  await own.getByText('今天的晚霞').click()
  await other.getByText('抬头了,真好看').click()
  await expect(other.getByText('回复 读者小周: 抬头了,真好看')).toBeVisible()
  await write(other, '明天一起看')
  await expect(other.locator('.replies')).toHaveText(/写字的小林作者\s*: 明天一起看/)

  // Coming back, the feed knows of the comment; held, one's own comment can be deleted.
  await page.getByRole('button', { name: '赞', exact: true }).click()
  await page.getByText('抬头了,真好看').click({ delay: 600 })
  await page.getByText('删除', { exact: true }).click()
  await expect(page.getByText('~ 赶快来评论一下吧 ~')).toBeVisible()
  await page.goBack()
  await expect(card.getByRole('button', { name: '评论' })).toBeVisible()

  await other.getByRole('button', { name: '删除' }).click()
  await other.getByText('确定').click()
  await expect(other).toHaveURL(/pages\/index\/index/)
  await expect(own).toHaveCount(0)
  await card.getByText('今天的晚霞').click()
  await expect(page.getByText('这里什么都没有~')).toBeVisible()
  await expect(page.getByRole('button', { name: '发布评论' })).toBeHidden()
  await page.goBack()
  await expect(card).toHaveCount(0)
})

test('what a visitor was reading knows them once they have signed in', async ({ page, browser, server }) => {
  await server.enter('posts')
  const other = await openAs(browser, server, reader)
  // A like that counted, though its answer was lost, isn't taken back by the next tap.
  await loseAnswer(other, '**/api/dynamic/like')
  await feed(other).getByRole('button', { name: '点赞' }).click()
  await expect(other.getByText('网络连接失败')).toBeVisible()
  await feed(other).getByRole('button', { name: '点赞' }).click()
  await expect(feed(other).getByRole('button', { pressed: true })).toHaveText('1')

  await page.goto('/pages/index/index')
  const like = feed(page).getByRole('button', { name: '点赞' })
  await expect(like).toHaveAttribute('aria-pressed', 'false')
  await page.getByText('我的', { exact: true }).click()
  await page.getByRole('button', { name: '登录/注册' }).click()
  await signIn(page, reader)
  await page.getByText('Velmora', { exact: true }).click()
  await expect(like).toHaveAttribute('aria-pressed', 'true')
})
