/*
 * Checks the small readers that turn a post's stored fields into what its card shows.
 */
import { expect, it } from 'vitest'
import { audience, placeLine, readLink, wordsOf } from './post'

// Without a `link` there is no link at all; a wrong type in `icon` merely empties that field.
it.each([
  ['', undefined],
  [null, undefined],
  ['null', undefined],
  ['not json', undefined],
  ['{"linkTitle":"地图"}', undefined],
  ['{"linkTitle":"地图","icon":5,"link":"https://a.cn"}', { linkTitle: '地图', icon: '', link: 'https://a.cn' }],
])('finds the link that others stored as %j', (text, link) => {
  expect(readLink(text)).toEqual(link)
})

it('says where and for whom', () => {
  expect(placeLine({ address: '浙江省/杭州市/西湖区/断桥', distance: 1234 })).toBe('杭州市 · 1.2km')
  expect(placeLine({ address: '云上', distance: '' })).toBe('云上')
  expect(audience('community-can', '小林', '写字俱乐部')).toBe('写字俱乐部社群内的所有人')
  expect(audience('fans-follow', '小林')).toBe('所有和小林互相关注的人')
  // `&amp;` is decoded last, so an escaped `&amp;lt;` ends as the text `&lt;` and not as a
  // bracket.
  expect(wordsOf('&lt;b&gt; &amp;lt; &quot;')).toBe('<b> &lt; "')
})
