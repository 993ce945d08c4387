/*
 * Pins down which answer wins when several reasons in `refusalOf` hold at once: each row overrides
 * a few fields of a community that anybody may join and expects one exact text, empty where
 * joining is allowed.
 */
import { expect, it } from 'vitest'
import { inviteOnly, ownerStays, refusalOf, type Joinable } from './rules'

const open: Joinable = {
  communityId: '1', name: '', avatar: '', role: 'visitor', privacy: 'public',
  joinState: 1, applyJoin: 0, enableCheck: 0, formState: 0, feeState: 0,
}

// With `joinState` 0 an owner gets `inviteOnly` and not `ownerStays`, because the invitation check
// comes first, while a member is told of the membership before either.
it.each<[string, Partial<Joinable>, boolean, string]>([
  ['anybody', {}, true, ''],
  ['a stranger, uninvited', { joinState: 0 }, false, inviteOnly],
  ['a stranger, uninvited in another way', { joinState: '2' }, false, inviteOnly],
  ['the owner', { role: 'quanzhu' }, false, ownerStays],
  ['the owner of one that invites', { role: 'quanzhu', joinState: 0 }, false, inviteOnly],
  ['a member', { role: 'member', joinState: 0 }, false, '您已加入该社群'],
  ['an applicant', { applyJoin: '1' }, false, '您的入群申请正在审核中'],
  ['a stranger to a private one', { privacy: 'private' }, false, ''],
  ['a stranger who was sent a private one', { privacy: 'private' }, true, '该社群为私密群，暂不允许加入'],
])('decides whether %s may join', (_who, fields, isShared, answer) => {
  expect(refusalOf({ ...open, ...fields }, isShared)).toBe(answer)
})
