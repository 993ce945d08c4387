import type { ForwardType } from '@contracts/dynamic'
import { rightsIn } from '../community/rights'
import type { Core } from '../core'
import { seeParty } from '../party/party'
import { missing, refuse } from '../refusal'
import { seeTalk } from '../talk/talk'
import { findUser } from '../user/user'
import { seeDynamic } from './dynamic'

/** What a post can point at: nothing when it is gone or not for the viewer, else the community that it belongs to. */
export const finders: Record<ForwardType, (core: Core, viewer: string, id: string) => { communityId: string } | undefined> = {
  'dynamic': ({ db }, viewer, id) => {
    const found = seeDynamic(db, viewer, id)
    // A community that was shared on the square is still that community.
    return found && { communityId: found.communityId || (found.targetType === 'community' ? found.targetId : '') }
  },
  'article': (core, viewer, id) => finders.dynamic(core, viewer, id),
  'party': ({ db }, viewer, id) => seeParty(db, viewer, id),
  'party-session': (core, viewer, id) => partyBy(core, viewer, 'partySession where sessionId = ?', id),
  'pintuan': (core, viewer, id) => {
    const party = partyBy(core, viewer, 'groupBuy where groupId = ?', id)
    // Whoever has paid for one looks for the second buyer wherever people are.
    const isOwn = core.db.one('select 1 from groupBuy where groupId = ? and userId = ?', id, viewer)
    return party && isOwn ? { communityId: '' } : party
  },
  'talk': ({ db }, viewer, id) => seeTalk(db, viewer, id),
  'community': ({ db }, _viewer, id) => db.one<{ communityId: string }>('select communityId from community where communityId = ?', id),
  'user': ({ db }, _viewer, id) => findUser(db, id) && { communityId: '' },
  'site': ({ db }, _viewer, id) => db.one("select '' communityId from site where siteId = ?", id),
  'zorvi-card': ({ db }, _viewer, id) => db.one("select '' communityId from zorviCard where cardId = ?", id),
}

const partyBy = ({ db }: Core, viewer: string, from: string, id: string) => {
  const partyId = db.one<{ partyId: string }>(`select partyId from ${from}`, id)?.partyId
  return partyId ? seeParty(db, viewer, partyId) : undefined
}

/** Refuses what the author may not pass on from its community into `communityId`, or out of it. */
export const checkTarget = (core: Core, userId: string, type: string, id: string, communityId: string) => {
  if (!Object.hasOwn(finders, type)) return refuse('无法转发该内容')
  const targetType = type as ForwardType
  const target = finders[targetType](core, userId, id) ?? missing('转发的内容')
  if (target.communityId && target.communityId !== communityId) {
    const { isMember, mayForward } = rightsIn(core, target.communityId, userId)
    if (!isMember) refuse('您暂无转发该社群权限,请先加入该社群')
    if (!mayForward) refuse('所关联社群暂未开放转发分享权限')
  }
  return { targetType, targetId: id }
}
