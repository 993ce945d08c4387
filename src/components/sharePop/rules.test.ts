/*
 * Pins down what sharing a record produces in its different forms: the link that is copied, the
 * link and card that go out, and the query with which a record becomes a post. All cases start
 * from one sharing context and replace only what they test. The expected texts show whose name,
 * code or picture is used where: the record's, the author's or the viewer's.
 */
import { describe, expect, it } from 'vitest'
import type { ShareKind } from './kinds'
import { copiedLink, postQuery, rulesOf, type Sharing } from './rules'

/**
 * Viewer, author and the people in the records have different names, so a card that names the
 * wrong one fails. The addresses end where the id is to be added.
 */
const sharing: Sharing = {
  params: {
    'party.homepage.h5.url': 'https://v/party?partyId=',
    'dynamic.homepage.h5.url': 'https://v/dynamic?dynamicId=',
    'community.homepage.h5.url': 'https://v/community?communityId=',
    'site.homepage.h5.url': 'https://v/site?siteId=',
    'promote.user.url': 'https://v/promote',
    'promote.zorvi.card.url': 'https://v/card',
  },
  viewer: { nickname: '阿澈', inviteCode: 'MINE', avatar: '/a.png' },
  author: '队长',
  communityId: '',
  isCommunity: '0',
}
const picture = { resourceList: [{ url: '/1.png' }] }

describe('what is shared', () => {
  // A party's link carries the viewer's code MINE, an invitation the code A of its record, and a
  // Zorvi card none. For a community, the communityId of the context wins over the record's, 8
  // over 31; its own website replaces the address, while an empty website, as in the last row,
  // falls back to it.
  it.each<[ShareKind, object, string, Partial<Sharing>?]>([
    ['1', { partyId: '1' }, 'https://v/party?partyId=1&inviteCode=MINE'],
    ['3', { dynamicId: '3' }, 'https://v/dynamic?dynamicId=3'],
    ['11', { inviteCode: 'A' }, 'https://v/promote?inviteCode=A'],
    ['12', { cardId: '12', inviteCode: 'A' }, 'https://v/card?cardId=12'],
    ['31', { communityId: '31' }, 'https://v/community?communityId=8', { communityId: '8' }],
    ['31', { communityId: '31', website: 'https://v/c/hiking' }, 'https://v/c/hiking'],
    ['41', { siteId: '41', website: '' }, 'https://v/site?siteId=41'],
  ])('of kind %s %o is copied as %s', (type, record, link, given) => {
    expect(copiedLink(type, record, { ...sharing, ...given })).toBe(link)
  })

  // The same field that changes a copied link must not change this one.
  it('goes out under its own address, whatever is copied', () => {
    expect(rulesOf('41').link({ siteId: '41', website: 'https://v/own' }, sharing)).toBe('https://v/site?siteId=41')
  })

  // A forward names 小满 from its record, not the author. The blocks of an article give their words
  // only: the picture block is skipped and &lt; becomes a plain sign. A title of 21 characters is
  // cut to 20 and dots. Without a picture, the group-buy shows the viewer's avatar.
  it.each<[string, ShareKind, object, object]>([
    ['a party without words or pictures', '1', { subject: '徒步' }, { title: '徒步', summary: '不开心?来Velmora!', image: '' }],
    ['a post', '3', { categoryName: 'dynamic', ...picture }, { title: '来自Velmora@队长', summary: '分享动态', image: '/1.png' }],
    [
      'a forwarded article',
      '3',
      { categoryName: 'dynamic', type: 'forward', targetType: 'article', content: '', nickname: '小满', resourceList: [] },
      { title: '来自Velmora@小满分享的文章', image: '/static/img/default/avatar.jpg' },
    ],
    [
      'an article in blocks',
      '3',
      { categoryName: 'article', title: '字'.repeat(21), content: JSON.stringify([{ type: 'img', data: { url: '/1.png' } }, { type: 'text', data: '一&lt;二' }]) },
      { title: `${'字'.repeat(20)}...`, summary: '一<二' },
    ],
    ['an article without words', '3', { categoryName: 'article' }, { title: '来自Velmora@队长分享的文章', summary: '来自@阿澈的分享文章' }],
    ['a community', '31', { name: '徒步', communityId: '31' }, { title: '队长邀请你加入徒步', summary: '加入社群查看更多' }],
    ['a group-buy', '51', { subject: '徒步' }, { title: '[仅剩一个名额]快来跟我一起参加徒步啦', summary: '来自阿澈的分享', image: '/a.png' }],
  ])('%s has its card', (_, type, record, card) => {
    // Fields that a row leaves out, such as the image of a community, aren't checked.
    expect(rulesOf(type).card(record, sharing)).toMatchObject(card)
  })

  // A chat room with a cardId becomes a post about the card, and its talkId is dropped, while a
  // post with a cardId stays a post. An invitation gives an empty query.
  it.each<[ShareKind, object, object]>([
    ['1', { partyId: '1', multiSession: 0 }, { sessionId: '1', type: 1, isCommunity: '0' }],
    ['1', { partyId: '1', multiSession: '1' }, { partyId: '1', type: 5, isCommunity: '0' }],
    ['3', { dynamicId: '3', cardId: '9' }, { dynamicId: '3', type: 3, isCommunity: 0 }],
    ['21', { talkId: '2', cardId: '9' }, { cardId: '9', categoryName: 'zorvi-card', type: 12, isCommunity: '0' }],
    ['11', {}, {}],
  ])('of kind %s %o becomes a post by %o', (type, record, query) => {
    // toEqual keeps the number 0 and the text '0' apart: a post gives the number, the party and
    // card rows the text from the context.
    expect(postQuery(type, record, sharing)).toEqual(query)
  })
})
