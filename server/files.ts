import type { FastifyError, FastifyReply, FastifyRequest } from 'fastify'
import type { Core } from './core'

/** What takes files answers with a status: an envelope that says "failed" would be taken for a file in its place. */
export const failWithStatus = ({ print }: Core) => (error: FastifyError, _request: FastifyRequest, reply: FastifyReply) => {
  const { statusCode = 500 } = error
  if (statusCode >= 500) print(`An upload failed: ${error.stack}`)
  return reply.status(statusCode).send({ code: error.code })
}
