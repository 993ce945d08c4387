import { communityApi } from '@/api/communityApi'
import { indexApi } from '@/api/indexApi'
import type {
  CommunityBrief,
  CommunityPrivacy,
  CommunityRole,
  RoleScope,
} from '@contracts/community'
import type { Family } from '../core'
import type { Database } from '../database'
import { missing } from '../refusal'
import { describeCommunities, seedCommunities } from './seed'

export interface Community {
  communityId: string
  name: string
  avatar: string
  describe: string
  describeHtml: string
  /** Names joined by ",". */
  tag: string
  /** As JSON. */
  resourceList: string
  /** Where it meets. */
  regionId: string
  /** 1 where members may forward its parties. */
  shareState: number
  /** 1 where membership is paid for. */
  feeState: number
  /** 1 where renewing costs less. */
  continueFeeState: number
  privacy: CommunityPrivacy
  /** "disable" keeps it out of lists and searches. */
  show: 'enable' | 'disable'
  /** 1: people may apply; else by invitation only. */
  joinState: number
  /** 1: a manager decides who joins. */
  enableCheck: number
  /** 1: whoever joins answers the questions, kept as JSON. */
  formState: number
  formItem: string
  /** Who may give memberships away, and whether that is offered at all. */
  invite: RoleScope
  openMemberState: number
  /** Who may publish, comment, and show posts of a private community outside. */
  publish: RoleScope
  comment: RoleScope
  dynamicPrivacyRoleCode: RoleScope
  /** 1 where new members publish from their second day on. */
  oneDayPublishState: number
  /** What its own address ends in; empty without one. */
  websiteSuffix: string
  createTime: number
  isDismissed: number
}

type Chosen = CommunityBrief & { role: CommunityRole }

export interface Member {
  communityId: string
  userId: string
  role: 'quanzhu' | 'admin' | 'special' | 'member'
  /** The name on the member card; empty without one. */
  nickname: string
  /** 1 while muted. */
  forbiddenState: number
  joinTime: number
  /** Who outside the community may know of it. */
  privacy: 'public' | 'private' | 'fans-can'
  /** Its place among those of its role; the lowest comes first. */
  weight: number
}

export const findCommunity = (db: Database, communityId: string) =>
  db.one<Community>('select * from community where communityId = ? and isDismissed = 0', communityId) ?? missing('社群')

export const findMember = (db: Database, communityId: string, userId: string) =>
  db.one<Member>('select * from communityMember where communityId = ? and userId = ?', communityId, userId)

export const ownerOf = (db: Database, communityId: string) =>
  db.one<Member>("select * from communityMember where communityId = ? and role = 'quanzhu'", communityId)!.userId

export const isCommunityMember = (db: Database, communityId: string, userId: string) =>
  !!findMember(db, communityId, userId)

/** Takes what was said on the square while it was public from there. Parties stay open: strangers may have signed up. */
export const closeContent = (db: Database, communityId: string) => {
  db.run('update dynamic set publicShowState = 0 where communityId = ?', communityId)
  db.run("update talk set privacy = 'community-can' where communityId = ? and privacy = 'public'", communityId)
}

/** As much of the communities as the parties' pages show. */
export const community: Family = ({ api, db, now, seed }) => {
  seed(() => seedCommunities(db, now()))
  // Before that the demo world had only their names.
  db.since('community.tag', () => describeCommunities(db, now()))

  db.schema(`
    create table if not exists community (
      communityId text primary key, name text, avatar text, describe text default '', describeHtml text default '',
      tag text default '', resourceList text default '[]', regionId text default '', websiteSuffix text default '',
      shareState integer default 1, feeState integer default 0, continueFeeState integer default 1,
      privacy text default 'public', show text default 'enable', joinState integer default 1, enableCheck integer default 0,
      formState integer default 0, formItem text default '[]', invite text default 'only-admin', openMemberState integer default 1,
      publish text default 'all', comment text default 'all', dynamicPrivacyRoleCode text default 'only-admin',
      oneDayPublishState integer default 0, createTime integer default 0, isDismissed integer default 0
    );
    create table if not exists communityMember (
      communityId text, userId text, role text, nickname text default '', forbiddenState integer default 0,
      joinTime integer default 0, privacy text default 'public', weight integer default 0, primary key (communityId, userId)
    );
    create table if not exists communityPast (
      communityId text, userId text, joinTime integer default 0, leaveTime integer, forbiddenState integer, primary key (communityId, userId)
    );
    create index if not exists communityOf on communityMember (userId);
  `)

  /** The viewer's own come first. */
  api.on(indexApi.getbrowseList, ({ userId }) =>
    db.all<Chosen>(`select community.communityId, name, avatar, coalesce(role, 'visitor') role from community
      left join communityMember own on own.communityId = community.communityId and own.userId = ?
      where isDismissed = 0 and (show = 'enable' or own.userId is not null)
      order by own.userId is null, community.communityId`, userId))

  api.on(communityApi.getNameAvatarInfo, { open: true }, ({ params }) => {
    // What once belonged to it still names it.
    const { communityId, name, avatar, isDismissed } =
      db.one<Community>('select * from community where communityId = ?', params.id) ?? missing('社群')
    return { communityId, name, avatar, view: Number(!isDismissed) }
  })

  api.on(communityApi.getCommunityAuth, { open: true }, ({ userId, params }) =>
    Number(isCommunityMember(db, params.id, userId)))
}
