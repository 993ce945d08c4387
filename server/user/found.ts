import { discoverApi } from '@/api/discoverApi'
import { indexApi } from '@/api/indexApi'
import type { PeopleFilter } from '@/api/filters'
import type { Family, Given, Terminal } from '../core'
import type { Database } from '../database'
import { addressOf, distanceToPerson, nearest, roughly } from '../map/places'
import { isSameCity } from '../map/regions'
import { lookingFor, paged, text, whole } from '../values'
import { age, regionOnly, relationship, brief, type User } from './user'

/** As much of somebody as finding them and showing their row needs. */
const columns = ['userId', 'nickname', 'avatar', 'sex', 'birthday', 'address', 'latitude', 'longitude', 'hometownId', 'tag'] as const
export type Found = Pick<User, typeof columns[number]> & { fansNum: number }

export const everybody = (db: Database) => db.all<Found>(`
  select ${columns}, (select count(*) from follow where targetId = user.userId) fansNum from user`)

export const byFans = (one: Found, other: Found) => other.fansNum - one.fansNum || (one.userId < other.userId ? -1 : 1)

/** The slider's end stands for everybody of its last year and older. */
const lastYear = 40

export const fits = (given: Given<PeopleFilter>, now: number) => {
  const [sex, regionId] = [text(given.sex), text(given.regionId)]
  const [from, to] = [whole(given.ageMin), whole(given.ageMax)]
  return (user: Pick<User, 'sex' | 'hometownId' | 'birthday'>) => {
    if (sex && user.sex !== sex) return false
    if (regionId && !isSameCity(regionId, user.hometownId)) return false
    if (!from && !to) return true
    const years = age(user.birthday, now)
    return years !== '' && years >= Math.min(from, lastYear) && (!to || to > lastYear || years <= to)
  }
}

/** Those near the caller first, those of whom nobody knows where they are last. */
export const nearFirst = (rows: Found[], terminal: Terminal) =>
  rows
    .map((user) => ({ user, metres: distanceToPerson(terminal, user) }))
    .sort((one, other) => (one.metres || Infinity) - (other.metres || Infinity) || byFans(one.user, other.user))

export const nearRow = (now: number) => ({ user, metres }: { user: Found; metres: number | '' }) => ({
  ...brief(user, now),
  tag: user.tag,
  fansNum: user.fansNum,
  address: regionOnly(user.address),
  distance: metres,
})

/** People whom one may want to meet: nearby, by their name, recommended, ranked. */
export const found: Family = ({ api, aside, db, http, now, whose }) => {
  // Whoever looks for people nearby is found there too.
  http.addHook('onRequest', async ({ headers }) => {
    const told = { latitude: Number(headers['terminal-latitude']), longitude: Number(headers['terminal-longitude']) }
    const userId = told.latitude && told.longitude && whose(String(headers.token ?? ''))
    if (!userId) return
    const { latitude, longitude } = roughly(told)
    const address = addressOf(nearest({ latitude, longitude })[0].place)
    aside(() => db.run(`update user set latitude = ?, longitude = ?, address = ? where userId = ? and
      (latitude is not ? or longitude is not ?)`, latitude, longitude, address, userId, latitude, longitude))
  })

  api.on(discoverApi.getUserList, { open: true }, ({ userId, body, terminal }) => {
    const isWanted = fits(body, now())
    const rows = everybody(db).filter((user) => user.userId !== userId && isWanted(user))
    return paged(body, nearFirst(rows, terminal), nearRow(now()))
  })

  const row = (viewer: string) => (user: Found) => ({
    ...brief(user, now()),
    tag: user.tag,
    relationship: relationship(db, viewer, user.userId),
  })

  /** By name, or without one those with whom the person has most in common. */
  const search = (viewer: string, given: unknown) => {
    const holds = lookingFor(given)
    if (text(given).trim()) return everybody(db).filter(({ nickname }) => holds(nickname)).sort(byFans)
    const rows = everybody(db)
    const own = new Set(rows.find(({ userId }) => userId === viewer)?.tag.split(',').filter(Boolean))
    const shared = ({ tag }: Found) => tag.split(',').filter((name) => own.has(name)).length
    return rows.filter(({ userId }) => userId !== viewer).sort((one, other) => shared(other) - shared(one) || byFans(one, other))
  }
  for (const endpoint of [indexApi.searchFriend, indexApi.getRecommend]) {
    api.on(endpoint, ({ userId, body }) => paged(body, search(userId, body.keyword), row(userId)))
  }

  api.on(indexApi.getIndexUserList, ({ userId, body }) => paged(body, everybody(db).sort(byFans), row(userId)))
}
