import type { Database } from '../database'
import { people } from '../user/people'

/** name, owner, picture's theme and number, everybody else by their place among the people */
const lines = `
城市徒步俱乐部|2|hiking|3|1 3 7 9 11 13 16 20 24 30
周五桌游夜|4|boardgame|2|3 9 14 18 25 31 6
不插电音乐会|5|music|1|3 10 14 27 8 22 12
手冲研究所|8|coffee|4|3 5 10 22 26 27
放映室|14|film|2|7 10 13 18 24 31
晨跑小分队|7|running|4|2 9 12 20 23 29 16
泥巴与釉|6|pottery|3|12 19 21 28 3
一页书房|22|reading|2|10 16 17 26 3 12
飞盘有时|9|frisbee|1|20 23 25 32 18 11 3
周末去看展|11|exhibition|5|3 10 13 19 14 21
今晚上墙|23|climbing|2|31 17 20 3 12 32
`

export interface DemoCommunity {
  communityId: string
  name: string
  avatar: string
  ownerId: string
  memberIds: string[]
}

const personId = (number: string) => people[Number(number) - 1].userId

export const communities: DemoCommunity[] = lines.trim().split('\n').map((line, index) => {
  const [name, owner, theme, picture, members] = line.split('|')
  return {
    communityId: String(2_000_000_000_000_000_001n + BigInt(index * 2)),
    name,
    avatar: `/local/art/${theme}/${picture}-400x400.svg`,
    ownerId: personId(owner),
    memberIds: members.split(' ').map(personId),
  }
})

export const seedCommunities = (db: Database) => {
  communities.forEach(({ communityId, name, avatar, ownerId, memberIds }, index) => {
    // Every fourth charges for its membership.
    db.insert('community', {
      communityId, name, avatar, shareState: Number(index % 4 !== 3), feeState: Number(index % 4 === 0),
    })
    db.insert('communityMember', { communityId, userId: ownerId, role: 'quanzhu', nickname: '' })
    memberIds.forEach((userId, place) =>
      db.insert('communityMember', { communityId, userId, role: place ? 'member' : 'admin', nickname: '' }))
  })
}
