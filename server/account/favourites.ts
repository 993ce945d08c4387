/*
 * Lets a person mark parties, group talks and posts, and lists the marks. The same request sets a
 * mark and takes it away; where toggleMark answers true for a party or a post, its author is
 * reminded. Whether the person may see the thing is checked on marking and again on listing, so a
 * mark can stay stored while its subject is hidden from the list.
 */
import { myApi } from '@/api/myApi'
import { partyDetailApi } from '@/api/partyDetailApi'
import type { FavouriteRow } from '@contracts/user'
import type { Family } from '../core'
import type { Database } from '../database'
import { findDynamic, remindAuthor, seeDynamic } from '../dynamic/dynamic'
import { remind } from '../message/reminders'
import { aboutParty, leadingSession, seeParty, sessionsOf } from '../party/party'
import { missing, refuse } from '../refusal'
import { seeTalk } from '../talk/talk'
import { paged, text } from '../values'
import { beginningOf } from '../words'
import { toggleMark, type Collectible } from '../user/collected'
import { findUser } from '../user/user'

/**
 * A row of collect. An article is stored as 'dynamic', so 'article' doesn't occur as a source type
 * here.
 */
interface Mark {
  sourceType: Collectible
  sourceId: string
  createTime: number
}

/** What somebody has collected and may still see, the latest first. */
export const marksOf = (db: Database, userId: string) => {
  // Each lookup finds nothing for what this person may not see, which is what the filter goes by.
  // A new kind of mark needs its lookup here.
  const see = { 'party': seeParty, 'talk-group': seeTalk, 'dynamic': seeDynamic }
  // The id settles the order of marks made at the same moment, so that they don't change places
  // between pages.
  return db.all<Mark>('select * from collect where userId = ? order by createTime desc, sourceId desc', userId)
    .filter(({ sourceType, sourceId }) => see[sourceType](db, userId, sourceId))
}

/** Parties, wishes, posts and articles that a person keeps. */
export const favourites: Family = (core) => {
  const { api, db, now } = core
  // The primary key allows one mark per person and thing. It begins with the person, so finding
  // the marks on a thing needs the second index.
  db.schema(`
    create table if not exists collect (
      userId text, sourceType text, sourceId text, createTime integer, primary key (userId, sourceType, sourceId)
    );
    create index if not exists collectOf on collect (sourceType, sourceId);
  `)

  const collectParty = (userId: string, id: string) => {
    const party = seeParty(db, userId, id) ?? missing('局')
    if (!toggleMark(core, userId, 'party', party.partyId)) return
    remind(core, {
      userId: party.userId, senderId: userId, targetType: 'party', action: 'collect', ...aboutParty(party),
      content: `对您的活动「${party.subject}」感兴趣`,
    })
  }

  const collectDynamic = (userId: string, id: string) => {
    const dynamic = findDynamic(db, userId, id)
    if (toggleMark(core, userId, 'dynamic', dynamic.dynamicId)) remindAuthor(core, userId, dynamic, 'collect')
  }

  api.on(partyDetailApi.collectParty, ({ userId, body }) => collectParty(userId, text(body.id)))

  api.on(myApi.setCollect, ({ userId, body }) => {
    const id = text(body.sourceId)
    switch (text(body.sourceType)) {
      case 'party': return collectParty(userId, id)
      // Cards collect an article as a post, the list below names it an article: one mark.
      case 'dynamic':
      case 'article': return collectDynamic(userId, id)
      // The void keeps the answer of toggleMark out of the response, as the other kinds return
      // nothing either.
      case 'talk-group': return void toggleMark(core, userId, 'talk-group', (seeTalk(db, userId, id) ?? missing('群聊')).talkId)
      default: return refuse('无法收藏')
    }
  })

  // Takes the viewer once and then one mark at a time. The lookups below are taken to succeed
  // because marksOf has already dropped what this same viewer can't see.
  const shown = (viewer: string) => ({ sourceType, sourceId, createTime }: Mark): FavouriteRow => {
    // Defaults for the whole row, so each kind sets only the fields it has.
    const row = {
      sourceType, sourceId, collectTime: createTime, subject: '', content: '', contentType: '', multiSession: '0', sessionNum: 0,
    }
    const nicknameOf = (userId: string) => findUser(db, userId)?.nickname ?? ''
    if (sourceType === 'party') {
      const { userId, subject, multiSession, resourceList } = seeParty(db, viewer, sourceId)!
      const { sessionNum } = leadingSession(sessionsOf(db, sourceId), now())
      const sourceInfo = { partyId: sourceId, nickname: nicknameOf(userId), resourceList: JSON.parse(resourceList) }
      return { ...row, subject, multiSession, sessionNum, sourceInfo }
    }
    if (sourceType === 'talk-group') {
      const { userId, subject } = seeTalk(db, viewer, sourceId)!
      const avatar = findUser(db, userId)?.avatar ?? ''
      return { ...row, subject, sourceInfo: { talkId: sourceId, nickname: nicknameOf(userId), avatar } }
    }
    const { userId, categoryName, type, title, content, targetType, resourceList } = seeDynamic(db, viewer, sourceId)!
    return {
      ...row,
      sourceType: categoryName,
      subject: title,
      content: beginningOf(content),
      contentType: type,
      sourceInfo: { dynamicId: sourceId, nickname: nicknameOf(userId), resourceList: JSON.parse(resourceList), targetType },
    }
  }

  // Hidden marks are gone before the list is cut into pages, so they leave no gaps in one.
  api.on(myApi.getFavList, ({ userId, body }) => paged(body, marksOf(db, userId), shown(userId)))
}
