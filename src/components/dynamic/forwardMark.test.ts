/*
 * Checks the marks that stand in for whatever a post holds besides its words.
 */
import { expect, it } from 'vitest'
import { postMarks } from './forwardMark'

const picture = [{}]

// The film has resources and no words, yet must not count as a picture too. Plain objects inherit
// a `constructor`, which must not pass for a known kind.
it.each([
  ['a picture without words', { type: 'image', content: '', resourceList: picture }, '【图片分享】'],
  ['a film without words', { type: 'video', content: '', resourceList: picture }, '【视频分享】'],
  ['a picture with words', { type: 'image', content: '早', resourceList: picture }, ''],
  ['a link', { type: 'link', content: '看', resourceList: [] }, '【链接分享】'],
  ['a session', { type: 'forward', content: '来', targetType: 'party-session', resourceList: [] }, '【活动分享】'],
  ['something unknown', { type: 'forward', content: '来', targetType: 'constructor', resourceList: [] }, ''],
])('names what %s holds', (_, post, mark) => expect(postMarks(post)).toBe(mark))
