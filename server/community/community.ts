import { communityApi } from '@/api/communityApi'
import { indexApi } from '@/api/indexApi'
import { partyDetailApi } from '@/api/partyDetailApi'
import type {
  CommunityBrief,
  CommunityPrivacy,
  CommunityRole,
  MemberCard,
  RoleScope,
} from '@contracts/community'
import type { Family } from '../core'
import type { Database } from '../database'
import { refuse } from '../refusal'
import { findUser } from '../user/user'
import { seedCommunities } from './seed'

export interface Community {
  communityId: string
  name: string
  avatar: string
  describe: string
  /** As JSON. */
  resourceList: string
  /** Where it meets. */
  regionId: string
  /** 1 where members may forward its parties. */
  shareState: number
  /** 1 where membership is paid for. */
  feeState: number
  privacy: CommunityPrivacy
  /** Who may publish, comment, and show posts of a private community outside. */
  publish: RoleScope
  comment: RoleScope
  dynamicPrivacyRoleCode: RoleScope
  /** 1 where new members publish from their second day on. */
  oneDayPublishState: number
  /** What its own address ends in; empty without one. */
  websiteSuffix: string
}

type Chosen = CommunityBrief & { role: CommunityRole }

interface Member {
  communityId: string
  userId: string
  role: 'quanzhu' | 'admin' | 'special' | 'member'
  /** The name on the member card; empty without one. */
  nickname: string
  /** 1 while muted. */
  forbiddenState: number
  joinTime: number
}

export const findCommunity = (db: Database, communityId: string) =>
  db.one<Community>('select * from community where communityId = ?', communityId) ?? refuse('社群不存在')

export const findMember = (db: Database, communityId: string, userId: string) =>
  db.one<Member>('select * from communityMember where communityId = ? and userId = ?', communityId, userId)

export const isCommunityMember = (db: Database, communityId: string, userId: string) =>
  !!findMember(db, communityId, userId)

/** As much of the communities as the parties' pages show. */
export const community: Family = ({ api, db, now, seed }) => {
  seed(() => seedCommunities(db, now()))

  db.schema(`
    create table if not exists community (
      communityId text primary key, name text, avatar text, shareState integer, feeState integer,
      describe text default '', resourceList text default '[]', regionId text default '',
      privacy text default 'public', publish text default 'all', comment text default 'all',
      dynamicPrivacyRoleCode text default 'only-admin', oneDayPublishState integer default 0, websiteSuffix text default ''
    );
    create table if not exists communityMember (
      communityId text, userId text, role text, nickname text, forbiddenState integer default 0,
      joinTime integer default 0, privacy text default 'public', primary key (communityId, userId)
    );
    create index if not exists communityOf on communityMember (userId);
  `)

  /** The viewer's own come first. */
  api.on(indexApi.getbrowseList, ({ userId }) =>
    db.all<Chosen>(`select community.communityId, name, avatar, coalesce(role, 'visitor') role from community
      left join communityMember own on own.communityId = community.communityId and own.userId = ?
      order by own.userId is null, community.communityId`, userId))

  api.on(communityApi.getNameAvatarInfo, { open: true }, ({ params }) => {
    const { communityId, name, avatar } = findCommunity(db, params.id)
    return { communityId, name, avatar, view: 1 }
  })

  api.on(partyDetailApi.getAvatar, { open: true }, ({ params }) => {
    const nickname = findMember(db, params.second, params.first)?.nickname ?? ''
    return { existsCard: Number(!!nickname), nickname }
  })

  api.on(communityApi.getCardUserInfo, { open: true }, ({ params: { first: communityId, second: userId } }) => ({
    userId,
    avatar: findUser(db, userId)?.avatar ?? '',
    nickname: findMember(db, communityId, userId)?.nickname ?? '',
  }) as MemberCard)

  api.on(communityApi.getCommunityAuth, { open: true }, ({ userId, params }) =>
    Number(isCommunityMember(db, params.id, userId)))
}
