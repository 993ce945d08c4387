/*
 * Browser tests of what a guest meets when a community differs from what the page on screen
 * believes. In the first, the owner's API session rewrites the joining rules between the guest's
 * taps, so the order of `change` calls and clicks is what is being tested. The second publishes as
 * a non-member, first from the community's page and then from the publishing form, and follows the
 * written text until it is posted without a community.
 */
import { expect, test } from './fixtures'
import { button, loseAnswer } from './seats'

const hikers = '2000000000000000003'
const owner = '13800000004'
const guest = '13800000015'

/**
 * The base for every `change`: named fields are laid over these, so whatever a call leaves out
 * falls back to this state instead of keeping its last value.
 */
const rules = { joinState: 1, enableCheck: 0, formState: 0, feeState: 0, formItem: '[]', feeList: [] }
/**
 * Gives the overrides that switch the form on, with one required question per name. The questions
 * travel as a JSON string inside the body, as the '[]' in `rules` does.
 */
const ask = (...names: string[]) =>
  ({ formState: 1, formItem: JSON.stringify(names.map((name) => ({ name, tips: '', required: '1', type: 'custom' }))) })

test('joining goes by how the community stands when it is tapped', async ({ page, context, server }) => {
  await server.signIn(context, guest)
  const manage = await server.as(owner)
  const change = (fields: object = {}) => manage('/api/community/join-update', { communityId: hikers, ...rules, ...fields })
  const sent: string[] = []
  page.on('request', (request) => {
    if (request.url().endsWith('/api/community/join')) sent.push(request.postData() ?? '')
  })
  await change()
  await page.goto(`/pages/community/index?communityId=${hikers}`)
  const join = page.getByRole('button', { name: '加入', exact: true })
  await expect(join).toBeVisible()

  // Its managers have begun to ask, and ask more while the form is being filled.
  await change(ask('走过多远'))
  await join.click()
  const form = page.getByRole('dialog', { name: '填写报名表单' })
  await form.getByRole('textbox', { name: '姓名' }).fill('周周')
  await form.getByRole('textbox', { name: '走过多远' }).fill('十里')
  // The new question goes in front of the one already answered, so an answer kept by position
  // would land in the wrong box; the next check looks it up by name.
  await change(ask('有登山鞋吗', '走过多远'))
  await form.getByRole('button', { name: '提交' }).click()
  await expect(form.getByRole('textbox', { name: '走过多远' })).toHaveValue('十里')
  await form.getByRole('textbox', { name: '有登山鞋吗' }).fill('有')

  // The answer is lost: the page finds the membership all the same.
  await loseAnswer(page, '**/api/community/join')
  await form.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('成功加入')).toBeVisible()
  await button(page, '确定').click()
  await expect(join).toHaveCount(0)
  // Counted from the first tap up to the confirmed membership. Joining once more after the lost
  // answer would make it three.
  expect(sent).toHaveLength(2)

  // Whoever comes back is asked anew, and told that managers decide by now.
  await button(page, '更多').click()
  await page.getByRole('menuitem', { name: '退出社群' }).click()
  await button(page, '确定').click()
  await expect(join).toBeVisible()
  await button(page, '更多').click()
  await join.click()
  await expect(form.getByRole('textbox', { name: '走过多远' })).toHaveValue('')
  await form.getByRole('textbox', { name: '姓名' }).fill('周周')
  for (const name of ['走过多远', '有登山鞋吗']) await form.getByRole('textbox', { name }).fill('有')
  // The questions stay the same, only in another order; what is new at this submit is
  // `enableCheck`, so the guest ends up waiting and not as a member.
  await change({ ...ask('有登山鞋吗', '走过多远'), enableCheck: 1 })
  await form.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('等待管理员审核')).toBeVisible()
  await button(page, '确定').click()
  await join.click()
  await expect(page.getByText('您的入群申请正在审核中')).toBeVisible()
})

test('a visitor is told who publishes; what was written for a community that has closed can go elsewhere', async ({ page, context, server }) => {
  await server.signIn(context, guest)
  await page.goto(`/pages/community/index?communityId=${hikers}`)
  await button(page, '发布').click()
  await expect(page.getByText('社群成员才能发布')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)

  await page.goto(`/pages/publish/dynamic/index?categoryName=dynamic&communityId=${hikers}&isCommunity=1`)
  await page.getByRole('textbox').first().fill('写给山里的人')
  await button(page, '发布').click()
  await expect(page.getByRole('alertdialog')).toContainText('可以选择其他社群')
  await button(page, '取消').click()
  await page.getByRole('button', { name: /选择社群/ }).click()
  await button(page, '不发到任何社群').click()
  // Dropping the community must not empty the form.
  await expect(page.getByRole('textbox').first()).toHaveValue('写给山里的人')
  await button(page, '发布').click()
  await button(page, '直接发布').click()
  await expect(page.getByText('发布成功')).toBeVisible()
})
