/*
 * Loads saved SQL dumps of older databases into a fresh folder, starts the current server on them
 * and reads the data back through its endpoints. Each test opens its own dump, fixes the clock and
 * then acts as people found by nickname. The expected values describe rows in the dumps, so
 * changing a dump means changing them too.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Sqlite from 'better-sqlite3'
import { expect, it, onTestFinished } from 'vitest'
import { createServer } from '../app'
import { as } from '../testing'

// Each file holds all tables of a version as people used it, with some of their rows.

const open = (name: string, at: string) => {
  const folder = mkdtempSync(join(tmpdir(), 'velmora-'))
  // Vitest runs these hooks in reverse order, so the server registered below closes before its
  // folder is removed.
  onTestFinished(() => rmSync(folder, { recursive: true }))
  // The dump must be complete and its connection closed before createServer opens the same folder,
  // since the server has to meet the old tables at its start.
  new Sqlite(join(folder, 'velmora.db')).exec(readFileSync(new URL(name, import.meta.url), 'utf8')).close()
  const core = createServer({ folder })
  onTestFinished(() => core.http.close())
  // Set to a fixed moment, so that what counts as upcoming or due does not depend on the day the
  // test runs.
  core.setClock(Date.parse(at))
  const idOf = (nickname: string) => core.db.one<{ userId: string }>('select userId from user where nickname = ?', nickname)!.userId
  const person = (nickname: string) => {
    const { get, post } = as(core, idOf(nickname))
    return {
      get: async (path: string) => (await get(path)).data as unknown,
      // `get` and `list` unwrap the answer, while `post` leaves the envelope whole for tests that
      // check its code.
      list: async (path: string, body: object = {}) => ((await post(path, body)).data as { list: unknown[] }).list,
      post,
    }
  }
  return { core, idOf, person }
}

it('keeps own parties, communities, money, drafts and tags, and what promoters were promised', async () => {
  const { core, idOf, person } = open('before-rebates.sql', '2026-12-26T12:00:00+08:00')
  const host = person('安安主办')
  expect(await host.get('/api/asset/info')).toEqual({ cashMoney: '1013.00', cashFreeze: '29.00' })
  expect(await host.list('/api/asset/withdraw-list')).toMatchObject([{ amount: '15.00', state: '0' }])
  expect(await host.get('/api/pay-password/check-pay-password/654321')).toMatchObject({ success: true })
  expect(await host.list('/api/user/drafts/list')).toMatchObject([{ name: '随手约' }, { name: '没写完的局' }])
  const tags = await host.get('/api/user/custom-tag/list') as { id: string; name: string }[]
  expect(tags.map(({ name }) => name)).toEqual(['标签4', '标签5', '标签6', '标签7', '标签8', '标签9'])
  // Deleting by the listed id shows that an old tag can still be changed, not just read.
  expect(await host.post('/api/user/custom-tag/delete', { id: tags[0]!.id })).toMatchObject({ code: 200 })
  expect(await host.list('/api/user/community/list')).toMatchObject([{ name: '热汤俱乐部', memberNum: 3, partyNum: 1 }])
  expect(await host.list('/api/user/party/list')).toMatchObject([{ subject: '下周的火锅', joinPlayer: 1 }])
  expect(await person('小西').list('/api/user/buy-ticket/list', { state: '0' })).toMatchObject([{ subject: '下周的火锅', price: '100.00' }])

  // The promoter named by the host has brought a guest who paid 100.
  const before = await person('波波').get('/api/asset/info')
  // Nothing but the clock changes between the two readings: the balance goes from 0.00 to 20.00, a
  // fifth of the 100 paid. The first reading has to be awaited before this line.
  core.setClock(Date.parse('2027-01-10'))
  expect([before, await person('波波').get('/api/asset/info')]).toMatchObject([{ cashMoney: '0.00' }, { cashMoney: '20.00' }])
  expect(core.db.all('select content from chatMessage join chatCopy using (messageUId) where targetId = ? order by id', idOf('波波'))).toHaveLength(3)
})

it('lets a host decide about whoever had asked before there were applications', async () => {
  const { person } = open('before-publishing.sql', '2026-12-26T12:00:00+08:00')
  const [host, guest] = [person('山野阿澈'), person('小西')]
  // The dump has no applications of its own, so this entry must have been worked out from older
  // rows; its recordId has to work for the approval below.
  const [application] = await host.list('/api/party/check/list-user') as { recordId: string }[]
  expect(application).toMatchObject({ nickname: '小西', state: '0' })
  expect(await host.post('/api/party/check/ok', { id: application!.recordId })).toMatchObject({ code: 200 })
  const tickets = await guest.list('/api/user/buy-ticket/list', { state: '0' }) as { subject: string; sessionId: string }[]
  // Compares the order as well, and the next call relies on it by taking the session of the first
  // ticket.
  expect(tickets.map(({ subject }) => subject)).toEqual(['苏打绿洲「晚安之前」不插电专场', '莫干山竹海露营,两天一夜不看手机'])
  expect(await guest.get(`/api/v3/session/list-ticket-type/${tickets[0]!.sessionId}`)).toHaveLength(3)
  expect(await guest.list('/api/user/community/list')).toMatchObject([{ name: '城市徒步俱乐部', describeHtml: expect.stringContaining('山路') }])
  // Only the platform makes these.
  expect(await guest.list('/api/info/notice-list')).toHaveLength(5)
  expect(await guest.get('/api/home-page/site/list-station/1')).toHaveLength(9)
})
