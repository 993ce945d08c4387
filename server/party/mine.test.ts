/*
 * Checks the lists of one's own parties over HTTP, against prepared scenes entered by name and
 * against the demo world. The scenes are built inside a transaction, and some are then altered by
 * direct SQL to reach a state quickly. The expectations cover the folding of sessions into party
 * rows, the state filters and what differs between the host's row and a guest's.
 */
import { expect, it } from 'vitest'
import type { MyPartyInfo } from '@contracts/party'
import type { PageResult } from '@contracts/common'
import type { Core } from '../core'
import { as, serve } from '../testing'

interface Found {
  partyId: string
  sessionIds: string[]
  host: { userId: string }
  guest: { userId: string }
}

/**
 * The page is large enough to hold the rows a scene makes; fields in query come last and so
 * override the paging.
 */
const list = async (core: Core, userId: string, query = {}, path = 'list') =>
  (await as(core, userId).post(`/api/user/party/${path}`, { pageNum: 1, pageSize: 50, ...query })).data as PageResult<MyPartyInfo>

it('folds the sessions of a party into one row, which each filter finds by any of them', async () => {
  const { core } = serve('empty')
  const { host, guest, partyId, sessionIds } = core.transaction(() => core.enter('multi-session')) as Found
  // Four sessions give a single row; the empty rest proves that none of them is listed beside it.
  const [row, ...others] = (await list(core, host.userId)).list
  expect(others).toEqual([])
  expect(row).toMatchObject({ role: 'master', joinId: partyId, totalJoinRecord: 4, sessionState: '', joinState: '1' })
  // The guest has signed up for one of the four sessions, so the same party counts 1 for them and
  // 4 for the host.
  expect((await list(core, guest.userId, { state: 0, multiSession: 1 })).list).toMatchObject([{ role: 'member', totalJoinRecord: 1 }])
  expect((await list(core, guest.userId, { state: 2 })).total).toBe(0)

  const sessions = await list(core, host.userId, { partyId, sort: 'desc' }, 'list-single-multi')
  // The ids come in order of start, so sorting downwards must give exactly their reverse.
  expect(sessions.list.map(({ sessionId }) => sessionId)).toEqual(sessionIds.toReversed())
  expect((await list(core, guest.userId, { partyId }, 'list-single-multi')).list)
    .toMatchObject([{ sessionId: sessionIds[3], joinState: '1', sessionState: '2', price: '0' }])
})

it('tells a host how a session will be once they end it, and whom a private one is for', async () => {
  const { core } = serve('empty')
  const { host, guest, sessionId } = core.transaction(() => core.enter('already-joined')) as Found & { sessionId: string }
  core.db.run("update party set privacy = 'private'")
  // A start one second ago makes the session run, as its end still lies ahead.
  core.db.run('update partySession set startTime = ?', core.now() - 1000)
  const row = async (userId: string) => (await list(core, userId)).list[0]
  const running = await row(host.userId)
  expect(running).toMatchObject({ sessionState: '3', commentState: '0', commentAllMember: '0', joinPrivacy: 'private' })
  await as(core, host.userId).post('/api/session/confirm', { id: sessionId })
  // The end time is set aside because ending a session early may move it; every other field is
  // compared.
  const { endTime: _, ...ended } = await row(host.userId)
  // Laying the later row over the earlier one shows that only the state and its text have changed.
  // The marks for rating were already there while the session ran.
  expect({ ...running, ...ended }).toEqual({ ...running, sessionState: '1', sessionStateDesc: '完成' })
  // The same private party appears as public to the guest, whose row keeps the choice made at
  // sign-up.
  expect(await row(guest.userId)).toMatchObject({ joinPrivacy: 'public', commentState: '0' })
})

it('knows in the demo world every filter of whoever hosts there', async () => {
  const { core } = serve()
  const hosts = core.db.all<{ userId: string }>('select distinct userId from party')
  const counts = await Promise.all(hosts.map(async ({ userId }) =>
    Promise.all([0, 1, 2, 3, 4].map(async (state) => (await list(core, userId, { state })).total))))
  // It is enough that for each filter some host has a row; no single host needs to fill all five.
  expect([0, 1, 2, 3, 4].every((state) => counts.some((found) => found[state]))).toBe(true)
})
