/*
 * Tests uploading and downloading over a real port, with forms signed the way the server expects.
 * The helper start serves a fresh core and returns an upload function whose default form is valid,
 * so each case changes only the fields it is about and looks at the status.
 */
import { createHmac } from 'node:crypto'
import { expect, it } from 'vitest'
import { settings } from '../settings'
import { as, serve } from '../testing'
import { people } from '../user/people'

/**
 * Signs the base64 text of the policy, not the JSON inside it, as the server does when it
 * compares.
 */
const sign = (policy: string, secret = settings.accessKeySecret) => createHmac('sha1', secret).update(policy).digest('base64')

const policyOf = (expiration: string, least = 0, most = 5 * 1024 ** 3) =>
  Buffer.from(JSON.stringify({ expiration, conditions: [['content-length-range', least, most]] })).toString('base64')

const start = async () => {
  const { core } = serve()
  // Port 0 lets the system choose a free one.
  const origin = await core.http.listen({ host: '127.0.0.1', port: 0 })
  const address = origin + settings.storagePath
  const upload = async (changes: Record<string, string> = {}, content: BlobPart = 'hello world') => {
    // Taken out before the fields are built, so that the default signature fits a changed policy
    // too.
    const policy = changes.policy ?? policyOf('3024-01-01T00:00:00.000Z')
    const form = new FormData()
    const fields = {
      key: 'u1-1-a.png', policy, OSSAccessKeyId: settings.accessKeyId, signature: sign(policy),
      success_action_status: '200', ...changes,
    }
    for (const [name, value] of Object.entries(fields)) form.append(name, value)
    // The file goes last: the server reads the fields that came before it.
    form.append('file', new Blob([content]), 'a.png')
    return (await fetch(address, { method: 'POST', body: form })).status
  }
  return { core, address, upload }
}

it('takes a signed form, checks it, and gives the file back whole or in part', async () => {
  const { core, address, upload } = await start()
  const me = as(core, people[1].userId)
  const check = () => me.post('/api/upload/check', { url: `${address}u1-1-a.png` })
  expect(await check()).toMatchObject({ code: 500 })
  expect(await upload()).toBe(200)
  expect(await check()).toMatchObject({ code: 200 })

  const file = await fetch(`${address}u1-1-a.png`)
  expect([file.headers.get('content-type'), file.headers.get('access-control-allow-origin'), await file.text()])
    .toEqual(['image/png', '*', 'hello world'])
  // Of 11 bytes, numbered 0 to 10, '-3' means 8 to 10, '6-99' is cut at 10, and '99-' starts past
  // the end.
  for (const [range, status, text] of [
    ['bytes=0-4', 206, 'hello'], ['bytes=6-', 206, 'world'], ['bytes=-3', 206, 'rld'], ['bytes=6-99', 206, 'world'],
    ['bytes=99-', 416, ''],
  ] as const) {
    const part = await fetch(`${address}u1-1-a.png`, { headers: { range } })
    expect([range, part.status, await part.text()]).toEqual([range, status, text])
  }
})

it('keeps a file as it was first sent, whoever names it again', async () => {
  const { address, upload } = await start()
  // The same content again counts as success, so a sender may repeat a form; other content, even
  // an empty file, is a conflict.
  expect([await upload(), await upload(), await upload({}, 'hello wordy'), await upload({}, '')]).toEqual([200, 200, 409, 409])
  expect(await (await fetch(`${address}u1-1-a.png`)).text()).toBe('hello world')
  // Any of the three may win, hence the sorting; what matters is that exactly one does.
  const answers = await Promise.all(['one', 'two', 'three'].map((content) => upload({ key: 'b.png' }, content)))
  expect(answers.sort()).toEqual([200, 409, 409])
})

it('refuses forms that are forged, expired, too large, hold too much or name an unsafe key', async () => {
  const { address, upload } = await start()
  const expired = policyOf('2020-01-01T00:00:00.000Z')
  // Allows 5 bytes, while the default content has 11. Its signature is valid, so only the size can
  // be refused.
  const small = policyOf('3024-01-01T00:00:00.000Z', 0, 5)
  const cases: [string, Record<string, string>, number][] = [
    ['other secret', { signature: sign(policyOf('3024-01-01T00:00:00.000Z'), 'other') }, 403],
    ['other key id', { OSSAccessKeyId: 'x' }, 403],
    ['expired', { policy: expired, signature: sign(expired) }, 403],
    ['too large', { policy: small, signature: sign(small) }, 400],
    ['climbs out', { key: '../settings.ts' }, 400],
    ['absolute', { key: '/etc/passwd' }, 400],
    ['no key', { key: '' }, 400],
  ]
  for (const [name, changes, status] of cases) expect([name, await upload(changes)]).toEqual([name, status])
  // Its 38 bytes hold 48 million dots.
  const blank = Buffer.from('UklGRh4AAABXRUJQVlA4TBEAAAAvP9/bBQdQ5CIXuf+BiOh/AAA=', 'base64')
  expect(await upload({}, blank)).toBe(413)
  // Most of the refused forms used this key, and none of them left a file behind.
  expect((await fetch(`${address}u1-1-a.png`)).status).toBe(404)
  // No uploaded page may run on the app's own address.
  await upload({ key: 'page.html' }, '<script>1</script>')
  expect((await fetch(`${address}page.html`)).headers.get('content-type')).toBe('application/octet-stream')
})
