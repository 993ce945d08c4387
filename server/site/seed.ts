/*
 * Turns a small text table into seed sites, then fills the database from it. Both exported
 * functions read the same parsed array, so the site ids that one inserts are those that the other
 * ties to communities by name.
 */
import { communities } from '../community/seed'
import type { Database } from '../database'
import { people } from '../user/people'

/** name, owner, picture's theme and number, communities */
const lines = `
周末去山里|2|landscape|12|城市徒步俱乐部 晨跑小分队 今晚上墙
一杯咖啡的时间|8|coffee|9|手冲研究所 一页书房
城市夜生活|5|city|14|不插电音乐会 放映室 周五桌游夜
手作生活|6|pottery|8|泥巴与釉 周末去看展
动起来|20|running|11|晨跑小分队 飞盘有时 今晚上墙
看见与听见|13|exhibition|7|周末去看展 放映室 不插电音乐会
一个人也很好|10|reading|13|一页书房 城市徒步俱乐部
沿海而居|32|sea|6|飞盘有时
小城慢游|30|cycling|10|城市徒步俱乐部
好好吃饭|15|food|18|手冲研究所
今夜有星|24|stargazing|3|城市徒步俱乐部
`

/**
 * BigInt keeps the last digits exact, as ids this long exceed what a number can hold: row 0 ends
 * in 1, row 1 in 3.
 */
const sites = lines.trim().split('\n').map((line, index) => {
  const [name, owner, theme, picture, names] = line.split('|')
  return { siteId: String(7_000_000_000_000_000_001n + BigInt(index * 2)), name, owner, avatar: `/local/art/${theme}/${picture}-400x400.jpg`, names }
})

export const seedSites = (db: Database, now: number) => {
  // Wraps around, so a number past the end of the list still finds somebody.
  const person = (number: number) => people[number % people.length].userId
  sites.forEach(({ siteId, name, owner, avatar }, index) => {
    db.insert('site', { siteId, name, userId: person(Number(owner) - 1), avatar, website: '', createTime: now })
    // Site 0 is followed by persons 0 to 5, site 1 by persons 5 to 11.
    for (let place = 0; place < 6 + index; place++) {
      db.insert('siteFollow', { siteId, userId: person(index * 5 + place), createTime: now })
    }
  })
}

export const joinSites = (db: Database, now: number) => sites.forEach(({ siteId, names }, index) => {
  for (const { communityId } of communities.filter(({ name }) => names.split(' ').includes(name))) {
    db.insert('siteRelation', { siteId, communityId, state: 2, source: '', time: now - (index + 2) * 86_400_000 })
  }
})
