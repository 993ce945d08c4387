import { expect, test } from './fixtures'
import { button, closeSuccess, pickTimes, typePassword } from './seats'

const [host, guest] = ['13800000002', '13800000006']
const day = (ahead: number) => new Date(Date.now() + ahead * 86_400_000).toLocaleDateString('sv', { timeZone: 'Asia/Shanghai' })
const party = {
  subject: '每周一起跑', describeHtml: '<p>慢慢跑。</p>', address: '浙江省/杭州市/西湖区/龙井路', categoryId: '2', multiSession: '1',
  resourceList: [{ url: '/local/art/hiking/1.jpg', scaling: '4,3' }],
}

test('a host plans sessions by a rule, each with its own tickets', async ({ page, context, server }) => {
  await server.signIn(context, host)
  await page.goto('/pages/index/index')
  await page.evaluate((text) => {
    localStorage.setItem('velmora:global_draft', JSON.stringify({ name: 'x', content: text, sysCreate: 0, type: 'party-good' }))
  }, JSON.stringify(party))
  await page.reload()
  await page.getByRole('button', { name: '恢复' }).click()

  await page.getByRole('button', { name: '场次设置' }).click()
  await page.getByRole('button', { name: '循环类型' }).click()
  await page.getByRole('button', { name: '以周重复' }).click()
  const count = page.getByLabel('想办几场')
  await count.fill('600')
  await pickTimes(page)
  await expect(count).toHaveValue('500')
  await count.fill('3')
  // The number counts though its field was not left before.
  await button(page, '保存设置').click()
  await expect(page.getByText('时段A循环类型与场次不匹配')).toBeVisible()
  await page.getByRole('button', { name: '周一', exact: true }).click()
  await expect(page.getByText('设置 3 场')).toBeVisible()
  await page.reload()
  await page.getByText('设置 3 场').click()
  await expect(page.getByRole('dialog', { name: '场次' }).getByText(/^场次\d$/)).toHaveText(['场次1', '场次2', '场次3'])
  await page.goBack()
  await button(page, '保存设置').click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByRole('button', { name: '场次设置' })).toContainText('修改设置')

  await page.getByRole('button', { name: '票种*' }).click()
  await button(page, '创建新票种').click()
  await page.getByPlaceholder('输入票种名称').fill('普通票')
  await page.getByRole('textbox', { name: '票价', exact: true }).fill('60')
  await page.getByRole('textbox', { name: '数量' }).fill('10')
  await button(page, '保存').click()
  await button(page, '下一步').click()
  // The second session costs something else.
  await page.getByRole('button', { name: '修改票种' }).nth(1).click()
  await page.getByRole('button', { name: '修改', exact: true }).last().click()
  await page.getByRole('textbox', { name: '票价', exact: true }).fill('88.5')
  await button(page, '保存').click()
  await expect(page.getByText('￥88.50')).toBeVisible()
  await page.goBack()
  // The third is only looked at.
  await page.getByRole('button', { name: '修改票种' }).nth(2).click()
  await button(page, '下一步').click()
  // Of several chosen together, too, what was saved counts.
  await button(page, '批量设置').click()
  await page.getByRole('checkbox').last().click()
  await button(page, '修改票种').click()
  await page.getByRole('button', { name: '修改', exact: true }).last().click()
  await page.getByRole('textbox', { name: '票价', exact: true }).fill('70')
  await button(page, '保存').click()
  await expect(page.getByText('￥70.00')).toBeVisible()
  await page.goBack()
  await button(page, '退出编辑').click()
  await expect(page.locator('[data-route$="session/price"]').getByText(/^已设置\d种$/)).toHaveText(Array(3).fill('已设置1种'))
  await button(page, '确定').click()
  await expect(page.getByText('是否保存设置')).toBeVisible()
  await button(page, '确定').click()
  await expect(page).toHaveURL(/publish\/good/)
  const created = page.waitForRequest('**/api/v3/party/create')
  await button(page, '创建活动').click()
  await page.getByRole('button', { name: '确定' }).click()
  expect((await created).postDataJSON()).toMatchObject({
    timeSlotList: [{ times: [60, 88.5, 70].map((price) => ({ ticketTypeList: [{ price }] })) }],
  })
  await expect(page).toHaveURL(/pages\/party\/index/)
})

test('a guest buys a ticket of the second session, which stays when the schedule changes', async ({ page, context, server, browser }) => {
  await server.signIn(context, host)
  const kind = { name: '普通票', price: 60, quantity: 10 }
  const ask = await server.as(host)
  const { partyId } = await ask<{ partyId: string }>('/api/v3/party/create', {
    ...party, partyType: 'good', addressType: 'offline', privacy: 'public', formState: '0', formItem: '[]', enableCheck: '0', ticketTypeList: [kind],
    timeSlotList: [{
      slotNum: 'A', totalSession: 3, startTime: `${day(1)} 19:00:00`, endTime: `${day(1)} 21:00:00`, repeatType: 'day', repeatParam: '',
      times: [1, 2, 3].map((ahead) => ({ day: day(ahead), price: 0, joinNum: '', ticketTypeList: [{ ...kind, price: ahead === 2 ? 88.5 : 60 }] })),
    }],
  })

  const theirs = await browser.newContext({ baseURL: server.url, viewport: { width: 375, height: 812 }, reducedMotion: 'reduce' })
  await server.signIn(theirs, guest)
  const other = await theirs.newPage()
  await other.goto(`/pages/party/index?partyId=${partyId}`)
  await button(other, '立即报名').click()
  await button(other, '切换列表').click()
  await other.getByRole('button', { name: '报名', exact: true }).nth(1).click()
  await button(other, '确认').click()
  await other.getByRole('radio', { name: '普通票' }).click()
  await button(other, '确认购买').click()
  await typePassword(other, '88.50')
  await closeSuccess(other, ['获得1张票券', '票价￥88.50'])

  // What is published keeps its rule, and what was sold its day.
  await page.goto(`/pages/my/muchsession/index?partyId=${partyId}`)
  await button(page, '修改内容').click()
  await page.getByRole('button', { name: '场次设置' }).click()
  const count = page.getByLabel('想办几场')
  await count.fill('1')
  await count.blur()
  await expect(count).toHaveValue('2')
  await count.fill('4')
  await button(page, '保存设置').click()
  await page.getByRole('button', { name: '确定' }).click()
  await button(page, '确认修改').click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('修改成功')).toBeVisible()
  await expect(page.getByText('全部4场 / 总4场')).toBeVisible()
  const { sessions } = await server.get<{ sessions: { seatsTaken: number }[] }>(`/local/party/${partyId}`)
  expect(sessions.map(({ seatsTaken }) => seatsTaken)).toEqual([0, 1, 0, 0])
})

const series = {
  ...party, partyType: 'good', addressType: 'offline', privacy: 'public', formState: '0', formItem: '[]', enableCheck: '0',
  ticketTypeList: [{ name: '普通票', price: 60, quantity: 10 }],
  timeSlotList: [{
    slotNum: 'A', totalSession: 3, startTime: `${day(1)} 19:00:00`, endTime: `${day(1)} 21:00:00`, repeatType: 'day', repeatParam: '',
    times: [1, 2, 3].map((ahead) => ({ day: day(ahead), price: 0, joinNum: '', ticketTypeList: [] })),
  }],
}

test('a ticket bought from a link ends at its party, and a cancelled day is held again with a tap', async ({ page, context, server }) => {
  const ask = await server.as(host)
  const { partyId } = await ask<{ partyId: string }>('/api/v3/party/create', series)
  const read = () => server.get<{ sessions: { sessionId: string; seatsTaken: number }[] }>(`/local/party/${partyId}`)
  const [first, second] = (await read()).sessions
  await ask('/api/session/cancel', { sessionId: second!.sessionId })

  await server.signIn(context, guest)
  await page.goto(`/pages/party/partyTicket/index?partyId=${partyId}&sessionId=${first!.sessionId}`)
  await button(page, '确认购买').click()
  await typePassword(page, '60')
  await expect(page.getByText('报名成功')).toBeVisible()
  await expect(page).toHaveURL(/pages\/party\/index/)

  const own = await context.browser()!.newContext({ baseURL: server.url, reducedMotion: 'reduce' })
  await server.signIn(own, host)
  const form = await own.newPage()
  await form.goto(`/pages/publish/good/index?partyId=${partyId}&type=sessionUpdate`)
  await form.getByRole('button', { name: '场次设置' }).click()
  const [, month, date] = day(2).split('-').map(Number)
  const cancelled = form.getByRole('button', { name: `${month}月${date}日`, disabled: false }).first()
  if (!(await cancelled.isVisible())) await form.getByRole('button', { name: '下一个月' }).click()
  await cancelled.click()
  await expect(form.getByLabel('想办几场')).toHaveValue('3')
  await button(form, '保存设置').click()
  await form.getByRole('button', { name: '确定' }).click()
  await button(form, '确认修改').click()
  await form.getByRole('button', { name: '确定' }).click()
  await expect(form.getByText('修改成功')).toBeVisible()
  expect((await read()).sessions.length).toBe(4)
})

test('a series whose tickets were all deleted is free; one that was closed is published again with each price', async ({ page, context, server }) => {
  const ask = await server.as(host)
  const { partyId } = await ask<{ partyId: string }>('/api/v3/party/create', series)
  await server.signIn(context, host)
  await page.goto(`/pages/publish/good/index?partyId=${partyId}&type=sessionUpdate`)
  const kinds = page.getByRole('button', { name: '票种*' })
  await kinds.click()
  await button(page, '批量设置').click()
  await page.getByRole('checkbox', { name: '全选' }).click()
  await button(page, '修改票种').click()
  await page.getByRole('button', { name: '删除', exact: true }).click()
  await button(page, '确认删除').click()
  await expect(page.getByText('普通票')).toBeHidden()
  await page.goBack()
  await button(page, '退出编辑').click()
  await button(page, '确定').click()
  await expect(page.getByText('是否保存设置')).toBeVisible()
  await button(page, '确定').click()
  await expect(kinds).toContainText('未设置')
  await button(page, '确认修改').click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('修改成功')).toBeVisible()
  const pricesOf = async (of: string | null) => {
    const { list } = await ask<{ list: { price: string }[] }>('/api/home-page/party/session-list', { partyId: of, pageNum: 1, pageSize: 9 })
    return list.map(({ price }) => price)
  }
  expect(await pricesOf(partyId)).toEqual(['0', '0', '0'])

  const [kind] = series.ticketTypeList
  const times = series.timeSlotList[0]!.times.map((time, index) => ({ ...time, ticketTypeList: [{ ...kind, price: index === 1 ? 80 : 60 }] }))
  const closed = await ask<{ partyId: string }>('/api/v3/party/create', { ...series, timeSlotList: [{ ...series.timeSlotList[0], times }] })
  await ask('/api/v2/party/cancel', { id: closed.partyId })
  await page.goto(`/pages/publish/good/index?partyId=${closed.partyId}&type=sessionClose`)
  await expect(page.getByRole('button', { name: '场次设置' })).toContainText('修改设置')
  await button(page, '创建活动').click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page).toHaveURL(/pages\/party\/index/)
  expect(await pricesOf(new URL(page.url()).searchParams.get('partyId'))).toEqual(['60', '80', '60'])
})

test('one session of a series becomes free while a guest looks at the list', async ({ page, context, server }) => {
  const ask = await server.as(host)
  const { partyId } = await ask<{ partyId: string }>('/api/v3/party/create', series)
  await server.signIn(context, guest)
  await page.goto(`/pages/party/index?partyId=${partyId}`)
  await button(page, '立即报名').click()
  await button(page, '切换列表').click()
  const offers = page.getByRole('button', { name: '报名', exact: true })
  await expect(offers).toHaveCount(3)

  const [slot] = series.timeSlotList
  const times = slot!.times.map((time, index) => ({ ...time, joinNum: 0, ticketTypeList: index === 1 ? [] : series.ticketTypeList }))
  await ask('/api/v3/party/update', { ...series, partyId, timeSlotList: [{ ...slot, times }] })
  await offers.nth(1).click()
  await button(page, '确认').click()
  await closeSuccess(page, ['免费'])
})

test('a chosen session that its host takes out is no longer chosen', async ({ page, context, server }) => {
  const ask = await server.as(host)
  const { partyId } = await ask<{ partyId: string }>('/api/v3/party/create', series)
  await server.signIn(context, guest)
  await page.goto(`/pages/party/partyJoin/index?partyId=${partyId}`)
  await button(page, '切换列表').click()
  const offers = page.getByRole('button', { name: '报名', exact: true })
  await offers.nth(2).click()

  const [slot] = series.timeSlotList
  await ask('/api/v3/party/update', { ...series, partyId, timeSlotList: [{ ...slot, totalSession: 2, times: slot!.times.slice(0, 2) }] })
  await button(page, '确认').click()
  await expect(offers).toHaveCount(2)
  await offers.first().click()
  await button(page, '确认').click()
  await expect(page).toHaveURL(/partyTicket/)
})
