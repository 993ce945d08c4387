import { communityApi } from '@/api/communityApi'
import type { CommunityCheckRecord } from '@contracts/community'
import type { FormItem, SignUpForm } from '@contracts/form'
import { answersIn } from '../answers'
import type { Core, Family } from '../core'
import { notify } from '../message/notice'
import { remind } from '../message/reminders'
import { refuse } from '../refusal'
import { brief, findUser } from '../user/user'
import { paged, text } from '../values'
import { move } from '../wallet/assets'
import { sale } from '../wallet/sale'
import { closeContent, findCommunity, findMember, isCommunityMember, type Community } from './community'
import { validMemberNum } from './info'
import { endTerm, extend, priceOf, unnamed } from './membership'
import { managed, owned } from './rights'

const DAY = 24 * 3_600_000
/** Ten working days: whoever has not been answered by then gets their money back. */
const PATIENCE = 14 * DAY

/** Somebody wants to join, or a site wants the community. State: 0 waits, 1 passed, -1 refused. */
export interface Check {
  recordId: string
  communityId: string
  checkType: CommunityCheckRecord['checkType']
  userId: string
  siteId: string
  state: number
  createTime: number
  /** As JSON. */
  form: string
  feeDuration: string
  /** In cents: held until the decision. */
  paid: number
  /** Who decided. */
  checkerId: string
}

interface Joining {
  communityId: string
  feeDuration: string
  /** As JSON. */
  form: string
}

/** What a site's invitation leads to; the sites fill it. */
export const siteDecision = { decide: (_core: Core, _check: Check, _isPassed: boolean) => {} }

export const managersOf = ({ db }: Core, communityId: string) =>
  db.all<{ userId: string }>("select userId from communityMember where communityId = ? and role in ('quanzhu', 'admin')", communityId)
    .map(({ userId }) => userId)

/** Ends an application that waits; what was paid for it comes back, once. */
const close = (core: Core, { recordId, userId, paid, communityId }: Check, state: number, checkerId = '') => {
  core.db.run('update communityCheck set state = ?, checkerId = ?, paid = 0 where recordId = ? and state = 0', state, checkerId, recordId)
  if (!paid || state === 1) return
  const { name } = core.db.one<{ name: string }>('select name from community where communityId = ?', communityId)!
  move(core, userId, { amount: paid, comment: `加入社群退款-${name}`, refId: recordId })
}

const waiting = ({ db }: Core, where: string, ...values: (string | number)[]) =>
  db.all<Check>(`select * from communityCheck where state = 0 and checkType = 'join' and ${where}`, ...values)

/** Makes somebody a member, whichever way they came. */
export const join = (core: Core, userId: string, { communityId, feeDuration, form }: Joining) => {
  const { db, now } = core
  if (isCommunityMember(db, communityId, userId)) refuse('您已加入该社群')
  const past = db.one<{ forbiddenState: number }>('select forbiddenState from communityPast where communityId = ? and userId = ?', communityId, userId)
  db.run('delete from communityPast where communityId = ? and userId = ?', communityId, userId)
  // Who was muted comes back muted.
  db.insert('communityMember', { communityId, userId, role: 'member', joinTime: now(), forbiddenState: past?.forbiddenState ?? 0 })
  db.run('insert or replace into communityForm values (?, ?, ?)', communityId, userId, form)
  extend(core, userId, communityId, feeDuration)
  for (const check of waiting(core, 'communityId = ? and userId = ?', communityId, userId)) close(core, check, -1)
}

export const leave = (core: Core, communityId: string, userId: string) => {
  const { db, now } = core
  db.run(`insert or replace into communityPast select communityId, userId, ?, forbiddenState from communityMember
    where communityId = ? and userId = ?`, now(), communityId, userId)
  db.run('delete from communityMember where communityId = ? and userId = ?', communityId, userId)
  endTerm(core, communityId, userId)
}

const apply = (core: Core, userId: string, joining: Joining, paid: number) => {
  const { communityId } = joining
  const recordId = core.id()
  core.db.insert('communityCheck', {
    recordId, userId, siteId: '', checkType: 'join', state: 0, createTime: core.now(), paid, checkerId: '', ...joining,
  })
  const { name, avatar } = findCommunity(core.db, communityId)
  for (const manager of managersOf(core, communityId)) {
    notify(core, {
      userId: manager, senderId: userId, targetType: 'community', action: 'enroll-apply', targetId: communityId,
      content: `申请加入社群「${name}」`, targetCover: avatar, extra: { communityId },
    })
  }
}

/** Refuses whoever has joined already, or waits to be let in. */
const mustBeOutside = (core: Core, communityId: string, userId: string) => {
  if (isCommunityMember(core.db, communityId, userId)) refuse('您已加入该社群')
  if (waiting(core, 'communityId = ? and userId = ?', communityId, userId).length) refuse('您的入群申请正在审核中')
}

const sellJoin = sale('community-join', '加入社群', (core, userId, detail) => {
  const { price, ...joining } = detail as unknown as Joining & { price: number }
  // They may have been let in, or have applied once more, while they paid outside.
  mustBeOutside(core, joining.communityId, userId)
  if (findCommunity(core.db, joining.communityId).enableCheck) apply(core, userId, joining, price)
  else join(core, userId, joining)
})

/** What a community asks of whoever joins, as it is kept. */
const joinForm = ({ formState, formItem }: Community, given: unknown) =>
  JSON.stringify(formState ? answersIn(given, JSON.parse(formItem) as FormItem[]) : {})

/** The ways into a community and out of it. */
export const joining: Family = (core) => {
  const { api, db, now } = core
  db.schema(`
    create table if not exists communityCheck (
      recordId text primary key, communityId text, checkType text, userId text, siteId text, state integer, createTime integer,
      form text, feeDuration text, paid integer, checkerId text
    );
    create index if not exists communityCheckOf on communityCheck (communityId, userId);
    create table if not exists communityForm (
      communityId text, userId text, form text, primary key (communityId, userId)
    );
  `)

  api.on(communityApi.joinComunity, (context) => {
    const { userId, body } = context
    const [communityId, feeDuration] = [text(body.communityId), text(body.feeDuration)]
    const community = findCommunity(db, communityId)
    mustBeOutside(core, communityId, userId)
    if (community.joinState !== 1) refuse('该社群必须通过管理员邀请才可以加入,请联系该社群管理员.')
    const form = joinForm(community, body.form)
    const { price } = priceOf(core, communityId, feeDuration)
    // Membership is paid in cash only, so that all of it can be given back.
    const payment = { ...body, pelboAmount: 0 }
    return unnamed(sellJoin(core, { userId, body: payment }, price, { communityId, feeDuration, form, price }))
  })

  api.on(communityApi.getFormItem, { open: true }, ({ params }) => JSON.parse(findCommunity(db, params.id).formItem))

  api.on(communityApi.getCommunityNum, { open: true }, ({ params: { id } }) => {
    findCommunity(db, id)
    return db.one<{ memberNum: number }>('select count(*) memberNum from communityMember where communityId = ?', id)!
  })

  api.on(communityApi.quitComunity, ({ userId, body }) => {
    const communityId = text(body.id)
    findCommunity(db, communityId)
    const { role } = findMember(db, communityId, userId) ?? refuse('您还没有加入该社群')
    if (role === 'quanzhu') refuse('请先通过完成社群的转让')
    leave(core, communityId, userId)
  })

  api.on(communityApi.setDismissCommunity, ({ userId, body }) => {
    const communityId = text(body.id)
    const { community } = owned(core, communityId, userId)
    if (validMemberNum(core, communityId)) refuse('请先转让圈主身份')
    for (const check of waiting(core, 'communityId = ?', communityId)) close(core, check, -1)
    for (const member of db.all<{ userId: string }>('select userId from communityMember where communityId = ?', communityId)) {
      notify(core, {
        userId: member.userId, senderId: userId, targetType: 'community', action: 'cancel', targetId: communityId,
        content: `解散了社群「${community.name}」`, targetCover: community.avatar, extra: { communityId },
      })
    }
    db.run('update community set isDismissed = 1 where communityId = ?', communityId)
    closeContent(db, communityId)
  })

  // Reviews

  api.on(communityApi.getAuditList, ({ userId, body }) => {
    const communityId = text(body.communityId)
    managed(core, communityId, userId)
    const rows = db.all<Check>('select * from communityCheck where communityId = ? order by state <> 0, createTime desc, recordId desc', communityId)
    return paged(body, rows, (check): CommunityCheckRecord => {
      const { recordId, checkType, state, createTime, siteId } = check
      const applicant = findUser(db, check.userId)
      const userInfo = applicant && !siteId ? brief(applicant, now()) : undefined
      const form = JSON.parse(check.form || '{}') as SignUpForm
      const site = siteId ? db.one<{ siteId: string; name: string; avatar: string }>('select siteId, name, avatar from site where siteId = ?', siteId) : undefined
      return {
        ...userInfo, userInfo,
        recordId, checkType, state, createTime,
        checkTypeDesc: checkType === 'join' ? '申请加入社群' : '邀请社群加入站点',
        checkNickname: (state ? findUser(db, check.checkerId)?.nickname : userInfo?.nickname) ?? '',
        ...(Object.keys(form).length && { form }),
        ...(site && { siteInfo: site }),
      }
    })
  })

  const decide = (manager: string, recordId: string, isPassed: boolean) => {
    const check = db.one<Check>('select * from communityCheck where recordId = ?', recordId) ?? refuse('申请不存在')
    const { community } = managed(core, check.communityId, manager)
    if (check.state) refuse('申请已处理')
    close(core, check, isPassed ? 1 : -1, manager)
    if (check.checkType !== 'join') return siteDecision.decide(core, { ...check, checkerId: manager }, isPassed)
    const { userId, communityId, feeDuration, form } = check
    if (isPassed && !isCommunityMember(db, communityId, userId)) join(core, userId, { communityId, feeDuration, form })
    remind(core, {
      userId, senderId: manager, targetType: 'community', action: isPassed ? 'enroll-check-ok' : 'enroll-check-reject', isNew: true,
      targetId: communityId, targetCover: community.avatar, extra: { communityId },
      content: `${isPassed ? '通过' : '未通过'}您加入社群「${community.name}」的申请`,
    })
  }
  api.on(communityApi.setMemberPass, ({ userId, body }) => decide(userId, text(body.id), true))
  api.on(communityApi.setMemberover, ({ userId, body }) => decide(userId, text(body.id), false))

  core.onTime(() => {
    for (const check of waiting(core, 'createTime <= ?', now() - PATIENCE)) close(core, check, -1)
  })
}
