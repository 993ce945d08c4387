/*
 * Checks that `ask` refuses an oversized request, counted in bytes: 700,000 characters of three
 * bytes make 2,100,000.
 */
import { expect, it } from 'vitest'
import { ChatError } from '@contracts/chat'
import { socket } from './socket'

it('refuses what would end the connection at each try', async () => {
  await expect(socket.ask('send', { text: '字'.repeat(700_000) })).rejects.toMatchObject({ code: ChatError.REFUSED })
})
