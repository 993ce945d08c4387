/*
 * Lets those who may invite give a membership to one named person, and lets that person redeem it
 * once. Giving stores a row with an expiry; looking at it and taking it up both go through `find`,
 * which knows only the two people involved, and `stateOf`, which works out whether it is open.
 * Taking it up either extends a running paid membership or joins the receiver, and then marks the
 * row used.
 */
import { communityApi } from '@/api/communityApi'
import type { FeeDuration } from '@contracts/community'
import { answersIn } from '../answers'
import type { Family } from '../core'
import { missing, refuse } from '../refusal'
import { findUser } from '../user/user'
import { text, yuan } from '../values'
import { findCommunity, isCommunityMember, type Community } from './community'
import { join } from './joining'
import { extend, findFee, priceOf } from './membership'
import { rightsIn } from './rights'
import { summary } from './summary'

const LIFETIME = 3 * 24 * 3_600_000

const state = { OPEN: 0, USED: 1, EXPIRED: -1 } as const

interface Gift {
  recordId: string
  communityId: string
  /** The giver. */
  userId: string
  targetUserId: string
  feeDuration: FeeDuration
  expireTime: number
  isUsed: number
}

/** Managers give memberships away: each to one person, who takes it up within three days. */
export const gifts: Family = (core) => {
  const { api, db, id, now } = core
  db.schema(`
    create table if not exists communityGift (
      recordId text primary key, communityId text, userId text, targetUserId text, feeDuration text,
      expireTime integer, isUsed integer
    )
  `)

  const find = (recordId: string, userId: string) => {
    const gift = db.one<Gift>('select * from communityGift where recordId = ?', recordId)
    // Anybody else gets the same refusal as for an id that doesn't exist.
    return gift && [gift.userId, gift.targetUserId].includes(userId) ? gift : missing('赠送资格')
  }
  const stateOf = ({ isUsed, expireTime }: Gift) => {
    // Asked before the expiry, so a gift taken up in time still reads as used after its three
    // days.
    if (isUsed) return state.USED
    return expireTime > now() ? state.OPEN : state.EXPIRED
  }

  api.on(communityApi.getNaples, ({ userId, params }) => Number(rightsIn(core, params.id, userId).mayInvite))

  api.on(communityApi.getRecorId, ({ userId, body }) => {
    const communityId = text(body.communityId)
    if (!rightsIn(core, communityId, userId).mayInvite) refuse('暂无赠送权限')
    const target = findUser(db, text(body.targetUserId)) ?? missing('用户')
    if (target.userId === userId) refuse('不能赠送给自己')
    const feeDuration = text(body.feeDuration)
    // Called for its refusal of a duration the community doesn't sell; the price is neither used
    // nor stored.
    priceOf(core, communityId, feeDuration)
    const recordId = id()
    db.insert('communityGift', {
      recordId, communityId, userId, targetUserId: target.userId, feeDuration, expireTime: now() + LIFETIME, isUsed: 0,
    })
    return { recordId }
  })

  api.on(communityApi.getInviate, ({ userId, params }) => {
    const gift = find(params.id, userId)
    // Its card reads this in the chat by itself, also when the community is gone or sells no such time any more.
    const community = db.one<Community>('select * from community where communityId = ?', gift.communityId)!
    const { communityId, name, avatar, describe, partyNum, partyJoinNum, memberNum, postNum } = summary(db, community)
    // A community without fees shows 0, and so does one that no longer has this duration, through
    // the `??` below.
    const fee = community.feeState ? findFee(core, communityId, gift.feeDuration)?.price : 0
    return {
      communityId, name, avatar, describe, partyNum, partyJoinNum, memberNum, postNum,
      feeAmount: yuan(fee ?? 0),
      expireTime: gift.expireTime,
      formState: community.formState,
      state: community.isDismissed && !gift.isUsed ? state.EXPIRED : stateOf(gift),
    }
  })

  api.on(communityApi.setInviteJoin, ({ userId, body }) => {
    const gift = find(text(body.id), userId)
    const { recordId, communityId, feeDuration } = gift
    // The giver passes `find` as well, so without this line they could take up their own gift.
    if (gift.userId === userId) refuse('这是您赠送的邀请资格')
    const standing = stateOf(gift)
    if (standing === state.USED) refuse('赠送资格已使用')
    if (standing === state.EXPIRED) refuse('已过期')
    // Refuses a community dismissed since the gift was made, where looking at the gift still
    // works.
    const community = findCommunity(db, communityId)
    // Members of a paid community stay longer.
    if (community.feeState && isCommunityMember(db, communityId, userId)) {
      extend(core, userId, communityId, feeDuration)
    } else {
      // Whoever was chosen says who they are; the community's own questions are for those who apply.
      const form = JSON.stringify(community.formState ? answersIn(body.form, []) : {})
      // A member of a community without fees comes this way too, not only newcomers.
      join(core, userId, { communityId, feeDuration, form })
    }
    // Comes last: a refusal further up, such as for a form without a phone, throws before it and
    // leaves the gift open for another try.
    db.run('update communityGift set isUsed = 1 where recordId = ?', recordId)
  })
}
