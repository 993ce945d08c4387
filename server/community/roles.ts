import { communityApi } from '@/api/communityApi'
import type { Core, Family } from '../core'
import { remind } from '../message/reminders'
import { refuse } from '../refusal'
import { findUser } from '../user/user'
import { list, record, text, whole } from '../values'
import { findMember, type Member } from './community'
import { leave } from './joining'
import { extend } from './membership'
import { handoverObstacle } from './people'
import { managed, outranks, owned } from './rights'
import { roleTitle } from './titles'

type Role = Member['role']

const isRanked = (role: Role) => role === 'admin' || role === 'special'

/** Those who run a community decide who its people are there, and who goes. */
export const communityRoles: Family = (core: Core) => {
  const { api, db } = core

  const tell = (userId: string, senderId: string, communityId: string, action: string, words: (name: string) => string) => {
    const { name, avatar } = db.one<{ name: string; avatar: string }>('select name, avatar from community where communityId = ?', communityId)!
    remind(core, {
      userId, senderId, targetType: 'community', action, targetId: communityId, targetCover: avatar, isNew: true, content: words(`社群「${name}」`),
    })
  }

  const place = (communityId: string, userId: string, role: Role) => {
    // Who is new among deputies or guests comes last.
    const { last } = db.one<{ last: number }>(
      'select coalesce(max(weight), 0) last from communityMember where communityId = ? and role = ?', communityId, role)!
    const weight = isRanked(role) ? last + 1 : 0
    db.run('update communityMember set role = ?, weight = ? where communityId = ? and userId = ?', role, weight, communityId, userId)
  }

  type Named = { communityId?: unknown; targetUserId?: unknown }

  const named = (actor: string, body: Named) => {
    const communityId = text(body.communityId)
    managed(core, communityId, actor)
    return findMember(db, communityId, text(body.targetUserId))
  }

  /** Nobody acts on themselves, nor on whoever stands as high as they do. */
  const below = (actor: string, body: Named) => {
    const target = named(actor, body) ?? refuse('该用户已不在社群中')
    const { communityId } = target
    return outranks(db, communityId, actor, target.userId) ? target : refuse('非管理权限!', { code: 403 })
  }

  const changes = [
    { call: communityApi.setMemberToAdmin, from: 'member', to: 'admin' },
    { call: communityApi.setAdminToMember, from: 'admin', to: 'member' },
    { call: communityApi.setMemberToSpecial, from: 'member', to: 'special' },
    { call: communityApi.setSpecialToMember, from: 'special', to: 'member' },
  ] as const
  for (const { call, from, to } of changes) {
    api.on(call, ({ userId: actor, body }) => {
      if (from === 'admin' || to === 'admin') owned(core, text(body.communityId), actor)
      const { communityId, userId, role } = below(actor, body)
      // It may be the answer that got lost.
      if (role === to) return
      // Another manager may have decided meanwhile.
      if (role !== from) refuse('该成员的身份已变更,请刷新后再试')
      place(communityId, userId, to)
      tell(userId, actor, communityId, 'role', (name) => `将您设为${name}的${roleTitle(core, communityId, to) || '成员'}`)
    })
  }

  /** Turns over what it finds and answers what holds now. */
  api.on(communityApi.setForbiddenUser, ({ userId: actor, body }) => {
    const { communityId, userId, forbiddenState } = below(actor, body)
    const state = Number(!forbiddenState)
    db.run('update communityMember set forbiddenState = ? where communityId = ? and userId = ?', state, communityId, userId)
    return state
  })

  api.on(communityApi.setRemoveUser, ({ userId: actor, body }) => {
    // Gone already, as where the answer got lost: that is what was wanted.
    if (!named(actor, body)) return
    const { communityId, userId } = below(actor, body)
    leave(core, communityId, userId)
    tell(userId, actor, communityId, 'remove', (name) => `将您移出了${name}`)
  })

  api.on(communityApi.setChangeToQuanzhu, ({ userId: owner, body }) => {
    const { community } = owned(core, text(body.communityId), owner)
    const target = below(owner, body)
    const { communityId, userId } = target
    if (community.feeState && !findUser(db, userId)?.zorviMember) refuse('您选择的转让对象尚未激活Zorvi会员,请重新选择.')
    const obstacle = handoverObstacle(core, communityId, target)
    if (obstacle) refuse(obstacle)
    place(communityId, owner, 'member')
    place(communityId, userId, 'quanzhu')
    // Neither who has built it up nor who runs it now has to renew.
    for (const person of [owner, userId]) extend(core, person, communityId, 'forever')
    tell(userId, owner, communityId, 'role', (name) => `将${name}转让给了您`)
  })

  /** Only those named move: they come first, everybody else follows in the order they had. */
  const sort = (role: Role, communityId: string, given: unknown) => {
    const people = db.all<Member>(
      'select * from communityMember where communityId = ? and role = ? order by weight, joinTime, userId', communityId, role)
    const wanted = new Map(list(given).map(record).map(({ userId, weight }) => [text(userId), whole(weight)]))
    const named = people.filter(({ userId }) => wanted.has(userId))
      .sort((one, other) => wanted.get(one.userId)! - wanted.get(other.userId)!)
    if (!named.length) return
    const rest = people.filter(({ userId }) => !wanted.has(userId))
    for (const [index, { userId }] of [...named, ...rest].entries()) {
      db.run('update communityMember set weight = ? where communityId = ? and userId = ?', index + 1, communityId, userId)
    }
  }
  api.on(communityApi.setAdminSort, ({ userId, body }) => {
    sort('admin', owned(core, text(body.communityId), userId).community.communityId, body.memberList)
  })
  api.on(communityApi.setSpecialSort, ({ userId, body }) => {
    sort('special', managed(core, text(body.communityId), userId).community.communityId, body.memberList)
  })
}
