import { getCamera, queryParams } from '@/common/utils'
import type { PublishSign } from '@/components/publish/PublishIcon.vue'
import { pickAhead } from '@/platform/images'
import { granted } from '@/platform/permissions'

interface Entry {
  label: string
  icon: PublishSign
  route: string
  query?: { categoryName: 'dynamic' | 'article'; from?: 'image' | 'link' | 'video' }
  /** A chat room can be made into one. */
  takesTalk?: boolean
}

const writing = '/pages/publish/dynamic/index'
const post = { categoryName: 'dynamic' } as const

/** What can be published, by the code that the menus tell. */
export const entries = {
  1: { label: '聊天室 / 群聊', icon: 'talk', route: '/pages/publish/talk/index' },
  2: { label: '快速活动', icon: 'fast', route: '/pages/publish/fast/index', takesTalk: true },
  3: { label: '精品活动', icon: 'party', route: '/pages/publish/good/index', takesTalk: true },
  4: { label: '动态', icon: 'dynamic', route: writing, query: post },
  5: { label: '文章', icon: 'article', route: writing, query: { categoryName: 'article' } },
  7: { label: '图片', icon: 'image', route: writing, query: { ...post, from: 'image' } },
  8: { label: '链接', icon: 'link', route: writing, query: { ...post, from: 'link' } },
  9: { label: '视频', icon: 'video', route: writing, query: { ...post, from: 'video' } },
} satisfies Record<number, Entry>

export type EntryCode = keyof typeof entries

export const talk: EntryCode = 1

interface Opener {
  talkId?: string
  communityId?: string
  isCommunity?: 0 | 1
}

/** Where an entry leads, for what it was opened from. */
export const destination = (code: EntryCode, { talkId, ...opener }: Opener = {}) => {
  const { route, query, takesTalk }: Entry = entries[code]
  return [route, queryParams({ ...query, ...(takesTalk && { talkId }), ...opener }, false)] as const
}

/** Of one post. */
export const MOST_PHOTOS = 9

/** The picker that a post of this kind begins with opens before its page. Where the camera is refused, the page says so. */
export const pickFirst = async (code: EntryCode) => {
  const { query }: Entry = entries[code]
  if (query?.from === 'video') pickAhead('video')
  else if (query?.from === 'image' && (await getCamera()) === granted) pickAhead('image', MOST_PHOTOS)
}

export const phoneQuestion = {
  title: '操作提示',
  content: '依据相关法规，请先绑定手机',
  cancelText: '取消',
  confirmText: '去绑定',
}
export const phonePage = '/pages/my/setting/account/bindMobile'
