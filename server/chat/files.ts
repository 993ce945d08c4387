import { createHash } from 'node:crypto'
import multipart, { type MultipartFile } from '@fastify/multipart'
import type { Core } from '../core'
import { hasTooManyDots } from '../dots'
import { failWithStatus } from '../files'
import { text } from '../values'

export const filesPath = '/local/im/files'
const longestFile = 20 * 1024 * 1024

/** Its last piece can be read before it is known that more was to come. */
const readWhole = async (part: MultipartFile) => {
  const data = await part.toBuffer()
  if (part.file.truncated || hasTooManyDots(data)) throw Object.assign(new Error('too large'), { statusCode: 413 })
  return data
}

/** Where recordings and pictures of chats lie: two stores, in case the first refuses. */
export const openFiles = (core: Core, fileTokens: Map<string, string>) =>
  core.http.register(async (scope) => {
    const { db } = core
    scope.setErrorHandler(failWithStatus(core))
    if (!scope.hasContentTypeParser('multipart/form-data')) await scope.register(multipart)

    const keep = (hash: string, name: string, type: string, data: Buffer) => {
      db.run('insert or ignore into chatFile values (?, ?, ?, ?)', hash, name, type, data)
      return { hash, name }
    }

    scope.post(filesPath, async (request, reply) => {
      let token = ''
      for await (const part of request.parts({ limits: { fileSize: longestFile } })) {
        if (part.type === 'field') {
          if (part.fieldname === 'token') token = text(part.value)
        } else if (!fileTokens.delete(token)) {
          return reply.status(401).send({ error: 'bad token' })
        } else {
          const data = await readWhole(part)
          return keep(createHash('sha256').update(data).digest('hex'), part.filename || 'file', part.mimetype, data)
        }
      }
      return reply.status(400).send({ error: 'no file' })
    })

    scope.post<{ Params: { hash: string; name: string } }>(`${filesPath}/:hash/:name`, async (request, reply) => {
      // Each token is for its own address, so that nobody takes the one at which another's file will lie.
      const token = text(request.headers.authorization)
      if (fileTokens.get(token) !== request.params.hash) return reply.status(401).send({ error: 'bad token' })
      fileTokens.delete(token)
      const file = await request.file({ limits: { fileSize: longestFile } })
      if (!file) return reply.status(400).send({ error: 'no file' })
      return keep(request.params.hash, request.params.name, file.mimetype, await readWhole(file))
    })

    scope.get<{ Params: { hash: string; name: string } }>(`${filesPath}/:hash/:name`, async ({ params }, reply) => {
      const file = db.one<{ type: string; data: Buffer }>('select type, data from chatFile where hash = ?', params.hash)
      if (!file) return reply.status(404).send()
      // Anything but media is only ever saved, never shown as a page of this address.
      const isMedia = /^(image\/(?!svg)|audio\/|video\/)/.test(file.type)
      reply.header('x-content-type-options', 'nosniff')
      if (!isMedia) reply.header('content-disposition', 'attachment')
      return reply.type(isMedia ? file.type : 'application/octet-stream').send(file.data)
    })
  })
