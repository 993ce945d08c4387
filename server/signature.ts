import { createHash, timingSafeEqual } from 'node:crypto'
import type { FastifyRequest } from 'fastify'
import { settings } from './settings'

const decoded = (path: string) => {
  try {
    return decodeURI(path)
  } catch {
    return path
  }
}

export const signature = (method: string, path: string, body: string) =>
  createHash('md5').update(settings.channelId + method + path + body + settings.secretKey).digest('hex')

/**
 * The app signs the path as its caller wrote it, while a browser escapes it on the way,
 * so both readings are compared.
 */
export const signatureFits = (request: FastifyRequest) => {
  if (request.headers['channel-id'] !== settings.channelId) return false
  const given = Buffer.from(String(request.headers.sign ?? ''))
  const raw = (request.body as { raw: string } | undefined)?.raw
  const body = request.method === 'POST' ? raw || '{}' : ''
  const path = request.raw.url ?? ''
  return [path, decoded(path)].some((reading) => {
    const expected = Buffer.from(signature(request.method, reading, body))
    return given.length === expected.length && timingSafeEqual(given, expected)
  })
}
