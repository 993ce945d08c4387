/*
 * Builds the actions on one person in a community's list of admins, special guests or members, and
 * reads how that person stands now. `deedsOn` picks the actions by the list's role and by whether
 * the viewer is the owner. What an action changes reaches the screen in two ways: follow and mute
 * write to the row itself, whereas a change of role calls `gone` and tells the pages that show who
 * is who.
 */
import type { Flag, Id } from '@contracts/common'
import type { CommunityMember } from '@contracts/community'
import { communityApi } from '@/api/communityApi'
import { myApi } from '@/api/myApi'
import type { Deed } from '@/components/manage/deeds'
import { afterTap, followLabel, isFollowed } from '@/components/user/follow'
import { bus } from '@/runtime'

export type ListedRole = 'admin' | 'special' | 'member'

interface Standing {
  forbidden: Flag
  followed: Flag
}

type PageName = 'community' | 'quanzhu' | 'admin' | 'special'

/** The pages that show who is who read it anew. */
export const tellPages = (...names: PageName[]) => names.forEach((name) => bus.emit(`${name}-PageInfo`, { init: 'update' }))

/** `ask` tells what the list says of somebody now. */
export const readStanding = async (row: CommunityMember, ask: (userId: Id) => Promise<CommunityMember | undefined>): Promise<Standing> => {
  // Both requests run at once, and if either fails the whole reading fails. Where the list no
  // longer knows the person, the row's own, older state is used.
  const [now = row, relationship] = await Promise.all([ask(row.userId), myApi.getRelationship(row.userId)])
  return { forbidden: now.forbiddenState, followed: Number(isFollowed(relationship)) }
}

/**
 * For actions that have no opposite: both texts of the pair are the same.
 */
const same = <Word>(word: Word) => [word, word] as const

const change = (label: string, title: string, role: string, act: () => Promise<unknown>, done: () => void): Deed<Standing> => ({
  labels: same(label),
  questions: same(title),
  content: `是否确认设置该用户为${role}?`,
  words: same('设置成功'),
  act,
  done,
})

interface Given {
  communityId: Id
  /** Whose list it is. */
  role: ListedRole
  /**
   * Decides only whether a member can be made an admin.
   */
  isOwner: boolean
  gone: () => void
}

/** What those who run a community may do with somebody in one of its lists. */
export const deedsOn = (row: CommunityMember, { communityId, role, isOwner, gone }: Given): Deed<Standing>[] => {
  const target = { communityId, targetUserId: row.userId }
  // Returns a function to be run after the request. It tells the pages first and then calls
  // `gone`; `moved('community')` emits `community-PageInfo`.
  const moved = (...pages: PageName[]) => () => {
    tellPages(...pages)
    gone()
  }

  const toAdmin = change('设为管理', '设置副管理', '副管理员', () => communityApi.setMemberToAdmin(target), moved('quanzhu', 'admin', 'community'))
  const toSpecial = change('设为嘉宾', '设置嘉宾', '特邀嘉宾', () => communityApi.setMemberToSpecial(target), moved('community'))
  // For the role `member` this picks the guest request too, which does no harm: `toMember` isn't
  // offered there.
  const demote = role === 'admin' ? communityApi.setAdminToMember : communityApi.setSpecialToMember
  const toMember = change('设为成员', '设置成员', '成员', () => demote(target), moved('community'))

  // Shown in place of `follow` when both follow each other; tapping it sends nothing, so a mutual
  // relationship can't be ended from here.
  const mutual: Deed<Standing> = { labels: same('互相关注'), words: same(''), act: async () => {} }
  const follow: Deed<Standing> = {
    flag: 'followed',
    labels: ['关注', followLabel('follow')],
    words: ['关注成功', '取消成功'],
    act: () => myApi.setFollow({ id: row.userId }),
    // The row is changed in place, so the list needn't be read again. After following, `afterTap`
    // works out the relationship as from a stranger; after unfollowing it is `stranger`.
    done: (isSet) => (row.relationship = isSet ? afterTap('plain', 'stranger') : 'stranger'),
  }
  const mute: Deed<Standing> = {
    flag: 'forbidden',
    labels: ['禁言', '解除禁言'],
    questions: ['是否确认禁言该用户', '是否解除禁言'],
    confirms: ['确认禁言', '确认取消'],
    words: ['禁言成功', '取消成功'],
    act: () => communityApi.setForbiddenUser(target),
    // Stored as 1 or 0, the form in which `readStanding` passes it on as `forbidden`.
    done: (isSet) => (row.forbiddenState = Number(isSet)),
  }
  const remove: Deed<Standing> = {
    labels: same('移出社群'),
    questions: same('是否确认移出该用户'),
    confirms: same('确认移出'),
    words: same('移出成功'),
    act: () => communityApi.setRemoveUser(target),
    done: role === 'admin' ? gone : moved('community'),
  }

  // An owner sees admin and guest for a member, another manager only guest; admins and guests can
  // only be made plain members.
  const changes = role === 'member' ? [...(isOwner ? [toAdmin] : []), toSpecial] : [toMember]
  return [...changes, row.relationship === 'mutual' ? mutual : follow, mute, remove]
}
