/*
 * Fills in reviews for parties that already exist, so sessions, people and hosts are all read back
 * from the database. For each finished session that was not cancelled, most guests rate the
 * session, then the host and the guest after them. Texts are picked from two fixed lists by
 * position, not at random. Afterwards each user with a party gets older ratings under made-up
 * session ids.
 */
import type { Resource } from '@contracts/common'
import { cover, type Theme } from '../../art'
import type { Core } from '../../core'
import { people } from '../../user/people'
import { findParty, type Session } from '../party'
import { addRating, peopleOf, tags, tellRated } from '../ratings'

const HOUR = 3_600_000

const onSessions: [total: number, text: string][] = [
  [5, '节奏刚刚好,走之前大家都舍不得散。下次还来!'],
  [4, '内容很扎实,就是开场晚了十分钟。整体很满意。'],
  [5, '第一次参加,局主把每个人都照顾到了,一点也不尴尬。'],
  [3, '地方有点难找,建议提前发个定位。活动本身不错。'],
  [5, '认识了两个同城的新朋友,已经约好下周再聚。'],
]

const onPeople: [total: number, tags: number[], text: string][] = [
  [5, [0, 1], '准时又热情,还主动帮大家拍照。'],
  [5, [2, 3, 5], '聊了一路,从电影聊到做饭,特别开心。'],
  [4, [4], '很细心,记得每个人的忌口。'],
  [5, [7], '有TA在就不会冷场。'],
  [2, [0], '迟到了半个多小时,大家等了很久。'],
]

/** What people have said since about the sessions that are over; some have yet to say something. */
export const seedRatings = (core: Core) => {
  const { db, now } = core
  const ended = db.all<Session>('select * from partySession where cancelled = 0 and endTime < ? order by endTime', now())
  ended.forEach((session, place) => {
    const { sessionId, endTime } = session
    const party = findParty(db, session.partyId)
    const [host, ...guests] = peopleOf(db, session, party)
    // The new photos are drawn in the theme that stands before the first dash of this picture's
    // name, so a party needs at least one picture.
    const [picture] = JSON.parse(party.resourceList) as Resource[]
    const theme = picture.name.split('-')[0] as Theme
    // Guest 0 writes one hour after the end and guest 2 three hours after, but nothing is dated
    // later than now.
    const at = (step: number) => Math.min(now(), endTime + (step + 1) * HOUR)
    guests.forEach((userId, number) => {
      if (number % 4 === 3) return
      const [total, content] = onSessions[(number + place) % onSessions.length]
      const photos = number === 0 ? [1, 2].map((photo) => cover(theme, 700 + place * 10 + photo)) : []
      addRating(core, {
        sessionId, userId, total, content, createTime: at(number), resourceList: JSON.stringify(photos),
        environment: Math.max(3, total), prepare: total, procedure: Math.max(3, total - 1), atmosphere: 5,
      })
      tellRated(core, party, host, userId, at(number))
      // A lone guest comes out as their own neighbour, which the check below skips.
      for (const targetId of [host, guests[(number + 1) % guests.length]]) {
        if (targetId === userId) continue
        // Guest 2 gives the host entry 2 and the next guest entry (2 + 2) % 5 = 4, whose two stars
        // switch to the bad-comment tags.
        const [stars, chosen, words] = onPeople[(number + (targetId === host ? 0 : 2)) % onPeople.length]
        const names = tags[stars > 3 ? 'party-member-good-comment' : 'party-member-bad-comment']
        addRating(core, {
          sessionId, userId, targetId, total: stars, content: words, createTime: at(number), tag: chosen.map((tag) => names[tag]).join(),
        })
      }
    })
  })

  // Hosts have a past: parties that are listed nowhere any more.
  const hosts = db.all<{ userId: string }>('select distinct userId from party')
  hosts.forEach(({ userId: targetId }, place) => {
    // With place 2, the first two of 24 raters give 3 and the rest 5, about 4.83 on average.
    people.filter(({ userId }) => userId !== targetId).slice(0, 24).forEach(({ userId }, number) => addRating(core, {
      sessionId: `earlier-${place}`, userId, targetId, total: number % 24 < place % 3 ? 3 : 5, createTime: now() - 2000 * HOUR,
    }))
  })
}
