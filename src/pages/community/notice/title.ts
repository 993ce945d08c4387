import type { DynamicInfo } from '@contracts/dynamic'
import { overflowText } from '@/common/filters'
import { wordsOf } from '@/components/dynamic/post'
import { table } from '@/runtime/table'

const forwarded = table<string>({
  'dynamic': '分享动态',
  'party': '分享活动',
  'party-session': '分享活动',
  'talk': '分享心愿',
  'article': '分享文章',
  'community': '分享社群',
})

/** One line for a post in the list of notices. */
export const noticeTitle = ({ type, categoryName, targetType, content }: Pick<DynamicInfo, 'type' | 'categoryName' | 'targetType' | 'content'>) => {
  const words = wordsOf(content)
  const cut = (length: number, otherwise = '') => overflowText(words, length) || otherwise
  switch (type) {
    case 'text': return cut(categoryName === 'article' ? 15 : 12)
    case 'image': return '分享图片'
    case 'link': return cut(15, '分享链接')
    case 'video': return cut(15, '分享视频')
    case 'forward': return forwarded[targetType] ? cut(22, forwarded[targetType]) : ''
    default: return ''
  }
}
