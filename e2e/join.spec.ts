import { codeOn, expect, signIn, test } from './fixtures'
import { be, button, closeSuccess, formsOf, held, loseAnswer, seatsTaken, standing, typePassword, type Scene } from './seats'

const partyPage = ({ partyId }: Scene) => `/pages/party/index?partyId=${partyId}`

test.describe('one tap and it’s done', () => {
  test('free: a ticket, and nobody asks for money', async ({ page, context, server }) => {
    const found = await server.enter<Scene>('join-free')
    await be(context, found.guest)
    await page.goto(partyPage(found))
    await button(page, '免费 立即报名').click()
    await closeSuccess(page, ['获得1张票券', '山脚下的晚饭', '杭州市·', '单场', '免费'])
    await expect(button(page, '已报名')).toBeVisible()
    expect(await held(server, found.guest)).toEqual({ balance: '200.00', signUps: [[standing.joined, 1, '0.00']] })
  })

  test('paid: what was shown is what is charged', async ({ page, context, server }) => {
    const found = await server.enter<Scene>('join-paid')
    await be(context, found.guest)
    await page.goto(partyPage(found))
    await button(page, '￥50 立即报名').click()
    await typePassword(page, '50.00')
    await closeSuccess(page, ['获得1张票券', '票价￥50.00'])
    expect(await held(server, found.guest)).toEqual({ balance: '150.00', signUps: [[standing.joined, 1, '50.00']] })
  })

  test('audited: the host decides, no ticket yet', async ({ page, context, server }) => {
    const found = await server.enter<Scene>('join-audit')
    await be(context, found.guest)
    await page.goto(partyPage(found))
    await button(page, '立即报名').click()
    await typePassword(page, '50.00')
    await expect(page.getByText('报名成功,等待局主审核')).toBeVisible()
    await expect(button(page, '已报名')).toBeVisible()
    await expect(page.getByRole('dialog')).toHaveCount(0)
    expect(await held(server, found.guest)).toEqual({ balance: '150.00', signUps: [[standing.pending, 0, '50.00']] })
  })
})

for (const [state, price] of [['join-form', ''], ['join-form-paid', '50.00']] as const) {
  test(`${state}: the form is asked first, and once`, async ({ page, context, server }) => {
    const found = await server.enter<Scene>(state)
    await be(context, found.guest)
    await page.goto(partyPage(found))
    await button(page, '立即报名').click()
    const form = page.getByRole('dialog', { name: '填写报名表单' })
    const topic = form.getByRole('textbox', { name: '想聊什么' })
    await topic.fill('山里的"雾"')
    await form.getByRole('button', { name: '返回' }).click()
    await expect(form).toBeHidden()
    await button(page, '立即报名').click()
    await expect(topic).toHaveValue('山里的"雾"')
    await form.getByRole('textbox', { name: '姓名' }).fill('周周')
    await form.getByRole('button', { name: '提交' }).click()
    if (price) {
      // Given up at the prompt, the answers stay.
      await page.getByRole('button', { name: '关闭' }).click()
      await button(page, '立即报名').click()
      await typePassword(page, price)
    }
    await closeSuccess(page, ['获得1张票券'])
    const [sent] = await formsOf(server, found.guest)
    expect([sent?.realName, JSON.parse(sent?.formItem ?? '')]).toEqual([
      '周周',
      [{ name: '饮食禁忌', value: '' }, { name: '想聊什么', value: '山里的"雾"' }],
    ])
  })
}

for (const [state, address] of [
  ['no-phone', /account\/bindMobile/],
  ['no-pay-password', /account\/setPay\/verify/],
] as const) {
  test(`${state}: leads to the page that sets it, and takes nothing`, async ({ page, context, server }) => {
    const found = await server.enter<Scene>(state)
    await be(context, found.guest)
    await page.goto(partyPage(found))
    await button(page, '立即报名').click()
    await expect(page).toHaveURL(address)
    expect(await held(server, found.guest)).toEqual({ balance: '200.00', signUps: [] })
  })
}

test('too little money: recharged, and then it goes on', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('low-balance')
  await be(context, found.guest)
  await page.goto(partyPage(found))
  await button(page, '立即报名').click()
  const question = page.getByRole('alertdialog')
  await expect(question).toContainText('余额不足.')
  await question.getByRole('button', { name: '取消报名' }).click()
  await expect(question).toBeHidden()
  await button(page, '立即报名').click()
  await question.getByRole('button', { name: '去充值' }).click()
  await page.getByPlaceholder('自定义输入金额').fill('10')
  await button(page, /^确认充值/).click()
  await button(page, '确认付款').click()

  await button(page, '￥50 立即报名').click()
  await typePassword(page, '50.00')
  await closeSuccess(page, ['票价￥50.00'])
  expect(await held(server, found.guest)).toEqual({ balance: '9.00', signUps: [[standing.joined, 1, '50.00']] })
})

test.describe('without consent', () => {
  test.use({ agreed: false })

  test('a stranger who only looks around signs up by phone, recharges and pays, and is told when it begins', async ({ page, server }) => {
    test.slow()
    const found = await server.enter<Scene>('join-paid')
    await page.goto(partyPage(found))
    const decline = () => page.getByRole('button', { name: '随便看看' }).click()
    await decline()
    await button(page, '立即报名').click()
    await decline()
    await signIn(page, '13977770003')
    await expect(page).toHaveURL(/party\/index/)
    // Typing the code leaves no ring around the button to which one comes back.
    await expect(button(page, '立即报名')).toBeFocused()
    await expect(page.locator(':focus-visible')).toHaveCount(0)

    await button(page, '立即报名').click()
    await page.getByLabel('验证码', { exact: true }).pressSequentially(await codeOn(page))
    await page.getByPlaceholder('请输入6位支付密码').fill('123456')
    await button(page, '下一步').click()
    await expect(page).toHaveURL(/party\/index/)
    await button(page, '立即报名').click()
    await button(page, '去充值').click()
    await page.getByPlaceholder('自定义输入金额').fill('50')
    await button(page, /^确认充值/).click()
    await button(page, '确认付款').click()
    await button(page, '￥50 立即报名').click()
    await typePassword(page, '50.00')
    await closeSuccess(page, ['票价￥50.00'])

    await page.goto('/pages/my/index')
    await decline()
    // It begins tomorrow at seven in the evening.
    const hour = 3_600_000
    const tomorrow = Math.ceil((Date.now() + 8 * hour) / (24 * hour)) * 24 * hour
    await page.waitForTimeout(1500)
    await server.post('/local/clock', { now: tomorrow + 10 * hour - 1000 })
    await expect(page).toHaveURL(/party\/index\?sessionId=/)
  })
})

test('sold out: told before anything is taken', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('sold-out')
  const ask = async () => {
    await page.goto(partyPage(found))
    await button(page, '立即报名').click()
    await expect(page.getByText('该场次已满员')).toBeVisible()
  }
  // Nobody signs up for the app to read it.
  await ask()
  await be(context, found.guest)
  await ask()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  expect(await held(server, found.guest)).toEqual({ balance: '200.00', signUps: [] })
  expect(await seatsTaken(server, found)).toEqual([1])
})

test('already joined: no second seat, not even from a page that doesn’t know yet', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('already-joined')
  await be(context, found.guest)
  const joins: string[] = []
  page.on('request', (request) => {
    if (request.url().endsWith('/api/session/join')) joins.push(request.url())
  })
  await page.route('**/api/home-page/party/*', async (route) => {
    const response = await route.fetch()
    const answer = (await response.json()) as { data: object }
    await route.fulfill({ json: { ...answer, data: { ...answer.data, joinSessionNum: 0, join: 0 } } })
  })
  await page.goto(partyPage(found))
  await button(page, '立即报名').click()
  await expect(page.getByText('您已参加该活动场次,请勿重复报名')).toBeVisible()
  await page.unrouteAll({ behavior: 'wait' })
  await page.reload()
  await button(page, '已报名').click()
  expect(joins).toEqual([])
  expect(await held(server, found.guest)).toEqual({ balance: '150.00', signUps: [[standing.joined, 1, '50.00']] })
})

test('a hasty finger and a slow answer: one seat', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('join-free')
  await be(context, found.guest)
  let joins = 0
  let answer = () => {}
  const tapped = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/api/session/join', async (route) => {
    joins += 1
    await tapped
    await route.continue()
  })
  await page.goto(partyPage(found))
  const join = button(page, '立即报名')
  await join.dblclick()
  await page.waitForTimeout(1100)
  await join.dispatchEvent('click')
  answer()
  await closeSuccess(page, ['获得1张票券'])
  await button(page, '已报名').click()
  expect(joins).toBe(1)
  expect((await held(server, found.guest)).signUps).toHaveLength(1)
})

test('a lost request frees the button for another try, and is never paid beside it', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('join-paid')
  await be(context, found.guest)
  let arrive = () => Promise.resolve('')
  await page.route('**/api/session/join', async (route) => {
    const request = route.request()
    arrive = async () => (await page.request.fetch(request)).text()
    await route.abort()
  }, { times: 1 })
  await page.goto(partyPage(found))
  await button(page, '立即报名').click()
  await typePassword(page, '50.00')
  await expect(page.getByRole('alertdialog')).toContainText('报名未完成')
  await button(page, '知道了').click()
  expect(await arrive()).toContain('该操作已取消')
  expect(await held(server, found.guest)).toEqual({ balance: '200.00', signUps: [] })
  await expect(button(page, '立即报名')).toHaveAttribute('aria-disabled', 'false')
  await button(page, '立即报名').click()
  await typePassword(page, '50.00')
  await closeSuccess(page, ['获得1张票券'])
})

test('a lost answer: the page finds the seat all the same, and it is paid once', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('join-paid')
  await be(context, found.guest)
  await loseAnswer(page, '**/api/session/join')
  await page.goto(partyPage(found))
  await button(page, '立即报名').click()
  await typePassword(page, '50.00')
  await closeSuccess(page, ['获得1张票券', '山脚下的晚饭', '杭州市·', '单场', '票价￥50.00'])
  await button(page, '已报名').click()
  expect(await held(server, found.guest)).toEqual({ balance: '150.00', signUps: [[standing.joined, 1, '50.00']] })
})

test('a party that ended meanwhile: the page says so after the refusal', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('join-paid')
  await be(context, found.guest)
  await page.goto(partyPage(found))
  await button(page, '立即报名').click()
  await expect(page.getByRole('dialog', { name: '请输入您的支付密码' })).toBeVisible()
  await server.post('/local/clock', { now: Date.now() + 73 * 3_600_000 })
  await typePassword(page, '50.00')
  await expect(button(page, '局已结束')).toBeVisible()
  expect(await held(server, found.guest)).toEqual({ balance: '200.00', signUps: [] })
})

test('two people after the last seat: one gets it, the other keeps the money', async ({ browser, baseURL, server }) => {
  const found = await server.enter<Scene>('last-seat')
  const people = [found.guest, found.other]
  const pages = await Promise.all(
    people.map(async (person) => {
      const context = await browser.newContext({ baseURL })
      await be(context, person)
      const page = await context.newPage()
      await page.goto(partyPage(found))
      await button(page, '立即报名').click()
      await expect(page.getByRole('dialog')).toBeVisible()
      return page
    }),
  )
  await Promise.all(pages.map((page) => typePassword(page, '50.00')))
  const ends = await Promise.all(
    pages.map(async (page) => {
      const end = page.getByText(/^(该场次已满员|获得1张票券)$/)
      return end.first().textContent()
    }),
  )
  expect(ends.sort()).toEqual(['获得1张票券', '该场次已满员'])
  const books = await Promise.all(people.map((person) => held(server, person)))
  expect(books.map(({ balance, signUps }) => `${balance} ${signUps.length}`).sort()).toEqual(['150.00 1', '200.00 0'])
  expect(await seatsTaken(server, found)).toEqual([1])
  await Promise.all(pages.map((page) => page.context().close()))
})

test('a session opened by itself is joined there, paid like any other', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('multi-session')
  const [free, paid] = found.sessionIds
  await be(context, found.guest)
  await page.goto(`/pages/party/index?sessionId=${paid}`)
  await button(page, '立即报名').click()
  await typePassword(page, '50.00')
  await closeSuccess(page, ['共4场', '票价￥50.00'])
  await expect(button(page, '已报名')).toBeVisible()
  await page.goto(`/pages/party/index?sessionId=${free}`)
  await button(page, '立即报名').click()
  await expect(page.getByText('报名成功')).toBeVisible()
  await expect(button(page, '已报名')).toBeVisible()
  expect(await held(server, found.guest)).toMatchObject({ balance: '150.00', signUps: { length: 3 } })
})

test('interest is counted once, and taken back', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('join-free')
  await be(context, found.guest)
  await page.goto(partyPage(found))
  const interest = button(page, '感兴趣')
  await interest.click()
  await expect(page.getByText('收藏成功')).toBeVisible()
  await expect(interest).toHaveText('1 感兴趣')
  await interest.click()
  await expect(page.getByText('取消收藏成功')).toBeVisible()
  await expect(interest).toHaveText('0 感兴趣')
})
