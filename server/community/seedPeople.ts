import type { Core } from '../core'
import { people } from '../user/people'
import { communities } from './seed'

const DAY = 86_400_000

/** In the first community each list of people has somebody in it, and some of them wrote down how to reach them. */
export const seedPeople = ({ db, now, id }: Core) => {
  const [{ communityId }, games] = communities as [(typeof communities)[0], (typeof communities)[0]]
  const idOf = (number: number) => people[number - 1]!.userId
  const set = (field: string, community: string, ...numbers: number[]) => {
    for (const number of numbers) db.run(`update communityMember set ${field} where communityId = ? and userId = ?`, community, idOf(number))
  }
  set("role = 'special'", communityId, 11, 16)
  set("role = 'special'", games.communityId, 14)
  set('forbiddenState = 1', communityId, 24)
  db.run('update communityTerm set expireTime = ? where communityId = ? and userId = ?', now() - 5 * DAY, communityId, idOf(30))
  for (const number of [26, 31]) {
    db.insert('communityPast', { communityId, userId: idOf(number), joinTime: 0, leaveTime: now() - number * DAY, forbiddenState: 0 })
  }
  for (const number of [7, 9, 11, 13, 20]) {
    const { userId, nickname, phone } = people[number - 1]!
    const form = JSON.stringify({ realName: nickname, phone, email: '', weixin: '', formItem: '[]' })
    db.run('insert or replace into communityForm values (?, ?, ?)', communityId, userId, form)
  }

  // Somebody waits to be let in, and somebody was.
  const films = communities.find(({ name }) => name === '放映室')!
  const answers = (realName: string, phone: string) => JSON.stringify({ realName, phone, email: '', weixin: '', formItem: '[]' })
  const requests = [
    { community: games.communityId, userId: idOf(5), state: 0, form: answers('苏雨', '13800000005') },
    { community: communityId, userId: idOf(12), state: 0, form: '{}' },
    { community: communityId, userId: idOf(13), state: 1, form: answers('高远', '13800000013') },
    { community: films.communityId, userId: idOf(2), state: 0, form: '{}' },
  ]
  requests.forEach(({ community, userId, state, form }, index) => db.insert('communityCheck', {
    recordId: id(), communityId: community, checkType: 'join', userId, siteId: '', state, createTime: now() - (index + 1) * 7_200_000,
    form, feeDuration: community === communityId ? 'month' : '', paid: 0, checkerId: state ? idOf(2) : '',
  }))
}
