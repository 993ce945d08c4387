import { table } from '@/runtime/table'

const kinds = table<string>({
  'community': '社群',
  'party': '活动',
  'party-session': '活动',
  'zorvi-card': 'Zorvi卡',
  'user': '用户',
  'dynamic': '动态',
  'article': '文章',
  'talk': '心愿',
})

/** Names what a forward points at; nothing for any other kind. */
export const forwardLabel = (targetType: string) => (kinds[targetType] ? `[关联${kinds[targetType]}]` : '')
