/*
 * Keeps one card per community member and decides how much of it each viewer gets. Reads join a
 * card with its membership, because the nickname is stored there; `shown` then adds what comes
 * from the user's account, and the small functions after it blank or shorten fields. Members write
 * their own card, while visibility and order are changed by whoever `managed` lets through.
 * `reorder` serves the window table as well as the cards.
 */
import { communityApi } from '@/api/communityApi'
import { partyDetailApi } from '@/api/partyDetailApi'
import type { MemberCard } from '@contracts/community'
import { longest } from '@contracts/lengths'
import type { Core, Family } from '../core'
import { missing, refuse } from '../refusal'
import { regionName } from '../map/regions'
import { findUser } from '../user/user'
import { list, lookingFor, paged, record, text, whole } from '../values'
import { beginningOf } from '../words'
import { findCommunity, findMember } from './community'
import { knowsMember, managed, rightsIn } from './rights'

/** What a member writes about themselves for one community; the name on it stands with their membership. */
interface Card {
  userId: string
  communityId: string
  nickname: string
  signature: string
  introduce: string
  provideResources: string
  needs: string
  address: string
  latitude: string
  longitude: string
  phone: string
  weixin: string
  displayState: number
  weight: number
}

/**
 * The keys do double duty: setCardCreate reads them from the request and writes them into its SQL
 * as column names. A key added here therefore has to be a column of communityCard.
 */
const lengths = {
  signature: longest.signature, introduce: longest.cardIntroduction, provideResources: longest.cardOffer, needs: longest.cardOffer,
  address: 300, latitude: 30, longitude: 30, phone: 11, weixin: longest.formWeixin,
}

const cards = `select card.*, nickname from communityCard card join communityMember using (communityId, userId)`

/** New places in an order; what isn't named keeps its own order behind. */
export const reorder = (
  { db }: Core, table: 'communityCard' | 'communityWindow', key: 'userId' | 'linkId', communityId: string, given: unknown,
) => {
  // A Set keeps the first of equal values, so an id given twice takes the earlier of its two
  // places.
  const named = new Set(list(given).map(record).sort((one, other) => whole(one.weight) - whole(other.weight)).map((row) => text(row[key])))
  // Without any ids the stored weights stay untouched.
  if (!named.size) return
  // rowid settles the order of rows with equal weight, or with none yet.
  const known = db.all<Record<string, string>>(`select ${key} from ${table} where communityId = ? order by weight, rowid`, communityId)
    .map((row) => row[key]!)
  // Stored a, b, c, d with d and b named, in that order, becomes d, b, a, c. Ids that have no row
  // in this community drop out.
  const order = [...[...named].filter((id) => known.includes(id)), ...known.filter((id) => !named.has(id))]
  // Every row of the community is written again, not just the named ones, so the weights run from
  // 1 without gaps or ties.
  order.forEach((id, index) => db.run(`update ${table} set weight = ? where communityId = ? and ${key} = ?`, index + 1, communityId, id))
}

/** The members' library. */
export const memberCards: Family = (core) => {
  const { api, db } = core
  db.schema(`
    create table if not exists communityCard (
      communityId text, userId text, signature text default '', introduce text default '', provideResources text default '',
      needs text default '', address text default '', latitude text default '', longitude text default '', phone text default '',
      weixin text default '', displayState integer default 0, weight integer, primary key (communityId, userId)
    )
  `)

  // communityId and weight are taken off before the card leaves the server. A user who can't be
  // found leaves the account's fields empty instead of failing the whole card.
  const shown = ({ communityId: _, weight: __, ...card }: Card): MemberCard => {
    const user = findUser(db, card.userId)
    return {
      ...card,
      avatar: user?.avatar ?? '',
      tag: user?.tag ?? '',
      regionId: user?.regionId ?? '',
      regionName: regionName(user?.regionId ?? ''),
    }
  }

  /** Others read the address as it was written; where that lies on the map only its owner's form needs. */
  const withoutSpot = (card: MemberCard) => ({ ...card, latitude: '', longitude: '' })
  /** How to reach somebody is for members, and for the person themselves. */
  const withoutContacts = (card: MemberCard) => ({ ...withoutSpot(card), phone: '', weixin: '' })

  // Long texts are cut for the list only; getCardUserInfo sends them whole.
  const inBrief = (card: MemberCard) => ({
    ...card, introduce: beginningOf(card.introduce), provideResources: beginningOf(card.provideResources), needs: beginningOf(card.needs),
  })

  api.on(communityApi.getCardUserInfo, { open: true }, ({ userId: viewer, params: { first: communityId, second: userId } }) => {
    // What was posted in a community that is gone still asks by whom.
    if (!db.one('select 1 from community where communityId = ? and isDismissed = 0', communityId)) return null
    // A viewer who may not know of the membership gets the same null as for a community that is
    // gone, so the answer doesn't give the membership away.
    if (viewer !== userId && !knowsMember(core, communityId, viewer, userId)) return null
    const { isMember, isLapsed } = rightsIn(core, communityId, viewer)
    const found = db.one<Card>(`${cards} where card.communityId = ? and card.userId = ?`, communityId, userId)
    // Stands in where no card has been written. The nickname can still be there, since it belongs
    // to the membership and not to the card.
    const empty: Card = {
      communityId, userId, nickname: findMember(db, communityId, userId)?.nickname ?? '', signature: '', introduce: '', provideResources: '', needs: '', address: '', latitude: '',
      longitude: '', phone: '', weixin: '', displayState: 0, weight: 0,
    }
    const card = shown(found ?? empty)
    // Only the person themselves gets the coordinates back, for their form.
    if (viewer === userId) return card
    // Phone and weixin need a membership that still runs; a lapsed member reads the card as an
    // outsider does.
    return isMember && !isLapsed ? withoutSpot(card) : withoutContacts(card)
  })

  api.on(partyDetailApi.getAvatar, { open: true }, ({ userId: viewer, params: { first: userId, second: communityId } }) => {
    // The `||` turns all three misses into an empty name: a membership the viewer may not know of,
    // no membership, and an empty nickname. existsCard follows from the name alone, not from a row
    // in communityCard.
    const nickname = (knowsMember(core, communityId, viewer, userId) && findMember(db, communityId, userId)?.nickname) || ''
    return { existsCard: Number(!!nickname), nickname }
  })

  // What it leaves out stays as it is stored.
  api.on(communityApi.setCardCreate, ({ userId, body: given }) => {
    const { communityId } = findCommunity(db, text(given.communityId))
    const member = findMember(db, communityId, userId) ?? refuse('请先加入该社群')
    const stored = db.one<Card>('select * from communityCard where communityId = ? and userId = ?', communityId, userId)
    // Later spreads win: what was sent replaces what is stored. communityCard has no nickname
    // column, so a nickname left out of the request falls back to the one on the membership.
    const body: Partial<Record<keyof Card, unknown>> = { nickname: member.nickname, ...stored, ...given }
    const nickname = text(body.nickname, longest.alias)
    // Only the names in `lengths` are picked out of the body, so a displayState, weight or userId
    // sent along never reaches the update.
    const fields = Object.fromEntries(Object.entries(lengths).map(([name, most]) => [name, text(body[name as keyof Card], most)]))
    const names = Object.keys(fields)
    db.run('update communityMember set nickname = ? where communityId = ? and userId = ?', nickname, communityId, userId)
    // A new card goes behind the others: with a highest weight of 7 it gets 8, and the first card
    // of a community gets 1.
    const last = db.one<{ last: number }>('select coalesce(max(weight), 0) last from communityCard where communityId = ?', communityId)!.last
    // Ignored where the card exists, which keeps its weight and displayState. A new row starts
    // with displayState 0, so it stays out of other members' list until a manager opens it.
    db.run('insert or ignore into communityCard (communityId, userId, weight) values (?, ?, ?)', communityId, userId, last + 1)
    db.run(`update communityCard set ${names.map((name) => `${name} = ?`).join(', ')} where communityId = ? and userId = ?`,
      ...Object.values(fields), communityId, userId)
  })

  api.on(communityApi.getCardMemberList, { open: true }, ({ userId, body }) => {
    const { community, isManager, maySee } = rightsIn(core, text(body.communityId), userId)
    // Managers also see the cards that aren't open, or they couldn't find them to open them.
    const which = isManager ? '' : 'and displayState = 1'
    const holds = lookingFor(body.keyword)
    // Names are matched before `paged` gets the rows, so a page is cut from the matches. Contacts
    // are blanked for every viewer here, managers included; the single card is where members read
    // them.
    const rows = !maySee ? [] : db.all<Card>(`${cards} where card.communityId = ? ${which} order by weight`, community.communityId)
      .filter((card) => holds(card.nickname) && knowsMember(core, community.communityId, userId, card.userId))
    return paged(body, rows, (card) => inBrief(withoutContacts(shown(card))))
  })

  api.on(communityApi.setCardOpen, ({ userId, body }) => {
    const { community } = managed(core, text(body.communityId), userId)
    const card = [community.communityId, text(body.userId)] as const
    // 1 - displayState turns 0 into 1 and 1 into 0. For somebody without a card it changes no row.
    db.run('update communityCard set displayState = 1 - displayState where communityId = ? and userId = ?', ...card)
    // `??` and not `||`, because 0 is a proper answer here; only a card that doesn't exist is
    // refused.
    return db.one<Card>('select displayState from communityCard where communityId = ? and userId = ?', ...card)?.displayState ?? missing('名片')
  })

  api.on(communityApi.setCardSort, ({ userId, body }) => {
    const { community } = managed(core, text(body.communityId), userId)
    reorder(core, 'communityCard', 'userId', community.communityId, body.memberList)
  })

  api.on(communityApi.getMemberFormInfo, ({ userId: viewer, params: { first: userId, second: communityId } }) => {
    // People read their own form freely; anybody else's takes the right to manage the community.
    if (viewer !== userId) managed(core, communityId, viewer)
    const found = db.one<{ form: string }>('select form from communityForm where communityId = ? and userId = ?', communityId, userId)
    // Somebody who left no form reads as one with an empty name and phone.
    const { realName = '', phone = '', ...answers } = JSON.parse(found?.form ?? '{}') as Record<string, string>
    const { avatar = '', textIntroduce = '' } = findUser(db, userId) ?? {}
    // The answers are spread first, so that one stored under a name such as userId can't replace
    // the real value.
    return { ...answers, userId, avatar, textIntroduce, realName, phone }
  })

  core.seed(() => {
    const words = [
      ['每周都在路上', '在户外带队第六年,路线和装备都可以问我', '路线规划、装备建议', '想认识会拍照的队友'],
      ['慢一点也没关系', '白天写代码,晚上研究规则书', '桌游教学', '缺一个固定的周五队友'],
      ['今天也要见见新朋友', '喜欢把陌生人聚到一张桌子上', '场地和茶', '找一起办活动的人'],
    ]
    const rows = db.all<{ communityId: string; userId: string }>("select communityId, userId from communityMember where nickname <> ''")
    rows.forEach(({ communityId, userId }, index) => {
      const [signature, introduce, provideResources, needs] = words[index % words.length]!
      // Every fourth card stays closed (index 3, 7 and so on), which gives managers something to
      // open. The index is padded to four digits to make a phone of eleven, the most a card takes.
      // Weights count on across communities, which still orders the cards within each.
      db.insert('communityCard', {
        communityId, userId, signature, introduce, provideResources, needs, address: '上海市/上海市/徐汇区/武康路',
        phone: `1390000${String(index).padStart(4, '0')}`, weixin: `velmora_${index}`, displayState: Number(index % 4 !== 3), weight: index + 1,
      })
    })
  })
}
