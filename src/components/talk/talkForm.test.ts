/*
 * Checks a chat room on its way from stored record to form to request: times, budget, pictures and
 * the privacy a community allows.
 */
import { expect, test } from 'vitest'
import type { CommunityInfo } from '@contracts/community'
import { emptyTalk, formOf, payloadOf, privacyIn } from './talkForm'

test('a room is sent with whole times, its budget in order and the forward flag', () => {
  const dateList = ['2027-05-01 18:30', '']
  expect(payloadOf({ ...emptyTalk(), startTime: '2027-05-01 18:30', dateList, costMin: '300', costMax: '100' }, 0))
    .toMatchObject({ startTime: '2027-05-01 18:30:00', endTime: '', dateList, costMin: '100', costMax: '300', publicShowState: 0 })
  // As text '90' would come after '100', so this holds only while bounds are compared as numbers.
  expect(payloadOf({ ...emptyTalk(), costMin: '90', costMax: '100' }, 1)).toMatchObject({ costMin: '90', costMax: '100' })
  // A lone bound stays where it was typed.
  expect(payloadOf({ ...emptyTalk(), costMin: '300' }, 1)).toMatchObject({ costMin: '300', costMax: '' })
})

test('a stored room keeps its pictures and times, and what it lacks stays out', () => {
  const picture = { type: 'image' as const, url: '/a.jpg' }
  // The empty `resourceList` must give way to the pictures in `fileList`.
  const form = formOf({ talkId: '7', fileList: [picture], resourceList: [], startTime: Date.parse('2027-05-01T18:30+08:00'), endTime: '' })
  expect(form).toMatchObject({ resourceList: [picture], dateList: ['2027-05-01 18:30', ''] })
  // This fails even for a key that holds undefined, so `privacy` must be absent altogether.
  expect(payloadOf(form, 1)).not.toHaveProperty('privacy')
})

test('a community that keeps to itself takes back "公开" only', () => {
  const closed = { communityId: '8', shareState: '0' } as unknown as CommunityInfo
  expect(['public', 'private'].map((privacy) => privacyIn(closed, privacy as 'public'))).toEqual(['community-can', 'private'])
  expect(privacyIn(undefined, 'public')).toBe('public')
})
