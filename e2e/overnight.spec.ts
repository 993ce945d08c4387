import { expect, test } from './fixtures'

const DAY = 86_400_000
const party = {
  subject: '清晨划船', describeHtml: '<p>慢慢划。</p>', address: '浙江省/杭州市/西湖区/龙井路', categoryId: '2', multiSession: '0', partyType: 'good',
  resourceList: [{ url: '/local/art/hiking/1.jpg', scaling: '4,3' }], addressType: 'offline', privacy: 'public', formState: '0', formItem: '[]',
  enableCheck: '0', ticketTypeList: [],
}

test('an app left open overnight knows the new day, and leaves people where they were', async ({ page, context, server }) => {
  const phone = '13800000009'
  const start = Date.now()
  const tomorrow = new Date(start + DAY).toLocaleDateString('sv', { timeZone: 'Asia/Shanghai' })
  const ask = await server.as(phone)
  await ask('/api/v3/party/create', { ...party, startTime: `${tomorrow} 23:00:00`, endTime: `${tomorrow} 23:30:00` })
  await server.signIn(context, phone)
  await page.clock.install({ time: start })
  const turn = (visibilityState: string) =>
    page.evaluate((state) => {
      Object.defineProperties(document, { visibilityState: { value: state, configurable: true }, hidden: { value: state === 'hidden', configurable: true } })
      document.dispatchEvent(new Event('visibilitychange'))
    }, visibilityState)
  /** The phone sleeps: no timer runs. */
  const sleepUntil = async (now: number) => {
    await turn('hidden')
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
  await expect(cards).toHaveCount(20)
  await list.evaluate((element) => element.scrollTo(0, 1000))
  const read = cards.nth(8)
  const title = (await read.textContent())!
  const { y } = (await read.boundingBox())!

  await page.evaluate(() => window.velmora.go.navigateTo('/pages/user/schedule/plan/index'))
  const entry = page.getByRole('button', { name: '清晨划船' })
  await expect(page.getByText('(今天)').first()).toBeVisible()
  const answered = page.waitForResponse('**/schedule/list-today')
  await page.getByRole('button', { name: '今日活动' }).click()
  await answered
  await expect(entry).toBeHidden()

  await sleepUntil(start + DAY)
  await expect(entry).toBeVisible()
  await page.goBack()
  await expect(entry).toBeVisible()
  const [, month, date] = tomorrow.split('-').map(Number)
  await expect(page.getByRole('region', { name: '日历' }).getByRole('button', { pressed: true })).toHaveAccessibleName(new RegExp(`^${month}月${date}日`))
  await page.goBack()
  await expect(async () => expect((await list.getByText(title).boundingBox())!.y).toBeCloseTo(y, 0)).toPass()
})
