/*
 * Turns the written-out demo parties into database rows, from sessions and sign-ups to payments,
 * chats, questions and albums. seedParties renames some community owners and then hands each entry
 * to seedParty, which creates the party, reads its sessions back and fills them through takeSeat.
 * That helper keeps money, tickets and chat membership in step with the state of the sign-up.
 * Times are counted from the core's clock, while party ids, session ids and picture numbers follow
 * from an entry's position in the list.
 */
import type { Resource } from '@contracts/common'
import { cover, type Theme } from '../../art'
import { move } from '../../wallet/assets'
import { sendText } from '../../chat/chat'
import type { Core } from '../../core'
import { addressOf, places } from '../../map/places'
import { addStory } from '../album'
import { addApplication, apply, checked, type Application } from '../applications'
import { decide } from '../decide'
import { promisedTo } from '../promotion'
import { createParty, findParty, kindsOf, openChat, standing, type Session, type TicketKind } from '../party'
import { communities } from '../../community/seed'
import { answersOf } from './answers'
import { company } from './company'
import type { DemoKind, DemoParty } from './demo'
import { outdoors } from './outdoors'
import { stage } from './stage'
import { table } from './table'
import { people } from '../../user/people'
import { findUser } from '../../user/user'
import { param } from '../../config/config'
import { portion } from '../../values'

/** Some seconds at the camp fire. */
export const filmUrl = '/local/film/camp.webm'

/**
 * The position here is the index that party ids, session ids and picture numbers are built from,
 * so an entry added anywhere but at the end shifts those of all entries after it.
 */
const parties = [...outdoors, ...table, ...stage, ...company]

const HOUR = 3_600_000
const DAY = 24 * HOUR
const weekdays = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat']
/**
 * Rounding is needed because 19.99 * 100 gives 1998.9999999999998 in floating point; a missing
 * amount becomes 0.
 */
const cents = (amount = 0) => Math.round(amount * 100)
/**
 * Numbers count from 1 and wrap round past the last person; 0 would find nobody.
 */
const person = (number: number) => people[(number - 1) % people.length].userId
/**
 * These ids lie beyond what a JavaScript number holds exactly, hence the bigint and the string.
 * Index 3 gives start + 7.
 */
const odd = (start: bigint, index: number) => String(start + BigInt(index * 2 + 1))

/** The times of all sessions, counted from today. */
export const sessionTimes = (when: string, now: number) => {
  // Takes three forms: "now -1 3" began an hour before the current half hour and lasts 3 hours,
  // "+2 19:30 2" is a single day counted from today, and "sat,sun*4 14:00 3" is the next four
  // weekend days.
  const [days, at, length] = when.split(' ')
  const lasting = (startTime: number) => ({ startTime, endTime: startTime + Number(length) * HOUR })
  const halfHour = HOUR / 2
  if (days === 'now') return [lasting(Math.floor(now / halfHour) * halfHour + Number(at) * HOUR)]

  const [hour, minute] = at.split(':').map(Number)
  const onDay = (offset: number) => {
    // Hours and days are set on a local date rather than added as milliseconds, so the clock time
    // stays the same across a change to summer time.
    const date = new Date(now)
    date.setHours(hour, minute, 0, 0)
    date.setDate(date.getDate() + offset)
    return date
  }
  if (/^[+-]/.test(days)) return [lasting(onDay(Number(days)).getTime())]

  const [names, count = 1] = days.split('*')
  // Looks from tomorrow through the next 70 days, so one weekday yields at most ten sessions,
  // however high the count.
  return Array.from({ length: 70 }, (_, offset) => onDay(offset + 1))
    .filter((date) => names.split(',').includes(weekdays[date.getDay()]))
    .slice(0, Number(count))
    .map((date) => lasting(date.getTime()))
}

const linesOf = (text: string) => text.trim().split('\n').map((line) => line.trim()).filter(Boolean)

/**
 * Every "- " line becomes a list of its own at first; removing the seams between neighbouring
 * lists at the end joins them into one.
 */
export const asHtml = (text: string, picture: (theme: Theme) => Resource) =>
  linesOf(text).map((line) => {
    if (line.startsWith('!')) return `<p><img src="${picture(line.slice(1) as Theme).url}" alt="图片"></p>`
    if (line.startsWith('# ')) return `<h3>${line.slice(2)}</h3>`
    if (line.startsWith('- ')) return `<ul><li>${line.slice(2)}</li></ul>`
    return `<p>${line}</p>`
  }).join('').replaceAll('</ul><ul>', '')

/**
 * The plain-text counterpart of asHtml: lines that ask for a picture are dropped, headings get a
 * blank line before them, and a single picture follows the text. It reads scaling as
 * "width,height".
 */
const asBlocks = (text: string, picture: (theme: Theme) => Resource, theme: Theme) => {
  const { url, name, scaling } = picture(theme)
  const [width, height] = scaling.split(',').map(Number)
  const plain = linesOf(text).filter((line) => !line.startsWith('!')).map((line) => line.replace(/^# /, '\n').replace(/^- /, '· '))
  return JSON.stringify([
    { type: 'text', data: plain.join('\n') },
    { type: 'img', data: { url, name, width, height } },
  ])
}

/**
 * The discount flags depend on whether a price was given, not on its size, so a member price of 0
 * still counts as a discount.
 */
const kind = ({ name, price, quantity = 0, member, group, describe = '' }: DemoKind) => ({
  name, quantity, describe,
  price: cents(price),
  communityMemberDiscount: Number(member !== undefined),
  communityMemberPrice: cents(member),
  groupDiscount: Number(group !== undefined),
  groupPrice: cents(group),
})

interface Seat {
  userId: string
  session: Session
  state: number
  amount: number
  form: string
  inviteCode?: string
  typeId?: string
  groupId?: string
  /** Who signed up how late. */
  turn?: number
}

/** A sign-up as it was made some days ago: paid from money that was put in for it. */
const takeSeat = (core: Core, subject: string, { session, turn = 0, ...seat }: Seat) => {
  const { db, id, now } = core
  const { sessionId, partyId, startTime, endTime } = session
  const joinId = id()
  // The deposit equals the price and goes in first, so the purchase is covered and the balance
  // ends where it began. Free seats leave no entries in the wallet.
  if (seat.amount) {
    move(core, seat.userId, { amount: seat.amount, comment: '账户充值' })
    move(core, seat.userId, { amount: -seat.amount, comment: `购票-${subject}`, refId: joinId })
  }
  db.insert('signUp', {
    typeId: '', groupId: '', inviteCode: '', ...seat, joinId, partyId, sessionId, createTime: now() - DAY,
    rebate: promisedTo(db, seat.inviteCode ?? '', findParty(db, partyId)),
  })
  // A higher turn means an older request: turn 0 asked 10 hours ago, turn 3 asked 13 hours ago.
  if (seat.state === standing.PENDING) apply(core, joinId, 'party-enroll', { createTime: now() - (10 + turn) * HOUR })
  if (seat.state === standing.QUIT) {
    db.insert('ticket', { ticketId: id(), joinId, state: -1, createTime: now() - DAY })
    // The fee is held back from the refund, and a free ticket moves no money.
    const amount = seat.amount - portion(seat.amount, param('party.refund.ticket.fee.rate'))
    if (amount) move(core, seat.userId, { amount, comment: `退款-${subject}`, refId: joinId })
  }
  // People still pending or waiting for their group get neither ticket nor chat seat; someone who
  // quit has only the ticket with state -1.
  if (seat.state !== standing.JOINED) return joinId
  // Of those whose session is over one in five stayed away; where it runs, half have come so far.
  const isThere = endTime < now() ? turn % 5 !== 1 : startTime < now() && turn % 2 === 0
  db.insert('ticket', { ticketId: id(), joinId, state: Number(isThere), createTime: now() - DAY })
  // Silently: forty groups telling who came would bury the chats.
  db.insert('chatMember', { groupId: sessionId, userId: seat.userId })
  return joinId
}

const seedParty = (core: Core, given: DemoParty, index: number) => {
  const { db, id, now } = core
  const { host, subject, pictures, size: [width, height] = [1200, 900], place, joined = 0, pending = 0 } = given
  // Party 2 draws its pictures from number 21 on: first the list, then the description, then the
  // album. Drawing in another order changes the pictures, and more than ten run into the next
  // party's numbers.
  let drawn = index * 10
  const picture = (theme: Theme) => cover(theme, ++drawn)
  const resourceList = pictures.map((theme) => cover(theme, ++drawn, width, height))
  // A string place is a website. A name that is not in places leaves spot undefined, and the party
  // is then stored as online without an address.
  const spot = typeof place === 'string' ? undefined : places.find(({ name }) => name === place[0])!
  const community = communities.find(({ name }) => name === given.community)

  // Only one of describe and describeHtml is filled. Where there are ticket kinds, the cheapest
  // replaces the session price, so a list of kinds must not be empty. Index * 100 leaves each
  // party room for 100 session ids.
  const { partyId } = createParty(core, {
    partyId: odd(3_000_000_000_000_000_000n, index),
    userId: person(host),
    communityId: community?.communityId ?? '',
    categoryName: given.category,
    subject,
    resourceList,
    addressType: spot ? 'offline' : 'online',
    website: typeof place === 'string' ? place : '',
    address: spot ? addressOf(spot) : '',
    streetNumber: spot ? `${place[0]} ${place[1]}` : '',
    latitude: spot?.latitude ?? null,
    longitude: spot?.longitude ?? null,
    brightPoints: given.bright,
    tag: given.tags,
    describe: given.isInBlocks ? asBlocks(given.text, picture, pictures[0]) : '',
    describeHtml: given.isInBlocks ? '' : asHtml(given.text, picture),
    comment: given.note,
    formState: Number(!!given.form),
    formItem: given.form?.map(([name, tips, isRequired]) => ({ name, tips, type: 'custom', required: isRequired ? '1' : '0' })),
    enableCheck: given.isAudited ? '1' : '0',
    canPlayer: given.seats ?? 0,
    privacy: given.isCommunityOnly ? 'community-can' : 'public',
    rebate: given.rebate ?? 0,
    browseNum: 60 + ((index * 7919) % 900) + joined * 23,
    forwardNum: (index * 13) % 29,
    createTime: now() - (3 + (index % 9)) * DAY,
  }, sessionTimes(given.when, now()).map((times, number) => ({
    ...times,
    sessionId: odd(4_000_000_000_000_000_000n, index * 100 + number),
    price: cents(given.price),
    cancelled: given.isCancelled ? -2 : 0,
    cancelTime: given.isCancelled ? now() - DAY : 0,
    kinds: given.kinds?.map(kind),
    ...(given.kinds && { price: Math.min(...given.kinds.map(({ price }) => cents(price))) }),
  })))

  const formOf = (userId: string) => answersOf(userId, given.form?.map(([name]) => name))

  const promoter = given.promoter ? findUser(db, person(given.promoter)) : undefined
  // Each next session has fewer people than the one before.
  const sessions = db.all<Session>('select * from partySession where partyId = ? order by startTime', partyId)
  // The first session alone gets groups, pending requests, decisions and the returned ticket. With
  // 30 joined, the sessions have 30, 15 and 10 people.
  sessions.forEach((session, number) => {
    const kinds = kindsOf(db, session.sessionId)
    openChat(core, session.sessionId)
    const inGroups = number ? [] : (given.groups ?? [])
    // Steps of 5 spread the guests over the list, and reach everyone once only while the number of
    // people is not a multiple of 5. Group members are left out because they get their seats
    // further down.
    const others = people.map((_, offset) => ((host + offset * 5) % people.length) + 1)
      .filter((candidate) => candidate !== host && !inGroups.flat().includes(candidate))
    const count = Math.max(0, Math.floor(joined / (1 + number)))
    // One more has given the ticket back in time.
    const isReturned = !number && !!session.price && !given.isCancelled && session.startTime > now() + 2 * DAY
    const waiting = count + (number ? 0 : pending)
    // Of those who asked, one was let in and one was not.
    const comers = others.slice(0, waiting + (!number && pending ? 2 : 0))
    // With 10 joined and 3 pending, places 0 to 9 have joined, 10 to 12 wait, 13 is let in, 14 is
    // turned down and 15 has returned the ticket. If people run out, the later roles stay empty.
    comers.concat(isReturned ? others.slice(comers.length).slice(-1) : []).forEach((guest, place) => {
      // Without ticket kinds the remainder is NaN, chosen is undefined and the session's own price
      // applies.
      const chosen: TicketKind | undefined = kinds[place % kinds.length]
      const joinId = takeSeat(core, subject, {
        userId: person(guest),
        session,
        form: formOf(person(guest)),
        inviteCode: place % 3 ? '' : promoter?.inviteCode,
        typeId: chosen?.typeId ?? '',
        amount: chosen?.price ?? session.price,
        state: place < count ? standing.JOINED : place < comers.length ? standing.PENDING : standing.QUIT,
        turn: place,
      })
      // These two were seated as pending, so takeSeat has already made the application that is
      // looked up and decided here.
      if (place >= waiting && place < comers.length) {
        const { recordId } = db.one<Application>('select recordId from application where joinId = ?', joinId)!
        const isWelcome = place === waiting
        if (isWelcome) db.insert('chatMember', { groupId: session.sessionId, userId: person(guest) })
        decide(core, person(host), recordId, isWelcome)
      }
      const isForgotten = !given.price && session.endTime < now() && place === 0
      if (isForgotten) addApplication(core, joinId, 'party-quit', { state: checked.LAPSED, createTime: session.startTime - 3 * HOUR })
      // The last person who joined asks to leave; with nobody joined, no place matches -1.
      const wantsToLeave = given.isAudited && !given.price && !number && place === count - 1
      if (wantsToLeave) apply(core, joinId, 'party-quit', { reasonId: '3', createTime: now() - HOUR })
    })
    inGroups.forEach((members, place) => {
      // A party with groups needs at least one kind with a group price, or there is nothing to
      // choose from.
      const inGroup = kinds.filter(({ groupDiscount }) => groupDiscount)
      const chosen = inGroup[place % inGroup.length]
      const groupId = id()
      // The first member owns the group, and a lone member leaves it open. It ends when the
      // session starts at the latest; otherwise the second group of party 2 has 14 hours and 1,400
      // seconds left.
      db.insert('groupBuy', {
        groupId, partyId, sessionId: session.sessionId, typeId: chosen.typeId, userId: person(members[0]),
        state: Number(members.length > 1),
        groupEndTime: Math.min(session.startTime, now() + (9 + place * 5) * HOUR + (index % 5) * 700_000),
      })
      for (const member of members) {
        takeSeat(core, subject, {
          userId: person(member), session, typeId: chosen.typeId, amount: chosen.groupPrice, groupId, form: formOf(person(member)),
          state: members.length > 1 ? standing.JOINED : standing.GROUPING,
        })
      }
    })
  })

  // 7 shares no factor with 32, so any 32 people in a row give 32 different remainders: with 4
  // joined, 6 of them are fans, and from 30 joined on everybody is.
  const fans = people.filter((_, number) => (number * 7 + index * 11) % 32 < joined + 2)
  for (const { userId } of fans) db.insert('collect', { userId, sourceType: 'party', sourceId: partyId, createTime: now() - DAY })

  // Reversed so that the oldest goes in first: of three questions, the last one listed is 21 hours
  // old and the first one 7.
  given.questions?.toReversed().forEach(([asker, content, reply = ''], place, { length }) => db.insert('question', {
    id: id(), partyId, userId: person(asker), content, createTime: now() - (length - place) * 7 * HOUR,
    replyState: Number(!!reply), replyContent: reply,
  }))
  for (let photo = 0; photo < (given.photos ?? 0); photo++) {
    const [photoWidth, photoHeight] = [[1200, 900], [900, 1200], [1000, 1000]][(photo + index) % 3]
    const theme = pictures[photo % pictures.length]
    addStory(core, partyId, person(host + photo * 3), 'image', [cover(theme, ++drawn, photoWidth, photoHeight)])
  }
  if (given.isFilmed) {
    const film: Resource = { type: 'video', url: filmUrl, name: 'camp.webm', scaling: '1:1' }
    addStory(core, partyId, person(host), 'video', [cover('camping', 7), film])
  }
  // Messages go to the earliest session's chat, and ago counts minutes.
  for (const [ago, speaker, text] of given.chat ?? []) {
    sendText(core, { type: 3, from: person(speaker), to: sessions[0].sessionId, text, at: now() - ago * 60_000 })
  }
}

/** Some owners go by another name in their community. */
const cards: [person: number, nickname: string][] = [[2, '领队阿澈'], [4, '规则讲解员一粟'], [8, '烘豆师阿布']]

export const seedParties = (core: Core) => {
  for (const [owner, nickname] of cards) {
    // This changes existing rows only, so the communities' members must be in the database before;
    // without a match nothing happens.
    core.db.run("update communityMember set nickname = ? where userId = ? and role = 'quanzhu'", nickname, person(owner))
  }
  parties.forEach((given, index) => seedParty(core, given, index))
}
