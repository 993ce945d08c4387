/*
 * Drives calendars on a gallery page, one section for each test, and reads the outcome from the
 * text that the section prints. The service and the browser are both set to the morning of 31
 * January 2024 before a page opens, so the expected dates can be written out. That day is a
 * Wednesday at the end of a long month in a leap year, which brings the month edges into play.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, keep, test } from './fixtures'

/** Drags across the calendar; `share` is how much of its width. */
const swipe = async (calendar: Locator, share: number) => {
  const { x, y, width, height } = (await calendar.locator('.pages').boundingBox())!
  const { mouse } = calendar.page()
  // Starts near the edge that leaves room for the drag: a share of -0.7 runs from 0.9 to 0.2 of
  // the width, 0.7 from 0.1 to 0.8.
  const from = x + width * (share < 0 ? 0.9 : 0.1)
  await mouse.move(from, y + height / 2)
  await mouse.down()
  await mouse.move(from + width * share, y + height / 2, { steps: 8 })
  await mouse.up()
}

test.beforeEach(async ({ context, page, server }) => {
  await keep(context, { agreement: true })
  const time = Date.parse('2024-01-31T10:00:00+08:00')
  await server.post('/local/clock', { now: time })
  await page.clock.install({ time })
})

const open = async (page: Page, part: string) => {
  await page.goto(`/pages/gallery/index?part=${part}`)
  return page.locator(`[data-section=${part}]`)
}

test('a schedule calendar is swiped by months, and by weeks once it is folded', async ({ page }) => {
  const schedule = await open(page, 'calendar-schedule')
  const picked = schedule.locator('output')
  const day = (name: string) => schedule.getByRole('button', { name })

  await expect(day('1月31日 周三')).toHaveAttribute('aria-pressed', 'true')
  await swipe(schedule, -0.7)
  // February has no 31st, so one month on from 31 January the last day is taken, the 29th.
  await expect(picked).toHaveText('2024-02-29 2 月')
  await day('3月1日').click()
  // Unfolded, a day of the neighbouring month cannot be picked, so the choice stays.
  await expect(picked).toHaveText('2024-02-29 2 月')
  await day('2月28日').click()
  await expect(picked).toHaveText('2024-02-28 2 月')

  // Folded, the week reaches into March.
  await schedule.locator('article').nth(6).evaluate((row) => row.scrollIntoView({ block: 'start' }))
  // Seven days with a weekday in their name are left: one week, hence folded.
  await expect(schedule.getByRole('button', { name: /日 周/ })).toHaveCount(7)
  await day('3月1日').click()
  await expect(picked).toHaveText('2024-03-01 2 月')
  await swipe(schedule, 0.7)
  // Folded, a swipe to the right goes back seven days: 1 March less a week is 23 February.
  await expect(picked).toHaveText('2024-02-23 2 月')
})

test('sessions follow a weekly rule, or are picked by hand', async ({ page }) => {
  const planner = await open(page, 'calendar-session')
  const days = planner.locator('output')
  await expect(days).toHaveText('2024-01-31 2024-02-03 2024-02-07 2024-02-10 2024-02-14 2024-02-17')
  await planner.getByRole('checkbox', { name: '周一' }).check()
  // The number of sessions stays six. The Mondays 5 and 12 February come in, so 14 and 17 February
  // drop off the end.
  await expect(days).toHaveText('2024-01-31 2024-02-03 2024-02-05 2024-02-07 2024-02-10 2024-02-12')

  await planner.getByRole('button', { name: '下一个月' }).click()
  await expect(planner.getByRole('heading', { name: '2024年02月' })).toBeVisible()
  // The sixth session is on 31 January and is not among February's pressed days.
  await expect(planner.getByRole('button', { pressed: true })).toHaveCount(5)

  await planner.getByLabel('循环').selectOption('custom')
  await planner.getByRole('button', { name: '2月20日' }).click()
  // Six are picked already, so a seventh is refused. Taking 5 February out makes room for the
  // 20th.
  await expect(page.getByText('您选择的场次已超出限制')).toBeVisible()
  await planner.getByRole('button', { name: '2月5日' }).click()
  await planner.getByRole('button', { name: '2月20日' }).click()
  await expect(days).toHaveText('2024-01-31 2024-02-03 2024-02-07 2024-02-10 2024-02-12 2024-02-20')
})

test('a session with sign-ups stays, whatever number is asked for', async ({ page }) => {
  const editor = await open(page, 'calendar-edit')
  const sessions = editor.locator('p')
  await editor.getByRole('button', { name: '少一场' }).click()
  await expect(sessions).toHaveCount(3)
  await editor.getByRole('button', { name: '少一场' }).click()
  // The second click takes nothing away, as the sessions left include one that has sign-ups.
  await expect(sessions).toHaveCount(3)
  await expect(editor.locator('b')).toHaveText('3')
  await editor.getByRole('button', { name: '1月31日' }).click()
  await expect(page.getByText('当前场次已有12个人员报名')).toBeVisible()
  await expect(sessions).toHaveCount(3)
})
