import type { FormItem } from '@contracts/form'
import type { AddressType, Resource } from '@contracts/common'
import type { PartyPrivacy, PartyType } from '@contracts/party'
import { openGroup } from '../chat/chat'
import { isInside, refuseOutsider } from '../community/rights'
import type { Core } from '../core'
import type { Database } from '../database'
import { missing } from '../refusal'
import { yuan } from '../values'

export interface Party {
  partyId: string
  /** The host. */
  userId: string
  communityId: string
  partyType: PartyType
  categoryName: string
  subject: string
  /** As JSON. */
  resourceList: string
  multiSession: '0' | '1'
  addressType: AddressType
  address: string
  streetNumber: string
  latitude: number | null
  longitude: number | null
  website: string
  brightPoints: string
  tag: string
  describe: string
  describeHtml: string
  comment: string
  formState: number
  /** As JSON. */
  formItem: string
  enableCheck: '0' | '1'
  /** Seats of each session; 0 for no limit. */
  canPlayer: number
  privacy: PartyPrivacy
  /** What a promoter gets: a fraction of the price. */
  rebate: number
  browseNum: number
  forwardNum: number
  createTime: number
}

export interface Session {
  sessionId: string
  partyId: string
  sessionNum: number
  /** The letter of the time slot that gave it. */
  slotNum: string
  startTime: number
  endTime: number
  /** In cents; of a session with ticket kinds, the lowest. */
  price: number
  /** -2, -3 or -4 once it is cancelled. */
  cancelled: number
  cancelTime: number
  isSettled: number
}

export interface TicketKind {
  typeId: string
  sessionId: string
  name: string
  describe: string
  price: number
  /** 0 for no limit. */
  quantity: number
  communityMemberDiscount: number
  communityMemberPrice: number
  groupDiscount: number
  groupPrice: number
  /** Not sold any more; its tickets stay good. */
  isGone: number
}

export const OPEN = 2
export const STARTED = 3
export const ENDED = 1

/** How a sign-up stands. Those below 0 but `GROUPING` are out and have their money back. */
export const standing = {
  PENDING: 0,
  JOINED: 1,
  REFUSED: -1,
  CANCELLED: -2,
  QUIT: -3,
  LAPSED: -4,
  /** By the host, after having been let in. */
  REMOVED: -5,
  /** Waits for the second buyer of a group-buy. */
  GROUPING: -10,
} as const

/** The sign-ups that hold a seat. */
export const seated = 'state in (0, 1, -10)'

export const partySchema = `
  create table if not exists party (
    partyId text primary key, userId text, communityId text, partyType text, categoryName text, subject text,
    resourceList text, multiSession text, addressType text, address text, streetNumber text, latitude real,
    longitude real, website text, brightPoints text, tag text, describe text, describeHtml text, comment text,
    formState integer, formItem text, enableCheck text, canPlayer integer, privacy text,
    rebate real, browseNum integer, forwardNum integer, createTime integer
  );
  create index if not exists partyHost on party (userId);
  create index if not exists partyIn on party (communityId);
  create table if not exists partySession (
    sessionId text primary key, partyId text, sessionNum integer, slotNum text default 'A', startTime integer, endTime integer,
    price integer, cancelled integer, cancelTime integer default 0, isSettled integer
  );
  create index if not exists partySessionOf on partySession (partyId, startTime);
  create index if not exists partySessionAt on partySession (startTime);
  create index if not exists partySessionDue on partySession (endTime) where not isSettled;
  create table if not exists ticketKind (
    typeId text primary key, sessionId text, name text, describe text, price integer, quantity integer,
    communityMemberDiscount integer, communityMemberPrice integer, groupDiscount integer, groupPrice integer,
    isGone integer default 0
  );
  create index if not exists ticketKindOf on ticketKind (sessionId);
`

/** "35" or "12.50": a price as it stands on a button. */
export const priceText = (amount: number) => yuan(amount).replace('.00', '')

/** Whether lists and search offer it to the viewer. */
export const isVisible = (db: Database, viewer: string, { privacy, communityId, userId }: Pick<Party, 'privacy' | 'communityId' | 'userId'>) =>
  privacy === 'public' || userId === viewer ||
  (privacy === 'community-can' && isInside(db, communityId, viewer))

export const findParty = (db: Database, partyId: string) =>
  db.one<Party>('select * from party where partyId = ?', partyId) ?? missing('局')

const holdsSeat = (db: Database, viewer: string, partyId: string) =>
  !!db.one(`select 1 from signUp where userId = ? and partyId = ? and ${seated}`, viewer, partyId)

/**
 * Nothing when it is gone or not for the viewer. A private one is for whoever was told of it, and whoever holds
 * a seat finds the way there also after leaving the community.
 */
export const seeParty = (db: Database, viewer: string, partyId: string) => {
  const party = db.one<Party>('select * from party where partyId = ?', partyId)
  const isFor = party && (party.privacy === 'private' || isVisible(db, viewer, party) || holdsSeat(db, viewer, partyId))
  return isFor ? party : undefined
}

/** The party, for a page that shows what belongs to it; refused to whom it isn't for. */
export const visitParty = (db: Database, viewer: string, partyId: string) => {
  const { communityId } = findParty(db, partyId)
  return seeParty(db, viewer, partyId) ?? refuseOutsider(db, communityId)
}

/** What a reminder shows and opens of a party. */
export const aboutParty = ({ partyId, resourceList }: Party) => {
  const [cover] = JSON.parse(resourceList) as Resource[]
  return { targetId: partyId, targetCover: cover?.url ?? '' }
}

export const findSession = (db: Database, sessionId: string) =>
  db.one<Session>('select * from partySession where sessionId = ?', sessionId) ?? missing('场次')

export const sessionsOf = (db: Database, partyId: string) =>
  db.all<Session>('select * from partySession where partyId = ? order by startTime, sessionNum', partyId)

export const kindsOf = (db: Database, sessionId: string) =>
  db.all<TicketKind>('select * from ticketKind where sessionId = ? and not isGone order by typeId', sessionId)

export const stateOf = ({ cancelled, startTime, endTime }: Session, now: number) =>
  cancelled || (now < startTime ? OPEN : now < endTime ? STARTED : ENDED)

/** The session that speaks for a party: the next to come, else the one that runs, else the last. */
export const leadingSession = (sessions: Session[], now: number) =>
  sessions.find((session) => stateOf(session, now) === OPEN) ??
  sessions.find((session) => stateOf(session, now) === STARTED) ??
  sessions.findLast((session) => stateOf(session, now) === ENDED) ??
  sessions[0] ??
  missing('场次')

export const seatsTaken = (db: Database, sessionId: string) =>
  db.one<{ n: number }>(`select count(*) n from signUp where sessionId = ? and ${seated}`, sessionId)!.n

/** Who comes. Whoever waits for the host's word, or for the second buyer of a group-buy, isn't a member yet. */
export const memberNum = (db: Database, sessionId: string) =>
  db.one<{ n: number }>('select count(*) n from signUp where sessionId = ? and state = 1', sessionId)!.n

/** Guests, and those who have asked to be one. Whoever waits for the second buyer of a group-buy is neither yet. */
export const guestNum = (db: Database, sessionId: string) =>
  db.one<{ n: number }>('select count(*) n from signUp where sessionId = ? and state in (0, 1)', sessionId)!.n

export const ticketsSold = (db: Database, typeId: string) =>
  db.one<{ n: number }>(`select count(*) n from signUp where typeId = ? and ${seated}`, typeId)!.n

/** A kind as pages show it. */
export const shownKind = (db: Database, { sessionId: _, isGone: _isGone, ...kind }: TicketKind) => ({
  ...kind,
  price: priceText(kind.price),
  communityMemberPrice: priceText(kind.communityMemberPrice),
  groupPrice: priceText(kind.groupPrice),
  groupSize: 2,
  useQuantity: ticketsSold(db, kind.typeId),
})

/** How many more a session takes, over all its kinds; endless without a limit. */
export const seatsLeft = (db: Database, { canPlayer }: Party, sessionId: string, kinds = kindsOf(db, sessionId)) => {
  const ofSession = canPlayer ? canPlayer - seatsTaken(db, sessionId) : Infinity
  const ofKinds = kinds.map(({ typeId, quantity }) => (quantity ? quantity - ticketsSold(db, typeId) : Infinity))
  return Math.min(ofSession, ofKinds.length ? ofKinds.reduce((sum, left) => sum + left, 0) : Infinity)
}

/** Hosts belong to each of their sessions without a sign-up. */
export const isParticipant = (db: Database, userId: string, { userId: host }: Party, sessionId: string) =>
  !!userId && (userId === host ||
    !!db.one('select 1 from signUp where userId = ? and sessionId = ? and state in (0, 1)', userId, sessionId))

export type NewKind = Partial<TicketKind> & Pick<TicketKind, 'name' | 'price'>

export interface NewSession extends Partial<Omit<Session, 'startTime' | 'endTime'>> {
  startTime: number
  endTime: number
  kinds?: NewKind[]
}

export type NewParty = Partial<Omit<Party, 'resourceList' | 'formItem'>> & Pick<Party, 'userId' | 'subject'> & {
  resourceList?: Resource[]
  formItem?: FormItem[]
}

export const addKind = ({ db, id }: Core, sessionId: string, kind: NewKind) =>
  db.insert('ticketKind', {
    typeId: id(), describe: '', quantity: 0, communityMemberDiscount: 0, communityMemberPrice: 0,
    groupDiscount: 0, groupPrice: 0, isGone: 0, ...kind, sessionId,
  })

export const lowest = (kinds: Pick<TicketKind, 'price'>[]) => Math.min(...kinds.map(({ price }) => price))

export const addSession = (core: Core, partyId: string, { kinds = [], ...session }: NewSession) => {
  const sessionId = session.sessionId ?? core.id()
  core.db.insert('partySession', {
    sessionNum: 1, slotNum: 'A', price: kinds.length ? lowest(kinds) : 0, cancelled: 0, isSettled: 0,
    ...session, sessionId, partyId,
  })
  for (const kind of kinds) addKind(core, sessionId, kind)
  return sessionId
}

export const createParty = (core: Core, given: NewParty, sessions: NewSession[]) => {
  const partyId = given.partyId ?? core.id()
  const party: Party = {
    communityId: '', partyType: 'good', categoryName: '', addressType: 'offline', address: '',
    streetNumber: '', latitude: null, longitude: null, website: '', brightPoints: '', tag: '', describe: '',
    describeHtml: '', comment: '', formState: 0, enableCheck: '0', canPlayer: 0,
    privacy: 'public', rebate: 0, browseNum: 0, forwardNum: 0, createTime: core.now(),
    multiSession: sessions.length > 1 ? '1' : '0',
    ...given,
    partyId,
    resourceList: JSON.stringify(given.resourceList ?? []),
    formItem: JSON.stringify(given.formItem ?? []),
  }
  core.db.insert('party', { ...party })
  const sessionIds = sessions.map((session, index) => addSession(core, partyId, { sessionNum: index + 1, ...session }))
  return { partyId, sessionIds }
}

/** What the chat of a session's people is called: lists cut the end off, and many sessions share one subject. */
export const chatName = ({ multiSession, subject }: Party, { sessionNum }: Session) =>
  multiSession === '1' ? `第${sessionNum}场 ${subject}` : subject

/** The group in which a session's people talk. It opens when somebody needs it: a party can have 1,500 sessions. */
export const openChat = (core: Core, sessionId: string) => {
  const { db } = core
  if (db.one('select 1 from chatGroup where groupId = ?', sessionId)) return
  const session = findSession(db, sessionId)
  const party = findParty(db, session.partyId)
  const { userId, partyId, communityId, resourceList } = party
  const groupAvatar = (JSON.parse(resourceList) as Resource[])[0]?.url ?? ''
  openGroup(core, { groupId: sessionId, name: chatName(party, session), userId, groupAvatar, partyId, communityId })
}
