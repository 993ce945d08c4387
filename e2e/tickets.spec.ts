/*
 * Buys tickets in the ways the app offers: for one of several sessions, of one of several kinds,
 * or in a group-buy that needs a second person. The tests also cover answers that come late or get
 * lost, reloads, deadlines that pass and a session cancelled halfway. A test enters a scene, signs
 * a person in, works the pages and in most cases compares the result with what `held` reads from
 * the server. There a sign-up is a triple that begins with a state from `standing` and ends with
 * the price.
 */
import { expect, test } from './fixtures'
import { be, button, closeSuccess, held, holdBack, loseAnswer, seatsTaken, standing, typePassword, type Scene } from './seats'

const HOUR = 3_600_000

/**
 * Leads straight to the choice of tickets for one session, without the party page beneath it.
 */
const ticketPage = ({ partyId, sessionId }: Scene) =>
  `/pages/party/partyTicket/index?partyId=${partyId}&sessionId=${sessionId}`

test('several sessions: one free, one paid, from calendar and list', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('multi-session')
  await be(context, found.guest)
  await page.goto(`/pages/party/index?partyId=${found.partyId}`)
  await button(page, '报名更多场次').click()

  // The first day is open already; the third is full and can't be opened.
  const cards = page.locator('.card')
  // Counts just the enabled buttons in the part of the calendar that is in front, so an index
  // stands for a day that can be tapped and not for a date.
  const days = page.getByRole('region', { name: '日历' }).locator('.page:not([inert]) button:enabled')
  await expect(cards).toHaveText(/19:00（2小时）.*免费.*报名/)
  await expect(days.locator('i')).toHaveText('满')
  // The tap on the full day leaves the first day's single card in place and chooses nothing, which
  // is why the confirmation asks for a session.
  await days.nth(2).click()
  await expect(cards).toHaveCount(1)
  await button(page, '确认报名').click()
  await expect(page.getByText('请先选择场次')).toBeVisible()
  // This day has two cards. Tapping the second while the first is chosen is turned down and the
  // first choice stands: the counter remains at 1, and it is the first card that is disabled after
  // the sign-up.
  await days.nth(1).click()
  await expect(cards).toHaveCount(2)
  await cards.first().click()
  await cards.last().click()
  await expect(page.getByText('一次仅可选择一个场次报名')).toBeVisible()
  await expect(page.getByText('选择了1场')).toBeVisible()
  await button(page, '确认报名').click()
  await closeSuccess(page, ['共4场', '免费'])
  await expect(cards.first()).toBeDisabled()
  await expect(page.getByText('还没有场次')).toBeVisible()

  await button(page, '切换列表').click()
  // Pages that were opened earlier can still be in the document, so both lists are picked by their
  // route. `own` serves twice: here it holds the one chosen session, at the end of the test the
  // three that were joined.
  const rows = page.locator('[data-route$="partyJoin/index"] article')
  const own = page.locator('[data-route$="partyJoinList/index"] article')
  await expect(rows.getByRole('button')).toHaveText(['已报名', '报名', '已售罄', '已报名'])
  await rows.getByRole('button', { name: '报名', exact: true }).click()
  await button(page, '查看已选场次').click()
  await expect(own).toHaveText(/场次2.*19:00（时长:2小时）.*报名.*￥ 50.00/)
  await page.goBack()
  // The button to confirm has to be the one of the list, so the test waits until that page is in
  // front again.
  await expect(page.locator('[data-route$="partyJoin/index"]:not([inert])')).toBeVisible()
  // A finished sign-up keeps its turn for a moment.
  await expect(button(page, '确认报名')).not.toHaveClass(/busy/)
  await button(page, '确认报名').click()
  await typePassword(page, '50.00')
  await closeSuccess(page, ['票价￥50.00'])
  await expect(rows.getByRole('button')).toHaveText(['已报名', '已报名', '已售罄', '已报名'])
  // The test signs up twice, once for free and once for 50.00; the third sign-up came with the
  // scene. `length` is compared as a property of the array, which leaves the contents and order of
  // the sign-ups open.
  expect(await held(server, found.guest)).toMatchObject({ balance: '150.00', signUps: { length: 3 } })
  expect(await seatsTaken(server, found)).toEqual([1, 1, 2, 1])

  await page.goBack()
  await button(page, '已报场次').click()
  await expect(own).toHaveCount(3)
})

// Both people start with 200.00: 200 - 60 = 140 for the guest, 200 - 45 = 155 for the member. The
// last entry is both the field of the scene and the query parameter, so the party page is opened
// once by its party and once by a session.
for (const [who, price, left, id] of [
  ['guest', '60', '140.00', 'partyId'],
  ['member', '45', '155.00', 'sessionId'],
] as const) {
  test(`ticket kinds, opened by ${id}: a ${who} of the community pays ￥${price}`, async ({ page, context, server }) => {
    const found = await server.enter<Scene>('ticket-kinds')
    await be(context, found[who])
    await page.goto(`/pages/party/index?${id}=${found[id]}`)
    await button(page, '立即报名').click()
    await expect(page.getByRole('radio', { checked: true })).toContainText('普通票')
    // The sold-out kind can be tapped but not bought. The total in the footer stays that of the
    // ordinary ticket, and that is the price paid below.
    await page.getByRole('radio', { name: '早鸟票' }).click()
    await expect(page.getByText('该票种已售罄')).toBeVisible()
    await expect(page.locator('footer').last()).toContainText(`票价￥${price}`)
    await button(page, '确认购买').click()
    await typePassword(page, `${price}.00`)

    await closeSuccess(page, ['获得1张票券', `票价￥${price}.00`])
    await expect(page).toHaveURL(/party\/index/)
    await expect(button(page, '已报名')).toBeVisible()
    expect(await held(server, found[who])).toEqual({ balance: left, signUps: [[standing.joined, 1, `${price}.00`]] })
  })
}

test('bought past the calendar of sessions, also after a reload: back on the party page', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('ticket-kinds')
  await be(context, found.guest)
  await page.goto(`/pages/party/index?partyId=${found.partyId}`)
  const { partyId, sessionId } = found
  // Stacks the calendar and the ticket page on the party page through the app's own navigation,
  // with no page load between them. Waiting for each address keeps the second step from starting
  // before the first has arrived.
  for (const [name, query] of [['partyJoin', `partyId=${partyId}`], ['partyTicket', `partyId=${partyId}&sessionId=${sessionId}`]]) {
    await page.evaluate(([route, given]) => void window.velmora.go.navigateTo(route!, given), [`/pages/party/${name}/index`, query])
    await expect(page).toHaveURL(new RegExp(name!))
  }
  await page.reload()
  // The party page beneath the ticket page has to be back after the reload, since the purchase is
  // to end there.
  await expect(page.locator('.party-footer')).toHaveCount(1)
  await page.getByRole('radio', { name: '旁听票' }).click()
  await button(page, '确认购买').click()
  await closeSuccess(page, ['获得1张票券'])
  await expect(page).toHaveURL(/party\/index/)
})

test('the list of what was chosen on a calendar is its own, also after a reload', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('multi-session')
  await be(context, found.guest)
  const own = page.locator('[data-route$="partyJoinList/index"] article').filter({ visible: true })
  await page.goto(`/pages/party/partyJoin/index?partyId=${found.partyId}`)
  await button(page, '切换列表').click()
  await page.getByRole('button', { name: '报名', exact: true }).first().click()
  await button(page, '查看已选场次').click()
  await expect(own).toHaveCount(1)
  // The row's own words before the reload are the measure for afterwards. Both sides are read as
  // rendered text; `textContent` could differ in white space alone.
  const words = await own.innerText()
  await page.reload()
  await expect(own).toHaveText(words, { useInnerText: true })
})

test('a price that comes late is never that of another kind', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('ticket-kinds')
  await be(context, found.member)
  // Keeps the answer to the membership check waiting until `answer()` is called, so the member's
  // price is still unknown at the first tap on the button.
  const answer = await holdBack(page, '**/api/community/member/check/*')
  await page.goto(ticketPage(found))
  // This tap is made for the ordinary ticket. Once the free kind is chosen, the late answer must
  // neither change the total nor open the password dialog on behalf of this tap.
  await button(page, '确认购买').click()
  await page.getByRole('radio', { name: '旁听票' }).click()
  const total = page.locator('footer').last()
  await expect(total).toContainText('免费')
  answer()
  // Something that must not appear can't be waited for. The pause gives a late price time to show
  // itself before the total and the absence of a dialog are checked.
  await page.waitForTimeout(300)
  await expect(total).toContainText('免费')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await button(page, '确认购买').click()
  // Polled because nothing on the page was awaited after the tap, and the server may not have the
  // sign-up yet when it is first asked.
  await expect.poll(() => held(server, found.member)).toEqual({ balance: '200.00', signUps: [[standing.joined, 1, '0.00']] })
})

test('a group-buy: one opens it, another completes it, both hold a ticket', async ({ page, browser, baseURL, server }) => {
  const found = await server.enter<Scene>('ticket-kinds')
  await be(page.context(), found.guest)
  await page.goto(`/pages/party/index?partyId=${found.partyId}`)
  await button(page, '立即报名').click()
  await page.getByText('拼团票').click()
  await button(page, '发起拼团').click()
  await typePassword(page, '40.00')
  await expect(page).toHaveURL(/party\/index/)
  // The opener pays at once, 200.00 - 40.00 = 160.00, but the sign-up is only `grouping`. Once the
  // second person has paid, the same row reads `joined`, and the opener's balance hasn't changed
  // again.
  expect(await held(server, found.guest)).toEqual({ balance: '160.00', signUps: [[standing.grouping, 0, '40.00']] })

  // Its opener looks after it, and isn't asked to join.
  await expect(page.getByText('已发起拼团,人满后报名成功')).toBeVisible()
  await page.keyboard.press('Escape')
  await button(page, '去拼团').click()
  await expect(page.getByRole('timer')).toBeVisible()
  await expect(page.getByRole('button', { name: '参与拼团' })).toHaveCount(0)

  // The second buyer needs a separate context, because pages of one context share their storage
  // and with it the person signed in.
  const context = await browser.newContext({ baseURL })
  await be(context, found.member)
  const other = await context.newPage()
  await other.goto(`/pages/party/index?partyId=${found.partyId}`)
  await button(other, '去拼团').click()
  // The time left runs down from 24 hours, so this pattern fits during the first minute after the
  // opening.
  await expect(other.getByRole('timer')).toHaveText(/还剩\s*23:59:\d\d/)
  await button(other, '参与拼团').click()
  await typePassword(other, '40.00')
  await expect(other.getByRole('dialog', { name: '拼团成功' })).toBeVisible()
  await other.getByRole('dialog', { name: '拼团成功' }).getByRole('button', { name: '关闭' }).click()
  await expect(other.getByText('已完成拼团')).toBeVisible()
  for (const person of [found.guest, found.member]) {
    expect(await held(server, person)).toEqual({ balance: '160.00', signUps: [[standing.joined, 1, '40.00']] })
  }
  await context.close()
})

test('of two open pages of a party and its calendar, only the one that the buyer comes back to celebrates', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('group-buy')
  await be(context, found.guest)
  await page.goto(`/pages/party/partyJoin/index?partyId=${found.partyId}`)
  // The stack grows to calendar, party page, group-buy and a second party page on top. Hence the
  // two footers counted below, and two steps back from the upper party page to the lower one.
  await page.evaluate((partyId) => void window.velmora.go.navigateTo('/pages/party/index', `partyId=${partyId}`), found.partyId)
  await button(page, '去拼团').click()
  await button(page, /^山脚下的晚饭/).click()
  await expect(page.locator('.party-footer')).toHaveCount(2)
  await button(page, '立即报名').click()
  await page.getByRole('radio', { name: '旁听票' }).click()
  await button(page, '确认购买').click()
  await closeSuccess(page, ['获得1张票券'])
  await page.goBack()
  await page.goBack()
  // The lower party page knows of the purchase made above it, but the success dialog was already
  // shown and closed on the upper one and must not come again.
  await expect(button(page, '已报名')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.goBack()
  await expect(page).toHaveURL(/partyJoin/)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('a lost answer or a refusal: calendar and group-buy show how things stand', async ({ page, context, server }) => {
  const several = await server.enter<Scene>('multi-session')
  await be(context, several.guest)
  // The sign-up itself goes through and just its answer is lost. The page has to find that out and
  // celebrate as usual; the two sign-ups checked below are the scene's own and this one.
  await loseAnswer(page, '**/api/session/join')
  await page.goto(`/pages/party/partyJoin/index?partyId=${several.partyId}`)
  const card = page.locator('.card').first()
  await card.click()
  await button(page, '确认报名').click()
  await closeSuccess(page, ['获得1张票券', '共4场', '免费'])
  await expect(card).toBeDisabled()
  expect((await held(server, several.guest)).signUps).toHaveLength(2)

  // The next evening is over before the password is typed.
  await page.getByRole('region', { name: '日历' }).locator('.page:not([inert]) button:enabled').nth(1).click()
  await page.locator('.card:enabled').click()
  // A finished sign-up keeps its turn for a moment.
  await expect(button(page, '确认报名')).not.toHaveClass(/busy/)
  await button(page, '确认报名').click()
  await expect(page.getByRole('dialog', { name: '请输入您的支付密码' })).toBeVisible()
  // Puts the server 72 hours ahead while the password dialog is open, so the password is given for
  // a session that can't be joined any more. The calendar then has to drop both the card and the
  // chosen day.
  await server.post('/local/clock', { now: Date.now() + 72 * HOUR })
  await typePassword(page, '50.00')
  await expect(page.getByText('还没有场次')).toBeVisible()
  await expect(page.locator('.card')).toHaveCount(0)
  await expect(page.getByRole('region', { name: '日历' }).getByRole('button', { pressed: true })).toHaveCount(0)

  const found = await server.enter<Scene>('group-buy')
  // The new scene has its own guest while the page still runs as the former one, so the person is
  // exchanged directly in its storage: each field under its own key, and the whole once more as
  // `userInfo`. The `goto` below loads the app with these values.
  for (const [name, value] of Object.entries({ ...found.guest, userInfo: found.guest })) {
    await page.evaluate(([key, text]) => localStorage.setItem(key!, text!), [`velmora:${name}`, JSON.stringify(value)])
  }
  await loseAnswer(page, '**/api/party-group/join')
  await page.goto(`/pages/party/groupDeatil/index?groupId=${found.groupId}`)
  await button(page, '参与拼团').click()
  await typePassword(page, '40.00')
  await expect(page.getByRole('dialog', { name: '拼团成功' })).toBeVisible()
  expect(await held(server, found.guest)).toEqual({ balance: '160.00', signUps: [[standing.joined, 1, '40.00']] })
})

test('a group-buy that can’t be read back was begun all the same, once', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('ticket-kinds')
  await be(context, found.guest)
  await page.goto(`/pages/party/index?partyId=${found.partyId}`)
  await button(page, '立即报名').click()
  // From here on the page can learn of the group neither from the answer to its creation nor by
  // reading it. It must still return to the party page, and the payment must be taken once: 200.00
  // - 40.00 = 160.00.
  await page.route('**/api/party-group/info/*', (route) => route.abort())
  await loseAnswer(page, '**/api/party-group/create')
  await page.getByText('拼团票').click()
  await button(page, '发起拼团').click()
  await typePassword(page, '40.00')
  await expect(page).toHaveURL(/party\/index/)
  expect(await held(server, found.guest)).toMatchObject({ balance: '160.00', signUps: { length: 1 } })
})

test('after its deadline a group-buy takes nobody, and its opener has the money back', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('group-buy')
  await be(context, found.guest)
  // Has to come before the page loads, so that the page's timers run on the clock that
  // `fastForward` moves below.
  await page.clock.install()
  await page.goto(`/pages/party/groupDeatil/index?groupId=${found.groupId}`)
  await expect(page.getByRole('timer')).toHaveText(/23:59:\d\d/)
  // Two clocks are moved past the 24 hours: the server's here, for the refund, and the page's
  // further down, for what it shows.
  await server.post('/local/clock', { now: Date.now() + 25 * HOUR })
  // Nobody has to ask for it.
  await context.setOffline(true)
  // With the network off, the page can tell that the time is up only by its own countdown.
  await page.clock.fastForward(25 * HOUR)
  await expect(page.getByText('拼团已失效')).toBeVisible()
  await expect(page.getByRole('button', { name: '参与拼团' })).toHaveCount(0)
  await context.setOffline(false)
  expect(await held(server, found.guest)).toEqual({ balance: '200.00', signUps: [] })
  // In this scene the member opened the group-buy. The 40.00 is back in the balance, while the
  // sign-up stays on record as `lapsed` with its price.
  expect(await held(server, found.member)).toEqual({ balance: '200.00', signUps: [[standing.lapsed, 0, '40.00']] })
})

test('a session cancelled meanwhile asks nobody for a password', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('group-buy')
  await be(context, found.guest)
  // Both pages are loaded before the session is cancelled and go on offering their buttons. They
  // are to find out at the tap, before a password is asked for.
  const [party, group] = [page, await context.newPage()]
  await party.goto(ticketPage(found))
  await group.goto(`/pages/party/groupDeatil/index?groupId=${found.groupId}`)
  await expect(button(party, '确认购买')).toBeVisible()
  await expect(button(group, '参与拼团')).toBeVisible()
  const ask = await server.as('13900000001')
  await ask('/api/session/cancel', { sessionId: found.sessionId })

  await button(party, '确认购买').click()
  await expect(party.getByText('局已取消')).toBeVisible()
  await button(group, '参与拼团').click()
  await expect(group.getByText('拼团已取消')).toBeVisible()
  await expect(group.getByRole('button', { name: '参与拼团' })).toHaveCount(0)
  for (const each of [party, group]) await expect(each.getByRole('dialog')).toHaveCount(0)
})
