/*
 * Turns the join forms of one role in a community into a spreadsheet and hands back an address to
 * download it from. The export call checks the caller's rights, builds the file and puts it in an
 * in-memory map under a random key; the plain HTTP route reads it from there by that key alone. A
 * timer callback drops files once their time is up, and a restart loses them all.
 */
import { randomBytes } from 'node:crypto'
import { communityApi } from '@/api/communityApi'
import type { SignUpForm } from '@contracts/form'
import type { Family } from '../core'
import { refuse } from '../refusal'
import { spreadsheet } from '../spreadsheet'
import { list, record, text } from '../values'
import { hasLapsed } from './membership'
import { managed } from './rights'

const LASTS = 10 * 60_000

interface Row {
  userId: string
  nickname: string
  form: string
}

/** What people answered when they joined, as a file for those who run the community. */
export const formExport: Family = (core) => {
  const { api, db, http, now } = core
  const files = new Map<string, { content: Buffer; expireTime: number }>()

  api.on(communityApi.getMemberFormExport, ({ userId, body, origin }) => {
    const { communityId } = managed(core, text(body.communityId), userId).community
    // The owner's role isn't among these, so asking for it is refused like an unknown one.
    const role = ['member', 'special', 'admin'].find((known) => known === body.role) ?? refuse('该身份没有表单')
    const forms = db.all<Row>(`select userId, user.nickname, form from communityMember member
      join user using (userId) join communityForm using (communityId, userId)
      where communityId = ? and role = ? and form <> '{}' order by weight, joinTime, userId`, communityId, role)
      // As in the list: whose membership has run out stands in one of their own.
      .filter((row) => role !== 'member' || !hasLapsed(core, communityId, row.userId))
      .map(({ nickname, form }) => {
        const { realName, phone, email, weixin, formItem } = JSON.parse(form) as SignUpForm
        // formItem is JSON inside the form's JSON, so it is parsed a second time. In the Map made
        // from these pairs, the last of two answers with the same name stays.
        const answers = list(JSON.parse(formItem || '[]')).map(record).map(({ name, value }) => [text(name), text(value)] as const)
        return { known: [nickname, realName, phone, email, weixin].map((value) => text(value)), answers: new Map(answers) }
      })
    if (!forms.length) refuse('当前列表暂无表单')
    // Forms may hold different questions. If one answers A and B and the next B and C, the columns
    // are A, B, C, and a form without an answer gets an empty cell.
    const questions = [...new Set(forms.flatMap(({ answers }) => [...answers.keys()]))]
    const content = spreadsheet([
      ['昵称', '姓名', '手机', '邮箱', '微信', ...questions],
      ...forms.map(({ known, answers }) => [...known, ...questions.map((name) => answers.get(name) ?? '')]),
    ])
    // The key is all that guards the download, hence 24 random bytes, 48 characters in the
    // address.
    const key = randomBytes(24).toString('hex')
    files.set(key, { content, expireTime: now() + LASTS })
    return `${origin}/local/export/${key}/form.xlsx`
  })

  // Fetched without a session: who knows the address may read it, for a while.
  http.get<{ Params: { key: string } }>('/local/export/:key/form.xlsx', (request, reply) => {
    // Expiry is compared in the onTime callback and not in this route; the lookup goes by what the
    // map still holds.
    core.tick()
    const file = files.get(request.params.key)
    if (!file) return reply.status(404).send()
    return reply
      .type('application/vnd.openxmlformats-officedocument.spreadsheetml.sheet')
      .header('cache-control', 'no-store')
      .header('content-disposition', 'attachment; filename="form.xlsx"')
      .send(file.content)
  })

  core.onTime(() => {
    for (const [key, { expireTime }] of files) if (expireTime <= now()) files.delete(key)
  })
}
