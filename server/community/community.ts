import type { Family } from '../core'
import type { Database } from '../database'
import { refuse } from '../refusal'
import { findUser } from '../user/user'
import { seedCommunities } from './seed'

interface Community {
  communityId: string
  name: string
  avatar: string
  /** 1 where members may forward its parties. */
  shareState: number
  /** 1 where membership is paid for. */
  feeState: number
}

interface Member {
  communityId: string
  userId: string
  role: 'quanzhu' | 'admin' | 'special' | 'member'
  /** The name on the member card; empty without one. */
  nickname: string
}

export const findCommunity = (db: Database, communityId: string) =>
  db.one<Community>('select * from community where communityId = ?', communityId) ?? refuse('社群不存在')

const membership = (db: Database, communityId: string, userId: string) =>
  db.one<Member>('select * from communityMember where communityId = ? and userId = ?', communityId, userId)

export const isCommunityMember = (db: Database, communityId: string, userId: string) =>
  !!membership(db, communityId, userId)

/** As much of the communities as the parties' pages show. */
export const community: Family = ({ api, db, seed }) => {
  seed(() => seedCommunities(db))

  db.schema(`
    create table if not exists community (
      communityId text primary key, name text, avatar text, shareState integer, feeState integer
    );
    create table if not exists communityMember (
      communityId text, userId text, role text, nickname text, primary key (communityId, userId)
    );
    create index if not exists communityOf on communityMember (userId);
  `)

  /** The viewer's own come first. */
  api.get('/api/community/list-browse', ({ userId }) =>
    db.all(`select community.communityId, name, avatar, coalesce(role, 'visitor') role from community
      left join communityMember own on own.communityId = community.communityId and own.userId = ?
      order by own.userId is null, community.communityId`, userId))

  api.get('/api/community/name-avatar/:communityId', { open: true }, ({ params }) => {
    const { communityId, name, avatar } = findCommunity(db, params.communityId)
    return { communityId, name, avatar, view: 1 }
  })

  api.get('/api/home-page/community/info/:communityId', { open: true }, ({ userId, params }) => ({
    ...findCommunity(db, params.communityId),
    role: membership(db, params.communityId, userId)?.role ?? 'visitor',
  }))

  api.get('/api/user/community-avatar-info/:userId/:communityId', { open: true }, ({ params }) => {
    const nickname = membership(db, params.communityId, params.userId)?.nickname ?? ''
    return { existsCard: Number(!!nickname), nickname }
  })

  api.get('/api/community/member-card/info/:communityId/:userId', { open: true }, ({ params: { communityId, userId } }) => ({
    userId,
    avatar: findUser(db, userId)?.avatar ?? '',
    nickname: membership(db, communityId, userId)?.nickname ?? '',
  }))

  api.get('/api/community/member/check/:communityId', ({ userId, params }) =>
    Number(isCommunityMember(db, params.communityId, userId)))

  api.get('/api/community/forward-auth/:communityId', ({ userId, params }) => ({
    member: Number(isCommunityMember(db, params.communityId, userId)),
    state: findCommunity(db, params.communityId).shareState,
  }))
}
