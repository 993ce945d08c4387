/*
 * Walks through publishing, commenting and chatting with key presses alone, to show that focus
 * gets everywhere and comes back where it should. `reach` moves focus step by step, and `press`
 * and `write` build on it, so a control that the keys cannot get to fails the test. Some steps
 * press a key without `reach` first; these rely on the app having placed the focus itself.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, test } from './fixtures'

/** Walks on until the keyboard stands there; nothing but keys moves it. */
const reach = async (target: Locator, key = 'Tab') => {
  const page = target.page()
  // Focus is checked before a key is pressed, so a target that already has it costs no step. The
  // limit turns a focus trap or an unreachable control into an error instead of an endless loop.
  for (let steps = 0; steps < 100; steps++) {
    if (await target.evaluate((element) => element === document.activeElement)) return
    await page.keyboard.press(key)
  }
  throw new Error(`out of the keyboard's reach: ${target}`)
}

const press = async (target: Locator) => {
  await reach(target)
  await target.page().keyboard.press('Enter')
}

const write = async (target: Locator, text: string) => {
  await reach(target)
  await target.page().keyboard.type(text)
}

/**
 * The last match is taken because a popup's button may share its name with one on the page
 * beneath, as 确定 and 发布 easily do.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last()

test('a party is published by keyboard alone', async ({ page, context, server }) => {
  await server.signIn(context, '13800000002')
  await page.goto('/pages/index/index')
  const { keyboard } = page

  await press(page.getByRole('button', { name: '发布', exact: true }))
  await press(button(page, '快速活动'))
  await write(page.getByLabel('标题'), '夜里看星星')

  const start = button(page, '活动开始时间')
  await press(start)
  // A popup keeps the keyboard, whichever way it goes, until it is put away.
  for (const key of ['Shift+Tab', 'Shift+Tab', ...Array<string>(8).fill('Tab')]) {
    await keyboard.press(key)
    await expect(page.getByRole('dialog').locator(':focus')).toHaveCount(1)
  }
  await keyboard.press('Escape')
  await expect(start).toBeFocused()
  // Opens the popup again with no walking, which works only because Escape gave the focus back to
  // `start`.
  await keyboard.press('Enter')
  await reach(page.getByRole('listbox', { name: '年' }))
  await keyboard.press('ArrowDown')
  await reach(page.getByRole('listbox', { name: '小时' }))
  // Nineteen steps down from hour 0 give the 19 expected in the button's name. The year depends on
  // the day of the run, so only its four digits are checked, and the minute may be 00 or 30.
  for (let hour = 0; hour < 19; hour++) await keyboard.press('ArrowDown')
  await press(button(page, '确定'))
  // Whoever chose something elsewhere goes on from there, and is told what it was.
  await expect(start).toBeFocused()
  await expect(start).toHaveAccessibleName(/^活动开始时间 \d{4}-01-01 19:[03]0$/)
  await press(button(page, '活动结束时间'))
  await press(button(page, '确定'))

  const place = button(page, '添加定位')
  await press(place)
  await reach(page.getByRole('radio').first())
  // Tab enters a radio group as a single stop; within it the arrows move from one place to the
  // next.
  await reach(page.getByRole('radio', { name: '外滩' }), 'ArrowDown')
  await keyboard.press('Enter')
  await press(button(page, '确定'))
  await write(page.getByRole('textbox', { name: '介绍' }), '带上外套')
  await press(button(page, '创建活动'))
  await press(button(page, '确定'))
  await expect(page).toHaveURL(/pages\/party\/index/)
  await expect(page.getByRole('heading', { name: '夜里看星星' })).toBeVisible()
})

test('what a post forwards, its comments and a chat are there for the keyboard', async ({ page, context, server }) => {
  await server.signIn(context, '13800000002')
  const as = await server.as('13800000002')
  const post = { categoryName: 'dynamic', type: 'forward', content: '一起去', targetType: 'party', targetId: '3000000000000000001' }
  await as('/api/dynamic/create', post)
  await page.goto('/pages/user/dynamic/index')
  const { keyboard } = page

  await press(page.getByRole('button', { name: '评论' }).first())
  await expect(page).toHaveURL(/pages\/dynamic\/index/)
  const party = page.getByRole('link', { name: '九溪十八涧' })
  await press(party)
  await expect(page).toHaveURL(/pages\/party\/index/)
  await page.goBack()
  // Going back has to restore the focus as well as the page, or a keyboard user would start again
  // from the top.
  await expect(party).toBeFocused()

  // The opener decides what is written: the page's own button starts a comment, while pressing an
  // existing comment answers it.
  const say = async (opener: Locator, text: string) => {
    await press(opener)
    await write(page.getByPlaceholder('留下您的神评论吧！'), text)
    await press(button(page, '发表'))
  }
  await say(button(page, '发布评论'), '几点出发')
  const comment = page.getByRole('button', { name: '几点出发' })
  await say(comment, '八点')
  const reply = page.getByRole('button', { name: '八点' })
  // The reply is deleted before the comment it answers, so each deletion is seen for itself.
  for (const own of [reply, comment]) {
    await reach(own, 'Shift+Tab')
    // Shift+F10 is the keyboard's way to a context menu. The menu must put the focus on 删除 itself,
    // as Enter follows directly.
    await keyboard.press('Shift+F10')
    await expect(page.getByRole('menuitem', { name: '删除' })).toBeFocused()
    await keyboard.press('Enter')
    await expect(own).toHaveCount(0)
  }

  await page.goto('/pages/message/chat/index?userId=1000000000000000005')
  await write(page.getByLabel('消息', { exact: true }), '到了')
  await keyboard.press('Enter')
  await expect(page.locator('.message').last()).toHaveText(/到了/)
})
