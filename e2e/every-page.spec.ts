import { readFileSync } from 'node:fs'
import type { Page, Request } from '@playwright/test'
import { expect, keep, test } from './fixtures'

/** Something of every kind that a page's address may name. */
const query = new URLSearchParams({
  partyId: '3000000000000000001',
  sessionId: '4000000000000000001',
  groupId: '6000000000000000015',
  talkId: '6000000000000000015',
  userId: '1000000000000000005',
  communityId: '2000000000000000001',
  siteId: '7000000000000000001',
  dynamicId: '5000000000000000027',
}).toString()

const table = [...readFileSync('src/routes.ts', 'utf8').matchAll(/^ {2}'(\/[^']+)': \{(.*)\}/gm)]
  .map(([, route, options]) => ({ route: route!, isOpen: options!.includes('isOpen') }))
  // The tab in the middle opens a menu.
  .filter(({ route }) => route !== '/pages/publish/index')

/** Opens each page and waits until what it asks for has come; returns what went wrong. */
const visit = async (page: Page, routes: string[], look?: (route: string) => void) => {
  const faults: string[] = []
  let route = ''
  page.on('pageerror', ({ message, stack }) => faults.push(`${route}: ${stack ?? message}`))
  page.on('console', (message) => {
    if (/抛出全局异常|could not be loaded/.test(message.text())) faults.push(`${route}: ${message.text()}`)
  })
  const running = new Set<Request>()
  page.on('request', (request) => request.url().includes('/api/') && running.add(request))
  page.on('requestfinished', (request) => running.delete(request))
  page.on('requestfailed', (request) => running.delete(request))

  await page.goto('/pages/index/index')
  for (route of routes) {
    await page.evaluate(
      ([to, given]) => {
        document.querySelector('.page:not([inert])')?.setAttribute('data-left', '')
        window.velmora.go.reLaunch(to!, given)
      },
      [route, query],
    )
    // Some send the visitor elsewhere; whichever page that is, it comes.
    await page.locator('.page:not([inert], [data-left])[aria-busy=false]').first().waitFor({ state: 'attached' })
    await expect.poll(() => [...running].map((request) => request.url()), { intervals: [50] }).toEqual([])
    look?.(route)
    // Safari enlarges the page at smaller text, and leaves it so. The component kit's styles come in the middle.
    const fields = page.locator('input:not([type=checkbox], [type=file]), textarea, [contenteditable=true]')
    const sizes = await fields.evaluateAll((all) => all.map((field) => parseFloat(getComputedStyle(field).fontSize)))
    if (Math.min(...sizes) < 16) faults.push(`${route}: a field's text is smaller than 16 px`)
  }
  return faults
}

// Sixty pages in a row take longer than other journeys.
test.describe.configure({ timeout: 180_000 })

const PARTS = 4
for (let part = 0; part < PARTS; part++) {
  test(`every page opens without a fault, part ${part + 1}`, async ({ page, context, server }) => {
    await server.signIn(context, '13800000002')
    const routes = table.map(({ route }) => route).filter((_, index) => index % PARTS === part)
    expect(await visit(page, routes)).toEqual([])
  })
}

test('what a stranger may open asks nobody to sign in', async ({ page, context, server: _ }) => {
  await keep(context, { agreement: true })
  const asked: string[] = []
  const routes = table.filter(({ route, isOpen }) => isOpen && !route.includes('/login/')).map(({ route }) => route)
  const faults = await visit(page, routes, (route) => {
    if (page.url().includes('/pages/login/')) asked.push(route)
  })
  expect(faults).toEqual([])
  expect(asked).toEqual([])
})
