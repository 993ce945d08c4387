/*
 * Drives the party page in a real browser and judges it by what a person would see. Each test has
 * the server fixture enter a named scenario, takes the ids that come back and opens the page by
 * address with them. Tests that need a member or the host sign in on the browser context before
 * the page loads. The page's own requests are cut off or awaited where a failure or a refresh is
 * the point.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './fixtures'
import { loseAnswer } from './seats'

/**
 * The order of sessionIds matters: index 2 has to be the session the page shows as 第3场.
 */
interface Found {
  partyId: string
  sessionId: string
  sessionIds: string[]
}

const host = '13900000001'
const guest = '13900000002'

/**
 * Without exact, a role name matches as a substring, so a longer tab label containing the name
 * would match as well.
 */
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })

test('a visitor opens a party by its id and by that of a session', async ({ page, server }) => {
  const { partyId, sessionIds } = await server.enter<Found>('multi-session')
  await page.goto(`/pages/party/index?partyId=${partyId}`)

  await expect(page.getByRole('heading', { name: '山脚下的晚饭' })).toBeVisible()
  await expect(page.getByText('局主小林')).toBeVisible()
  await expect(page.getByText('(明天开局)')).toBeVisible()
  await expect(page.getByText('做一顿饭,认识几个人。')).toBeVisible()
  // The optional space allows for either rendering of the label, and the anchors keep out longer
  // names such as 查看全部成员.
  await expect(page.getByRole('button', { name: /^查看 ?全部$/ })).toBeVisible()

  // Only a member adds to the album.
  await tab(page, '相册').click()
  // Waiting for the empty album first means the tab has drawn before the next line looks for a
  // missing button, which would also pass on a blank page.
  await expect(page.getByText('这里什么都没有~')).toBeVisible()
  await expect(page.getByRole('button', { name: '发布照片' })).toBeHidden()

  await page.goto(`/pages/party/index?sessionId=${sessionIds[2]}`)
  await expect(page.getByText('第3场')).toBeVisible()
  await page.getByRole('button', { name: '举报' }).click()
  await expect(page.getByText('当前未登录')).toBeVisible()
})

test('coming back to the party keeps the place and brings it up to date', async ({ page, context, server }) => {
  const { partyId } = await server.enter<Found>('join-free')
  await server.signIn(context, guest)
  await page.goto(`/pages/party/index?partyId=${partyId}`)
  // The position belongs to this inner element, not to the window, so scrollTop is set and read on
  // it.
  const scroller = page.locator('.detail > .scroller')
  // Down to its last section, which comes by itself.
  await expect(page.getByRole('heading', { name: '暂无问答' })).toBeVisible()
  await scroller.evaluate((element) => element.scrollTo(0, 300))

  await tab(page, '评价').click()
  await tab(page, '详情').click()
  // This reads the position once and does not retry, so it must already be back when the click on
  // 详情 returns.
  expect(await scroller.evaluate((element) => element.scrollTop)).toBe(300)

  await page.getByRole('button', { name: '查看全部成员' }).click()
  await expect(page.getByPlaceholder('输入')).toBeVisible()
  // Listening starts before going back, or the response could pass unnoticed. The match on the end
  // of the address leaves out requests that go deeper below the same party.
  const reloaded = page.waitForResponse((response) => response.url().endsWith(`/api/home-page/party/${partyId}`))
  await page.goBack()
  await reloaded
  // Measured after the fresh data has arrived: neither the return nor the refresh may move the
  // place.
  expect(await scroller.evaluate((element) => element.scrollTop)).toBe(300)
})

test('a party that could not be read can be asked for again', async ({ page, server }) => {
  const { partyId } = await server.enter<Found>('join-free')
  const address = `**/api/home-page/party/${partyId}`
  await page.route(address, (route) => route.abort())
  await page.goto(`/pages/party/index?partyId=${partyId}`)
  const retry = page.getByRole('button', { name: '重新加载' })
  await expect(retry).toBeVisible()
  // The block has to go before the tap, or the second read would be aborted like the first.
  await page.unroute(address)
  await retry.click()
  await expect(page.getByRole('heading', { name: '山脚下的晚饭' })).toBeVisible()
})

test('a guest asks, the host answers, and both see it', async ({ browser, baseURL, server }) => {
  const { partyId } = await server.enter<Found>('join-free')
  // Guest and host each get a context of their own, so that their sessions stay apart while both
  // pages are open. The relative address in goto is resolved against baseURL.
  const person = async (phone: string) => {
    const context = await browser.newContext({ baseURL })
    await server.signIn(context, phone)
    const page = await context.newPage()
    await page.goto(`/pages/party/index?partyId=${partyId}`)
    return page
  }

  const guestPage = await person(guest)
  await guestPage.getByRole('button', { name: '问问局主' }).click()
  const question = guestPage.getByPlaceholder('请描述您的问题')
  // Four characters, one short of the minimum of five. The text filled in after the refusal has
  // seven.
  await question.fill('能带猫吗')
  await guestPage.getByRole('button', { name: '提交' }).click()
  await expect(guestPage.getByText('好问题不能少于五个字哦')).toBeVisible()
  await question.fill('可以带一只猫吗')
  await guestPage.getByRole('button', { name: '提交' }).click()
  await expect(guestPage.getByText('1人提问')).toBeVisible()
  await expect(guestPage.getByText('问：可以带一只猫吗')).toBeVisible()

  const hostPage = await person(host)
  await hostPage.getByRole('button', { name: '查看全部问题' }).click()
  await hostPage.getByRole('button', { name: '回答' }).click()
  await hostPage.getByPlaceholder('请输入您的回答').fill('可以,它有自己的椅子')
  await hostPage.getByRole('button', { name: '提交' }).click()
  await expect(hostPage.getByText('答：可以,它有自己的椅子')).toBeVisible()
  // Once answered, the question no longer offers the host a button to answer it.
  await expect(hostPage.getByRole('button', { name: '回答' })).toBeHidden()

  // The guest's page was loaded before the answer was given, so it is read anew.
  await guestPage.reload()
  await expect(guestPage.getByText('答：可以,它有自己的椅子')).toBeVisible()
})

test('a member adds photos and a film to the album', async ({ page, context, server }) => {
  const { partyId } = await server.enter<Found>('already-joined')
  await server.signIn(context, guest)
  await context.grantPermissions(['camera', 'geolocation'])
  await page.goto(`/pages/party/index?partyId=${partyId}`)
  await tab(page, '相册').click()

  const pick = async (button: string, files: string[]) => {
    await page.getByRole('button', { name: button }).click()
    // The wait is set up before the tap that opens the chooser, and awaited after it, so the event
    // cannot be missed.
    const chooser = page.waitForEvent('filechooser')
    await page.getByText('相册选择').click()
    await (await chooser).setFiles(files)
  }
  // The route falls away after three uses, so uploads can get through later in this test.
  await page.route('**/local/oss/', (route) => route.abort(), { times: 3 })
  // What has arrived shows, though its answer was lost.
  await loseAnswer(page, '**/api/party/story/create')
  await pick('发布照片', ['public/static/login.png', 'public/static/question.png'])
  await expect(page.getByText('2张图片上传失败')).toBeVisible()
  await page.getByRole('button', { name: '重试' }).click()
  // Exactly two: trying again after a lost answer must not add the same photos twice.
  await expect(page.getByRole('button', { name: /^查看第\d张照片$/ })).toHaveCount(2)

  await tab(page, '视频').click()
  await pick('发布视频', ['server/party/seed/camp.webm'])
  const film = page.getByRole('button', { name: '播放视频' })
  await expect(film).toHaveCount(1)
  // Its first frame stands for it, in its own shape.
  const { width, height } = (await film.boundingBox())!
  // One digit of precision allows a difference below 0.05, so 200 by 150 passes with 1.33 and a
  // square does not.
  expect(width / height).toBeCloseTo(4 / 3, 1)

  await film.click()
  // Playback starts some time after the click, so the time is polled. A value above zero shows
  // that the film runs, not merely that the player is there.
  await expect.poll(() => page.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThan(0)
  // The event goes straight to the button, without Playwright's checks that it is visible and
  // uncovered.
  await page.getByRole('button', { name: '关闭' }).dispatchEvent('click')
  await expect(page.locator('video')).toHaveCount(0)
})

test('members can be followed from their list', async ({ page, context, server }) => {
  const { partyId } = await server.enter<Found>('join-free')
  await server.signIn(context, guest)
  await page.goto(`/pages/party/index?partyId=${partyId}`)
  await page.getByRole('button', { name: '查看全部成员' }).click()
  const member = page.getByRole('article').filter({ hasText: '局主小林' })
  // 已关注 contains 关注, so without exact this would match the button in both of its states.
  await member.getByRole('button', { name: '关注', exact: true }).click()
  await expect(page.getByText('关注成功')).toBeVisible()
  await member.getByRole('button', { name: '已关注' }).click()
  await expect(page.getByText('取消关注')).toBeVisible()
  await expect(member.getByRole('button', { name: '关注', exact: true })).toBeVisible()
})
