/*
 * Takes parties through the publishing forms while things go wrong: a crash, reloads, a push, lost
 * answers and two windows editing at once. Most tests put a draft into local storage, let the app
 * restore it and then publish. What they guard is that nothing typed is lost and that trying again
 * doesn't make a second party or post. The results are read from the pages, the requests sent and
 * the lists a guest gets from the server.
 */
import type { Browser, Page } from '@playwright/test'
import { expect, test, type LocalServer } from './fixtures'
import { button, closeSuccess, holdBack, loseAnswer, pickTimes, typePassword } from './seats'

// Picking asks for the camera too.
test.use({ permissions: ['camera', 'geolocation'], geolocation: { longitude: 121.4737, latitude: 31.2304 } })

const [host, guest] = ['13800000002', '13800000006']

/** From New York, with a clock that is nine hours late. */
const visit = async (browser: Browser, server: LocalServer, phone: string) => {
  const context = await browser.newContext({
    baseURL: server.url, viewport: { width: 375, height: 812 }, reducedMotion: 'reduce', timezoneId: 'America/New_York',
  })
  // The guest's device is wrong about both zone and hour. The party must still be shown at 19:00
  // and as the day after tomorrow, as it is in Shanghai. The clock is set before any page opens,
  // so that the app doesn't start with the real one.
  await context.clock.install({ time: Date.now() - 9 * 3_600_000 })
  await server.signIn(context, phone)
  return context.newPage()
}

const party = { subject: '江边喝一杯', price: '12.5', describeHtml: '<p>风大,带外套。</p>' }

/** Goes on with a party that was being written when the app broke off. */
const goOn = async (page: Page, form: object) => {
  // Local storage belongs to an origin, so a page of the app must be open before the draft can be
  // written. The reload then starts the app with the draft in place, and it offers to restore it.
  await page.goto('/pages/index/index')
  // The draft is JSON inside JSON: content holds the form as a string, so the form is turned into
  // text before the whole is.
  await page.evaluate((text) => {
    localStorage.setItem('velmora:global_draft', JSON.stringify({ name: 'x', content: text, sysCreate: 0, type: 'party-good' }))
  }, JSON.stringify(form))
  await page.reload()
  await page.getByRole('button', { name: '恢复' }).click()
  await expect(page.getByPlaceholder('输入标题，最长30字符')).toHaveValue(party.subject)
}

test('a party survives a crash and a reload on the map, with its covers and its time', async ({ page, context, server }) => {
  const { userId } = await server.signIn(context, host)
  await goOn(page, party)

  // Covers: one of one's own and one from the gallery, each cut once.
  const covers = page.getByRole('button', { name: /^查看第/ })
  await page.getByRole('button', { name: '添加图片' }).click()
  // The wait for the file chooser has to begin before the tap, or the event could pass unnoticed.
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), page.getByRole('button', { name: '从手机相册选择' }).click()])
  await chooser.setFiles(['public/static/party_list_default.png'])
  await expect(page).toHaveURL(/publish\/good/)
  await expect(covers).toHaveCount(1)
  // Kept to show later that adding a second cover leaves the first as it was, and doesn't cut it
  // again.
  const first = await covers.first().locator('img').getAttribute('src')
  await page.getByRole('button', { name: '添加图片' }).click()
  await page.getByRole('button', { name: '从图库中选择' }).click()
  await page.getByRole('button', { name: '选择图片' }).first().click()
  // A push opens its page while it is cut.
  const letUp = await holdBack(page, '**/local/oss/')
  // The upload is held back from here until letUp is called, so the push arrives while the picture
  // is still being worked on.
  await page.getByRole('button', { name: '下一步' }).click()
  await expect(page).toHaveURL(/publish\/cutter/)
  await server.post('/local/push', { userId, payload: { targetType: 'party', action: 'homepage', extra: '{"partyId":1}' } })
  await expect(page).toHaveURL(/pages\/party\/index/)
  // The progress shows on top of the pushed party page too, and goes away once the upload may
  // finish.
  await expect(page.getByText('2/2')).toBeVisible()
  letUp()
  await expect(page.getByText('2/2')).toBeHidden()
  // One step back leads to the form: the cutter must have left the history although another page
  // was opened above it.
  await page.goBack()
  await expect(page).toHaveURL(/publish\/good/)
  await expect(covers).toHaveCount(2)
  await expect(covers.first().locator('img')).toHaveAttribute('src', first!)
  await expect(covers.last().locator('img')).toHaveAttribute('src', /local\/oss/)
  await pickTimes(page)

  // A reload on the map: the form below still hears of the place, and has all that was set.
  await page.getByRole('button', { name: '添加定位' }).click()
  await expect(page).toHaveURL(/address\/address/)
  await page.reload()
  // Drawn sooner than anybody could choose a place.
  await expect(page.getByPlaceholder('输入标题，最长30字符')).toHaveValue('江边喝一杯')
  await page.getByRole('radio', { name: '外滩' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('上海市 · 外滩')).toBeVisible()
  // The covers must have come through the reload as well, not just the title.
  await expect(page.getByRole('button', { name: '查看第1张图片' })).toBeVisible()
  await button(page, '创建活动').click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page).toHaveURL(/pages\/party\/index/)
})

/**
 * The sv locale writes a date as year-month-day, which is the form the server is sent. The zone
 * matters: at 23:00 UTC on the 1st, Shanghai already has the 2nd, so two days ahead is the 4th.
 */
const day = new Date(Date.now() + 2 * 86_400_000).toLocaleDateString('sv', { timeZone: 'Asia/Shanghai' })
/**
 * Complete enough to be published as it is, so that these tests meet no message about an empty
 * field.
 */
const whole = {
  ...party, address: '上海市/上海市/黄浦区/外滩', startTime: `${day} 19:00`, endTime: `${day} 21:00`,
  resourceList: [{ url: '/local/art/food/1.jpg', scaling: '4,3' }],
}

/**
 * Returns after the confirmation without waiting for a result, because callers expect different
 * ones: an error, a request or the party's page.
 */
const publish = async (page: Page) => {
  await button(page, '创建活动').click()
  await page.getByRole('button', { name: '确定' }).click()
}

test('the draft of a party whose answer was lost goes on with that party, also in another community', async ({ page, context, server }) => {
  await server.signIn(context, host)
  await goOn(page, whole)
  // The request does reach the server, so the party exists although the app is told of a failure.
  await loseAnswer(page, '**/api/v3/party/create')
  await publish(page)
  await expect(page.getByText('网络连接失败')).toBeVisible()
  await button(page, '保存草稿').click()
  await button(page, '确定').click()
  await expect(page.getByLabel('草稿名称')).toHaveValue(party.subject)
  await page.getByRole('dialog').getByRole('button', { name: '保存草稿' }).click()
  await expect(page.getByText('保存成功')).toBeVisible()

  await page.goto('/pages/user/draft/index')
  await page.getByText(party.subject).click()
  // Unlike a lost answer, an aborted request doesn't reach the server. The party goes through and
  // its post doesn't, and with times at 1 the next attempt is let pass.
  await page.route('**/api/dynamic/create', (route) => route.abort(), { times: 1 })
  await publish(page)
  await expect(page.getByText('网络连接失败')).toBeVisible()
  await button(page, /选择社群/).click()
  await page.getByText('城市徒步俱乐部').click()
  // A second attempt from the same open form isn't asked to confirm again, so publish would wait
  // here for a button that doesn't come.
  await button(page, '创建活动').click()
  await expect(page).toHaveURL(/pages\/party\/index/)
  await expect(page.getByText('城市徒步俱乐部')).toBeVisible()
  const ask = await server.as(guest)
  const { list } = await ask<{ list: { subject: string }[] }>('/api/v2/index/party-list', { pageNum: 1, pageSize: 100 })
  // One match shows that neither the new attempts nor the change of community made another party.
  // The guest's view is asked, since that is where a double would be seen.
  expect(list.filter(({ subject }) => subject === party.subject)).toHaveLength(1)
})

test('a party whose post lost its answer goes on after a reload, and there is one of each', async ({ page, context, server }) => {
  await server.signIn(context, host)
  await goOn(page, whole)
  // This time the party is made and answered, and the post is made with its answer lost. Sending
  // both again blindly would leave two posts.
  await loseAnswer(page, '**/api/dynamic/create')
  await publish(page)
  await expect(page.getByText('网络连接失败')).toBeVisible()
  await page.reload()
  await expect(page.getByPlaceholder('输入标题，最长30字符')).toHaveValue(party.subject)
  // The reloaded form is a new one and asks for confirmation again.
  await publish(page)
  await expect(page).toHaveURL(/pages\/party\/index/)
  const partyId = new URL(page.url()).searchParams.get('partyId')
  const ask = await server.as(guest)
  const rows = async (path: string) => (await ask<{ list: Record<string, string>[] }>(path, { pageNum: 1, pageSize: 100, type: 'lately' })).list
  expect((await rows('/api/v2/index/party-list')).filter(({ subject }) => subject === party.subject)).toHaveLength(1)
  // Posts are matched by the id of the party they point to, which also shows that the app ended on
  // the party it made first.
  expect((await rows('/api/find/dynamic-list')).filter(({ targetId }) => targetId === partyId)).toHaveLength(1)
})

test('a party is published once, and costs a guest what it says', async ({ page, context, server, browser }) => {
  await server.signIn(context, host)
  await goOn(page, whole)

  // The party is made, but its answer is lost: the next tap doesn't make another.
  const subject = page.getByPlaceholder('输入标题，最长30字符')
  await subject.fill('江边喝半杯')
  await loseAnswer(page, '**/api/v3/party/create')
  // Waiting starts together with publishing, so that the request can't slip by. Its key must
  // already be in the stored draft.
  const [sent] = await Promise.all([page.waitForRequest('**/api/v3/party/create'), publish(page)])
  const { requestKey } = sent.postDataJSON() as { requestKey: string }
  // Kept before it is sent: the app may be killed at any moment.
  expect(await page.evaluate(() => localStorage.getItem('velmora:global_draft'))).toContain(requestKey)
  await expect(page.getByText('网络连接失败')).toBeVisible()
  await page.reload()
  await expect(subject).toHaveValue('江边喝半杯')
  // The title changes with each attempt, from 半杯 to 两杯 to 一杯. A repeated request must therefore
  // carry the later words into the party that exists, and not just return it as it was.
  await subject.fill('江边喝两杯')
  await page.route('**/api/dynamic/create', (route) => route.abort(), { times: 1 })
  await publish(page)
  await expect(page.getByText('网络连接失败')).toBeVisible()
  await subject.fill('江边喝一杯')
  await button(page, '创建活动').click()
  await expect(page).toHaveURL(/pages\/party\/index/)
  await expect(page.getByText('江边喝一杯').first()).toBeVisible()
  // The draft goes once party and post are both done. Left behind, it would be offered again at
  // the next start.
  expect(await page.evaluate(() => localStorage.getItem('velmora:global_draft'))).toBeNull()

  const other = await visit(browser, server, guest)
  await other.goto('/pages/search/index')
  await other.getByPlaceholder('搜动态、社群、人、活动').fill('江边喝')
  await other.getByText('活动', { exact: true }).click()
  // The pattern fits all three titles, so a party left over from an earlier attempt would raise
  // the count.
  await expect(other.getByText(/江边喝/)).toHaveCount(1)
  await other.getByText('江边喝一杯').click()
  await expect(other.getByText(`${day} 19:00 ~`)).toBeVisible()
  await expect(other.getByText('(后天开局)')).toBeVisible()
  // The price was written as 12.5. Button, payment and ticket must agree on 12.50.
  await button(other, '￥12.50 立即报名').click()
  await typePassword(other, '12.50')
  await closeSuccess(other, ['获得1张票券', '票价￥12.50'])
})

test('a quick party is looked at, put aside, taken up again and published', async ({ page, context, server }) => {
  await server.signIn(context, host)
  await page.goto('/pages/publish/fast/index')
  // The quick form comes with pictures already in it, so none are added here.
  await expect(page.getByRole('button', { name: '查看第3张图片' })).toBeVisible()
  await page.getByRole('radio', { name: '桌游' }).click()
  await page.getByPlaceholder('输入标题，最长30字符').fill('周五桌游夜')
  await page.getByRole('radio', { name: '线上' }).click()
  await page.getByPlaceholder('请填写活动网址').fill('https://meet.velmora.example/game')
  await page.getByPlaceholder('介绍下本次的活动内容吧').fill('带上水杯。\n新手也来。')
  await page.getByRole('textbox', { name: '席位' }).fill('5000')
  // 5000 is over the limit of 2999 and brings up the message. The 10 typed next replaces it.
  await expect(page.getByText('人数不能大于2999人')).toBeVisible()
  await page.getByRole('textbox', { name: '席位' }).fill('10')
  await button(page, '预览').click()
  // The preview checks the form first: without a start time it gives a message, and the same tap
  // works once the times are picked.
  await expect(page.getByText('请选择开始时间')).toBeVisible()
  await pickTimes(page)
  await button(page, '预览').click()
  await expect(page.getByText('# 桌游')).toBeVisible()
  // 10 seats were typed, and the preview counts 1 of 11: the total is one higher, and one place is
  // taken from the start.
  await expect(page.getByText('1/11')).toBeVisible()
  await page.goBack()
  // Zero matches means that the preview has left the document, not merely that it is covered.
  await expect(page.getByText('# 桌游')).toHaveCount(0)

  await page.getByRole('button', { name: '返回' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByLabel('草稿名称')).toHaveValue('周五桌游夜')
  await button(page, '保存草稿').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  await page.goto('/pages/user/draft/index')
  await page.getByText('周五桌游夜').click()
  // The line break has to survive being saved and opened again.
  await expect(page.getByPlaceholder('介绍下本次的活动内容吧')).toHaveValue('带上水杯。\n新手也来。')
  await expect(page.getByRole('radio', { name: '桌游' })).toBeChecked()
  await page.getByRole('checkbox', { name: '转发到我的动态' }).click()
  await button(page, '创建活动').click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page).toHaveURL(/pages\/party\/index/)
  const partyId = new URL(page.url()).searchParams.get('partyId')

  // Its host changes it, in two windows.
  const other = await page.context().newPage()
  // The two windows change different fields. With as const each entry keeps its exact tuple type,
  // so the loops get a page and strings and not a mixture.
  const changes = [[page, '输入标题，最长30字符', '周五桌游夜,加一桌'], [other, '一句话描述活动亮点,最长20字符', '零食管够']] as const
  // Both forms are loaded before either is saved. The second window therefore still holds the old
  // title when it saves its own change.
  for (const [window, placeholder] of changes) {
    await window.goto(`/pages/publish/good/index?partyId=${partyId}&type=sessionUpdate`)
    await expect(window.getByPlaceholder(placeholder)).toBeVisible()
  }
  for (const [window, placeholder, words] of changes) {
    await window.getByPlaceholder(placeholder).fill(words)
    await button(window, '确认修改').click()
    await window.getByRole('button', { name: '确定' }).click()
    await expect(window.getByText('修改成功')).toBeVisible()
  }
  await page.goto(`/pages/party/index?partyId=${partyId}`)
  // The first window's title must outlast the second window's save, which would undo it by sending
  // back the whole form as it was loaded.
  await expect(page.getByText('周五桌游夜,加一桌').first()).toBeVisible()
})
