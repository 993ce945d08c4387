/*
 * Tests what the server does around every request, whatever the route: signatures, the envelope of
 * answers, undoing refused work, timed work, large ids, the clock, and the reading of times and
 * money. Most tests register a small route or job of their own on a server from `serve` and talk
 * to it through `as`, which spares them the signing. Where the raw bytes matter, they inject the
 * request themselves.
 */
import { expect, it } from 'vitest'
import { getBy, post } from '@/api/calls'
import { readTime } from '@/common/utils/calendar'
import { createServer } from './app'
import type { Notice } from './core'
import { refuse } from './refusal'
import { settings } from './settings'
import { signature } from './signature'
import { as, serve } from './testing'
import { cents, moment, yuan } from './values'
import { people } from './user/people'

const [, ann] = people

it('takes only what is signed for exactly this request', async () => {
  const { core } = serve()
  // Sends the text untouched and returns both the HTTP status and the code in the envelope,
  // because a refusal still travels with status 200.
  const send = async (payload: string, sign: string, channel = settings.channelId) => {
    const headers = { 'content-type': 'application/json', 'channel-id': channel, sign }
    const answer = await core.http.inject({ method: 'POST', url: '/api/v2/index/region-id', payload, headers })
    return [answer.statusCode, answer.json().code]
  }
  const path = '/api/v2/index/region-id'
  // Signed as it is sent: spaces and the order of its keys count.
  const payload = '{ "b": 1, "address": "上海市/徐汇区" }'
  expect(await send(payload, signature('POST', path, payload))).toEqual([200, 200])
  // An empty body is signed as if it were '{}'.
  expect(await send('', signature('POST', path, '{}'))).toEqual([200, 200])
  // The same data written anew loses its spaces, so its signature no longer fits what is sent.
  expect(await send(payload, signature('POST', path, JSON.stringify(JSON.parse(payload))))).toEqual([200, 403])
  expect(await send(payload, signature('GET', path, payload))).toEqual([200, 403])
  expect(await send(payload, '')).toEqual([200, 403])
  // A proper signature doesn't help if the channel isn't the expected one.
  expect(await send(payload, signature('POST', path, payload), '2')).toEqual([200, 403])
  // A fixed value, so that a change to the way of signing shows up even if both sides of the other
  // checks change together.
  expect(signature('GET', '/api/user/base-info', '')).toBe('73ac5e14a651b09f0c6cd0d15374ad2f')
})

it('answers every trouble in the envelope, and shows nothing secret', async () => {
  const { core, printed } = serve()
  // A route that fails with an ordinary error, not with a refusal; its text must stay out of the
  // answer.
  core.api.on(getBy('/api/broken/'), { open: true }, () => {
    throw new Error('no such column')
  })
  const ask = as(core)
  expect(await ask.get('/api/user/base-info')).toMatchObject({ code: 401 })
  expect(await ask.get('/api/no/such/thing/123456')).toMatchObject({ code: 404, data: null })
  expect(await ask.get('/api/broken/123456')).toMatchObject({ code: 500, msg: '服务器内部错误' })
  // Broken JSON, sent without a signature. The complaint is about the body (400), and it too comes
  // in the envelope with status 200.
  const odd = await core.http.inject({
    method: 'POST', url: '/api/user/follow', payload: '{', headers: { 'content-type': 'application/json' },
  })
  expect([odd.statusCode, odd.json().code]).toEqual([200, 400])
  // The cause is for the log alone. The ids asked for above must not get into it, even from the
  // request that failed.
  expect(printed.join('\n')).toContain('no such column')
  expect(printed.join('\n')).not.toContain('123456')
})

it('undoes what a refused request did, notices included', async () => {
  const { core } = serve()
  const heard: Notice[] = []
  core.onNotice((notice) => heard.push(notice))
  // Writes and sends a notice first and refuses only afterwards, so there is something to undo;
  // `keep` asks for the work to stand in spite of the refusal.
  core.api.on(post<{ school: string; refuse: 1; keep: 1 }>('/api/try'), ({ db, body, userId }) => {
    db.run('update user set school = ? where userId = ?', String(body.school), userId)
    core.send({ kind: 'tried' })
    if (body.refuse) refuse('不行', { keep: !!body.keep })
  })
  const me = as(core, ann.userId)
  const school = async () => (await me.get('/api/user/base-info')).data['school']

  expect(await me.post('/api/try', { school: 'a', refuse: 1 })).toEqual({ code: 500, msg: '不行', data: null })
  // The school is still empty and nobody heard of the attempt, so notices have to wait until the
  // outcome is known.
  expect([await school(), heard.length]).toEqual(['', 0])
  expect(await me.post('/api/try', { school: 'b', refuse: 1, keep: 1 })).toMatchObject({ code: 500 })
  // The caller gets the same kind of refusal, yet both the row and the notice remain.
  expect([await school(), heard.length]).toEqual(['b', 1])
  expect(await me.post('/api/try', { school: 'c' })).toMatchObject({ code: 200 })
  expect([await school(), heard.length]).toEqual(['c', 2])
})

it('answers also where timed work fails, and goes on with the rest of it', async () => {
  const { core, printed } = serve()
  const done: string[] = []
  // The failing job is registered first, so that the second shows whether the rest still gets its
  // turn.
  core.onTime(() => void refuse('no room'))
  core.onTime(() => void done.push('rest'))
  expect(await as(core, ann.userId).get('/api/user/base-info')).toMatchObject({ code: 200 })
  // The failure is printed, the request is answered, and the second job has run exactly once.
  expect([printed.join().includes('no room'), done]).toEqual([true, ['rest']])
})

it('keeps large ids exact, whether they come as text or as numbers', async () => {
  const { core } = serve('empty')
  core.api.on(post<object, unknown>('/api/echo'), { open: true }, ({ body }) => body)
  core.api.on(getBy<string>('/api/echo/'), { open: true }, ({ params }) => params.id)
  // Written as text because the id is beyond 2^53: as a JavaScript number it would lose its last
  // digits before being sent.
  const payload = '{"id":1782600000000000001,"small":7,"price":12.5}'
  const headers = {
    'content-type': 'application/json', 'channel-id': settings.channelId, 'sign': signature('POST', '/api/echo', payload),
  }
  const answer = await core.http.inject({ method: 'POST', url: '/api/echo', payload, headers })
  // Only the large number turns into text; small ones and fractions stay numbers.
  expect(answer.json().data).toEqual({ id: '1782600000000000001', small: 7, price: 12.5 })

  // Paths are signed as the caller wrote them, and may lack their id.
  expect(await as(core).get('/api/echo/甲 乙')).toMatchObject({ data: '甲 乙' })
  // A missing id arrives as empty text, so handlers get a string either way.
  expect(await as(core).get('/api/echo/')).toMatchObject({ data: '' })

  // Made in one go, so many fall into the same millisecond and the clock alone couldn't keep them
  // apart.
  const ids = Array.from({ length: 2000 }, core.id)
  expect(new Set(ids).size).toBe(2000)
  // Each id must change when passed through a number, so that any code which does that by mistake
  // fails visibly.
  expect(ids.every((id) => id.length === 19 && String(Number(id)) !== id)).toBe(true)
})

it('names its starting states, and moves its clock', async () => {
  // Created directly instead of through `serve`, and therefore closed by hand at the end.
  const core = createServer()
  core.state('one', () => ({ here: 1 }))
  const ask = as(core)
  expect(await ask.post('/local/state', { name: 'one' })).toMatchObject({ data: { here: 1 } })
  expect(await ask.post('/local/state', { name: 'none' })).toMatchObject({ code: 500 })
  await ask.post('/local/clock', { now: Date.parse('2030-01-01') })
  expect(new Date(core.now()).getUTCFullYear()).toBe(2030)
  // Loading a state also sets the clock back to real time; otherwise the year 2030 would carry
  // over.
  await ask.post('/local/state', { name: 'empty' })
  expect(Math.abs(core.now() - Date.now())).toBeLessThan(1000)
  await core.http.close()
})

it('reads what is written as a time in China, as the app does', () => {
  // Shanghai had a summer time then.
  for (const day of ['2027-01-31', '1988-07-01']) {
    // The offset must be +08:00 in both years. Going by the named zone would put the summer day of
    // 1988 an hour off.
    const time = moment(`${day} 18:30`)
    expect(time).toBe(Date.parse(`${day}T18:30+08:00`))
    expect(readTime(time).format('YYYY-MM-DD HH:mm')).toBe(`${day} 18:30`)
  }
})

it('reads and writes money without rounding', () => {
  // Zeros after the cents do no harm, so '4.350' is 435, but '1.005000' holds half a cent and is
  // refused rather than rounded. In floating point 4.35 * 100 falls just short of 435, which is
  // what this guards against.
  for (const [text, amount] of [['0.07', 7], ['12.5', 1250], ['1.005000', undefined], ['9999', 999_900], ['4.350', 435]] as const) {
    if (amount === undefined) expect(() => cents(text)).toThrow('金额不正确')
    else expect(cents(text)).toBe(amount)
  }
  // `Number` would take '1e3' for 1000 and both '' and null for 0; as amounts they are all
  // refused.
  for (const odd of ['', '-1', '1e3', '1,000', null]) expect(() => cents(odd)).toThrow('金额不正确')
  expect([7, 1250, -50, 0].map(yuan)).toEqual(['0.07', '12.50', '-0.50', '0.00'])
})

it('takes no name that every object has for one of its own', async () => {
  const { core } = serve()
  const me = as(core, ann!.userId)
  const asked = (role: string) => me.post('/api/user/party/manage-list-forward', { role, pageSize: 100 })
  // A plain object answers to 'constructor' with an inherited function. The role must count as
  // unknown instead, and unknown roles get the same answer as none.
  expect(await asked('constructor')).toEqual(await asked(''))
  for (const state of ['__proto__', 'constructor']) {
    expect(await me.post('/api/user/party/list', { state })).toMatchObject({ code: 200 })
  }
})
