/*
 * Decides who gets into a community and out of it, and what becomes of the money paid on the way.
 * A request to join is checked for membership, open applications and answers, then sold; once paid
 * it either makes a member at once or becomes a communityCheck row that holds the payment. Such a
 * row ends through close: by a manager's word, by time, by dismissal or because the person got in
 * another way. The payment goes to the owner on joining and otherwise back to the applicant.
 * Leaving keeps a communityPast row, which the next join reads and removes.
 */
import dayjs from 'dayjs'
import { communityApi } from '@/api/communityApi'
import type { CommunityCheckRecord } from '@contracts/community'
import type { FormItem, SignUpForm } from '@contracts/form'
import { answersIn } from '../answers'
import type { Core, Family } from '../core'
import { notify } from '../message/notice'
import { remind } from '../message/reminders'
import { missing, refuse } from '../refusal'
import { brief, findUser } from '../user/user'
import { paged, text } from '../values'
import { move } from '../wallet/assets'
import { sale } from '../wallet/sale'
import { closeContent, findCommunity, findMember, isCommunityMember, ownerOf, type Community } from './community'
import { validMemberNum } from './info'
import { endTerm, extend, payOwner, priceOf, unnamed } from './membership'
import { managed, owned } from './rights'

/**
 * In milliseconds, like core.now(). Fourteen calendar days hold two weekends, which leaves ten
 * working days.
 */
const DAY = 24 * 3_600_000
/** Ten working days: whoever has not been answered by then gets their money back. */
const PATIENCE = 14 * DAY

/** Somebody wants to join, or a site wants the community. State: 0 waits, 1 passed, -1 refused, -2 lapsed. */
export interface Check {
  recordId: string
  communityId: string
  /**
   * 'join' is a person's application; other types are settled by siteDecision and take no part in
   * lapsing or refunds.
   */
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

/** How somebody's last membership stood when it ended. */
interface Past {
  joinTime: number
  leaveTime: number
  forbiddenState: number
}

/**
 * Travels through the sale as its detail. A Check has these fields too, so decide can hand one to
 * join as it is.
 */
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

const PASSED = 1

/** How an application ends: its state, what the reminder is called, and what it says. */
const endings = {
  passed: [PASSED, 'enroll-check-ok', (name: string) => `通过您加入${name}的申请`],
  refused: [-1, 'enroll-check-reject', (name: string) => `未通过您加入${name}的申请`],
  late: [-2, 'enroll-check-timeout', (name: string) => `未在10个工作日内处理您加入${name}的申请`],
  dismissed: [-2, 'cancel', (name: string) => `解散了${name}`],
  needless: [-2, 'enroll-check-timeout', (name: string) => `已让您加入${name},您的申请已关闭`],
} as const

/** Ends an application that waits, and tells the applicant. What was paid for it comes back, unless they are let in. */
const close = (core: Core, { recordId, userId, paid, communityId }: Check, ending: keyof typeof endings, checkerId = '') => {
  const [state, action, words] = endings[ending]
  // State and paid change in one statement, so a closed row no longer holds money. The check in
  // memory keeps its old amount, which the refund below and join in decide still need.
  core.db.run('update communityCheck set state = ?, checkerId = ?, paid = 0 where recordId = ?', state, checkerId, recordId)
  const { name, avatar } = core.db.one<Community>('select * from community where communityId = ?', communityId)!
  // Everything but a pass returns the full amount, 'needless' included: that applicant became a
  // member without the payment held here.
  const refund = state === PASSED ? 0 : paid
  if (refund) move(core, userId, { amount: refund, comment: `加入社群退款-${name}`, refId: recordId })
  // Whoever comes another way has just taken it.
  const tell = ending === 'needless' ? remind : notify
  tell(core, {
    userId, senderId: checkerId || ownerOf(core.db, communityId), isNew: true, targetType: 'community', action, targetId: communityId,
    targetCover: avatar, extra: { communityId }, content: words(`社群「${name}」`) + (refund ? ',费用已退回您的钱包' : ''),
  })
}

/**
 * The where part is pasted into the SQL, so it must be fixed text with a ? for each value.
 */
const waiting = ({ db }: Core, where: string, ...values: (string | number)[]) =>
  db.all<Check>(`select * from communityCheck where state = 0 and checkType = 'join' and ${where}`, ...values)

/** Makes somebody a member, whichever way they came; the owner gets what they have paid. */
export const join = (core: Core, userId: string, { communityId, feeDuration, form }: Joining, paid = 0) => {
  const { db, now } = core
  if (isCommunityMember(db, communityId, userId)) refuse('您已加入该社群')
  const past = db.one<Past>('select * from communityPast where communityId = ? and userId = ?', communityId, userId)
  // Has to follow the read above. A row left behind would also count as a member lost today in the
  // community lists.
  db.run('delete from communityPast where communityId = ? and userId = ?', communityId, userId)
  // Left at 9:00 and back at 15:00 the same day keeps the old joinTime; left yesterday at 23:00
  // gets a new one.
  const isBack = !!past && past.leaveTime >= dayjs(now()).startOf('day').valueOf()
  // Who was muted comes back muted, and who left today is no new member.
  db.insert('communityMember', {
    communityId, userId, role: 'member', joinTime: isBack ? past.joinTime : now(), forbiddenState: past?.forbiddenState ?? 0,
  })
  db.run('insert or replace into communityForm values (?, ?, ?)', communityId, userId, form)
  extend(core, userId, communityId, feeDuration)
  payOwner(core, communityId, paid)
  // Finds only applications still at state 0. One that a manager has just passed is at 1 already,
  // so it is neither closed twice nor refunded.
  for (const check of waiting(core, 'communityId = ? and userId = ?', communityId, userId)) close(core, check, 'needless')
}

export const leave = (core: Core, communityId: string, userId: string) => {
  const { db, now } = core
  // The copy must come before the delete. For somebody who is no member the select is empty and
  // nothing is kept.
  db.run(`insert or replace into communityPast select communityId, userId, joinTime, ?, forbiddenState from communityMember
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

const sellJoin = sale('community-join', '加入社群', (core, userId, detail, paid) => {
  const joining = detail as unknown as Joining
  // They may have been let in, or have applied once more, while they paid outside.
  mustBeOutside(core, joining.communityId, userId)
  // Read when the payment settles, not when it was begun, so switching the review on or off
  // meanwhile takes effect.
  if (findCommunity(core.db, joining.communityId).enableCheck) apply(core, userId, joining, paid)
  else join(core, userId, joining, paid)
}, { isForMoney: true })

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
    create index if not exists communityCheckPending on communityCheck (createTime) where state = 0;
    create table if not exists communityForm (
      communityId text, userId text, form text, primary key (communityId, userId)
    );
  `)

  api.on(communityApi.joinComunity, (context) => {
    const { userId, body } = context
    const [communityId, feeDuration] = [text(body.communityId), text(body.feeDuration)]
    const community = findCommunity(db, communityId)
    // These refusals come before the sale, so that a missing answer or a community open to invited
    // people only costs nobody money.
    mustBeOutside(core, communityId, userId)
    if (community.joinState !== 1) refuse('该社群必须通过管理员邀请才可以加入,请联系该社群管理员.')
    const form = joinForm(community, body.form)
    const { price } = priceOf(core, communityId, feeDuration)
    return unnamed(sellJoin(core, context, price, { communityId, feeDuration, form }))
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
    // Payouts and messages look for an owner, so the role has to be handed over first.
    if (role === 'quanzhu') refuse('请先通过完成社群的转让')
    leave(core, communityId, userId)
  })

  api.on(communityApi.setDismissCommunity, ({ userId, body }) => {
    const communityId = text(body.id)
    const { community } = owned(core, communityId, userId)
    // Counts valid memberships, so a member whose term has run out doesn't stand in the way.
    if (validMemberNum(core, communityId)) refuse('请先转让圈主身份')
    // Only people's applications are closed and paid back here. A site's invitation stays at state
    // 0, and the badge count leaves it out by isDismissed.
    for (const check of waiting(core, 'communityId = ?', communityId)) close(core, check, 'dismissed')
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
    // The test for state gives 0 for waiting rows, so they lead and the closed ones follow;
    // recordId settles equal times, which keeps the pages stable.
    const rows = db.all<Check>('select * from communityCheck where communityId = ? order by state <> 0, createTime desc, recordId desc', communityId)
    return paged(body, rows, (check): CommunityCheckRecord => {
      const { recordId, checkType, state, createTime, siteId } = check
      const applicant = findUser(db, check.userId)
      const userInfo = applicant && !siteId ? brief(applicant, now()) : undefined
      const form = JSON.parse(check.form || '{}') as SignUpForm
      const site = siteId ? db.one<{ siteId: string; name: string; avatar: string }>('select siteId, name, avatar from site where siteId = ?', siteId) : undefined
      // The applicant appears both spread out and as userInfo. checkNickname names the applicant
      // while the record waits and whoever decided it afterwards.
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
    // Loaded before the rights are checked, because only the record says which community it
    // concerns.
    const check = db.one<Check>('select * from communityCheck where recordId = ?', recordId) ?? missing('申请')
    managed(core, check.communityId, manager)
    if (check.state) refuse('申请已处理')
    if (check.checkType !== 'join') {
      db.run('update communityCheck set state = ?, checkerId = ? where recordId = ?', isPassed ? PASSED : -1, manager, recordId)
      // Hands on the check as it was read, so its state is still 0; the outcome is in isPassed.
      return siteDecision.decide(core, { ...check, checkerId: manager }, isPassed)
    }
    // close goes first: it sets state 1 and empties paid in the row, and join then pays the owner
    // from the copy in memory. With 2000 held, the row drops to 0 while check.paid still says
    // 2000. The other way round, join would find the application still waiting and refund what it
    // has just paid to the owner.
    close(core, check, isPassed ? 'passed' : 'refused', manager)
    if (isPassed) join(core, check.userId, check, check.paid)
  }
  api.on(communityApi.setMemberPass, ({ userId, body }) => decide(userId, text(body.id), true))
  api.on(communityApi.setMemberover, ({ userId, body }) => decide(userId, text(body.id), false))

  core.onTime(() => {
    for (const check of waiting(core, 'createTime <= ?', now() - PATIENCE)) close(core, check, 'late')
  })
}
