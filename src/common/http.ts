import { md5 } from 'js-md5'
import { bus, hideLoading, navigateTo, showLoading, showToast } from '@/runtime'
import { connect, type RequestOptions } from '@/api/calls'
import { askedAhead } from './ahead'
import { hearTime } from './clock'
import { env } from './config'
import { unreachable } from './faults'
import { requestKey } from './keys'
import { forgetPerson, storedToken, system } from './session'
import { isSomebodyElse, leaveToOther } from './windows'

interface Envelope {
  code?: number
  msg?: string
  data?: unknown
}

/** What a refused or unusable answer rejects with: the HTTP answer, its body in `data`. */
export interface Refusal {
  statusCode: number
  data: Envelope
}

/** What a request that found no proper answer rejects with. */
export interface TransportFailure {
  statusCode?: number
  errMsg: string
}

export const isRefusal = (error: unknown): error is Refusal =>
  typeof error === 'object' && error !== null && 'data' in error && 'statusCode' in error

/** Whether it was refused only because nobody is signed in. */
export const needsLogin = (error: unknown) => isRefusal(error) && error.data.code === 401

/** Whether another try can't help: it is gone, or for others only. */
export const isFinal = (error: unknown): error is Refusal => isRefusal(error) && [403, 404].includes(error.data.code ?? 0)

const statusTexts: Record<number, string> = {
  400: '请求错误',
  403: '拒绝访问',
  404: '请求地址出错',
  408: '请求超时',
  500: '服务器内部错误',
  501: '服务未实现',
  502: '网关错误',
  503: '服务不可用',
  504: '网关超时',
  505: 'HTTP版本不受支持',
}

/** The backend signs the same text: channel, verb, path, body and the secret, with nothing between them. */
export const sign = (method: 'GET' | 'POST', path: string, body: string) =>
  md5(env['CHANNEL-ID'] + method + path + body + env['Secret-Key'])

const headers = (method: 'GET' | 'POST', path: string, body: string, token: string): Record<string, string> => ({
  'content-type': 'application/json',
  'CHANNEL-ID': env['CHANNEL-ID'],
  SIGN: sign(method, path, body),
  TOKEN: token,
  TERMINAL: system.TERMINAL,
  'TERMINAL-IMEI': system['TERMINAL-IMEI'],
  'TERMINAL-LATITUDE': String(system['TERMINAL-LATITUDE']),
  'TERMINAL-LONGITUDE': String(system['TERMINAL-LONGITUDE']),
  'TERMINAL-VERSION': system['TERMINAL-VERSION'],
  'APP-VERSION': system['APP-VERSION'],
})

const fail = (method: string, path: string, failure: TransportFailure, silent?: boolean): never => {
  // The last part of a path can be a password or a person; the log gets the family only.
  console.warn(method, safePath(path), failure.statusCode ?? 'no answer')
  bus.emit('global_netWork_Info', { state: false })
  if (!silent) {
    setTimeout(hideLoading, 500)
    void showToast(statusTexts[failure.statusCode ?? 0] ?? unreachable)
  }
  throw failure
}

/** Cuts off the path's values: ids and whatever a person typed follow its fixed words. */
const safePath = (path: string) => {
  const words = path.split('?')[0]!.split('/').slice(1)
  const end = words.findIndex((word, index) => index > 0 && (/\d{2}|%|,/.test(word) || words[index - 1] === 'check-pay-password'))
  return `/${(end < 0 ? words : words.slice(0, end)).join('/')}`
}

const endSession = (token: string) => {
  // A late answer must not end the session that came after its own.
  if (token !== storedToken() || isSomebodyElse()) return
  forgetPerson()
  bus.emit('setTabBarBadgeInfo')
  hideLoading()
  navigateTo('/pages/login/index')
}

const isEnvelope = (answer: unknown): answer is Envelope =>
  typeof answer === 'object' && answer !== null && !Array.isArray(answer)

const request = async <T>(method: 'GET' | 'POST', path: string, data?: object, options: RequestOptions = {}) => {
  if (isSomebodyElse()) return leaveToOther()
  bus.emit('global_netWork_Info', { state: true })
  // One text is signed and sent, so the two can't differ.
  const body = method === 'POST' ? JSON.stringify(data ?? {}) : ''
  const { loading, silent, token = storedToken() } = options.custom ?? {}
  if (loading) showLoading()

  let statusCode: number
  let answer: unknown
  try {
    const url = env.url + path
    const init = {
      method,
      headers: headers(method, path, body, token),
      body: method === 'POST' ? body : undefined,
      // Whoever comes back from another address would get what was read before, with the time of then.
      cache: 'no-store' as const,
    }
    const response = await (askedAhead({ url, init }) ?? hearTime(fetch(url, { ...init, signal: AbortSignal.timeout(options.timeout ?? 100_000) })))
    statusCode = response.status
    answer = await response.json().catch((error) => {
      // An answer that breaks off is a lost connection, one that is no JSON the server's fault.
      if (!(error instanceof SyntaxError)) throw error
    })
  } catch (error) {
    return fail(method, path, { errMsg: error instanceof Error ? error.message : String(error) }, silent)
  }
  if (statusCode !== 200) return fail(method, path, { statusCode, errMsg: `status ${statusCode}` }, silent)

  const envelope = isEnvelope(answer) ? answer : { msg: '服务器返回异常,请稍后重试' }
  // A backend may leave out what is null; pages take undefined for an answer still to come.
  if (envelope.code === 200) return (envelope.data ?? null) as T
  const refusal: Refusal = { statusCode, data: envelope }
  if (envelope.code === 401) {
    endSession(token)
    throw refusal
  }
  console.warn(method, safePath(path), envelope.code ?? 'no code')
  if (!silent) {
    hideLoading()
    void showToast(envelope.msg || '服务器返回异常,请稍后重试')
  }
  throw refusal
}

/** The one client of the backend. It shows every failure itself; callers only free what they hold. */
export const http = {
  get: <T>(path: string, options?: RequestOptions) => request<T>('GET', path, undefined, options),
  post: <T>(path: string, body?: object, options?: RequestOptions) => request<T>('POST', path, body, options),
  async make<T>(path: string, body: object) {
    const { key, failed } = requestKey(`${path} ${JSON.stringify(body)}`)
    try {
      return await request<T>('POST', path, { requestKey: key, ...body })
    } catch (error) {
      failed()
      throw error
    }
  },
}

connect(http, env)
