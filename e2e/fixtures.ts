import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { createInterface } from 'node:readline'
import { test as base, type APIRequestContext, type BrowserContext, type Page } from '@playwright/test'
import { settings } from '../server/settings'
import { signature } from '../server/signature'

export { expect } from '@playwright/test'

/** What a test asks of the local server besides the app's own requests. */
export class LocalServer {
  constructor(
    readonly url: string,
    private readonly request: APIRequestContext,
  ) {}

  private async answer<T>(response: Promise<{ json(): Promise<unknown> }>): Promise<T> {
    const { code, msg, data } = (await (await response).json()) as { code: number; msg: string; data: T }
    if (code !== 200) throw new Error(`the local server refused: ${msg}`)
    return data
  }

  get<T>(path: string) {
    return this.answer<T>(this.request.get(this.url + path))
  }

  post<T = unknown>(path: string, data: object = {}) {
    return this.answer<T>(this.request.post(this.url + path, { data }))
  }

  /** Puts the data into a named starting state, as it is now or at another time. */
  enter<T = unknown>(name: string, now?: number) {
    return this.post<T>('/local/state', { name, now })
  }

  /** Posts to the app's own endpoints as somebody who needs no browser for it. */
  async as(phone: string) {
    const { token } = await this.post<{ token: string }>('/local/sign-in', { phone })
    return <Answer = unknown>(path: string, body: object = {}) => {
      const data = JSON.stringify(body)
      const headers = { 'content-type': 'application/json', 'channel-id': settings.channelId, 'sign': signature('POST', path, data), token }
      return this.answer<Answer>(this.request.post(this.url + path, { headers, data }))
    }
  }

  /** Makes pages of this browser start signed in, with consent given. */
  async signIn(context: BrowserContext, phone: string) {
    const session = await this.post<{ userId: string; token: string; userInfo: object; rongToken: object }>('/local/sign-in', { phone })
    await keep(context, { agreement: true, ...session })
    return session
  }
}

let kept = 0

/** Fills the app's storage before its first page loads; later loads find what the app made of it. */
export const keep = (context: BrowserContext, values: Record<string, unknown>) =>
  context.addInitScript(
    ({ given, mark }) => {
      if (localStorage.getItem(mark)) return
      localStorage.setItem(mark, 'done')
      for (const [key, value] of Object.entries(given)) localStorage.setItem(`velmora:${key}`, JSON.stringify(value))
    },
    { given: values, mark: `prepared-${++kept}` },
  )

/** Of a text message: the page tells of it as a phone would, once it has been sent. */
export const codeOn = async (page: Page) => (await page.locator('.sms b').last().textContent()) ?? ''

/** A whole gesture: a busy browser can hold a single turn of the wheel back until the next, and then takes both. */
export const swipe = async (page: Page, way: { x: number; y: number; xDistance?: number; yDistance?: number }) => {
  const browser = await page.context().newCDPSession(page)
  await browser.send('Input.synthesizeScrollGesture', { ...way, gestureSourceType: 'mouse' })
}

/** On the login page, with the code that the message brings. */
export const signIn = async (page: Page, phone: string) => {
  await page.getByLabel('手机号登录').click()
  await page.getByPlaceholder('请输入手机号码').fill(phone)
  await page.getByText('登录即表明同意').click()
  await page.getByText('下一步').click()
  await page.getByLabel('验证码', { exact: true }).pressSequentially(await codeOn(page))
}

interface Fixtures {
  /** Pages start with consent given; false for what is about asking for it. */
  agreed: boolean
  /** A server of the test's own worker, in the demo world's state when the test begins. */
  server: LocalServer
  /** Everybody leaves when the test ends: who stayed would go on asking the next one's server. */
  leaving: void
}

export const test = base.extend<Fixtures, { address: string }>({
  address: [
    async ({}, use) => {
      const server = spawn('npx', ['tsx', 'server/main.ts', '--memory', '--port', '0'], { detached: true })
      const lines = createInterface({ input: server.stdout })
      const address = await new Promise<string>((resolve, reject) => {
        let errors = ''
        server.stderr.on('data', (text) => (errors += String(text)))
        server.once('exit', () => reject(new Error(`the local server stopped: ${errors}`)))
        lines.on('line', (line) => {
          const found = /http:\/\/[\d.:]+/.exec(line)
          if (found) resolve(found[0])
        })
      })
      await use(address)
      process.kill(-server.pid!)
      await once(server, 'exit')
    },
    { scope: 'worker', timeout: 60_000 },
  ],
  agreed: [true, { option: true }],
  context: async ({ context, agreed }, use) => {
    if (agreed) await keep(context, { agreement: true })
    await use(context)
  },
  leaving: [
    async ({ browser }, use) => {
      await use()
      await Promise.all(browser.contexts().map((context) => context.close()))
    },
    { auto: true },
  ],
  baseURL: ({ address }, use) => use(address),
  server: async ({ address, request }, use) => {
    const server = new LocalServer(address, request)
    await server.enter('world')
    await use(server)
  },
})
