/*
 * Tests the kinds of ticket a host can set up, and how they travel between the pages of the
 * publishing form. Kinds belong to one party form, are passed on to its sessions, and may be
 * changed for a session alone. The tests follow them through reloads, slow or failed answers and
 * forms stacked above one another, then compare the request for a new party with what was typed.
 * Most start from a restored draft, which goOn builds out of a common party.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './fixtures'
import { button, holdBack } from './seats'

test.use({ permissions: ['geolocation'], geolocation: { longitude: 121.4737, latitude: 31.2304 } })

const host = '13800000002'
/**
 * The id has to remain a string: as a number it is beyond what JavaScript holds exactly and would
 * become 2000000000000000000.
 */
const community = { communityId: '2000000000000000001' }

const DAY = 86_400_000
/**
 * Counts days ahead by Shanghai's calendar, whatever zone the machine running the tests is in.
 */
const day = (ahead: number) => new Date(Date.now() + ahead * DAY).toLocaleDateString('sv', { timeZone: 'Asia/Shanghai' })

/**
 * The 20 seats are the limit that the number of tickets is measured against below.
 */
const party = {
  ...community, subject: '山顶看日落', describeHtml: '<p>带件外套。</p>', address: '浙江省/杭州市/西湖区/龙井路', categoryId: '2',
  resourceList: [{ url: '/local/art/hiking/1.jpg', scaling: '4,3' }], startTime: `${day(2)} 17:00`, endTime: `${day(2)} 20:00`, canPlayer: '20',
}

/** Goes on with a party that was being written when the app broke off. */
const goOn = async (page: Page, form: object) => {
  await page.goto('/pages/index/index')
  // Fields given in form win over those of party, as they are spread last. The result is made into
  // text twice, since content is itself a string.
  const copy = JSON.stringify({ name: 'x', content: JSON.stringify({ ...party, ...form }), sysCreate: 0, type: 'party-good' })
  await page.evaluate((text) => localStorage.setItem('velmora:global_draft', text), copy)
  await page.reload()
  await page.getByRole('button', { name: '恢复' }).click()
  await expect(page.getByPlaceholder('输入标题，最长30字符')).toHaveValue(party.subject)
}

/**
 * Fills in the page without saving, so that a caller can first add a discount, reload or open
 * another form. An empty price makes the kind free, and a quantity of 0 sets no limit.
 */
const addKind = async (page: Page, name: string, price: string, quantity: string) => {
  await button(page, '创建新票种').click()
  await page.getByPlaceholder('输入票种名称').fill(name)
  await page.getByRole('textbox', { name: '票价', exact: true }).fill(price)
  await page.getByRole('textbox', { name: '数量' }).fill(quantity)
}

test('a new host who saves a price faster than the line answers is shown the steps all the same', async ({ page, context, server }) => {
  await server.signIn(context, '13800000004')
  // Whether this host may charge stays unknown until answer is called, so the save is tapped while
  // the question is open.
  const answer = await holdBack(page, '**/api/user/auth/state')
  await page.goto('/pages/publish/good/index')
  await page.getByRole('button', { name: '票种*' }).click()
  await addKind(page, '普通票', '60', '0')
  await page.getByRole('textbox', { name: '票价', exact: true }).click()
  await button(page, '保存').click()
  // The save has to wait visibly for the answer. Once it is in, the host is shown how to activate
  // charging and stays on the page with the unsaved kind.
  await expect(button(page, '保存')).toHaveClass(/busy/)
  answer()
  await expect(button(page, '前往激活')).toBeVisible()
  await expect(page).toHaveURL(/ticketType\/add/)
})

test('a host sells two kinds, cheaper for members, and asks questions', async ({ page, context, server }) => {
  await server.signIn(context, host)
  await goOn(page, {})
  await expect(button(page, /^城市徒步俱乐部/)).toBeVisible()

  await page.getByRole('button', { name: '票种*' }).click()
  // 21 tickets are one more than the party's 20 seats, so saving is refused until the quantity is
  // 10.
  await addKind(page, '普通票', '60', '21')
  await page.getByRole('switch', { name: '票价优惠' }).click()
  await page.getByRole('textbox', { name: '社群成员优惠价' }).fill('45.5')
  await button(page, '保存').click()
  await expect(page.getByText('大于活动席位上限')).toBeVisible()
  await page.getByRole('textbox', { name: '数量' }).fill('10')
  await button(page, '保存').click()
  const kinds = page.locator('[data-route$="ticketType/fast"] li')
  // A list of patterns also checks number and order of the rows. The s flag lets the dots run
  // across line breaks inside a row.
  await expect(kinds).toHaveText([/普通票.*0\/10.*￥60\.00.*社群优惠价￥45\.50/s])
  await expect(page).toHaveURL(/ticketType\/fast/)
  // A reload keeps what was typed, and the form below still hears of it.
  await addKind(page, '旁听票', '', '0')
  await page.reload()
  await expect(page.getByPlaceholder('输入票种名称')).toHaveValue('旁听票')
  await expect(page.getByPlaceholder('输入标题，最长30字符')).toHaveValue(party.subject)
  await button(page, '保存').click()
  // The kind added last stands first. It was given no price and a quantity of 0, so it reads as
  // free, with a dash for the limit.
  await expect(kinds).toHaveText([/旁听票.*0\/-.*免费/s, /普通票/])
  // The form underneath has a back button as well, and the page on top comes last in the document.
  await page.getByRole('button', { name: '返回' }).last().click()
  await expect(page.getByRole('button', { name: '票种*' })).toContainText('已设置2种')

  await page.getByRole('button', { name: '报名前需填写表单' }).click()
  await button(page, '添加表单选项').click()
  await page.getByRole('button', { name: '年龄' }).click()
  await button(page, '添加表单选项').click()
  await page.getByRole('button', { name: '输入框' }).click()
  await page.getByRole('textbox', { name: '标题' }).fill('爬过山吗')
  // The question hasn't been saved yet, so its title must come back from what the reload kept.
  await page.reload()
  await button(page, '保存').click()
  await page.getByRole('checkbox', { name: '爬过山吗必填' }).click()
  await button(page, '保存表单').click()
  await expect(page.getByRole('button', { name: '报名前需填写表单' })).toContainText('修改表单')

  // Not awaited here: the wait has to be running before the tap that sends the request.
  const created = page.waitForRequest('**/api/v3/party/create')
  await button(page, '创建活动').click()
  await page.getByRole('button', { name: '确定' }).click()
  const sent = (await created).postDataJSON() as { formItem: string }
  // The empty price has become the number 0, and the typed amounts are numbers too. Extra fields
  // are ignored, but there must be exactly two kinds in this order.
  expect(sent).toMatchObject({
    formState: '1', ticketTypeList: [{ name: '旁听票', price: 0 }, { name: '普通票', price: 60, quantity: 10, communityMemberPrice: 45.5 }],
  })
  // The questions travel as a JSON string within the request, so they are parsed before they are
  // compared.
  expect(JSON.parse(sent.formItem)).toMatchObject([{ name: '年龄' }, { name: '爬过山吗', required: '1' }])
  await expect(page).toHaveURL(/pages\/party\/index/)
})

test('the kinds of a party become those of all its sessions', async ({ page, context, server }) => {
  await server.signIn(context, host)
  // Two sessions with no kinds of their own. They are to take over what is set for the party.
  const times = [2, 3].map((ahead) => ({ day: day(ahead), price: 0, joinNum: '', ticketTypeList: [] }))
  await goOn(page, {
    multiSession: '1',
    timeSlotList: [{
      slotNum: 'A', totalSession: 2, startTime: `${day(2)} 17:00`, endTime: `${day(2)} 20:00`, repeatType: 'custom', repeatParam: '', times,
    }],
  })
  await page.getByRole('button', { name: '票种*' }).click()
  await addKind(page, '普通票', '60', '10')
  await button(page, '保存').click()
  // Who may charge can't be read: that keeps nobody from setting prices.
  await page.route('**/api/user/auth/state', (route) => route.abort(), { times: 1 })
  await button(page, '下一步').click()
  await expect(page).toHaveURL(/session\/price/)

  // One of them is free; a day added later costs what the others do.
  const status = page.locator('[data-route$="session/price"]').getByText(/^(已设置\d种|未设置)$/)
  await button(page, '修改票种').click()
  await page.getByRole('button', { name: '删除' }).click()
  await button(page, '确认删除').click()
  await expect(page.locator('[data-route$="ticketType/good"] li')).toHaveCount(0)
  await page.goBack()
  // The second session has lost its kind, while the first keeps its own: the sessions don't share
  // one list.
  await expect(status).toHaveText(['已设置1种', '未设置'])
  await page.goBack()
  await page.getByRole('button', { name: '场次设置' }).click()
  await page.getByRole('button', { name: '循环类型' }).click()
  await page.getByRole('button', { name: '以天重复' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  // Going from two sessions to three adds a day that has no kinds yet.
  await page.getByLabel('想办几场').fill('3')
  await button(page, '保存设置').click()
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByRole('button', { name: '票种*' }).click()
  // The new session gets the party's kind. The second stays without, because it was emptied on
  // purpose and mustn't be filled again.
  await expect(status).toHaveText(['已设置1种', '未设置', '已设置1种'])
  await page.goBack()
  await expect(page.getByRole('button', { name: '票种*' })).toContainText('已设置1种')

  const created = page.waitForRequest('**/api/v3/party/create')
  await button(page, '创建活动').click()
  await page.getByRole('button', { name: '确定' }).click()
  const kinds = [{ name: '普通票', price: 60, quantity: 10 }]
  // The middle session goes out with an empty list, between two that carry the kind, and the party
  // itself still names it.
  expect((await created).postDataJSON()).toMatchObject({
    ticketTypeList: kinds, timeSlotList: [{ times: [{ ticketTypeList: kinds }, { ticketTypeList: [] }, { ticketTypeList: kinds }] }],
  })
})

test('a push leads from one form to another, and each keeps its own tags and tickets', async ({ page, context, server }) => {
  const { userId } = await server.signIn(context, host)
  // With several forms open, the same button is there more than once. The last visible one belongs
  // to the page on top.
  const seen = (name: string) => page.getByRole('button', { name }).filter({ visible: true }).last()
  const openAbove = async (kind: string) => {
    const notice = { targetType: 'community', action: 'x', extra: JSON.stringify(community) }
    // A push may come to nothing, so it is sent again until the address changes, with one second
    // for each try.
    await expect(async () => {
      await server.post('/local/push', { userId, payload: notice })
      await expect(page).toHaveURL(/pages\/community\/index/, { timeout: 1000 })
    }).toPass()
    await seen('发布').click()
    await seen(kind).click()
  }
  await goOn(page, {})
  await seen('选择活动个性标签').click()
  await page.getByRole('button', { name: '轻松' }).click()
  await openAbove('精品活动')
  await seen('选择活动个性标签').click()
  // The tag was chosen in the form below, and the form above must start without it.
  await expect(seen('轻松')).toHaveAttribute('aria-pressed', 'false')
  await page.goBack()

  await seen('票种*').click()
  await addKind(page, '普通票', '60', '10')
  await openAbove('快速活动')
  await seen('票种*').click()
  await seen('创建新票种').click()
  const name = page.getByPlaceholder('输入票种名称').filter({ visible: true })
  // The form below has a kind typed in but not saved. The new form must not pick up those words.
  await expect(name).toHaveValue('')
  await name.fill('旁听票')
  await page.getByRole('textbox', { name: '数量' }).filter({ visible: true }).fill('5')
  await seen('保存').click()
  const kinds = page.locator('[data-route$="ticketType/fast"] li').filter({ visible: true })
  await expect(kinds).toHaveText([/旁听票/])
  // Three steps lead from the top form's list of kinds through that form and the community page to
  // the unsaved kind of the form below.
  for (const route of [/publish\/fast/, /community\/index/, /ticketType\/add/]) {
    await page.goBack()
    await expect(page).toHaveURL(route)
  }
  await expect(name).toHaveValue('普通票')
  await seen('保存').click()
  // One row alone: the kind saved in the form above hasn't got into this one.
  await expect(kinds).toHaveText([/普通票/])
})
