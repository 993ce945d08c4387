/*
 * Runs the endpoints through which people join, leave, are removed from and look into chat groups,
 * and through which owners rename or dissolve them. A wish's talkId is also its room's groupId, so
 * one id reads talk, chatGroup and chatMember alike. Removal leaves a row in roomBarred, that row
 * turns the next join into a waiting roomApplication, and decideRoom settles it and lifts the bar
 * on a yes. Groups of party sessions share the later handlers, where the end of the session
 * decides what a room may do at any time.
 */
import { messageApi } from '@/api/messageApi'
import type { ExamineInfo } from '@contracts/check'
import type { Resource } from '@contracts/common'
import { longest } from '@contracts/lengths'
import { dismissGroup, isMember, joinGroup, leaveGroup, members, sendSystemMessage, type Group } from '../chat/chat'
import type { Core, Family } from '../core'
import { notify } from '../message/notice'
import { openChat, visitParty } from '../party/party'
import { missing, refuse } from '../refusal'
import { complain } from '../user/blocks'
import { brief, findUser } from '../user/user'
import { needed, text } from '../values'
import { findTalk, openTalk, ownTalk, type Talk } from './talk'

// The people of a wish's room, and what its owner decides about them. Parties' groups follow their sessions.

/** Who was removed or refused asks before they come in again; everybody else just joins. */
interface Application {
  recordId: string
  talkId: string
  userId: string
  /** 0 waits, 1 passed, -1 refused, -2 the room is gone. */
  state: number
  createTime: number
}

/**
 * Takes a session's id as well as a wish's, since both serve as groupId. Callers destructure the
 * result at once, because a row that isn't there ends in missing and not in undefined.
 */
export const findGroup = ({ db }: Core, groupId: string) =>
  db.one<Group>('select * from chatGroup where groupId = ?', groupId) ?? missing('群聊')

/** A room without a picture has its owner's face. */
const coverOf = (core: Core, talkId: string) => {
  const { groupAvatar, userId } = findGroup(core, talkId)
  // An empty groupAvatar falls through just as null does. If the owner isn't found either, the
  // cover is an empty string.
  return groupAvatar || (findUser(core.db, userId)?.avatar ?? '')
}

/**
 * The first id after talkId receives the notice and the second one caused it. An application goes
 * to the owner from the applicant, a decision the other way round, so check the order at each
 * call.
 */
const tell = (core: Core, talkId: string, userId: string, senderId: string, action: string, content: string) =>
  notify(core, {
    userId, senderId, targetType: 'talk-group', action, targetId: talkId, content,
    targetCover: coverOf(core, talkId), extra: { talkId },
  })

/**
 * Checks no privacy itself: the endpoint calls openTalk first, and the seed calls this directly.
 */
const join = (core: Core, userId: string, talkId: string) => {
  const { db } = core
  const { userId: owner, subject } = findTalk(db, talkId)
  // A group's state is text, so it is compared with '-2', while the state of an application is a
  // number.
  if (findGroup(core, talkId).state === '-2') refuse('该群组已解散')
  if (isMember(core, talkId, userId)) return
  // Without a bar there is nothing to ask, so the person is in at once and the owner gets no
  // application.
  if (!db.one('select 1 from roomBarred where talkId = ? and userId = ?', talkId, userId)) return joinGroup(core, talkId, userId)
  // One waiting application per person and room is enough. A refused one has state -1 and isn't
  // found here, so after a refusal the person can ask again.
  if (db.one('select 1 from roomApplication where talkId = ? and userId = ? and state = 0', talkId, userId)) return
  db.insert('roomApplication', { recordId: core.id(), talkId, userId, state: 0, createTime: core.now() })
  tell(core, talkId, owner, userId, 'enroll-apply', `申请加入「${subject}」`)
  sendSystemMessage(core, userId, owner, '申请加入您的群聊')
}

/** The applications to the rooms that somebody owns, as the review page shows them. */
export const roomApplications = (core: Core, owner: string): ExamineInfo[] =>
  core.db.all<Application & { subject: string }>(`select roomApplication.*, subject from roomApplication join talk using (talkId)
    where talk.userId = ?`, owner).map(({ recordId, talkId, userId, state, createTime, subject }) => ({
    ...brief(findUser(core.db, userId) ?? missing('用户'), core.now()),
    recordId, createTime, subject,
    checkType: 'talk-group-enroll',
    state: String(state),
    cover: coverOf(core, talkId),
    sessionNum: 1,
    totalSession: 1,
    joinPlayer: members(core, talkId).length,
    canPlayer: '',
    formState: 0,
  }))

/** The owner's word on such an application; answers false for the id of another kind. */
export const decideRoom = (core: Core, owner: string, recordId: string, isPassed: boolean) => {
  const { db } = core
  const found = db.one<Application>('select * from roomApplication where recordId = ?', recordId)
  if (!found) return false
  const { talkId, userId, state } = found
  // Ownership is checked before the state, so a stranger gets the 403 whether or not the
  // application is settled.
  const { subject } = ownTalk(db, owner, talkId)
  // Has to come before the next check, which would catch -2 too and give the wrong message.
  if (state === -2) refuse('申请已过期')
  // Both 1 and -1 count as true, so an answer can't be changed later; only 0 goes on.
  if (state) refuse('申请已处理')
  db.run('update roomApplication set state = ? where recordId = ?', isPassed ? 1 : -1, recordId)
  if (isPassed) {
    // Once the bar is gone, somebody who leaves and returns joins directly. After a refusal the
    // bar stays and the next try is an application again.
    db.run('delete from roomBarred where talkId = ? and userId = ?', talkId, userId)
    joinGroup(core, talkId, userId)
    tell(core, talkId, userId, owner, 'enroll-check-ok', `通过了您加入「${subject}」的申请`)
  } else tell(core, talkId, userId, owner, 'enroll-check-reject', `未通过您加入「${subject}」的申请`)
  return true
}

export const rooms: Family = (core) => {
  const { api, db } = core
  // roomApplication has no unique key on room and person, because one person may apply several
  // times in a row. In roomBarred the pair is the key, which the "insert or ignore" at removal
  // relies on.
  db.schema(`
    create table if not exists roomApplication (recordId text primary key, talkId text, userId text, state integer, createTime integer);
    create index if not exists roomApplicationOf on roomApplication (talkId, userId);
    create table if not exists roomBarred (talkId text, userId text, primary key (talkId, userId));
  `)

  /** For each room three people who were once removed ask again; two have their answer. */
  core.seed(() => {
    const people = db.all<{ userId: string }>('select userId from user order by userId')
    db.all<Talk>('select * from talk order by talkId').forEach(({ talkId, userId: owner }, index) => {
      // Each room starts four people further on, so that the applicants differ: the room at index
      // 2 skips the first eight and takes up to three of the rest who aren't members. Past the end
      // of the list a room gets none.
      const outside = people.slice(index * 4).filter(({ userId }) => !isMember(core, talkId, userId)).slice(0, 3)
      outside.forEach(({ userId }, place) => {
        // The bar must be there before join runs, or join would let the person in and leave no
        // application to read back below.
        db.insert('roomBarred', { talkId, userId })
        join(core, userId, talkId)
        const { recordId } = db.one<Application>('select * from roomApplication where talkId = ? and userId = ?', talkId, userId)!
        // In before the answer, so that the group doesn't tell of it as news.
        if (place === 1) db.insert('chatMember', { groupId: talkId, userId })
        // Place 0 stays waiting, place 1 is passed and place 2 is refused.
        if (place) decideRoom(core, owner, recordId, place === 1)
      })
    })
  })

  // openTalk turns away outsiders of a community's wish before join, which looks the wish up
  // without asking who wants in.
  api.on(messageApi.setTalkJoin, ({ userId, body }) => join(core, userId, openTalk(db, userId, text(body.id)).talkId))

  // Serves both setTalkOut and setGroupOut. Leaving of one's own accord writes no bar, so the way
  // back stays open.
  const quit = (userId: string, talkId: string) => {
    const { userId: owner, subject } = findTalk(db, talkId)
    if (owner === userId) refuse('群主不能退出群聊')
    // Whoever isn't in, such as after a second tap, ends here without a notice to the owner.
    if (!isMember(core, talkId, userId)) return
    leaveGroup(core, talkId, userId)
    tell(core, talkId, owner, userId, 'member-quit', `退出了「${subject}」`)
  }
  api.on(messageApi.setTalkOut, ({ userId, body }) => quit(userId, text(body.talkId)))

  api.on(messageApi.setTalkRemove, ({ userId: owner, body }) => {
    const { talkId, subject } = ownTalk(db, owner, text(body.talkId))
    const chosen = text(body.ids).split(',')
    // Goes through the members and not through the sent ids, so strangers, the owner and repeated
    // ids do no harm: "7,7,9" removes 7 once, and 9 only if 9 is in. The filter makes a new array,
    // which the removals in the loop don't touch.
    for (const userId of members(core, talkId).filter((id) => id !== owner && chosen.includes(id))) {
      leaveGroup(core, talkId, userId, owner)
      db.run('insert or ignore into roomBarred values (?, ?)', talkId, userId)
      tell(core, talkId, userId, owner, 'member-remove', `已将您移出「${subject}」`)
    }
  })

  api.on(messageApi.getTalkCheckUser, ({ userId, params }) => Number(isMember(core, params.id, userId)))

  api.on(messageApi.getTalkUserList, ({ userId: viewer, body }) => {
    const { talkId, userId: owner } = openTalk(db, viewer, text(body.talkId))
    // Members whose user isn't found are dropped, and total counts the list after that, so it can
    // be lower than the number of members.
    const list = members(core, talkId).flatMap((userId) => {
      const user = findUser(db, userId)
      return user ? [{ ...brief(user, core.now()), tag: user.tag, role: userId === owner ? 'master' as const : 'member' as const }] : []
    })
    return { list, total: list.length, pages: 1 }
  })

  api.on(messageApi.setGroupComplain, ({ userId, body }) => {
    // Going through findGroup stops a complaint about a group that doesn't exist.
    complain(core, userId, findGroup(core, text(body.talkId)).groupId)
  })

  // What holds for every group

  /** Also where its host has taken it out of the schedule. */
  const isOver = (sessionId: string) =>
    !db.one('select 1 from partySession where sessionId = ? and endTime > ? and not cancelled', sessionId, core.now())

  // The part of the group's answer that only a room has. It is spread in last, so where a name
  // occurs in both, such as createTime, the wish's value wins.
  const wishOf = (groupId: string) => {
    const { talkId, subject, describe, resourceList, startTime, endTime, createTime } = findTalk(db, groupId)
    return {
      talkId, subject, describe, createTime,
      resourceList: JSON.parse(resourceList) as Resource[],
      startTime: startTime ?? '',
      endTime: endTime ?? '',
    }
  }

  api.on(messageApi.getGroupInfo, { open: true }, ({ params: { id }, userId }) => {
    // A session's chat opens with its first visitor.
    if (db.one('select 1 from partySession where sessionId = ?', id)) openChat(core, id)
    // Read only after openChat, since a session nobody has visited may have no group row until
    // then.
    const group = findGroup(core, id)
    const owner = findUser(db, group.userId)
    const isOwner = group.userId === userId
    const isIn = isMember(core, id, userId)
    const isRoom = group.type === 'talk-group'
    // Called for its refusal alone; the result isn't needed.
    if (isRoom) openTalk(db, userId, id)
    else if (!isIn && group.partyId) visitParty(db, userId, group.partyId)
    // A room can be left or dissolved at any time. A session's group has to wait until the session
    // has ended or is cancelled.
    const mayEnd = isRoom || isOver(id)
    // quit and dismiss tell the app which button to offer, and never both: in a group that is
    // over, a member gets quit 1 and dismiss 0, the owner quit 0 and dismiss 1. While a session is
    // still ahead, both are 0 for everybody.
    return {
      ...group,
      nickname: owner?.nickname ?? '',
      avatar: owner?.avatar ?? '',
      memberNum: members(core, id).length,
      member: Number(isIn),
      quit: Number(isIn && !isOwner && mayEnd),
      dismiss: Number(isOwner && group.state !== '-2' && mayEnd),
      ...(isRoom && wishOf(id)),
    }
  })

  // The counterpart of ownTalk for any kind of group; it hands back the row, so callers needn't
  // read it again.
  const ownGroup = (userId: string, groupId: string) => {
    const group = findGroup(core, groupId)
    return group.userId === userId ? group : refuse('仅群主可操作', { code: 403 })
  }

  api.on(messageApi.getGroupUserList, ({ userId, params }) => {
    const groupId = params.second
    // Stricter than getTalkUserList, which also answers people who may see the wish but haven't
    // joined.
    if (!isMember(core, groupId, userId)) refuse('您当前不在此群组')
    return members(core, groupId).flatMap((id) => {
      const user = findUser(db, id)
      return user ? [brief(user, core.now())] : []
    })
  })

  api.on(messageApi.setGroupUpdateName, ({ userId, body }) => {
    const { groupId, type } = ownGroup(userId, text(body.groupId))
    const name = needed(body.name, '请输入群名称', longest.groupName)
    db.run('update chatGroup set name = ? where groupId = ?', name, groupId)
    // A room is called as its wish.
    if (type === 'talk-group') db.run('update talk set subject = ? where talkId = ?', name, groupId)
  })

  api.on(messageApi.setGroupUpdateAvatar, ({ userId, body }) => {
    const { groupId } = ownGroup(userId, text(body.groupId))
    db.run('update chatGroup set groupAvatar = ? where groupId = ?', needed(body.groupAvatar, '请选择图片', 1000), groupId)
  })

  /** Ticket holders stay reachable until their session is over. */
  api.on(messageApi.setGroupOut, ({ userId, body }) => {
    const { groupId, type, userId: owner } = findGroup(core, text(body.id))
    // Rooms take the path that tells the owner; quit has its own check for the owner, so the ones
    // below are for session groups.
    if (type === 'talk-group') return quit(userId, groupId)
    if (owner === userId) refuse('群主不能退出群聊')
    if (!isOver(groupId)) refuse('活动结束后才能退出群聊')
    leaveGroup(core, groupId, userId)
  })

  api.on(messageApi.setTalkDiss, ({ userId, body }) => {
    const { groupId, type, state } = ownGroup(userId, text(body.groupId))
    // Dissolving twice is no error, but dismissGroup runs only the first time.
    if (state === '-2') return
    if (type !== 'talk-group' && !isOver(groupId)) refuse('活动结束后才能解散群聊')
    dismissGroup(core, groupId, userId)
    // Only waiting applications expire; answered ones keep their 1 or -1. decideRoom then refuses
    // the expired ones. For a session's group no row matches.
    db.run('update roomApplication set state = -2 where talkId = ? and state = 0', groupId)
  })
}
