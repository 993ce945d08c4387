/*
 * Checks two promises of the promoters' team: ids outlive a reading that fails, and overlapping
 * saves shrink to one running and one following. The server is replaced by a spy or by promises
 * that the test settles by hand.
 */
import { expect, it, vi } from 'vitest'
import { userApi } from '@/api/userApi'
import type { AvatarInfo } from '@contracts/user'
import { useLatest, useTeam } from './team'

const person = (userId: string) => ({ userId, nickname: `人${userId}` }) as AvatarInfo

it('loses nobody to a failed reading or a search, and drops what is nobody', async () => {
  const read = vi.spyOn(userApi, 'getUserAvatarList')
  vi.spyOn(console, 'error').mockImplementation(() => {})
  read.mockRejectedValueOnce({ errMsg: 'lost' })
  const team = useTeam()
  await team.set(['3', '5'])
  expect([team.ids, team.rows(''), !!team.error]).toEqual([['3', '5'], [], true])

  read.mockImplementation(async (ids) => String(ids).split(',').filter((id) => id !== '9').map(person))
  // Nobody is known yet, so 3, 5, 9 and 7 are all read; the second 3 falls to the set, and 9 goes
  // because no person came back for it.
  await team.set([...team.ids, '9', '3', '7'])
  expect(team.ids).toEqual(['3', '5', '7'])
  expect(team.rows('5').map(({ userId }) => userId)).toEqual(['5'])
})

it('saves one after another, and last what stands then', async () => {
  let state = 1
  const answers: (() => void)[] = []
  const saved: number[] = []
  const changes = useLatest(() => {
    saved.push(state)
    return new Promise<void>((resolve) => answers.push(resolve))
  })
  const all = changes.save()
  // The loop ends with state at 4. Both calls only mark the running save as stale, so a single
  // further request carries 4, and neither 2 nor 3 is sent.
  for (state = 2; state < 4; state++) void changes.save()
  expect(saved).toEqual([1])
  answers[0]!()
  await vi.waitFor(() => expect(saved).toEqual([1, 4]))
  answers[1]!()
  await all
  expect(changes.pending()).toBeUndefined()
})
