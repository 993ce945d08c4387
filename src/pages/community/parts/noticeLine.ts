import type { DynamicInfo } from '@contracts/dynamic'
import { enterRemove, overflowText } from '@/common/utils'
import { table } from '@/runtime/table'

const forwarded = table<string>({
  'dynamic': '分享动态',
  'party': '分享活动',
  'party-session': '分享活动',
  'talk': '分享心愿',
  'article': '分享文章',
  'community': '分享社群',
})

/** How much of the text a notice's line shows, and what it says without one. */
const lineOf = ({ type, categoryName, targetType }: Notice): [length: number, otherwise: string] | undefined => {
  if (type === 'text') return categoryName === 'article' ? [15, ''] : categoryName === 'dynamic' ? [12, ''] : undefined
  if (type === 'link') return [15, '分享链接']
  if (type === 'video') return [15, '分享视频']
  const word = type === 'forward' && forwarded[targetType ?? '']
  return word ? [22, word] : undefined
}

export type Notice = Pick<DynamicInfo, 'content' | 'type'> & { categoryName?: string; targetType?: string }

export const noticeLine = (notice: Notice) => {
  if (notice.type === 'image') return '分享图片'
  const [length, otherwise] = lineOf(notice) ?? []
  return length ? overflowText(enterRemove(notice.content), length) || otherwise : ''
}
