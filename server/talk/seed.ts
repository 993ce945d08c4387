/*
 * Fills an empty world with sample wishes and questions about them. Each text line becomes a talk
 * row, a chat group under the same id, its members, some bookmarks and a first message, with times
 * counted from now(). seedQuestions names a wish by its place in the lines, so it needs seedTalks
 * to have run and the ids to sort in line order.
 */
import { cover, type Theme } from '../art'
import { openGroup, sendText } from '../chat/chat'
import { communities } from '../community/seed'
import type { Core } from '../core'
import { addressOf, places } from '../map/places'
import { people } from '../user/people'

/** Who, subject, picture, place, in how many days and for how long (0 for no time), who came along, first words, community */
const lines = `
7|一起去贡嘎看一次日照金山|hiking|宽窄巷子|40 6|2 13 30|我攒了十天年假,有没有人一起研究路线?|
14|想拍一部只用手机的短片|film|三里屯太古里|12 3|13 18 5|剧本写了两页,还缺一个会骑车的男主角|
17|学会一首歌,然后去公园唱|music|东山口|0 0|5 12 21|不比赛,跑调也算数|
26|在西安开一间只在周末营业的书店|reading|大雁塔北广场|60 1|22 10|先从一面书架开始,你愿意放哪本书?|一页书房
32|和朋友们去海边住三天|sea|较场尾海滩|21 3|20 12 11|民宿看好了,有阳台,能听见浪|
29|组一支每周夜骑的小队|cycling|弹子石老街|0 0|11 15|终点永远是吃的|
6|给社区小学上一堂陶艺课|pottery|象山艺术公社|18 1|19 21|泥和工具我出,想找两位帮手|泥巴与釉
3|春天去徽州走一段古道|flowers|老门东|70 3|2 16 30|青石板、油菜花、晚上吃臭鳜鱼,有人同去吗?|城市徒步俱乐部
11|找人一起练负重,为高海拔做准备|hiking|紫金山|0 0|2 9 24|每周二晚上爬一趟,背十五斤大米|城市徒步俱乐部
30|把每一座城市的最高点都走一遍|city|龙井村|20 1|1 7 13|第一站就在杭州,下一站投票决定|城市徒步俱乐部
`

export const seedTalks = (core: Core) => {
  const { db, now } = core
  const DAY = 24 * 3_600_000
  lines.trim().split('\n').forEach((line, index) => {
    // A line that ends in "|" has an empty community, which matches no name below and gives an
    // empty communityId.
    const [owner, subject, theme, place, when, others, describe, community] = line.split('|')
    // Numbers count from one, so "7" is people[6].
    const person = (number: string) => people[Number(number) - 1].userId
    // "40 6" starts in 40 days and lasts 6; "0 0" leaves both start and end null.
    const [start, length] = when.split(' ').map(Number)
    const communityId = communities.find(({ name }) => name === community)?.communityId ?? ''
    const picture = cover(theme as Theme, index + 40)
    // BigInt, because numbers of this size lose their last digits. All ids have the same length,
    // so sorting them as text keeps the line order; index 3 ends in 7.
    const talkId = String(6_000_000_000_000_000_001n + BigInt(index * 2))
    const startTime = start ? now() + start * DAY : null
    // The first line is one day old and each further one a day older, so a list with the latest
    // first shows them in the order above.
    const createTime = now() - (index + 1) * DAY
    db.insert('talk', {
      talkId, userId: person(owner), communityId, subject, describe,
      address: addressOf(places.find(({ name }) => name === place)!),
      startTime, endTime: startTime && startTime + length * DAY, privacy: 'public', publicShowState: 1,
      resourceList: JSON.stringify([picture]), forwardNum: index % 4, isClosed: 0, createTime,
    })
    openGroup(core, { groupId: talkId, name: subject, userId: person(owner), groupAvatar: picture.url, type: 'talk-group', communityId })
    for (const other of others.split(' ')) db.insert('chatMember', { groupId: talkId, userId: person(other) })
    // Whoever likes the idea without having joined keeps it.
    for (let fan = index; fan < people.length; fan += 4) {
      // The wish at index 2 is kept by the people at 2, 6, 10 and so on, each as many minutes
      // after its creation as their index.
      db.insert('collect', { userId: people[fan].userId, sourceType: 'talk-group', sourceId: talkId, createTime: createTime + fan * 60_000 })
    }
    sendText(core, { type: 3, from: person(owner), to: talkId, text: describe, at: createTime })
  })
}

/** Who asks, about the wish at this place above; the owner's answer, if any. */
const asked = `
2|0|需要有高原徒步的经验吗?|不需要,走得慢一点就好
13|0|预算大概多少?|
18|1|可以只来当群众演员吗?|
`

export const seedQuestions = (core: Core) => {
  // Sorted by talkId to match the lines, so place 0 is the first wish.
  const talks = core.db.all<{ talkId: string; createTime: number }>('select talkId, createTime from talk order by talkId')
  asked.trim().split('\n').forEach((line, index) => {
    // Without an answer replyContent is empty and replyState becomes 0.
    const [who, wish, content, replyContent] = line.split('|')
    const { talkId, createTime } = talks[Number(wish)]
    core.db.insert('talkQuestion', {
      id: core.id(), talkId, userId: people[Number(who) - 1].userId, content, replyContent,
      replyState: Number(!!replyContent), createTime: createTime + (index + 1) * 3_600_000,
    })
  })
}
