/*
 * Checks two views of what waits for a person: the applications a host may decide, and the unread
 * counts of the message page. Both rely on the seeded people and parties. The first compares what
 * the routes return with the owner in the database, the second clears the counts and then causes
 * two deeds whose effect is known.
 */
import type { ExamineInfo } from '@contracts/check'
import type { InfoCount, RemindInfo } from '@contracts/message'
import { expect, it } from 'vitest'
import { as, serve } from '../testing'
import { people } from '../user/people'

const page = { pageNum: 1, pageSize: 100 }

it('shows a host every application to their parties, in each of its states, and nobody else\'s', async () => {
  const { core } = serve()
  const seen = new Set<string>()
  for (const { userId } of people) {
    const { list } = (await as(core, userId).post('/api/party/check/list-user', page)).data as { list: ExamineInfo[] }
    for (const { recordId, checkType, state } of list) {
      // Applications to rooms and to parties lie in separate tables, so the owner is looked up by
      // a different path for each; a party's leads through the sign-up.
      const sql = checkType === 'talk-group-enroll'
        ? 'select talk.userId from roomApplication join talk using (talkId) where recordId = ?'
        : 'select party.userId from application join signUp using (joinId) join party using (partyId) where recordId = ?'
      expect(core.db.one(sql, recordId)).toEqual({ userId })
      seen.add(`${checkType} ${state}`)
    }
  }
  // Further states may turn up, but each of these has to be in the seed.
  expect([...seen]).toEqual(expect.arrayContaining([
    'party-enroll 0', 'party-enroll 1', 'party-enroll -1', 'party-quit 0', 'party-quit -2',
    'talk-group-enroll 0', 'talk-group-enroll 1', 'talk-group-enroll -1',
  ]))
})

it('counts what is unread in four lists, each deed in one of them', async () => {
  const { core } = serve()
  const host = core.db.one<{ userId: string; partyId: string }>("select userId, partyId from party where privacy = 'public'")!
  // A guest who hasn't caused a reminder for this host yet. An earlier follower would be
  // unfollowing below, since following is a toggle.
  const guest = people.find(({ userId }) => userId !== host.userId && !core.db.one(
    "select 1 from reminder where userId = ? and senderId = ?", host.userId, userId))!.userId
  const me = as(core, host.userId)
  const lists = [
    ['fansRemindNoReadCount', 'remind-read-fans', 'fans-remind-list'],
    ['commentRemindNoReadCount', 'remind-read-comment', 'comment-remind-list'],
    ['noticeNoReadCount', 'notice-read', 'notice-list'],
    ['remindNoReadCount', 'remind-read-all', 'remind-list'],
  ] as const
  const counts = async () => {
    // Keeps the order of lists, so the four numbers can be compared as one array.
    const found = (await me.get('/api/info/count')).data as InfoCount
    return lists.map(([name]) => found[name])
  }
  // The pages send their paging record as it stands, which may be empty.
  for (const [, read] of lists) await me.post(`/api/info/${read}`, { pageNum: 0, pageSize: 0 })
  expect(await counts()).toEqual([0, 0, 0, 0])

  await as(core, guest).post('/api/user/follow', { id: host.userId })
  await as(core, guest).post('/api/party/question/create', { partyId: host.partyId, content: '可以带朋友来吗?' })
  // The follow counts among the fans and the question among the general reminders; neither is
  // counted twice.
  expect(await counts()).toEqual([1, 0, 0, 1])
  const { list } = (await me.post('/api/info/remind-list', page)).data as { list: RemindInfo[] }
  // The latest deed comes first, and extra is a JSON string, not an object.
  expect(list[0]).toMatchObject({ action: 'question', content: '向您提问', extra: JSON.stringify({ partyId: host.partyId }) })
})
