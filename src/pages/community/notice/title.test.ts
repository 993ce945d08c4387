import { expect, it } from 'vitest'
import { noticeTitle } from './title'

const long = '一二三四五六七八九十一二三四五六七八九十一二三四五'

it.each([
  [{ type: 'text', categoryName: 'article', content: long.slice(0, 15) }, long.slice(0, 15)],
  [{ type: 'text', categoryName: 'dynamic', content: long }, `${long.slice(0, 12)}...`],
  [{ type: 'image', content: long }, '分享图片'],
  [{ type: 'link', content: '' }, '分享链接'],
  [{ type: 'forward', targetType: 'party-session', content: '' }, '分享活动'],
  [{ type: 'forward', targetType: 'talk', content: long }, `${long.slice(0, 22)}...`],
  [{ type: 'forward', targetType: 'site', content: long }, ''],
])('%o reads %s', (post, title) => {
  expect(noticeTitle({ categoryName: 'dynamic', targetType: '', ...post } as never)).toBe(title)
})
