import { table } from '@/runtime/table'

const kinds = table<string>({
  'site': '站点',
  'community': '社群',
  'party': '活动',
  'party-session': '活动',
  'user': '名片',
  'zorvi-card': 'Zorvi卡',
  'pintuan': '拼团',
  'talk': '群聊',
  'dynamic': '动态',
  'article': '动态',
})

const mark = (kind: string) => `【${kind}分享】`

/** Names what a post points at where only its words are shown; nothing for anything unknown. */
export const forwardMark = (targetType = '') => (kinds[targetType] ? mark(kinds[targetType]) : '')

interface Shown {
  type: string
  content: string
  targetType?: string
  resourceList: unknown[]
}

/** Everything that a post holds besides its words, for a row of search results. */
export const postMarks = ({ type, content, targetType, resourceList }: Shown) =>
  [
    targetType === 'article' ? '' : forwardMark(targetType),
    type === 'link' && mark('链接'),
    type === 'video' && mark('视频'),
    !content && resourceList?.length > 0 && type !== 'video' && mark('图片'),
  ].filter(Boolean).join('')
