/*
 * Browser tests of a community's life: founding it, changing it, letting somebody in, dismissing
 * it, and leaving an edited form. The first goes through the pages alone and carries the new
 * community's id from the address into the settings. The others prepare their data with direct
 * calls to the API, made as a given phone number, and then check in the page what follows from
 * them.
 */
import { expect, test } from './fixtures'
import { button, loseAnswer } from './seats'

/**
 * The picture is built in memory, so the file chooser needs no file on disk.
 */
const picture = { name: 'boat.png', mimeType: 'image/png', buffer: Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64',
) }

test('a member founds a paid community with questions, and changes it and its rules', async ({ page, context, server }) => {
  await server.signIn(context, '13800000002')
  await page.goto('/pages/publish/community/index')
  await button(page, '创建社群').click()
  // The first try has no name: it must be refused, and the form has to stay open for the steps
  // below.
  await expect(page.getByText('请填写名称')).toBeVisible()
  await page.getByLabel('名称*').fill('夜航船')
  // The listener has to exist before the click, or the chooser could open unheard.
  const chooser = page.waitForEvent('filechooser')
  await button(page, '选择头像').click()
  await (await chooser).setFiles(picture)
  // Waits until the chosen picture is shown under an address of this pattern, so that founding
  // doesn't run ahead of it.
  await expect(button(page, '选择头像').locator('img')).toHaveAttribute('src', /\d-\d+-/)

  await page.getByRole('radio', { name: '收费' }).click()
  await page.getByRole('checkbox', { name: '设置月费' }).click()
  await page.getByRole('textbox', { name: '设置月费' }).fill('30.5')
  // Prices are whole numbers here: 30.5 loses its fraction and stays 30, which the settings must
  // show again later.
  await expect(page.getByRole('textbox', { name: '设置月费' })).toHaveValue('30')
  await button(page, /表单/).click()
  await button(page, '保存表单').click()
  await expect(button(page, /表单/)).toContainText('修改表单')
  await page.getByRole('radio', { name: /^审核/ }).click()
  // The price counts although its field was never left by hand.
  await button(page, '创建社群').click()
  await expect(page).toHaveURL(/pages\/community\/index\?communityId=\d+&type=new/)
  const communityId = new URL(page.url()).searchParams.get('communityId')!
  const congratulation = page.getByText('恭喜您，社群创建成功')
  await expect(congratulation).toBeVisible()
  await page.reload()
  await expect(page.getByText('已加入')).toBeVisible()
  // A reload must not congratulate again. 已加入 is awaited first, because a count of 0 would also
  // hold before the page has loaded.
  await expect(congratulation).toHaveCount(0)

  await page.goto(`/pages/community/setting/index?communityId=${communityId}`)
  await button(page, '社群资料').click()
  await page.getByLabel('名称*').fill('夜航船读书会')
  await page.getByLabel('官网后缀').fill('Night_boat')
  await button(page, '完成').click()
  await expect(page).toHaveURL(/setting\/index/)
  await button(page, '加入设置').click()
  await expect(page.getByRole('textbox', { name: '设置月费' })).toHaveValue('30')
  await page.getByRole('textbox', { name: '设置月费' }).fill('40')
  await button(page, '完成').click()
  await expect(page).toHaveURL(/setting\/index/)
})

test('an owner reads an applicant\'s answers, lets them in, and dismisses the community once it is empty', async ({ page, context, server }) => {
  await server.signIn(context, '13800000002')
  const [own, guest] = await Promise.all(['13800000002', '13800000003'].map((phone) => server.as(phone)))
  // With `enableCheck` set to '1' the guest's joining below becomes a request that waits on the
  // audit page.
  const { communityId } = await own<{ communityId: string }>('/api/community/create', {
    name: '夜航船', avatar: '/local/art/city/1-400x400.jpg', feeState: 0, formState: '1', formItem: '[]', privacy: 'public', enableCheck: '1',
    show: 'enable', resourceList: [], tag: '', websiteSuffix: '',
  })
  await guest('/api/community/join', { communityId, form: { realName: '林满', phone: '13800000003', formItem: '[]' } })

  await page.goto(`/pages/community/audit/index?communityId=${communityId}`)
  // The same locator serves before and after the decision, as the article keeps its text and only
  // its state changes to 已通过.
  const request = page.getByRole('article').filter({ hasText: '申请加入社群' }).first()
  await request.getByRole('button', { name: '表单' }).click()
  const sheet = page.getByRole('dialog', { name: '查看表单' })
  await expect(sheet).toContainText('林满')
  await sheet.getByRole('button', { name: '通过' }).click()
  await expect(request).toContainText('已通过')

  // It can be dismissed once the last member has gone, also from the page that still knew them.
  await page.goto(`/pages/community/setting/index?communityId=${communityId}`)
  // As long as a member is left, the owner is told to hand over the ownership first.
  await button(page, '退出社群').click()
  await expect(page.getByText('请先转让圈主身份')).toBeVisible()
  await button(page, '成员管理').click()
  await button(page, /^成员$/).click()
  const remove = async () => {
    await button(page, /^管理$/).click()
    await page.getByRole('menuitem', { name: '移出社群' }).click()
    await button(page, '确认移出').click()
  }
  // The first removal ends in a network error while the member's row stays on the page. Repeating
  // it from that row has to end in success, not in a complaint about a member who is no longer
  // there.
  await loseAnswer(page, '**/api/community/member/remove')
  await remove()
  await expect(page.getByText('网络连接失败')).toBeVisible()
  await remove()
  await expect(page.getByText('移出成功')).toBeVisible()
  // Two steps back lead past the member management to the settings, where leaving was refused
  // before.
  await page.goBack()
  await page.goBack()
  await button(page, '退出社群').click()
  await button(page, '确定').click()
  await expect(page).toHaveURL(/pages\/index\/index/)
  await page.goto(`/pages/community/view/index?communityId=${communityId}`)
  await expect(page.getByText('社群不存在').first()).toBeVisible()
})

test('two quick taps on back keep what was typed until the question is answered', async ({ page, context, server }) => {
  const communityId = '2000000000000000001'
  await server.signIn(context, '13800000002')
  const ask = await server.as('13800000002')
  // The edit page needs an existing entry, so the community must have at least one in its show
  // window.
  const { list } = await ask<{ list: { linkId: string }[] }>('/api/community/show-window/list', { communityId, pageNum: 1, pageSize: 1 })
  await page.goto('/pages/index/index')
  // Moving inside the running app puts the edit page above the index page, so there is a page to
  // go back to.
  await page.evaluate((query) => void window.velmora.go.navigateTo('/pages/community/setting/window/edit', query),
    `communityId=${communityId}&linkId=${list[0]!.linkId}`)
  const name = page.getByRole('textbox').first()
  await name.fill('改过的名字')
  const back = page.getByRole('button', { name: '返回' }).last()
  // Both clicks happen within one script, with no time between them for the page to react. Two
  // clicks by Playwright would leave such a gap.
  await back.evaluate((button) => [1, 2].forEach(() => (button as HTMLElement).click()))
  await expect(page.getByText('是否保存内容')).toBeVisible()
  // The name is still there right after the taps in any case. The pause gives a second step back
  // the time to do its harm before the check.
  await page.waitForTimeout(300)
  await expect(name).toHaveValue('改过的名字')
  await page.getByRole('button', { name: '直接退出' }).click()
  await expect(page).toHaveURL(/pages\/index/)
})
