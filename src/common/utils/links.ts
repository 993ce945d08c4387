import { env } from '@/common/config'
import { storage } from '@/platform/storage'
import { decode } from '@/runtime'
import { table } from '@/runtime/table'
import type { Text } from './text'

const writeArray = table<(key: string, items: unknown[]) => string[]>({
  indices: (key, items) => items.map((item, index) => `${key}[${index}]=${item}`),
  brackets: (key, items) => items.map((item) => `${key}[]=${item}`),
  repeat: (key, items) => items.map((item) => `${key}=${item}`),
  comma: (key, items) => [`${key}=${items.join(',')}`],
})

/** The query of a record. Values are written as they are: whoever passes structured data encodes it. */
export const queryParams = (params: object = {}, prefix = true, arrayMode = 'brackets') => {
  const write = writeArray[arrayMode] ?? writeArray.brackets!
  const pairs = Object.entries(params)
    .filter(([, value]) => value !== '' && value !== undefined && value !== null)
    .flatMap(([key, value]) => (Array.isArray(value) ? write(key, value) : `${key}=${value}`))
  return pairs.length ? `${prefix ? '?' : ''}${pairs.join('&')}` : ''
}

export const getUrlKey = (name: string, url: string) => {
  const key = name.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')
  const value = new RegExp(`[?&|]${key}=([^&#;]*)`).exec(url)?.[1]
  return value ? decode(value.replaceAll('+', ' ')) : null
}

/** The query of an address as JSON text. */
export const urlToJSON = (url: string) => {
  const mark = url.indexOf('?')
  if (mark < 0) return '{}'
  const pairs = url.slice(mark + 1).split('&').map((item) => {
    const [key, value = ''] = item.split('=')
    return [key, value]
  })
  return JSON.stringify(Object.fromEntries(pairs))
}

export const isWebSiteUrl = (text: Text) =>
  Boolean(text?.startsWith('http') && /https?:\/\/[\w-]+\.[\w-]/.test(text))

/** "https://m.shop.com/a" belongs to "shop.com". */
export const getDomain = (link: string) => {
  const start = link.indexOf('//')
  if (start < 0) return link
  const host = link.slice(start + 2).split(/[/?#]/)[0]!
  return host.split('.').slice(-2).join('.')
}

/** Browser build: fetches a WeChat code by way of WeChat's own page, unless the visitor is known already. */
export const getCode = (state: string) => {
  if (storage.get('openid')) return false
  const query = queryParams({
    appid: env.wechatAppId,
    redirect_uri: encodeURIComponent(`${env.webRoot || location.origin}/pages/login/getCode`),
    response_type: 'code',
    scope: 'snsapi_userinfo',
    state: encodeURIComponent(state),
  })
  location.href = `${env.wechatAuthorizeUrl}${query}#wechat_redirect`
}
