/*
 * Checks what forms do with values that are already stored: two windows saving over each other, a
 * field emptied on purpose, a session lost while saving, and required fields left blank. Most of
 * the tests start from a community created by request, not through the forms, so its stored values
 * are known. Several then open the form again after saving, because only the reloaded fields show
 * what was really kept.
 */
import type { BrowserContext } from '@playwright/test'
import { expect, signIn, test, type LocalServer } from './fixtures'
import { button } from './seats'

const owner = '13800000002'

/**
 * Leaves the context signed in as the owner and returns the new community's id. Later checks lean
 * on the values given here: the fee of 30, the suffix and the tag 老船长.
 */
const found = async (server: LocalServer, context: BrowserContext) => {
  await server.signIn(context, owner)
  const post = await server.as(owner)
  const { communityId } = await post<{ communityId: string }>('/api/community/create', {
    name: '夜航船', avatar: '/local/art/city/1-400x400.jpg', feeState: 1, monthPrice: 30, formState: '0', formItem: '[]', privacy: 'public',
    enableCheck: '0', show: 'enable', resourceList: [], tag: '老船长,手作', websiteSuffix: 'night_boat',
  })
  return communityId
}

test('of two who change a community at once, neither undoes what the other has saved', async ({ page, context, server }) => {
  const communityId = await found(server, context)
  const other = await context.newPage()
  // Both windows have their form open before either saves, so each begins with the same stored
  // values.
  const open = (what: string) => Promise.all([page, other].map(async (window) => {
    await window.goto(`/pages/community/setting/index?communityId=${communityId}`)
    await button(window, what).click()
    await expect(button(window, '完成')).toBeVisible()
  }))
  // Waiting for the way back to the settings page fixes the order: the second window saves only
  // after the first has finished.
  const save = async (window: typeof page) => {
    await button(window, '完成').click()
    await expect(window).toHaveURL(/setting\/index/)
  }

  await open('加入设置')
  await page.getByRole('textbox', { name: '设置月费' }).fill('40')
  await save(page)
  // This window was opened while the fee was still 30. If its save sent that old fee along, the 40
  // just stored would be lost, which the reopened form would show.
  await other.getByRole('radio', { name: /^审核/ }).click()
  await save(other)
  await button(page, '加入设置').click()
  await expect(page.getByRole('textbox', { name: '设置月费' })).toHaveValue('40')
  await expect(page.getByRole('radio', { name: /^审核/ })).toBeChecked()

  await open('社群资料')
  // Emptying counts as a change too. The other window was opened with night_boat in this field,
  // and saving a new name there must not bring it back.
  await page.getByLabel('官网后缀').fill('')
  await save(page)
  await other.getByLabel('名称*').fill('夜航船读书会')
  await save(other)
  await button(page, '社群资料').click()
  await expect(page.getByLabel('名称*')).toHaveValue('夜航船读书会')
  await expect(page.getByLabel('官网后缀')).toHaveValue('')
})

test('one tap saves a link whose price was just taken away', async ({ page, context, server }) => {
  const communityId = await found(server, context)
  const post = await server.as(owner)
  const link = { link: 'https://www.example.com/1', cover: '/local/art/city/1-400x400.jpg', title: '书店', price: '30', icon: '' }
  await post('/api/community/show-window/create', { communityId, ...link })
  await page.goto(`/pages/community/setting/window/index?communityId=${communityId}`)
  await button(page, '编辑').click()
  // The link was stored with a price of 30, so the page can say 免费 only once the emptied price has
  // been saved.
  await page.getByLabel('售价').fill('')
  await button(page, '保存').click()
  await expect(page.getByText('免费')).toBeVisible()
})

test('a form keeps what was typed, however late its lost session is opened again, and tags that nobody offers any more', async ({ page, context, server }) => {
  const communityId = await found(server, context)
  await page.goto(`/pages/community/setting/index?communityId=${communityId}`)
  await button(page, '社群资料').click()
  await button(page, /老船长/).click()
  // The tag came with the community, and it must still be listed as chosen here. Saving the choice
  // untouched must then leave it in the form.
  await expect(button(page, '取消老船长')).toBeVisible()
  await button(page, '保存').click()
  await button(page, '确定').click()
  await expect(button(page, /老船长/)).toBeVisible()

  await page.getByLabel('名称*').fill('夜航船读书会')
  let isLost = true
  // The flag is read at each request, so the route can be switched later without being replaced.
  // The refusal is a 401 inside the JSON of an ordinary 200 response; `fallback` lets the request
  // go on as usual.
  await context.route('**/api/community/data-update', (route) =>
    isLost ? route.fulfill({ json: { code: 401 } }) : route.fallback())
  await button(page, '完成').click()
  await expect(page).toHaveURL(/login\/index/)
  // Going back without signing in is the first way to return, and the typed name must have
  // survived it. The second way, below, is signing in.
  await page.goBack()
  await expect(page.getByLabel('名称*')).toHaveValue('夜航船读书会')
  await button(page, '完成').click()
  await expect(page).toHaveURL(/login\/index/)
  // This has to change before signing in, so that an update sent from then on reaches the server.
  isLost = false
  await signIn(page, owner)
  await expect(page).toHaveURL(/setting\/update/)
  // The stored name is still the old one, and a late answer carrying it could overwrite the field.
  // Checking only once the network is quiet would catch that.
  await page.waitForLoadState('networkidle')
  await expect(page.getByLabel('名称*')).toHaveValue('夜航船读书会')
})

test('choosing one\'s sex asks nothing before it is to be saved', async ({ page, context, server }) => {
  await server.signIn(context, owner)
  await page.goto('/pages/user/updateUser/update?type=sex')
  // A question would lie over the second one.
  for (const sex of ['男', '女']) {
    await page.getByRole('radio', { name: sex }).click()
    await expect(page.getByRole('radio', { name: sex })).toBeChecked()
  }
  await button(page, '确认修改').click()
  // The question belongs here, after the button, and not to the choices above.
  await expect(page.getByText('是否确认修改')).toBeVisible()
})

test('a long form refused at its foot leads to what is missing', async ({ page, context, server }) => {
  const communityId = await found(server, context)
  await page.goto(`/pages/community/setting/join/index?communityId=${communityId}`)
  await page.getByRole('checkbox', { name: '设置月费' }).click()
  // Scrolling down to this heading first gives the later viewport check its meaning: the refusal
  // itself has to bring the missing field into view.
  await page.getByRole('heading', { name: '展示' }).scrollIntoViewIfNeeded()
  await button(page, '完成').click()
  // This assertion accepts just one matching element, so it also proves that a single field is
  // marked at a time.
  await expect(page.locator('[data-asked]')).toContainText('月费')
  await expect(page.locator('[data-asked]')).toBeInViewport()

  await page.goto('/pages/publish/talk/index')
  await button(page, '创建群聊').click()
  await expect(page.locator('[data-asked]')).toContainText('名称*')
  await expect(page.locator('[data-asked]')).toBeInViewport()

  await page.goto('/pages/publish/good/index')
  await button(page, '创建活动').click()
  const title = page.getByLabel('标题*')
  await expect(title).toBeInViewport()
  await expect(page.locator('[data-asked]')).toContainText('标题*')
  await title.fill('周六去九溪')
  // The mark goes as soon as the title is filled, without another attempt to save. The next tap
  // then moves on to the next thing missing, the picture.
  await expect(page.locator('[data-asked]')).toHaveCount(0)
  await button(page, '创建活动').click()
  await expect(page.locator('[data-asked]')).toContainText('图片*')
  await expect(page.locator('[data-asked]')).toBeInViewport()
})
