/*
 * Plays a paid party with approval from both sides: a guest answers the form and pays 50.00, then
 * the host lets that guest in and refuses another applicant. Guest, host and refused applicant act
 * in separate browser contexts against one server. Each step builds on the state the one before it
 * left, so the order matters, and the money is checked on the server as well as on the screens.
 */
import { expect, test } from './fixtures'
import { be, button, held, standing, typePassword, type Scene } from './seats'

test('a host reads who wants to come, lets one in and refuses another, who has the money back', async ({
  page, context, server, browser, baseURL,
}) => {
  const found = await server.enter<Scene>('join-form-audit')
  await be(context, found.guest)
  await page.goto(`/pages/party/index?partyId=${found.partyId}`)
  await button(page, '立即报名').click()
  const form = page.getByRole('dialog', { name: '填写报名表单' })
  await form.getByRole('textbox', { name: '姓名' }).fill('周周')
  await form.getByRole('textbox', { name: '想聊什么' }).fill('山里的雾')
  await form.getByRole('button', { name: '提交' }).click()
  await typePassword(page, '50.00')
  await expect(page.getByText('报名成功,等待局主审核')).toBeVisible()

  // A login belongs to its browser context, so a second page in the guest's context would still be
  // the guest. Hence a new context per person, given its login before the page goes anywhere.
  const open = async (who: Scene['host'], address: string) => {
    const own = await browser.newContext({ baseURL })
    await be(own, who)
    const opened = await own.newPage()
    await opened.goto(address)
    return opened
  }
  const host = await open(found.host, '/pages/user/party/index')
  await host.getByRole('button', { name: /^成员/ }).click()
  // The locator is looked up afresh at each use, so it still finds the row after its buttons have
  // given way to the result.
  const application = (name: string) => host.getByRole('article').filter({ hasText: name })
  await application('客人小周').getByRole('button', { name: '表单' }).click()
  const sheet = host.getByRole('dialog', { name: '查看表单' })
  await expect(sheet).toContainText('山里的雾')
  await sheet.getByRole('button', { name: '通过' }).click()
  await host.getByRole('button', { name: '确认通过' }).click()
  await expect(sheet).toBeHidden()
  await expect(application('客人小周')).toContainText('已通过')

  await application('客人小吴').getByRole('button', { name: '拒绝' }).click()
  await host.getByRole('button', { name: '确定' }).click()
  await expect(application('客人小吴')).toContainText('已拒绝')
  // The admitted guest stays at 150.00 after paying 50.00. The refused one is back at 200.00,
  // though the sign-up still carries its price.
  expect(await held(server, found.guest)).toEqual({ balance: '150.00', signUps: [[standing.joined, 1, '50.00']] })
  expect(await held(server, found.other)).toEqual({ balance: '200.00', signUps: [[-1, 0, '50.00']] })

  await host.getByRole('tab', { name: '成员' }).click()
  // Rows that are in the document but not shown would spoil the count of two.
  const members = host.getByRole('article').filter({ visible: true })
  await expect(members).toHaveCount(2)
  await members.getByRole('checkbox', { name: '选择客人小周' }).click()
  // No program here writes text messages, so the number is told.
  await button(host, '发短信').click()
  await expect(host.getByRole('alertdialog')).toContainText('13900000002')

  await page.goto('/pages/user/party/index')
  await expect(page.getByRole('article')).toContainText('未开始')
  const refused = await open(found.other, '/pages/user/party/index')
  await expect(refused.getByRole('article')).toContainText('未通过')
  await refused.goto('/pages/user/wallet/index')
  await expect(refused.getByText('200.00').first()).toBeVisible()
})
