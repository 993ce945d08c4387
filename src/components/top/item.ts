import type { Id } from '@contracts/common'
import type { TopItem, TopType } from '@contracts/community'
import { addressCity, overflowText, transitionTimestamp } from '@/common/filters'
import { table } from '@/runtime/table'
import { readLink, wordsOf, type OutsideLink } from '../dynamic/post'
import { budgetText, wishPlaceAndTime } from '../party/card'

interface Shown {
  /** What stands above the title, the title, and what stands below it. */
  above?: string[]
  title: string
  below?: string[]
  picture?: string
  link?: OutsideLink
  isVideo?: boolean
}

const first = (files: { url: string }[] | undefined) => files?.[0]?.url || '/static/img/default/avatar.jpg'

/** "strip" and "site" are the short ways of a community's and of a site's home; "links": a list that tells where links lead. */
export type Kind = 'strip' | 'site' | 'list' | 'links'

export const isShort = (kind: Kind) => kind === 'strip' || kind === 'site'

/** The words and the picture of a pinned item. */
export const shownOf = (item: TopItem, kind: Kind): Shown => {
  switch (item.targetType) {
    case 'article': {
      const { title, resourceList } = item.article
      return { title: overflowText(title, 40), picture: first(resourceList) }
    }
    case 'post': {
      const { type, content, resourceList, targetExtra } = item.post
      const link = (kind === 'strip' || kind === 'links') && type === 'link' ? readLink(targetExtra) : undefined
      return {
        title: overflowText(wordsOf(content), link ? 15 : 40),
        ...(link ? { link } : kind === 'links' && type === 'link' ? {} : { picture: first(resourceList) }),
        isVideo: type === 'video',
      }
    }
    case 'party': {
      const { startTime, brightPoints, subject, addressType, website, address, resourceList } = item.party
      const isAddressShown = address && (kind !== 'strip' || item.address)
      return {
        above: [transitionTimestamp(startTime), brightPoints],
        title: subject,
        below: [addressType === 'online' ? website : isAddressShown ? addressCity(address, 100) : ''],
        picture: first(resourceList),
      }
    }
    case 'talk': {
      const { subject, resourceList } = item.talk
      return {
        title: overflowText(subject, 20),
        below: [wishPlaceAndTime(item.talk), budgetText(item.talk)],
        picture: first(resourceList),
      }
    }
    case 'community': {
      const { name, avatar, describe, partyNum, partyJoinNum, memberNum, postNum } = item.community
      return {
        title: overflowText(name, 20),
        below: [
          overflowText(describe, 30),
          `${partyNum}场活动  /  ${partyJoinNum}人次参与`,
          `${memberNum}成员  /  ${postNum}动态`,
        ],
        picture: avatar,
      }
    }
    default:
      return !isShort(kind) && item.link
        ? { title: overflowText(item.link.title, 15), link: item.link }
        : { title: '其它', picture: item.link?.icon }
  }
}

const targets = table({
  article: ['dynamicId', '/pages/dynamic/index'],
  post: ['dynamicId', '/pages/dynamic/index'],
  party: ['partyId', '/pages/party/index'],
  talk: ['groupId', '/pages/partyWish/view'],
  community: ['communityId', '/pages/community/index'],
  link: ['linkId', '/pages/community/link/index'],
} satisfies Record<TopType, [key: string, route: string]>)

/** The id of what is pinned, and its page; empty for what the app doesn't know. */
export const targetOf = (item: TopItem) => {
  const [key = '', route = ''] = targets[item.targetType] ?? []
  const targetId = (item as unknown as Record<string, Record<string, Id>>)[item.targetType]?.[key] ?? ''
  return { targetId, route, query: { [key]: targetId } }
}
