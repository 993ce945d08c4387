import { expect, it } from 'vitest'
import { noticeLine, type Notice } from './noticeLine'

const ten = '一二三四五六七八九十'

it.each<[Notice, string]>([
  [{ type: 'text', categoryName: 'article', content: `${ten}\r\n甲乙丙丁戊己` }, `${ten}甲乙丙丁戊...`],
  [{ type: 'text', categoryName: 'dynamic', content: `${ten}甲乙↵丙` }, `${ten}甲乙...`],
  [{ type: 'text', categoryName: 'dynamic', content: '明天见' }, '明天见'],
  [{ type: 'image', content: '看图' }, '分享图片'],
  [{ type: 'link', content: '' }, '分享链接'],
  [{ type: 'forward', targetType: 'party-session', content: '' }, '分享活动'],
  [{ type: 'forward', targetType: 'article', content: '值得一读' }, '值得一读'],
  [{ type: 'forward', targetType: 'site', content: '一个站点' }, ''],
])('says what notice %# is about in one line', (notice, line) => {
  expect(noticeLine(notice)).toBe(line)
})
