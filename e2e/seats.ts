import type { BrowserContext, Page } from '@playwright/test'
import { expect, keep, type LocalServer } from './fixtures'

/** A person of a starting state, with an open session. */
export interface Person {
  userId: string
  token: string
}

/** What the starting states around signing up tell. */
export interface Scene {
  partyId: string
  sessionId: string
  sessionIds: string[]
  host: Person
  guest: Person
  other: Person
  member: Person
  groupId: string
}

interface SignUp {
  sessionId: string
  state: number
  ticketNum: number
  amount: string
  form: { realName: string; formItem: string }
}

/** How a sign-up stands at the server. */
export const standing = { pending: 0, joined: 1, lapsed: -4, grouping: -10 }

export const be = (context: BrowserContext, person: Person) => keep(context, { agreement: true, ...person })

const person = (server: LocalServer, { userId }: Person) =>
  server.get<{ balance: string; signUps: SignUp[] }>(`/local/person/${userId}`)

/** By the server's own books: what is left in the wallet; of each sign-up its standing, tickets and price. */
export const held = async (server: LocalServer, who: Person) => {
  const { balance, signUps } = await person(server, who)
  return { balance, signUps: signUps.map(({ state, ticketNum, amount }) => [state, ticketNum, amount]) }
}

export const formsOf = async (server: LocalServer, who: Person) =>
  (await person(server, who)).signUps.map(({ form }) => form)

export const seatsTaken = async (server: LocalServer, { partyId }: Scene) => {
  const { sessions } = await server.get<{ sessions: { seatsTaken: number }[] }>(`/local/party/${partyId}`)
  return sessions.map((session) => session.seatsTaken)
}

export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last()

/** Some year ahead: the next half hour, which a picker stands at, may begin while the form is filled in. */
export const pickTimes = async (page: Page) => {
  for (const name of ['活动开始时间', '活动结束时间']) {
    await page.getByRole('button', { name }).click()
    const picker = page.getByRole('dialog')
    if (name === '活动开始时间') await picker.getByRole('listbox', { name: '年' }).getByRole('option').nth(2).click()
    await picker.getByRole('button', { name: '确定' }).click()
    await expect(picker).toHaveCount(0)
  }
}

/** Everybody's is 123456. */
export const typePassword = async (page: Page, price: string) => {
  const prompt = page.getByRole('dialog', { name: '请输入您的支付密码' })
  await expect(prompt).toContainText(`￥${price}`)
  await prompt.getByRole('textbox').fill('123456')
}

/** The server does what is asked of it, once, but its answer never arrives. */
export const loseAnswer = (page: Page, address: string) =>
  page.route(address, async (route) => {
    await route.fetch()
    await route.abort()
  }, { times: 1 })

/** Requests wait on their way until what this answers is called. */
export const holdBack = async (page: Page, address: string) => {
  let letGo = () => {}
  const free = new Promise<void>((resolve) => (letGo = resolve))
  await page.route(address, (route) => free.then(() => route.continue()))
  return letGo
}

export const closeSuccess = async (page: Page, words: string[]) => {
  const success = page.getByRole('dialog').filter({ hasText: '报名成功' })
  for (const text of words) await expect(success).toContainText(text)
  await success.getByRole('button', { name: '确认' }).click()
  await expect(success).toBeHidden()
}
