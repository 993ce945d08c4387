/*
 * Lets an app sleep through a day and checks that it catches up when it is looked at again. The
 * clocks of the server and of the page start at the same moment and are moved together while the
 * page is hidden. Two pages are tested at once, the schedule in front and a scrolled party list
 * beneath it, so the way back has to be by history and not by loading.
 */
import { expect, test } from './fixtures'

const DAY = 86_400_000
const party = {
  subject: '清晨划船', describeHtml: '<p>慢慢划。</p>', address: '浙江省/杭州市/西湖区/龙井路', categoryId: '2', multiSession: '0', partyType: 'good',
  resourceList: [{ url: '/local/art/hiking/1.jpg', scaling: '4,3' }], addressType: 'offline', privacy: 'public', formState: '0', formItem: '[]',
  enableCheck: '0', ticketTypeList: [],
}

test('an app left open overnight knows the new day, and leaves people where they were', async ({ page, context, server }) => {
  const phone = '13800000009'
  // A Saturday night: the many parties of the Sunday, at the head of the list, are over a day later.
  const start = Date.parse('2027-03-06T22:00:00+08:00')
  await server.enter('world', start)
  const ask = await server.as(phone)
  // It begins 25 hours after start. When the phone wakes after 24 hours, the party is on that
  // day's schedule and still an hour away.
  await ask('/api/v3/party/create', { ...party, startTime: '2027-03-07 23:00:00', endTime: '2027-03-07 23:30:00' })
  await server.signIn(context, phone)
  await page.clock.install({ time: start })
  const turn = (visibilityState: string) =>
    page.evaluate((state) => {
      // Both properties must be configurable, or the second call couldn't define them again and
      // would throw.
      Object.defineProperties(document, { visibilityState: { value: state, configurable: true }, hidden: { value: state === 'hidden', configurable: true } })
      document.dispatchEvent(new Event('visibilitychange'))
    }, visibilityState)
  /** The phone sleeps: no timer runs. */
  const sleepUntil = async (now: number) => {
    await turn('hidden')
    // The server moves on before the page becomes visible, so that whatever the page asks for on
    // waking is answered for the new day.
    await server.post('/local/clock', { now })
    await page.clock.setSystemTime(now)
    await turn('visible')
  }

  await page.goto('/pages/index/index')
  await page.getByText('活动广场').click()
  const list = page.locator('.party-list .list')
  const cards = list.getByRole('heading', { level: 3 })
  await expect(cards).toHaveCount(10)
  await cards.last().scrollIntoViewIfNeeded()
  // Reaching the tenth card loads ten more, so the place to be kept lies in a list longer than its
  // first load.
  await expect(cards).toHaveCount(20)
  const over = list.getByText('莲花山日出瑜伽')
  await expect(over).toHaveCount(1)
  const read = cards.nth(7)
  await read.evaluate((element) => element.scrollIntoView())
  const title = (await read.textContent())!
  const { y } = (await read.boundingBox())!

  // Moves within the app: page.goto would load the document anew and lose the list and its scroll
  // position.
  await page.evaluate(() => window.velmora.go.navigateTo('/pages/user/schedule/plan/index'))
  const entry = page.getByRole('button', { name: '清晨划船' })
  await expect(page.getByText('(今天)').first()).toBeVisible()
  const answered = page.waitForResponse('**/schedule/list-today')
  await page.getByRole('button', { name: '今日活动' }).click()
  // Before the answer is in, the entry would be hidden simply because nothing has been drawn.
  await answered
  await expect(entry).toBeHidden()

  await sleepUntil(start + DAY)
  await expect(entry).toBeVisible()
  await page.goBack()
  await expect(entry).toBeVisible()
  await expect(page.getByRole('region', { name: '日历' }).getByRole('button', { pressed: true })).toHaveAccessibleName(/^3月7日/)
  await page.goBack()
  await expect(over).toHaveCount(0)
  // A party above the title has left the list, yet the title must stand where it was, within half
  // a pixel. Polling allows for the layout to settle.
  await expect.poll(async () => (await list.getByText(title).boundingBox())!.y).toBeCloseTo(y, 0)
})
