import { forwardApi } from '@/api/forwardApi'
import { indexApi } from '@/api/indexApi'
import { messageApi } from '@/api/messageApi'
import { userApi } from '@/api/userApi'
import type { TalkPrivacy, TalkRow } from '@contracts/message'
import { isCommunityMember } from '../community/community'
import type { Family } from '../core'
import type { Database } from '../database'
import { refuse } from '../refusal'
import { findUser } from '../user/user'
import { paged, text } from '../values'
import { seedTalks } from './seed'

/** A wish: something somebody would like to do with others, and the chat room of its id. */
export interface Talk {
  talkId: string
  userId: string
  communityId: string
  subject: string
  describe: string
  address: string
  /** Both null while no time is set. */
  startTime: number | null
  endTime: number | null
  privacy: TalkPrivacy
  forwardNum: number
  createTime: number
}

const isIn = (db: Database, talkId: string, userId: string) =>
  !!db.one('select 1 from chatMember where groupId = ? and userId = ?', talkId, userId)

const isVisible = (db: Database, viewer: string, { talkId, userId, communityId, privacy }: Talk) =>
  privacy === 'public' || (!!viewer && (userId === viewer || isIn(db, talkId, viewer) ||
    (privacy === 'community-can' && isCommunityMember(db, communityId, viewer))))

/** Nothing when it is gone or not for the viewer. */
export const seeTalk = (db: Database, viewer: string, talkId: string) => {
  const talk = db.one<Talk>('select * from talk where talkId = ?', talkId)
  return talk && isVisible(db, viewer, talk) ? talk : undefined
}

/** As much of the wishes as forwards and lists show. */
export const talk: Family = (core) => {
  const { api, db } = core
  db.schema(`
    create table if not exists talk (
      talkId text primary key, userId text, communityId text, subject text, describe text, address text,
      startTime integer, endTime integer, privacy text, forwardNum integer, createTime integer
    );
    create index if not exists talkOf on talk (userId);
  `)
  core.seed(() => seedTalks(core))

  const summary = ({ talkId, userId, subject, address, startTime, endTime }: Talk) => ({
    talkId, userId, subject, address,
    avatar: findUser(db, userId)?.avatar ?? '',
    startTime: startTime ?? '',
    endTime: endTime ?? '',
  })

  api.on(messageApi.getTalkInfoForward, { open: true }, ({ userId, params }) => {
    const found = seeTalk(db, userId, params.id)
    return found ? summary(found) : null
  })

  /** Also what a party that grows out of it begins with. */
  api.on(messageApi.getTalkInfoEdit, ({ userId, params }) => {
    const found = seeTalk(db, userId, params.id) ?? refuse('群聊不存在')
    const { talkId, communityId, subject, describe, address, startTime, endTime, privacy } = found
    return {
      talkId, communityId, subject, describe, address, privacy,
      userId: found.userId,
      startTime: startTime ?? '',
      endTime: endTime ?? '',
      resourceList: [], fileList: [], dateList: [], defaultTime: '', latitude: '', longitude: '',
      costMin: '', costMax: '', enableCost: 0, publicShowState: 1, shareState: 1,
    }
  })

  const row = (talk: Talk): TalkRow => ({
    ...summary(talk), communityId: talk.communityId, targetId: talk.talkId, targetType: 'talk-group',
  })
  /** Private ones are for the lists of those who take part. */
  const listed = (viewer: string, where = '1', ...values: string[]) =>
    db.all<Talk>(`select * from talk where ${where} order by createTime desc, talkId desc`, ...values)
      .filter((found) => found.privacy !== 'private' && isVisible(db, viewer, found))

  api.on(indexApi.getTalkList, { open: true }, ({ userId, body }) => paged(body, listed(userId), row))
  api.on(userApi.getUserTalkList, { open: true }, ({ userId, body }) =>
    paged(body, listed(userId, 'userId = ?', text(body.userId)), row))

  api.on(forwardApi.setWishForward, ({ userId, body }) => {
    const { talkId } = seeTalk(db, userId, text(body.id)) ?? refuse('群聊不存在')
    db.run('update talk set forwardNum = forwardNum + 1 where talkId = ?', talkId)
  })
}
