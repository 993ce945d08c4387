/*
 * Checks the route and the query text that `destination` gives for an entry and its opener.
 */
import { expect, test } from 'vitest'
import { destination } from './entries'

test('an entry takes along what its page needs to know', () => {
  expect(destination(7)).toEqual(['/pages/publish/dynamic/index', 'categoryName=dynamic&from=image'])
  // `talkId` is dropped, since an article doesn't take a room.
  expect(destination(5, { communityId: '8', isCommunity: 1, talkId: '9' })).toEqual([
    '/pages/publish/dynamic/index',
    'categoryName=article&communityId=8&isCommunity=1',
  ])
  // An empty id leaves no parameter, but 0 stays.
  expect(destination(2, { communityId: '', isCommunity: 0, talkId: '9' })).toEqual([
    '/pages/publish/fast/index',
    'talkId=9&isCommunity=0',
  ])
})
