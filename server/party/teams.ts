/*
 * Lets a host list, create, change and delete named teams of promoters. Creating and updating
 * share read, which checks the input and returns the columns to store; reading members, updating
 * and deleting go through find, which ties a team to its owner. Members are kept as one
 * comma-separated string of user ids.
 */
import { partyApi } from '@/api/partyApi'
import { userApi } from '@/api/userApi'
import { longest } from '@contracts/lengths'
import type { PromoteTeam } from '@contracts/party'
import type { Context, Family } from '../core'
import { missing, refuse } from '../refusal'
import { people } from '../user/people'
import { findUser } from '../user/user'
import { needed, paged, text } from '../values'
import { rateIn } from './plan'

/** Promoters that a host keeps for later parties, with their rate. */
export const teams: Family = ({ api, db, id, now, seed }) => {
  // A name is unique per host, so two hosts may use the same one.
  db.schema(`create table if not exists promoteTeam (
    teamId text primary key, userId text, name text, promoteMemberRate real, promoters text, createTime integer, unique (userId, name)
  )`)

  const named = (userId: string, name: string) =>
    db.one<PromoteTeam>('select teamId from promoteTeam where userId = ? and name = ?', userId, name)
  const exists = (teamId: string) => db.one('select 1 from promoteTeam where teamId = ?', teamId)
  // Matches on owner and id together, so another host's team counts as missing.
  const find = (userId: string, teamId: unknown) =>
    db.one<PromoteTeam & { promoters: string }>('select * from promoteTeam where userId = ? and teamId = ?', userId, text(teamId)) ??
      missing('团队')

  const read = (userId: string, body: Context['body'], teamId = '') => {
    // Drops repeated and unknown ids: 'a,a,x' with no user x leaves just 'a'. An empty result is
    // refused, so a stored team has at least one member.
    const promoters = [...new Set(text(body.promoters).split(','))].filter((promoter) => findUser(db, promoter))
    if (!promoters.length) refuse('请先添加推广员')
    const name = needed(body.name, '团队名字不能为空')
    // Spreading counts code points, so an emoji made of two UTF-16 units counts as one character.
    if ([...name].length > longest.teamName) refuse(`团队名字最长${longest.teamName}个字符`)
    const promoteMemberRate = rateIn(body.promoteMemberRate) || refuse('请输入推广分佣比例')
    const other = named(userId, name)
    // A match with the same teamId passes, which lets an update keep the team's current name.
    if (other && other.teamId !== teamId) refuse('命名重复,请重新命名')
    return { name, promoteMemberRate, promoters: promoters.join(',') }
  }

  api.on(partyApi.getTeamList, ({ userId, body }) => {
    const rows = db.all<PromoteTeam>(
      'select teamId, name, promoteMemberRate, createTime from promoteTeam where userId = ? order by createTime desc, teamId desc', userId)
    return paged(body, rows)
  })
  api.on(partyApi.getTeamMember, ({ userId, params }) => find(userId, params.id).promoters.split(','))
  api.on(userApi.getTeamNameExists, ({ userId, body }) => (named(userId, text(body.name).trim()) ? 1 : 0))

  api.on(partyApi.setCreateTeam, { stands: exists }, ({ userId, body, newId }) => {
    const teamId = newId()
    db.put('promoteTeam', { teamId, userId, ...read(userId, body, teamId), createTime: now() })
  })

  api.on(partyApi.setUpdateTeam, ({ userId, body }) => {
    const { teamId } = find(userId, body.teamId)
    const { name, promoteMemberRate, promoters } = read(userId, body, teamId)
    db.run('update promoteTeam set name = ?, promoteMemberRate = ?, promoters = ? where teamId = ?',
      name, promoteMemberRate, promoters, teamId)
  })

  api.on(partyApi.setDeleteTeam, ({ userId, body }) => {
    // An id that no longer exists is passed over quietly, so deleting twice is fine. An existing
    // team of another host still ends in find's refusal.
    if (exists(text(body.id))) db.run('delete from promoteTeam where teamId = ?', find(userId, body.id).teamId)
  })

  seed(() => {
    people.forEach(({ userId }, index) => {
      // Picks every third person, wrapping round at the end of the list. For index 0, team(1, 4)
      // takes places 1, 4, 7 and 10.
      const team = (from: number, count: number) =>
        Array.from({ length: count }, (_, place) => people[(index + from + place * 3) % people.length]!.userId).join(',')
      const days = 86_400_000
      db.insert('promoteTeam', {
        teamId: id(), userId, name: '老朋友', promoteMemberRate: 0.1, promoters: team(1, 4), createTime: now() - 20 * days,
      })
      db.insert('promoteTeam', {
        teamId: id(), userId, name: '周末推广小队', promoteMemberRate: 0.15, promoters: team(2, 7), createTime: now() - 6.3 * days,
      })
    })
  })
}
