/*
 * Lets managers look up and switch the marks on a community's posts, parties and wishes, and list
 * what carries them. `state` and `flip` build one handler for each pairing of mark and kind, so
 * the rules stand in one place. Requests pass `managed` before content is read or changed. The
 * lists go from the marks through `readMarked`, so a manager sees no more than the content's own
 * privacy allows.
 */
import { communityApi } from '@/api/communityApi'
import type { ManageState } from '@contracts/community'
import type { Context, Family } from '../core'
import { dynamicRow } from '../dynamic/dynamic'
import { partyRows } from '../party/feed'
import { missing } from '../refusal'
import { paged, text } from '../values'
import { findMember } from '../community/community'
import { wishRow } from './content'
import { authorIn, flipMark, hasMark, marksOf, type Mark } from '../marks/community'
import { readMarked, type Content } from './marked'
import { managed, outranks } from '../community/rights'

/** What the managers decide about the posts, parties and wishes of their community. */
export const curation: Family = (core) => {
  const { api, db } = core
  // The kind is also the table's name and, with `Id` added, the field that carries the id in
  // requests and rows.
  type Kind = keyof Content

  const state = (kind: Kind) =>
    ({ userId, body }: Context<{ communityId: string; targetId: string }>): ManageState => {
      const [communityId, targetId] = [text(body.communityId), text(body.targetId)]
      managed(core, communityId, userId)
      const author = authorIn(core, communityId, kind, targetId)
      const member = findMember(db, communityId, author)
      const has = (mark: Mark) => hasMark(core, communityId, mark, kind, targetId)
      // The marks are those of the content, while the last three fields concern its author. An
      // author who has left gives `forbidden` 0 and `member` 0. `remove` is 1 when the viewer
      // outranks the author, as an owner does a plain member.
      return {
        top: has('top'),
        notice: has('notice'),
        recommend: has('recommend'),
        hidden: has('hidden'),
        forbidden: member?.forbiddenState ?? 0,
        member: Number(!!member),
        remove: Number(outranks(db, communityId, userId, author)),
      }
    }
  api.on(communityApi.getDynamicState, state('dynamic'))
  // Reads like its two neighbours and changes nothing, in spite of the name.
  api.on(communityApi.setPartyState, state('party'))
  api.on(communityApi.getTalkState, state('talk'))

  const flip = (mark: Mark, kind: Kind) =>
    ({ userId, body }: Context<{ communityId: string } & { [id in `${Kind}Id`]?: string }>) => {
      const [communityId, targetId] = [text(body.communityId), text(body[`${kind}Id`])]
      managed(core, communityId, userId)
      // Called for its refusal and not for the author it returns: content outside this community
      // stops here, before a mark is written.
      authorIn(core, communityId, kind, targetId)
      // Answers with the new position of the switch, 1 when the mark is now set and 0 when it is
      // now gone.
      return flipMark(core, communityId, mark, kind, targetId)
    }
  api.on(communityApi.setDynamicNotice, flip('notice', 'dynamic'))
  api.on(communityApi.setDynamicRecommend, flip('recommend', 'dynamic'))
  api.on(communityApi.setDynamicHidden, flip('hidden', 'dynamic'))
  api.on(communityApi.setPartyTop, flip('top', 'party'))
  api.on(communityApi.setPartyRecommend, flip('recommend', 'party'))
  api.on(communityApi.setPartyHidden, flip('hidden', 'party'))
  api.on(communityApi.setTalkHidden, flip('hidden', 'talk'))

  /** Those of a kind that have a mark, the last marked first. */
  const marked = <Type extends Kind>({ userId, body }: Context<{ communityId: string }>, mark: Mark, kind: Type) => {
    const communityId = text(body.communityId)
    managed(core, communityId, userId)
    // A mark whose content is gone or closed to this manager is left out of the list, though the
    // mark itself stays. `isShown` travels along for the notices.
    return marksOf(core, communityId, mark).filter(({ targetType }) => targetType === kind).flatMap(({ targetId, isShown }) => {
      const found = readMarked(db, userId, kind, targetId)
      return found ? [{ found, isShown }] : []
    })
  }

  api.on(communityApi.getHiddenDynamic, (context) =>
    paged(context.body, marked(context, 'hidden', 'dynamic'), ({ found }) => dynamicRow(core, context, found)))
  api.on(communityApi.getHiddenParty, (context) => {
    const { entryOf, row } = partyRows(core)
    return paged(context.body, marked(context, 'hidden', 'party'), ({ found }) => row(entryOf(found)))
  })
  api.on(communityApi.getHiddenWish, (context) =>
    paged(context.body, marked(context, 'hidden', 'talk'), ({ found }) => wishRow(core, found)))

  // Notices that are switched off are listed here too, with `displayState` 0, so that a manager
  // can turn them on again. Visitors don't get those.
  api.on(communityApi.getNoticeDetailList, (context) =>
    paged(context.body, marked(context, 'notice', 'dynamic'), ({ found, isShown }) =>
      ({ ...dynamicRow(core, context, found), displayState: isShown })))

  api.on(communityApi.setNotice, ({ userId, body }) => {
    const [communityId, dynamicId] = [text(body.communityId), text(body.dynamicId)]
    managed(core, communityId, userId)
    // `1 - isShown` turns 1 into 0 and 0 into 1 in a single statement. The notice keeps its mark
    // either way; `flip('notice', 'dynamic')` is what takes it off.
    const changed = db.run(`update communityMark set isShown = 1 - isShown
      where communityId = ? and mark = 'notice' and targetId = ?`, communityId, dynamicId)
    // No changed row means that this post isn't a notice here. Past this line the row is sure to
    // exist, which the `!` below relies on.
    if (!changed) missing('公告')
    return db.one<{ isShown: number }>("select isShown from communityMark where communityId = ? and mark = 'notice' and targetId = ?",
      communityId, dynamicId)!.isShown
  })
}
