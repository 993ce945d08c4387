import { onTestFinished } from 'vitest'
import { createServer } from './app'
import type { Core } from './core'
import { settings } from './settings'
import { signature } from './signature'

interface Answer {
  code: number
  msg: string
  // Tests say what they expect of it.
  data: never
}

/** A server of its own for one test, in a named state. */
export const serve = (state = 'world') => {
  const printed: string[] = []
  const core = createServer({ print: (line) => printed.push(line) })
  onTestFinished(() => core.http.close())
  core.transaction(() => core.enter(state))
  return { core, printed }
}

/** Calls endpoints as the app does: signed, with the person's token, and from where the phone says it is. */
export const as = (core: Core, userId = '', [latitude, longitude]: [number, number] | [] = [], device = '') => {
  const token = userId && core.signIn(userId)
  const call = async (method: 'GET' | 'POST', path: string, payload?: string): Promise<Answer> => {
    const headers = {
      'content-type': 'application/json',
      'channel-id': settings.channelId,
      'sign': signature(method, path, payload ?? ''),
      token,
      'terminal-imei': device,
      ...(latitude && { 'terminal-latitude': String(latitude), 'terminal-longitude': String(longitude) }),
    }
    const url = path.startsWith('/local/') ? path : encodeURI(path)
    return (await core.http.inject({ method, url, payload, headers })).json()
  }
  return {
    get: (path: string) => call('GET', path),
    post: (path: string, body: object = {}) => call('POST', path, JSON.stringify(body)),
  }
}
