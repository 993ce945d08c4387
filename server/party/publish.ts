import { partyDetailApi } from '@/api/partyDetailApi'
import { publishApi } from '@/api/publishApi'
import type { PromoteSettings, TimeSlot } from '@contracts/party'
import { rightsIn } from '../community/rights'
import { categoryId } from '../config/categories'
import type { Core, Family } from '../core'
import { missing, refuse } from '../refusal'
import { isTakenUp } from '../user/collected'
import { findUser } from '../user/user'
import { dateText, dayOf, needed, text, yuan } from '../values'
import {
  addKind, addSession, chatName, createParty, findParty, guestNum, kindsOf, lowest, OPEN, seatsTaken, sessionsOf,
  shownKind, STARTED, stateOf, ticketsSold, visitParty, type Party, type Session, type TicketKind,
} from './party'
import { cancelSession, closeChat } from './closing'
import { endGroupBuys } from './group-buy'
import { highestRate, promotionOf } from './promotion'
import { readPlan, type Plan, type PlannedKind, type PlannedSession, type Slot } from './plan'

/** What only the host's form wants to know of a party. */
interface Stored {
  partyId: string
  categoryId: string
  /** All three as JSON. */
  kinds: string
  slots: string
  promote: string
}

const isPaid = (plan: Plan) =>
  plan.sessions.some(({ price, kinds }) => (kinds.length ? kinds.some((kind) => kind.price) : price || plan.price))

/** Without a price of its own a session costs what the party does. */
const priceOf = ({ price, kinds }: Pick<PlannedSession, 'price' | 'kinds'>, usualPrice: number) =>
  kinds.length ? lowest(kinds) : price || usualPrice

const newSession = ({ kinds, isStored: _, ...session }: PlannedSession, usualPrice: number) => ({
  ...session,
  price: priceOf({ price: session.price, kinds }, usualPrice),
  kinds: kinds.map(({ typeId: _, ...kind }) => kind),
})

const checkCharging = ({ db }: Core, userId: string) => {
  const { realState, zorviMember } = findUser(db, userId) ?? missing('用户')
  if (realState !== '2' || !zorviMember) refuse('请先完成实名认证并激活Zorvi会员')
}

const checkPrivacy = (core: Core, userId: string, communityId: string, { party: { privacy } }: Plan) => {
  if (privacy === 'community-can' && !communityId) refuse('请先选择社群')
  if (privacy !== 'public' || !communityId) return
  const { mayForward } = rightsIn(core, communityId, userId)
  if (!mayForward) refuse('当前社群暂未开启"允许成员分享"权限')
}

/** Publishing a party and changing it. What would harm somebody who has signed up is refused whole. */
export const publishing: Family = (core) => {
  const { api, db, now } = core
  db.schema(`
    create table if not exists partyPlan (partyId text primary key, categoryId text, kinds text, slots text, promote text);
  `)

  const keep = (partyId: string, { categoryId, kinds, slots, promote }: Plan) => {
    db.run('delete from partyPlan where partyId = ?', partyId)
    db.insert('partyPlan', {
      partyId, categoryId, kinds: JSON.stringify(kinds), slots: JSON.stringify(slots), promote: JSON.stringify(promote),
    })
  }

  /** Nobody can sign up for what has begun. */
  const checkComing = ({ startTime }: PlannedSession) => {
    if (startTime <= now()) refuse('活动时间已过,请重新选择')
  }

  const stored = (partyId: string) => db.one<Stored>('select * from partyPlan where partyId = ?', partyId)

  /** Makes room for the same party as its host has corrected it, while nobody else knows of it. */
  const withdraw = (partyId: string, host: string) => {
    if (db.one('select 1 from signUp where partyId = ?', partyId)) refuse('活动已发布且有成员报名,请在活动中修改')
    if (db.one('select 1 from question where partyId = ?', partyId)) refuse('活动已发布且有人提问,请在活动中修改')
    const sessionIds = sessionsOf(db, partyId).map(({ sessionId }) => sessionId)
    if (isTakenUp(db, host, partyId, ...sessionIds)) refuse('活动已发布且有人互动,请在活动中修改')
    db.run('delete from ticketKind where sessionId in (select sessionId from partySession where partyId = ?)', partyId)
    // Whoever looks at a session opens its chat, and until somebody signs up only the host is in it.
    db.run('delete from chatMember where groupId in (select groupId from chatGroup where partyId = ?)', partyId)
    for (const table of ['chatGroup', 'partySession', 'partyPlan', 'party']) db.run(`delete from ${table} where partyId = ?`, partyId)
  }

  /** One that has begun or was called off is corrected no more: a draft of it makes the next. */
  const isComing = (partyId: string) => sessionsOf(db, partyId).some((session) => stateOf(session, now()) === OPEN)

  api.on(publishApi.setPartyCreate, { stands: isComing }, ({ userId, body, newId, isAgain }) => {
    const { communityId: target, ...written } = body
    const communityId = text(target)
    if (communityId) {
      const { mayPublish, isNew } = rightsIn(core, communityId, userId)
      if (!mayPublish) refuse('管理员暂未开放发布权限')
      if (isNew) refuse('需加入24小时后可在该社群发布')
    }
    const plan = readPlan(written, !!communityId)
    checkPrivacy(core, userId, communityId, plan)
    plan.sessions.forEach(checkComing)
    if (plan.sessions.length > 1 || isPaid(plan)) checkCharging(core, userId)

    const partyId = newId()
    if (isAgain) withdraw(partyId, userId)
    createParty(core, { ...plan.party, partyId, userId, communityId, rebate: highestRate(plan.promote, communityId) },
      plan.sessions.map((session) => newSession(session, plan.price)))
    keep(partyId, plan)
    return { partyId }
  })

  // Changing it

  const ownParty = (userId: string, partyId: unknown) => {
    const party = findParty(db, needed(partyId, '局不存在'))
    return party.userId === userId ? party : refuse('只有局主可以操作', { code: 403 })
  }

  /** Same kinds keep their tickets; one that was sold leaves the shop only. */
  const changeKinds = (session: Session, wanted: PlannedKind[]) => {
    const left = new Map(kindsOf(db, session.sessionId).map((kind) => [kind.typeId, kind]))
    const takeOut = (found?: TicketKind) => {
      if (found) left.delete(found.typeId)
      return found
    }
    const byId = wanted.map(({ typeId }) => takeOut(left.get(typeId)))
    wanted.forEach(({ typeId: _, ...kind }, index) => {
      const known = byId[index] ?? takeOut([...left.values()].find(({ name }) => name === kind.name))
      if (!known) return addKind(core, session.sessionId, kind)
      const sold = ticketsSold(db, known.typeId)
      if (kind.quantity && kind.quantity !== known.quantity && kind.quantity < sold) refuse(`「${kind.name}」已售出${sold}张,数量不能更少`)
      const names = Object.keys(kind)
      db.run(`update ticketKind set ${names.map((name) => `${name} = ?`)} where typeId = ?`, ...Object.values(kind), known.typeId)
    })
    for (const { typeId } of left.values()) {
      endGroupBuys(core, 'typeId', typeId)
      const isSold = db.one('select 1 from signUp where typeId = ?', typeId)
      if (isSold) db.run('update ticketKind set isGone = 1 where typeId = ?', typeId)
      else db.run('delete from ticketKind where typeId = ?', typeId)
    }
  }

  const change = (session: Session, planned: PlannedSession, usualPrice: number) => {
    const { startTime, endTime, kinds } = planned
    // What has begun stays as it was held, also where its host has ended it early.
    const isOpen = stateOf(session, now()) === OPEN
    const isMoved = session.startTime !== startTime || (isOpen && session.endTime !== endTime)
    if (isMoved && guestNum(db, session.sessionId)) refuse('当前时间段已有成员报名,不可删除')
    if (!isOpen) return
    if (isMoved) {
      checkComing(planned)
      endGroupBuys(core, 'sessionId', session.sessionId)
    }
    changeKinds(session, kinds)
    db.run('update partySession set startTime = ?, endTime = ?, price = ? where sessionId = ?',
      startTime, endTime, priceOf(planned, usualPrice), session.sessionId)
  }

  const drop = (host: string, session: Session) => {
    const { sessionId } = session
    if (guestNum(db, sessionId)) refuse('当前时间段已有成员报名,不可删除')
    if (db.one('select 1 from signUp where sessionId = ?', sessionId)) {
      cancelSession(core, host, session)
      // Its schedule knows it no more.
      db.run("update partySession set slotNum = '' where sessionId = ?", sessionId)
      return
    }
    closeChat(core, host, sessionId)
    db.run('delete from ticketKind where sessionId = ?', sessionId)
    db.run('delete from partySession where sessionId = ?', sessionId)
  }

  const changeSessions = (party: Party, { sessions: wanted, price: usualPrice }: Plan) => {
    const all = sessionsOf(db, party.partyId)
    const left = all.filter(({ cancelled }) => !cancelled)
    let last = Math.max(...all.map(({ sessionNum }) => sessionNum))
    for (const planned of wanted) {
      const isSame = (session: Session) =>
        party.multiSession === '0' || (session.slotNum === planned.slotNum && dayOf(session.startTime) === dayOf(planned.startTime))
      const place = left.findIndex(isSame)
      if (place >= 0) {
        change(left.splice(place, 1)[0]!, planned, usualPrice)
        continue
      }
      // Cancelled while the form was open.
      if (planned.isStored && all.some(isSame)) continue
      checkComing(planned)
      addSession(core, party.partyId, { ...newSession(planned, usualPrice), sessionNum: ++last })
    }
    left.forEach((session) => drop(party.userId, session))
  }

  const checkSeats = ({ partyId, canPlayer }: Party, wanted: number) => {
    if (!wanted || wanted === canPlayer) return
    const coming = sessionsOf(db, partyId).filter((session) => stateOf(session, now()) === OPEN)
    const taken = Math.max(0, ...coming.map(({ sessionId }) => seatsTaken(db, sessionId)))
    if (wanted < taken) refuse(`已有${taken}人报名,席位不能更少`)
  }

  api.on(partyDetailApi.setSessionUpdate, ({ userId, body }) => {
    const party = ownParty(userId, body.partyId)
    const { partyId, communityId, multiSession, partyType } = party
    const plan = readPlan({ ...body, multiSession, partyType }, !!communityId)
    if (plan.party.privacy !== party.privacy) checkPrivacy(core, userId, communityId, plan)
    const wasPaid = sessionsOf(db, partyId).some(({ price }) => price) ||
      !!db.one('select 1 from ticketKind join partySession using (sessionId) where partyId = ? and ticketKind.price > 0', partyId)
    if (isPaid(plan) && !wasPaid) checkCharging(core, userId)

    const former = stored(partyId)
    if (former && plan.promote.promoters) {
      // The form gets the first fifty only.
      const others = (JSON.parse(former.promote) as PromoteSettings).promoters.split(',').slice(LOADED).filter(Boolean)
      plan.promote.promoters = [...new Set([...plan.promote.promoters.split(','), ...others])].join(',')
    }
    changeSessions(party, plan)
    checkSeats(party, plan.party.canPlayer)
    const { resourceList, formItem, ...fields } = plan.party
    const row = {
      ...fields,
      categoryName: plan.party.categoryName || party.categoryName,
      resourceList: JSON.stringify(resourceList),
      formItem: JSON.stringify(formItem),
      rebate: highestRate(plan.promote, communityId),
    }
    db.run(`update party set ${Object.keys(row).map((name) => `${name} = ?`)} where partyId = ?`, ...Object.values(row), partyId)
    keep(partyId, plan)
    const renewed = findParty(db, partyId)
    for (const session of sessionsOf(db, partyId)) {
      db.run('update chatGroup set name = ?, groupAvatar = ? where groupId = ?',
        chatName(renewed, session), resourceList[0]!.url, session.sessionId)
    }
  })

  // What the host's form loads

  api.on(partyDetailApi.getPartyDetailMulit, ({ userId, params }) => {
    const party = ownParty(userId, params.id)
    const sessions = sessionsOf(db, party.partyId)
    const [first] = sessions
    // Of several sessions each has its own: sent back as the price of all, it would be that of free ones too.
    const hasPrice = party.multiSession === '0' && first && !kindsOf(db, first.sessionId).length
    const {
      userId: _userId, formItem: _formItem, rebate: _rebate, browseNum: _browseNum, forwardNum: _forwardNum, createTime: _createTime,
      categoryName, ...written
    } = party
    return {
      ...written,
      categoryId: stored(party.partyId)?.categoryId || categoryId(categoryName),
      resourceList: JSON.parse(party.resourceList),
      latitude: party.latitude ?? '',
      longitude: party.longitude ?? '',
      totalSession: sessions.length,
      startTime: first ? dateText(first.startTime) : '',
      endTime: first ? dateText(first.endTime) : '',
      price: hasPrice ? yuan(first.price) : '',
    }
  })

  const show = (kind: TicketKind) => shownKind(db, kind)

  api.on(partyDetailApi.getPartyTicketTypeList, { open: true }, ({ userId, params }) => {
    const { multiSession, partyId } = visitParty(db, userId, params.id)
    const plan = stored(partyId)
    const [first] = sessionsOf(db, partyId)
    if (multiSession === '0' || !plan) return first ? kindsOf(db, first.sessionId).map(show) : []
    // The stored tickets belong to the sessions.
    return (JSON.parse(plan.kinds) as TicketKind[]).map((kind) => ({ ...show(kind), typeId: '0', useQuantity: 0 }))
  })

  api.on(partyDetailApi.getPartyTimeSlot, ({ userId, params }) => {
    const { partyId, multiSession } = ownParty(userId, params.id)
    if (multiSession === '0') return []
    const sessions = sessionsOf(db, partyId)
    const [first] = sessions
    // One that is closed can be published again, with all that it held.
    const isClosed = !sessions.some((session) => [OPEN, STARTED].includes(stateOf(session, now())))
    const known = JSON.parse(stored(partyId)?.slots ?? '[]') as Slot[]
    const slots: Slot[] = known.length || !first ? known : [{
      slotNum: 'A', totalSession: 0, repeatType: 'custom', repeatParam: '',
      startTime: dateText(first.startTime), endTime: dateText(first.endTime),
    }]
    return slots.map((slot): TimeSlot => {
      const own = sessions.filter(({ slotNum }) => slotNum === slot.slotNum)
      const held = new Map(own.filter(({ cancelled }) => !cancelled).map((session) => [dayOf(session.startTime), session]))
      // Not those that were held after all.
      const missed = new Map(own.map((session) => [dayOf(session.startTime), session] as const).filter(([day]) => !held.has(day)))
      const told = [...held, ...(isClosed ? missed : [])].sort(([, one], [, other]) => one.startTime - other.startTime)
      return {
        ...slot,
        totalSession: told.length,
        cancelledDays: [...missed.keys()],
        times: told.map(([day, session]) => {
          const kinds = kindsOf(db, session.sessionId)
          return {
            day,
            // With kinds it is theirs, and must not outlast them.
            price: kinds.length ? '0' : yuan(session.price),
            joinNum: guestNum(db, session.sessionId),
            ticketTypeList: kinds.map(show),
          }
        }),
      }
    })
  })

  api.on(partyDetailApi.getPromote, ({ userId, params }) => promotionOf(db, ownParty(userId, params.id)))

  api.on(partyDetailApi.getMemberSearch, ({ userId, body }) => {
    const promoters = promotionOf(db, ownParty(userId, body.partyId)).promoters
    return { list: promoters.split(',').filter(Boolean).slice(0, LOADED).map((promoter) => ({ userId: promoter })) }
  })
}

/** How many promoters the host's form loads. */
const LOADED = 50
