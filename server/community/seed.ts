import type { Resource } from '@contracts/common'
import { table } from '@/runtime/table'
import { cover, type Theme } from '../art'
import type { Database } from '../database'
import { people } from '../user/people'

/** name, owner, picture's theme and number, everybody else by their place among the people, description */
const lines = `
城市徒步俱乐部|2|hiking|3|1 3 7 9 11 13 16 20 24 30|每个周末走一条不太难的山路,走累了就坐下喝茶
周五桌游夜|4|boardgame|2|3 9 14 18 25 31 6|下班来一局,规则五分钟讲完
不插电音乐会|5|music|1|3 10 14 27 8 22 12|小房间、真乐器,坐得近一点听
手冲研究所|8|coffee|4|3 5 10 22 26 27|认真喝一杯咖啡,也认真聊点不重要的事
放映室|14|film|2|7 10 13 18 24 31|每月四部片子,映后不打分,只聊天
晨跑小分队|7|running|4|2 9 12 20 23 29 16|六点半见,配速随意,早饭一起
泥巴与釉|6|pottery|3|12 19 21 28 3|歪一点的碗,盛饭一样香
一页书房|22|reading|2|10 16 17 26 3 12|一个下午只读三十页
飞盘有时|9|frisbee|1|20 23 25 32 18 11 3|教到会为止,跑到饿为止
周末去看展|11|exhibition|5|3 10 13 19 14 21|先看展,再喝一杯,说说哪件想搬回家
今晚上墙|23|climbing|2|31 17 20 3 12 32|下班后的岩馆,总有人替你拉绳子
`

/** The names that some carry on their member cards. */
const aliases = table<Record<number, string>>({
  城市徒步俱乐部: { 2: '领队阿澈', 3: '收队的小满' },
  周五桌游夜: { 4: '一粟(裁判)', 25: '从没赢过的柚子' },
  飞盘有时: { 9: '队长橙橙', 20: '慢慢跑的等等' },
  一页书房: { 22: '沈老师' },
})

export interface DemoCommunity {
  communityId: string
  name: string
  avatar: string
  describe: string
  picture: Resource
  ownerId: string
  memberIds: string[]
}

const personId = (number: string) => people[Number(number) - 1].userId

export const communities: DemoCommunity[] = lines.trim().split('\n').map((line, index) => {
  const [name, owner, theme, picture, members, describe] = line.split('|')
  return {
    communityId: String(2_000_000_000_000_000_001n + BigInt(index * 2)),
    name,
    avatar: `/local/art/${theme}/${picture}-400x400.jpg`,
    describe,
    picture: cover(theme as Theme, Number(picture)),
    ownerId: personId(owner),
    memberIds: members.split(' ').map(personId),
  }
})

/** In the order of the lines. */
const tags = ['户外,徒步', '桌游,推理', '音乐,现场', '咖啡,探店', '电影,放映', '运动,晨跑', '手作,陶艺', '阅读,书店', '运动,飞盘', '展览,艺术', '运动,攀岩']

/** The first question must be answered. */
const ask = (...questions: [name: string, tips?: string][]) =>
  JSON.stringify(questions.map(([name, tips = ''], place) => ({ name, tips, required: place ? '0' : '1', type: 'custom' })))

/** Some let people in only after a look, after questions, or not at all. */
const entries = table<object>({
  放映室: { enableCheck: 1, formState: 1, formItem: ask(['最近看过什么片子', '一部就好']) },
  泥巴与釉: { formState: 1, formItem: ask(['做过陶吗', '没做过也欢迎'], ['哪天有空']) },
  一页书房: { joinState: 0 },
})

/** What one reads of a community before joining it. */
const profileOf = ({ describe, picture, ownerId }: DemoCommunity, index: number, now: number) => ({
  describe,
  resourceList: JSON.stringify([picture]),
  regionId: people.find(({ userId }) => userId === ownerId)?.regionId ?? '',
  websiteSuffix: ['hiking', 'boardgame'][index] ?? '',
  createTime: now - (400 - index * 9) * 86_400_000,
  tag: tags[index]!,
})

export const describeCommunities = (db: Database, now: number) => communities.forEach((community, index) => {
  const profile = profileOf(community, index, now)
  db.run(`update community set ${Object.keys(profile).map((name) => `${name} = ?`)} where communityId = ?`,
    ...Object.values(profile), community.communityId)
})

export const seedCommunities = (db: Database, now: number) => {
  communities.forEach((community, index) => {
    const { communityId, name, avatar, ownerId, memberIds } = community
    // Every fourth charges for its membership; the last is private, and only its managers show posts outside.
    db.insert('community', {
      communityId, name, avatar,
      ...profileOf(community, index, now),
      shareState: Number(index % 4 !== 3),
      feeState: Number(index % 4 === 0),
      privacy: index === communities.length - 1 ? 'private' : 'public',
      ...entries[name],
    })
    const join = (userId: string, role: string) => {
      const nickname = aliases[name]?.[people.findIndex((person) => person.userId === userId) + 1] ?? ''
      db.insert('communityMember', { communityId, userId, role, nickname, joinTime: now - (90 - index) * 86_400_000 })
    }
    join(ownerId, 'quanzhu')
    memberIds.forEach((userId, place) => join(userId, place ? 'member' : 'admin'))
  })
}
