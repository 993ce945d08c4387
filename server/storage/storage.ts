/*
 * Takes files through signed forms, keeps them on disk and serves them again, whole or in part. An
 * upload passes the checks of key id, policy and name before a byte is written, then lands under a
 * temporary name, where its size and picture dimensions are checked. A row in the object table
 * decides which upload owns a key, and only then does the file get its final name. Reading starts
 * from that table too, so a file without a row is not served.
 */
import { uploadApi } from '@/api/uploadApi'
import { table } from '@/runtime/table'
import { createHash, createHmac, timingSafeEqual } from 'node:crypto'
import { createReadStream, createWriteStream, mkdirSync, mkdtempSync, renameSync } from 'node:fs'
import { open, rm, stat } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { extname, join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import multipart, { type Multipart } from '@fastify/multipart'
import { Sketch } from '../art/draw'
import type { Family } from '../core'
import type { Database } from '../database'
import { HEAD, hasTooManyDots } from '../dots'
import { failWithStatus } from '../files'
import { refuse } from '../refusal'
import { settings } from '../settings'
import { record, text } from '../values'

/**
 * Caps the form parser as well as any policy that allows more or names no limit.
 */
const LARGEST = 5 * 1024 ** 3

/** Other kinds are sent as plain data, so that no uploaded page ever runs here. */
const types = table<string>({
  '.png': 'image/png', '.jpg': 'image/jpeg', '.jpeg': 'image/jpeg', '.gif': 'image/gif', '.webp': 'image/webp',
  '.heic': 'image/heic', '.mp4': 'video/mp4', '.mov': 'video/quicktime',
  '.webm': 'video/webm', '.mp3': 'audio/mpeg', '.m4a': 'audio/mp4', '.wav': 'audio/wav', '.pdf': 'application/pdf',
})

/**
 * A field that is absent, sent more than once or sent as a file counts as empty, and so fails the
 * check that needs it.
 */
const field = (fields: Record<string, Multipart | Multipart[] | undefined>, name: string) => {
  const found = fields[name]
  return found && !Array.isArray(found) && found.type === 'field' ? String(found.value) : ''
}

/**
 * Looks at whole path segments: 'a/../b' is refused, 'a..b' is accepted.
 */
const isKey = (key: string) =>
  key.length > 0 && key.length <= 1000 && !/^\/|\\|\p{Cc}/u.test(key) && !key.split('/').some((part) => part === '..' || part === '.')

/** What a form may upload, or why it may not: the policy is signed by whoever holds the key's secret. */
const leave = (policy: string, signature: string, now: number) => {
  const expected = createHmac('sha1', settings.accessKeySecret).update(policy).digest()
  const given = Buffer.from(signature, 'base64')
  // The lengths are compared first because timingSafeEqual throws when they differ.
  if (given.length !== expected.length || !timingSafeEqual(given, expected)) return { fault: 'SignatureDoesNotMatch' }
  try {
    // Decoded only after the signature has matched; anything malformed ends in the catch.
    const { expiration, conditions } = record(JSON.parse(Buffer.from(policy, 'base64').toString()))
    // Written as a negation so that a date that cannot be parsed, which gives NaN, is refused as
    // well.
    if (!(Date.parse(text(expiration)) > now)) return { fault: 'AccessDenied' }
    const range = (conditions as unknown[][]).find(([name]) => name === 'content-length-range')
    // A range of 0 to 5 gives least 0 and most 5; without a range, anything up to LARGEST may
    // come.
    return { least: Number(range?.[1] ?? 0), most: Math.min(Number(range?.[2] ?? LARGEST), LARGEST) }
  } catch {
    return { fault: 'InvalidPolicyDocument' }
  }
}

/** Whether the address is that of a file that somebody has uploaded here. */
export const isUploaded = (db: Database, url: string) => {
  // What follows the storage path is the key; an address without that path has none and counts as
  // not uploaded.
  const [, key] = url.split(settings.storagePath)
  return !!key && !!db.one('select 1 from object where key = ?', key)
}

export const storage: Family = (core) => {
  const { http, api, db, now, options } = core
  db.schema('create table if not exists object (key text primary key, size integer, createTime integer)')
  // Without a given folder, files live in a temporary one that is removed when the server closes.
  const folder = options.folder ? join(options.folder, 'uploads') : mkdtempSync(join(tmpdir(), 'velmora-'))
  mkdirSync(folder, { recursive: true })
  if (!options.folder) http.addHook('onClose', () => rm(folder, { recursive: true, force: true }))

  /** Named by a digest: no key can lead out of the folder. */
  const fileOf = (key: string) => join(folder, createHash('sha256').update(key).digest('hex'))

  // Streams the file, so that a large one is never held in memory whole.
  const digestOf = async (file: string) => {
    const digest = createHash('sha256')
    await pipeline(createReadStream(file), digest)
    return digest.digest('hex')
  }

  const headOf = async (file: string) => {
    const handle = await open(file)
    try {
      const { buffer, bytesRead } = await handle.read(Buffer.alloc(HEAD))
      // A file shorter than HEAD would otherwise seem to end in zeros.
      return buffer.subarray(0, bytesRead)
    } finally {
      await handle.close()
    }
  }

  // Registered as a scope of its own, so that the error handler, the form parser and the headers
  // apply to these routes only.
  void http.register(async (scope) => {
    scope.setErrorHandler(failWithStatus(core))
    await scope.register(multipart, { limits: { fileSize: LARGEST, files: 1, fieldSize: 10_000 } })
    // Set at the start of a request, so that refusals carry the headers too.
    scope.addHook('onRequest', async (_request, reply) => {
      reply.header('access-control-allow-origin', '*').header('access-control-expose-headers', 'content-range')
    })

    scope.post(settings.storagePath, async (request, reply) => {
      const part = await request.file()
      if (!part) return reply.status(400).send({ code: 'MalformedPOSTRequest' })
      // Hides the imported refuse within this handler. The unread file has to be drained, or the
      // request could not finish.
      const refuse = (status: number, code: string) => {
        part.file.resume()
        return reply.status(status).send({ code })
      }
      const key = field(part.fields, 'key')
      if (field(part.fields, 'OSSAccessKeyId') !== settings.accessKeyId) return refuse(403, 'InvalidAccessKeyId')
      const allowed = leave(field(part.fields, 'policy'), field(part.fields, 'signature'), now())
      if ('fault' in allowed) return refuse(403, allowed.fault!)
      if (!isKey(key)) return refuse(400, 'InvalidObjectName')

      // The request's id keeps two uploads of one key from writing into the same file.
      const arriving = `${fileOf(key)}.${request.id}`
      // The insert succeeds for the first upload of a key only. The rename follows it without an
      // await, so no other request sees the row before the file is there. Whatever is left under
      // the temporary name goes at the end; after a rename there is nothing, which force allows.
      try {
        await pipeline(part.file, createWriteStream(arriving))
        const { size } = await stat(arriving)
        // A file over the parser's limit is cut off rather than refused there, so its size alone
        // would not tell.
        if (part.file.truncated || size > allowed.most) return refuse(400, 'EntityTooLarge')
        if (size < allowed.least) return refuse(400, 'EntityTooSmall')
        if (hasTooManyDots(await headOf(arriving))) return refuse(413, 'PictureTooLarge')
        // Whoever knows a file's address could put another in its place. Sent again for want of an answer, it is the same.
        if (db.run('insert or ignore into object values (?, ?, ?)', key, size, now())) renameSync(arriving, fileOf(key))
        else if ((await digestOf(arriving)) !== (await digestOf(fileOf(key)))) return refuse(409, 'FileAlreadyExists')
      } finally {
        await rm(arriving, { force: true })
      }
      return reply.status(field(part.fields, 'success_action_status') === '200' ? 200 : 204).send()
    })

    scope.get<{ Params: { '*': string } }>(`${settings.storagePath}*`, async (request, reply) => {
      const key = request.params['*']
      const object = db.one<{ size: number }>('select size from object where key = ?', key)
      if (!object) return reply.status(404).send({ code: 'NoSuchKey' })
      const { size } = object
      if ('x-oss-process' in (request.query as object)) {
        // No frame can be taken out of a video here; a dark one stands in for it.
        return reply.type('image/svg+xml').send(new Sketch(1).box(0, 0, 1200, 900, '#20242c').svg(800, 600))
      }
      reply
        .type(types[extname(key).toLowerCase()] ?? 'application/octet-stream')
        .header('accept-ranges', 'bytes')
        .header('cache-control', 'public, max-age=86400')
        .header('x-content-type-options', 'nosniff')
        .header('content-security-policy', "default-src 'none'; style-src 'unsafe-inline'; sandbox")

      const range = /^bytes=(\d*)-(\d*)$/.exec(request.headers.range ?? '')
      // A header in another form, such as several ranges at once, or one with neither end, gets
      // the whole file.
      if (!range || range[0] === 'bytes=-') return reply.header('content-length', size).send(createReadStream(fileOf(key)))
      // With 11 bytes, 'bytes=-3' starts at 8; asking for more than there is starts at 0.
      const start = range[1] ? Number(range[1]) : Math.max(size - Number(range[2]), 0)
      const end = range[1] && range[2] ? Math.min(Number(range[2]), size - 1) : size - 1
      // Also true of an empty file, whose end is -1.
      if (start > end) return reply.status(416).header('content-range', `bytes */${size}`).send()
      return reply
        .status(206)
        .header('content-range', `bytes ${start}-${end}/${size}`)
        .header('content-length', end - start + 1)
        .send(createReadStream(fileOf(key), { start, end }))
    })
  })

  api.on(uploadApi.setCheckImage, ({ body }) => {
    if (!isUploaded(db, text(body.url))) refuse('文件不存在,请重新上传')
  })
}
