/*
 * Checks how targetOf turns a forward code and a record into the type and id that a new post
 * points at.
 */
import { expect, test } from 'vitest'
import { targetOf, type Forwarded } from './target'

/**
 * Names no target of its own, so code 3 falls through to dynamicId 9. Cases that spread it
 * override only what matters to them.
 */
const post: Forwarded = { dynamicId: '9', categoryName: 'dynamic', targetType: '', targetId: '' }

// The code decides which id counts: 1 and 5 read the same record, yet give partyId 1 and sessionId
// 2.
test.each<[what: string, code: string, record: Forwarded, type: string, id: string]>([
  ['a party', '1', { partyId: '1', sessionId: '2' }, 'party', '1'],
  ['a party with several sessions', '5', { partyId: '1', sessionId: '2' }, 'party-session', '2'],
  ['a person', '2', { userId: '3' }, 'user', '3'],
  ['a card', '12', { cardId: '4' }, 'zorvi-card', '4'],
  ['a chat room', '21', { talkId: '5', userId: '3' }, 'talk', '5'],
  ['a community', '31', { communityId: '6' }, 'community', '6'],
  ['a site', '41', { siteId: '7' }, 'site', '7'],
  ['a group-buy', '51', { groupId: '8', partyId: '1' }, 'pintuan', '8'],
  ['a post', '3', post, 'dynamic', '9'],
  ['an article', '3', { ...post, categoryName: 'article' }, 'article', '9'],
  ['a forward of a party', '3', { ...post, targetType: 'party', targetId: '1' }, 'party', '1'],
  ['a forward of a group-buy', '3', { ...post, targetType: 'pintuan', targetId: '8' }, 'dynamic', '9'],
])('%s is forwarded', (_, code, record, targetType, targetId) => {
  expect(targetOf(code, record)).toEqual({ targetType, targetId })
})

// Code 1 needs partyId; a userId doesn't stand in for it.
test('a record without its id can’t be forwarded', () => {
  expect(targetOf('1', { userId: '3' })).toBeUndefined()
})
