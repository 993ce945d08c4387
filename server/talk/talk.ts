/*
 * Stores wishes and serves the endpoints that publish, edit, close, list, like and forward them.
 * What a form sends goes through changesIn, which turns it into columns, and privacyOf, which
 * settles who may see the wish. Reading goes through one of three lookups: findTalk checks nobody,
 * openTalk refuses outsiders of a community's wish, and seeTalk gives undefined for whatever the
 * viewer may not see. The subject is also the room's name in chatGroup, so each change to it has
 * to reach both tables.
 */
import { forwardApi } from '@/api/forwardApi'
import { indexApi } from '@/api/indexApi'
import { messageApi } from '@/api/messageApi'
import { publishApi } from '@/api/publishApi'
import { userApi } from '@/api/userApi'
import type { Resource } from '@contracts/common'
import { longest } from '@contracts/lengths'
import type { TalkPrivacy, TalkRow } from '@contracts/message'
import { openGroup } from '../chat/chat'
import { isInside, refuseOutsider, rightsIn } from '../community/rights'
import type { Core, Family } from '../core'
import type { Database } from '../database'
import { missing, refuse } from '../refusal'
import { resource } from '../resources'
import { collectNum, hasCollected, isTakenUp, toggleMark } from '../user/collected'
import { findUser } from '../user/user'
import { cents, coordinate, list, moment, paged, record, text, whole, yuan } from '../values'
import { seedTalks } from './seed'

/** A wish: something somebody would like to do with others. Its chat room is the group of its id. */
export interface Talk {
  talkId: string
  userId: string
  /**
   * Empty, not null, for a wish outside any community.
   */
  communityId: string
  subject: string
  describe: string
  address: string
  latitude: number | null
  longitude: number | null
  /** Both null while no time is set. */
  startTime: number | null
  endTime: number | null
  /** In cents; null where open. */
  costMin: number | null
  costMax: number | null
  /**
   * A JSON array of pictures as text; parse it before use.
   */
  resourceList: string
  privacy: TalkPrivacy
  /**
   * 0 or 1, as changesIn reduces whatever number is sent.
   */
  publicShowState: number
  forwardNum: number
  /** A closed one is in no list any more; its room goes on. */
  isClosed: number
  createTime: number
}

/**
 * The viewer is empty for somebody who isn't signed in, and then only public wishes pass. The
 * owner and the people in the room see it under any privacy; being inside the community helps only
 * with 'community-can'.
 */
export const isVisible = (db: Database, viewer: string, { talkId, userId, communityId, privacy }: Talk) =>
  privacy === 'public' || (!!viewer && (userId === viewer ||
    !!db.one('select 1 from chatMember where groupId = ? and userId = ?', talkId, viewer) ||
    (privacy === 'community-can' && isInside(db, communityId, viewer))))

/** Nothing when it is gone or not for the viewer. */
export const seeTalk = (db: Database, viewer: string, talkId: string) => {
  const talk = db.one<Talk>('select * from talk where talkId = ?', talkId)
  return talk && isVisible(db, viewer, talk) ? talk : undefined
}

/**
 * Asks nothing about the viewer, so use it only where access is settled elsewhere or doesn't
 * matter.
 */
export const findTalk = (db: Database, talkId: string) =>
  db.one<Talk>('select * from talk where talkId = ?', talkId) ?? missing('群聊')

/** A private one is for whoever was told of it; what is for a community's members stays with them. */
export const openTalk = (db: Database, viewer: string, talkId: string) => {
  // A private wish is handed to any viewer who has its id, while seeTalk would hide it. Choose
  // between the two by whether knowing the id should be enough.
  const found = findTalk(db, talkId)
  return found.privacy === 'community-can' && !isVisible(db, viewer, found) ? refuseOutsider(db, found.communityId) : found
}

/**
 * An unknown id ends in missing and a stranger's wish in the 403, so whatever comes back belongs
 * to userId.
 */
export const ownTalk = (db: Database, userId: string, talkId: string) => {
  const talk = findTalk(db, talkId)
  return talk.userId === userId ? talk : refuse('仅群主可操作', { code: 403 })
}

const summary = (db: Database, { talkId, userId, communityId, subject, address, startTime, endTime }: Talk) => ({
  talkId, userId, communityId, subject, address,
  avatar: findUser(db, userId)?.avatar ?? '',
  startTime: startTime ?? '',
  endTime: endTime ?? '',
})

export const talkRow = (db: Database, talk: Talk): TalkRow => ({
  ...summary(db, talk), targetId: talk.talkId,
})

/** The latest first. Private, closed and dissolved ones are for those who take part. */
export const listedTalks = (db: Database, viewer: string, where = '1', ...values: string[]) =>
  db.all<Talk>(`select talk.* from talk join chatGroup on groupId = talkId
    where state <> '-2' and isClosed = 0 and privacy <> 'private' and ${where}
    order by createTime desc, talkId desc`, ...values).filter((found) => isVisible(db, viewer, found))

const privacies: TalkPrivacy[] = ['public', 'community-can', 'private']

/**
 * A blank field means an open amount and becomes null; "0" isn't blank and goes through cents.
 */
const amount = (value: unknown) => (text(value).trim() ? cents(value) : null)

/** What a form has sent; a field that it leaves out stays as it is. */
const changesIn = (body: Record<string, unknown>): Partial<Talk> => {
  // Only undefined counts as left out. An empty string or null was sent, and so can clear a field.
  const has = (name: string) => body[name] !== undefined
  const costs = ['costMin', 'costMax'].map((name) => amount(body[name]))
  // Swaps the two if they were entered the wrong way round: 5000 and 2000 are stored as 2000 and
  // 5000. With one side open there is nothing to compare, and null must stay on its side.
  if (costs[0] !== null && costs[1] !== null) costs.sort((a, b) => a! - b!)
  // Pictures after the ninth are dropped without a message.
  const pictures = list(body.resourceList).slice(0, 9).map((one) => resource(one, 'image', '请选择图片'))
  // Spreading false adds no key, so the result holds just the fields that were sent. setTalkUpdate
  // puts these keys into its SQL as column names, so they must be written out here and never be
  // taken from the body. The costs go in only as a pair, as they were sorted together.
  return {
    // Blanks are a name, too.
    ...(has('subject') && { subject: text(body.subject, longest.groupName) || refuse('请输入主题') }),
    ...(has('describe') && { describe: text(body.describe, longest.roomDescription) }),
    ...(has('startTime') && { startTime: moment(body.startTime) ?? null }),
    ...(has('endTime') && { endTime: moment(body.endTime) ?? null }),
    ...(has('costMin') && has('costMax') && { costMin: costs[0], costMax: costs[1] }),
    ...(has('address') && { address: text(body.address, 300) }),
    ...(has('latitude') && { latitude: coordinate(body.latitude) }),
    ...(has('longitude') && { longitude: coordinate(body.longitude) }),
    ...(has('resourceList') && { resourceList: JSON.stringify(pictures) }),
    ...(has('publicShowState') && { publicShowState: Number(whole(body.publicShowState, 1) !== 0) }),
  }
}

/** What a wish has that tells nothing more; each list reads these. */
const blank = { describe: '', address: '', resourceList: '[]', publicShowState: 1 }

/** "非公开" without a community is for nobody but those who take part. */
const privacyOf = (core: Core, userId: string, communityId: string, given: unknown): TalkPrivacy => {
  // An unknown or absent value counts as 'public' and is narrowed below like a chosen one.
  const privacy = privacies.find((known) => known === given) ?? 'public'
  // Without a community there are no members to show it to, so 'community-can' becomes 'private'.
  if (!communityId) return privacy === 'community-can' ? 'private' : privacy
  const { mayForward } = rightsIn(core, communityId, userId)
  // Somebody without mayForward can't carry a wish out of the community: 'public' shrinks to
  // 'community-can', while 'private' stays as chosen.
  return privacy === 'public' && !mayForward ? 'community-can' : privacy
}

export const talk: Family = (core) => {
  const { api, db } = core
  db.schema(`
    create table if not exists talk (
      talkId text primary key, userId text, communityId text, subject text, describe text, address text,
      latitude real, longitude real, startTime integer, endTime integer, costMin integer, costMax integer,
      resourceList text default '[]', privacy text, publicShowState integer default 1, forwardNum integer, isClosed integer default 0, createTime integer
    );
    create index if not exists talkOf on talk (userId);
    create index if not exists talkIn on talk (communityId);
  `)
  core.seed(() => seedTalks(core))

  // Writing

  /** Who has come or asked meanwhile did so for what they saw, and where. */
  const refuseTaken = (talkId: string, userId: string) => {
    // The owner's own membership doesn't count, but a single question does, whoever asked it.
    const isTaken = db.one('select 1 from chatMember where groupId = ? and userId <> ?', talkId, userId) ??
      db.one('select 1 from talkQuestion where talkId = ?', talkId)
    if (isTaken || isTakenUp(db, userId, talkId)) refuse('群聊已创建且有人参与,请在群聊中修改')
  }

  // Needs both signs of life: closing sets isClosed on the wish, while dissolving changes only the
  // state of its room.
  const isOpen = (talkId: string) =>
    db.one("select 1 from talk join chatGroup on groupId = talkId where talkId = ? and isClosed = 0 and state <> '-2'", talkId)

  api.on(publishApi.setTalkCreate, { stands: isOpen }, ({ userId, body, newId, isAgain }) => {
    const communityId = text(body.communityId)
    if (communityId) {
      const { mayPublish, isNew } = rightsIn(core, communityId, userId)
      // Newcomers are turned away even where mayPublish is true.
      if (!mayPublish || isNew) refuse('您暂无在该社群发布的权限')
    }
    // The order of the spreads matters: blank fills what the form left out, the sent fields go
    // over it, and the checked communityId and privacy come last. An absent subject is sent on as
    // an empty string, so that changesIn refuses it and doesn't skip it.
    const given = { ...blank, ...changesIn({ ...body, subject: body.subject ?? '' }), communityId, privacy: privacyOf(core, userId, communityId, body.privacy) }
    const talkId = newId()
    // Publishing again writes over the same wish, so this must come before the put, which also
    // sets forwardNum back to 0 and createTime to now.
    if (isAgain) refuseTaken(talkId, userId)
    db.put('talk', { talkId, userId, forwardNum: 0, isClosed: 0, createTime: core.now(), ...given })
    // The first picture becomes the room's. Without one this is empty, and notices then show the
    // owner's avatar.
    const groupAvatar = text(list(body.resourceList).map(record)[0]?.url)
    // On a repeat the room already exists under this id, so it is brought up to date and not
    // opened a second time.
    if (isAgain) db.run('update chatGroup set name = ?, groupAvatar = ?, communityId = ? where groupId = ?', given.subject!, groupAvatar, communityId, talkId)
    else openGroup(core, { groupId: talkId, name: given.subject!, userId, groupAvatar, type: 'talk-group', communityId })
    return { talkId, userId }
  })

  api.on(messageApi.setTalkUpdate, ({ userId, body }) => {
    // The communityId comes from the stored row, not from the body: an edit can't move a wish, and
    // its privacy is judged by the community it is in.
    const { talkId, communityId } = ownTalk(db, userId, text(body.talkId))
    const changes = {
      ...changesIn(body),
      ...(body.privacy !== undefined && { privacy: privacyOf(core, userId, communityId, body.privacy) }),
    }
    const names = Object.keys(changes)
    // With nothing sent, the statement would have an empty set list and fail.
    if (names.length) {
      // Keys and values come from the same object and so in the same order: subject and address
      // give "subject = ?, address = ?", with talkId bound last.
      db.run(`update talk set ${names.map((name) => `${name} = ?`).join(', ')} where talkId = ?`, ...Object.values(changes), talkId)
    }
    // An empty subject was refused in changesIn, so this is skipped only when none was sent.
    if (changes.subject) db.run('update chatGroup set name = ? where groupId = ?', changes.subject, talkId)
  })

  api.on(messageApi.setTalkCancel, ({ userId, body }) => {
    // Touches only the wish; its chatGroup row and members stay as they are.
    db.run('update talk set isClosed = 1 where talkId = ?', ownTalk(db, userId, text(body.id)).talkId)
  })

  // Reading

  api.on(messageApi.getTalkInfoForward, { open: true }, ({ userId, params }) => {
    // Answers null where getTalkHomeInfo refuses, so the caller has to expect an empty result.
    const found = seeTalk(db, userId, params.id)
    return found ? summary(db, found) : null
  })

  api.on(messageApi.getTalkHomeInfo, { open: true }, ({ userId, params }) => {
    const found = openTalk(db, userId, params.id)
    return {
      ...talkRow(db, found),
      nickname: findUser(db, found.userId)?.nickname ?? '',
      describe: found.describe,
      like: Number(hasCollected(db, userId, 'talk-group', found.talkId)),
      likeNum: collectNum(db, 'talk-group', found.talkId),
      forwardNum: found.forwardNum,
    }
  })

  api.on(messageApi.setTalkLike, ({ userId, body }) => {
    // A second call takes the like back. openTalk comes first, so nobody marks a community's wish
    // from outside.
    toggleMark(core, userId, 'talk-group', openTalk(db, userId, text(body.id)).talkId)
  })

  /** As its owner edits it; also what a party that grows out of it begins with. */
  api.on(messageApi.getTalkInfoEdit, ({ userId, params }) => {
    // openTalk and not ownTalk, because people other than the owner may start a party from it.
    const found = openTalk(db, userId, params.id)
    const { talkId, communityId, subject, describe, address, startTime, endTime, privacy, publicShowState, costMin, costMax } = found
    const resourceList = JSON.parse(found.resourceList) as Resource[]
    // Null is shown as an empty field, while 0 is a real amount and goes through yuan.
    const money = (value: number | null) => (value === null ? '' : yuan(value))
    return {
      talkId, communityId, subject, describe, address, privacy, publicShowState, resourceList,
      userId: found.userId,
      startTime: startTime ?? '',
      endTime: endTime ?? '',
      fileList: resourceList,
      dateList: [],
      defaultTime: '',
      latitude: found.latitude ?? '',
      longitude: found.longitude ?? '',
      costMin: money(costMin),
      costMax: money(costMax),
      enableCost: 1,
      shareState: communityId ? rightsIn(core, communityId, userId).community.shareState : 1,
    }
  })

  api.on(indexApi.getTalkList, { open: true }, ({ userId, body }) =>
    paged(body, listedTalks(db, userId), (found) => talkRow(db, found)))
  api.on(userApi.getUserTalkList, { open: true }, ({ userId, body }) =>
    paged(body, listedTalks(db, userId, 'talk.userId = ?', text(body.userId)), (found) => talkRow(db, found)))

  api.on(forwardApi.setWishForward, ({ userId, body }) => {
    // A wish the viewer may not see gets the same answer as one that doesn't exist.
    const { talkId } = seeTalk(db, userId, text(body.id)) ?? missing('群聊')
    // Counted inside the statement, without reading the number first. Each call adds one, even
    // from the same person.
    db.run('update talk set forwardNum = forwardNum + 1 where talkId = ?', talkId)
  })
}
