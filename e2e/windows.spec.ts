/*
 * Plays through what happens when two windows of one browser share a sign-in, and when that
 * sign-in is lost. The windows are pages of one context, so they share localStorage, and a change
 * of person in one concerns the other. An event, an answer or the session itself is held back to
 * fix which side acts first. After that the tests check in whose name a sign-up stands and on
 * which page a window ends up.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from './fixtures'
import { button, closeSuccess, held, type Scene } from './seats'

const guest = '13900000002'
const host = '13900000001'

/**
 * Gives undefined when no user is stored, as the fallback is an empty object. Pages of the same
 * context and origin share the storage, so it doesn't matter which of them is asked.
 */
const storedUser = (page: Page) =>
  page.evaluate(() => (JSON.parse(localStorage.getItem('velmora:userInfo') ?? '{}') as { userId?: string }).userId)

test('of two people in two windows neither pays for the other', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('join-free')
  await server.signIn(context, guest)
  // This window hears of nothing, so that its tap comes first.
  await page.addInitScript(() => addEventListener('storage', (event) => event.stopImmediatePropagation()))
  // The last thing that this window asks by itself: later it would find out before the tap.
  const settled = page.waitForResponse('**/api/configure/check-version')
  await page.goto(`/pages/party/index?partyId=${found.partyId}`)
  // `settled` was created before the navigation; had the waiting begun only now, a quick answer
  // could have been missed.
  await settled
  await expect(button(page, '立即报名')).toBeVisible()

  const second = await context.newPage()
  await second.goto('/pages/user/wallet/recharge/index')
  await second.getByRole('textbox').fill('88')
  await second.evaluate(() => void window.velmora.go.navigateTo('/pages/login/index'))
  await signIn(second, host)
  // What the one had typed isn't the other's.
  await expect(second).toHaveURL(/recharge/)
  await expect(second.getByRole('textbox')).toHaveValue('')

  // The window still shows the guest's page while the storage already holds the host. The tap must
  // sign up neither of them and leads to the home page instead.
  await button(page, '立即报名').click()
  await expect(page).toHaveURL(/pages\/index\/index/)
  await expect(page.locator('.tab[aria-current=page]')).toHaveText('Velmora')
  expect(await storedUser(page)).toBe(found.host.userId)
  for (const who of [found.guest, found.host]) expect((await held(server, who)).signUps).toEqual([])

  // From outside the app, which would start again in this window, too: a browser that is closed right then can hang.
  await page.goto('/static/logo.png')
  // A storage event reaches the other documents of an origin, not the one that made the change. So
  // `second` hears of the removal and goes to the home page.
  await page.evaluate(() => ['token', 'userInfo'].forEach((key) => localStorage.removeItem(`velmora:${key}`)))
  await expect(second).toHaveURL(/pages\/index\/index/)
})

test('a slow sign-in changes no other window before it is complete', async ({ page, context, server }) => {
  const found = await server.enter<Scene>('join-free')
  await server.signIn(context, guest)
  const second = await context.newPage()
  let answer = () => {}
  // `asked` resolves when the request arrives, and only then does `answer` get the function that
  // lets it go on. Calling `answer` before `asked` is done would have no effect.
  const asked = new Promise<void>((resolve) =>
    void second.route('**/api/user/base-info', async (route) => {
      resolve()
      await new Promise<void>((later) => (answer = later))
      await route.continue()
    }))
  await second.goto('/pages/login/index')
  await signIn(second, host)
  await asked

  // The host's sign-in hangs halfway at this point, so this window must still act, and sign up, as
  // the guest.
  await page.goto(`/pages/party/index?partyId=${found.partyId}`)
  await button(page, '立即报名').click()
  await closeSuccess(page, ['获得1张票券'])
  expect((await held(server, found.guest)).signUps).toHaveLength(1)
  expect((await held(server, found.host)).signUps).toEqual([])
  answer()
  await expect(page).toHaveURL(/pages\/index\/index/)
  expect(await storedUser(page)).toBe(found.host.userId)
})

test('a lost session asks for one login, and the page below is read then', async ({ page, context, server }) => {
  await server.enter('join-paid')
  await server.signIn(context, guest)
  await page.goto('/pages/user/wallet/recharge/index')
  await page.getByRole('textbox').fill('88')
  let isLost = true
  // `isLost` is read at each request, so setting it to false ends the refusals without removing
  // the route. Requests for the configuration pass all the while.
  await context.route('**/api/**', (route) =>
    isLost && !route.request().url().includes('/configure/') ? route.fulfill({ json: { code: 401 } }) : route.fallback())
  await page.evaluate(() => void window.velmora.go.navigateTo('/pages/user/wallet/index'))
  await expect(page).toHaveURL(/login\/index/)
  // Has to come before the sign-in, whose own requests run through the same route.
  isLost = false
  await signIn(page, guest)
  await expect(page).toHaveURL(/wallet\/index/)
  await expect(page.getByRole('article').getByText('200.00', { exact: true })).toBeVisible()
  // The recharge page lay beneath the wallet and the login all the time, so the amount typed there
  // is still in place.
  await page.getByLabel('返回').last().click()
  await expect(page.getByRole('textbox')).toHaveValue('88')
})
