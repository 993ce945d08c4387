/*
 * Follows one chat room from its founding to its closing, with the owner and a guest each in a
 * context of their own. The room is made in the app and not by a scene, so each step needs the
 * ones before it. What one person does is checked on the other's page where it concerns both: the
 * number of members, a question and its answer, the closing.
 */
import type { BrowserContext } from '@playwright/test'
import { expect, test, type LocalServer } from './fixtures'

/**
 * Signs in before the page exists, so the first load already belongs to this person. The context
 * must be a fresh one for each person, or the second sign-in would replace the first.
 */
const start = async (server: LocalServer, context: BrowserContext, phone: string, address: string) => {
  await server.signIn(context, phone)
  const page = await context.newPage()
  await page.goto(address)
  return page
}

test('a chat room is founded, found, asked about, answered, changed and closed', async ({ server, browser }) => {
  const owner = await start(server, await browser.newContext(), '13800000021', '/pages/index/index')
  await owner.getByLabel('发布').click()
  await owner.getByText('聊天室 / 群聊').click()
  await owner.getByText('创建群聊').click()
  await expect(owner.getByText('请输入主题')).toBeVisible()
  await owner.getByLabel('名称').fill('周末学做陶杯')
  await owner.getByLabel('介绍').fill('第一条\n第二条')
  // What nobody else may open would stand in the feed as an empty post.
  for (const [privacy, isTold] of [[/^私密/, false], [/^公开/, true]] as const) {
    // Public comes last, so that is how the room is founded: the guest finds it in the list, and
    // the saved record says so.
    await owner.getByRole('radio', { name: privacy }).click()
    await expect(owner.getByRole('checkbox', { name: '转发到我的动态' })).toBeChecked({ checked: isTold })
  }
  await owner.getByText('创建群聊').click()
  await expect(owner.getByRole('heading', { name: '周末学做陶杯 (1)' })).toBeVisible()

  const guest = await start(server, await browser.newContext(), '13800000022', '/pages/partyWish/list/index')
  await guest.getByRole('link', { name: '周末学做陶杯' }).click()
  // Opening the room makes the guest its second member, and the owner's page shows the new number
  // without a reload.
  for (const page of [guest, owner]) await expect(page.getByRole('heading', { name: '周末学做陶杯 (2)' })).toBeVisible()
  const groupId = new URL(guest.url()).searchParams.get('groupId')
  await guest.getByText('详情').click()
  await guest.getByText('感兴趣 0').click()
  await expect(guest.getByText('感兴趣 1')).toBeVisible()
  await expect(guest.getByText('修改内容')).toHaveCount(0)

  await guest.goto(`/pages/partyWish/question/index?groupId=${groupId}`)
  await guest.getByText('问问TA').last().click()
  // Sent empty first: the refusal keeps the form open, and the question is then typed into it.
  await guest.getByText('提交').click()
  await expect(guest.getByText('请描述您要提问的内容')).toBeVisible()
  await guest.getByPlaceholder('请描述您的问题').fill('要带围裙吗')
  await guest.getByText('提交').click()
  await expect(guest.getByText('1 个提问')).toBeVisible()

  // A second page of the owner's context answers the question, so that `owner` stays in the room,
  // where the test goes on.
  const asked = await owner.context().newPage()
  await asked.goto(`/pages/partyWish/question/index?groupId=${groupId}`)
  await asked.getByText('回答').click()
  await asked.getByPlaceholder('请描述您的问题').fill('不用')
  await asked.getByText('提交').click()
  await expect(asked.getByText('答:不用')).toBeVisible()
  await asked.close()

  await owner.getByText('详情').click()
  await owner.getByText('修改内容').click()
  await owner.getByLabel('名称').fill('周末学做陶碗')
  // The waiting begins before the tap, since the request could otherwise be gone by the time
  // anyone listens.
  const saved = owner.waitForRequest('**/api/talk-group/update')
  await owner.getByText('保存修改').click()
  // What isn't shown goes back as well: the record takes the place of the old one.
  expect((await saved).postDataJSON()).toMatchObject({ talkId: groupId, subject: '周末学做陶碗', privacy: 'public', costMin: '' })
  await expect(owner.getByRole('heading', { name: '周末学做陶碗', exact: true })).toBeVisible()
  await owner.getByText('关闭', { exact: true }).click()
  await owner.getByText('确定', { exact: true }).click()
  await expect(owner.getByText('该心愿已被关闭')).toBeVisible()
  // The room goes on, and stood among the conversations before anybody spoke.
  await owner.getByRole('navigation').getByText('消息').click()
  await expect(owner.getByText('周末学做陶碗')).toBeVisible()

  await guest.goto('/pages/partyWish/list/index')
  // Another wish is awaited first; a list that is still loading would pass the check for zero at
  // once. The text below is the common beginning of the old and the new name, so neither may be
  // left.
  await expect(guest.getByText('组一支每周夜骑的小队')).toBeVisible()
  await expect(guest.getByText('周末学做陶')).toHaveCount(0)
})
