/*
 * Builds the actions that can be taken on one piece of community content and on whoever wrote it.
 * `readState` fetches the flags that tell how the item stands, and `deedsOn` returns the actions
 * as `Deed` records that name those flags and carry their texts, their request and what follows
 * it. Requests run only when an action's `act` is called; after most of them the community's home
 * is told over the bus to read itself again.
 */
import type { Id } from '@contracts/common'
import type { ManageState } from '@contracts/community'
import { communityApi } from '@/api/communityApi'
import { isOn } from '@/common/utils'
import type { Deed } from '@/components/manage/deeds'
import { bus } from '@/runtime'
import { state } from '@/store/state'

export type Kind = 'dynamic' | 'party' | 'talk'

interface Item {
  kind: Kind
  communityId: Id
  targetId: Id
  userId: Id
}

/**
 * The entry for parties is called `setPartyState`, yet it is used like the other two: it takes the
 * item without its `kind` and answers a `ManageState`.
 */
const readers = {
  dynamic: communityApi.getDynamicState,
  party: communityApi.setPartyState,
  talk: communityApi.getTalkState,
}

export const readState = ({ kind, ...target }: Item): Promise<ManageState> => readers[kind](target)

/** The community's home reads its record and what stands above its tabs anew. */
const tellHome = () => bus.emit('community-PageInfo', { init: 'update' })

/**
 * Gives the text of the refusal, or `false` where the person is a member, so that it can be
 * chained with `||`.
 */
const noMember = ({ member }: ManageState) => !isOn(member) && '不是社群成员'

export const deedsOn = ({ kind, communityId, targetId, userId }: Item, hidden: () => void): Deed<ManageState>[] => {
  const dynamic = { communityId, dynamicId: targetId }
  const party = { communityId, partyId: targetId }

  // In each pair of texts the first is for setting the flag and the second for taking it back.
  // `act` is the same request both ways and isn't told which one is meant.
  const notice: Deed<ManageState> = {
    flag: 'notice',
    labels: ['设为公告', '取消公告'],
    questions: ['是否确认设置该内容至公告', '是否取消公告'],
    confirms: ['确认设置', '确认取消'],
    words: ['设置成功', '取消成功'],
    act: () => communityApi.setDynamicNotice(dynamic),
    done: tellHome,
  }
  const top: Deed<ManageState> = {
    flag: 'top',
    labels: ['置顶', '取消置顶'],
    questions: ['是否确认置顶该项活动', '是否取消置顶'],
    confirms: ['确认置顶', '确认取消'],
    words: ['置顶成功', '取消成功'],
    act: () => communityApi.setTop({ communityId, targetId, targetType: 'party' }),
    done: tellHome,
  }
  const recommend: Deed<ManageState> = {
    flag: 'recommend',
    labels: ['推荐', '取消推荐'],
    questions: ['是否确认推荐该项活动', '是否取消推荐'],
    confirms: ['确认推荐', '确认取消'],
    words: ['推荐成功', '取消成功'],
    // Only parties and dynamics are offered this deed, so whatever is no party here is a dynamic.
    act: () => (kind === 'party' ? communityApi.setPartyRecommend(party) : communityApi.setDynamicRecommend(dynamic)),
    done: tellHome,
  }
  const hide: Deed<ManageState> = {
    flag: 'hidden',
    labels: ['遮蔽', '取消遮蔽'],
    questions: [`是否确认遮蔽该${{ dynamic: '项文章', party: '项活动', talk: '心愿' }[kind]}`, '是否取消遮蔽'],
    confirms: ['确认遮蔽', '确认取消'],
    words: ['遮蔽成功', '取消成功'],
    // The requests are wrapped in functions so that only the one for `kind` is sent; plain calls
    // in this table would send all three.
    act: () =>
      ({
        dynamic: () => communityApi.setDynamicHidden(dynamic),
        party: () => communityApi.setPartyHidden(party),
        talk: () => communityApi.setTalkHidden({ communityId, talkId: targetId }),
      })[kind](),
    // The home is told only when a party was hidden or shown; `hidden` runs for every kind.
    done: () => {
      if (kind === 'party') tellHome()
      hidden()
    },
  }
  const mute: Deed<ManageState> = {
    flag: 'forbidden',
    labels: ['对TA禁言', '解除禁言'],
    questions: ['是否确认禁言该用户', '是否解除禁言'],
    confirms: ['确认禁言', '确认取消'],
    words: ['禁言成功', '取消成功'],
    refusal: noMember,
    act: () => communityApi.setForbiddenUser({ communityId, targetUserId: userId }),
  }
  // Without a flag there is no opposite action, so the second text of each pair is empty or a
  // repetition.
  const remove: Deed<ManageState> = {
    labels: ['移出社群', '移出社群'],
    questions: ['是否确认移出该用户', ''],
    confirms: ['确认移出', ''],
    words: ['移出成功', ''],
    // Membership is checked first: somebody who has already left gets that answer, and not the one
    // about the viewer's missing right.
    refusal: (found) => noMember(found) || (!isOn(found.remove) && '您暂无该权限,请联系对应负责人'),
    act: () => communityApi.setRemoveUser({ communityId, targetUserId: userId }),
    done: tellHome,
  }

  // Talks can't be recommended, and only parties can be put on top. For a party by somebody else
  // the list is top, recommend, hide, mute, remove; for the viewer's own, mute is left out.
  const own = { dynamic: [notice, recommend, hide], party: [top, recommend, hide], talk: [hide] }[kind]
  return [...own, ...(userId === state.userInfo.userId ? [] : [mute]), remove]
}
