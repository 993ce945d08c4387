/*
 * Sets up starting situations for party tests and offers two local routes to inspect the result.
 * The small helpers build on one another: meet makes a person, scene makes a host, party and
 * guest, and signUp lets somebody pay and join. A state's callback combines these and returns the
 * ids a test needs to go on. All of them write through the same core, so the routes at the end
 * read what the states and the later journey have stored. Prices are in hundredths of a yuan,
 * while `money` is in yuan.
 */
import { cover } from '../../art'
import { balance, move } from '../../wallet/assets'
import type { Core, Family } from '../../core'
import { session } from '../../account/login'
import { approve, setPayPassword } from '../../account/pay-password'
import { createUser } from '../../user/user'
import { yuan } from '../../values'
import { openGroupBuy } from '../group-buy'
import { buyTicket, joinSession, type SignUpRow } from '../join'
import { createParty, kindsOf, seatsTaken, sessionsOf, ticketsSold, type NewParty, type NewSession } from '../party'

const HOUR = 3_600_000
const DAY = 24 * HOUR

interface Means {
  nickname: string
  phone?: string
  /** In yuan. */
  money?: number
  /**
   * Follows the phone when left out: a person with a phone gets a pay password, one without gets
   * none.
   */
  hasPassword?: boolean
}

/** Everybody's pay password is 123456. */
export const meet = (core: Core, { nickname, phone = '', money = 0, hasPassword = !!phone }: Means) => {
  // The user must exist first, as the deposit and the password are both stored under the new
  // userId. Money is multiplied by 100 on the way in, so 200 becomes 20000, and zero makes no
  // deposit at all.
  const { userId } = createUser(core, { nickname, phone, sex: 'female', avatar: cover('landscape', 1, 400, 400).url })
  if (money) move(core, userId, { amount: money * 100, comment: '账户充值' })
  if (hasPassword) setPayPassword(core.db, [userId], '123456')
  return session(core, userId)
}

const evening = (core: Core, days = 1): NewSession => {
  // setHours works in local time and returns a timestamp, which is why two hours can simply be
  // added to get 21:00.
  const start = new Date(core.now() + days * DAY).setHours(19, 0, 0, 0)
  return { startTime: start, endTime: start + 2 * HOUR }
}

/** Somebody signs up, by session or by ticket kind, and pays what it costs. */
const signUp = (core: Core, userId: string, choice: { sessionId: string } | { typeId: string }) => {
  // Stands in for typing the password, so it must run before either purchase. It is needed again
  // for a further sign-up, hence its place here and not in the callers.
  approve(core, userId)
  return 'typeId' in choice ? buyTicket(core, userId, choice) : joinSession(core, userId, choice)
}

/**
 * Has no phone and so no pay password; the approval in signUp is what lets this person pay. A new
 * user is created on each call, so two calls can fill two seats.
 */
const comer = (core: Core) => meet(core, { nickname: '先到的人', money: 200 }).userId

interface Scene {
  party?: Partial<NewParty>
  sessions?: NewSession[]
  guest?: Partial<Means>
}

/** A host with a party tomorrow, and a guest who has 200 yuan. */
const scene = (core: Core, { party, sessions = [evening(core)], guest }: Scene = {}) => {
  const host = meet(core, { nickname: '局主小林', phone: '13900000001' })
  // The host is made before this because the party needs an owner. `party` is spread after the
  // defaults, so a state can replace a single field and keep the rest.
  const created = createParty(core, {
    userId: host.userId,
    subject: '山脚下的晚饭',
    categoryName: '美食',
    resourceList: [cover('food', 1)],
    address: '浙江省/杭州市/西湖区/龙井路',
    streetNumber: '龙井路 1号',
    latitude: 30.224,
    longitude: 120.116,
    brightPoints: '一锅热汤,八把椅子',
    describeHtml: '<p>做一顿饭,认识几个人。</p>',
    ...party,
  }, sessions)
  return {
    ...created,
    sessionId: created.sessionIds[0],
    host,
    guest: meet(core, { nickname: '客人小周', phone: '13900000002', money: 200, ...guest }),
  }
}

const paid = (core: Core) => [{ ...evening(core), price: 5000 }]

/** Starting states for tests, named after what happens to the guest; and a look at what the server then holds. */
export const states: Family = (core) => {
  const { db, id, local, state, now } = core

  state('join-free', () => scene(core))
  state('join-paid', () => scene(core, { sessions: paid(core) }))
  state('join-audit', () => scene(core, { sessions: paid(core), party: { enableCheck: '1' } }))
  const withForm: Partial<NewParty> = {
    formState: 1,
    formItem: [
      { name: '饮食禁忌', tips: '如有过敏或忌口请说明', type: 'platform', required: '0' },
      { name: '想聊什么', tips: '一句话就好', type: 'custom', required: '1' },
    ],
  }
  state('join-form', () => scene(core, { party: withForm }))
  state('join-form-paid', () => scene(core, { party: withForm, sessions: paid(core) }))
  // An empty phone also turns off the default for hasPassword, so this guest has neither phone nor
  // pay password, but still has 200 yuan.
  state('no-phone', () => scene(core, { sessions: paid(core), guest: { phone: '' } }))
  // Keeps the phone and sets hasPassword to false explicitly, which separates this case from
  // no-phone.
  state('no-pay-password', () => scene(core, { sessions: paid(core), guest: { hasPassword: false } }))
  // 49 yuan is stored as 4900, against a price of 5000.
  state('low-balance', () => scene(core, { sessions: paid(core), guest: { money: 49 } }))

  state('sold-out', () => {
    const found = scene(core, { sessions: paid(core), party: { canPlayer: 1 } })
    signUp(core, comer(core), { sessionId: found.sessionId })
    return found
  })
  state('already-joined', () => {
    const found = scene(core, { sessions: paid(core) })
    signUp(core, found.guest.userId, { sessionId: found.sessionId })
    return found
  })
  // Nobody has signed up yet: the guest and `other` can both afford the one seat, so a test can
  // let either of them take it first.
  state('last-seat', () => ({
    ...scene(core, { sessions: paid(core), party: { canPlayer: 1 } }),
    other: meet(core, { nickname: '客人小吴', phone: '13900000003', money: 200 }),
  }))

  for (const [name, start, cancelled] of [['started', -1, 0], ['ended', -3, 0], ['cancelled', 24, -2]] as const) {
    state(name, () => {
      // Read inside the callback, so the offset counts from the moment the state is built and not
      // from registration. An offset of -3 with a two-hour length ends one hour ago.
      const startTime = now() + start * HOUR
      return scene(core, { sessions: [{ startTime, endTime: startTime + 2 * HOUR, price: 5000, cancelled }] })
    })
  }

  /** Four evenings: free; 50 yuan; full; already the guest's. */
  state('multi-session', () => {
    const prices = [0, 5000, 0, 0]
    const found = scene(core, {
      party: { canPlayer: 2 },
      sessions: prices.map((price, day) => ({ ...evening(core, day + 1), price })),
    })
    // Depends on the ids coming back in the order of `prices`; reordering that list would fill or
    // join the wrong evening.
    const [, , full, own] = found.sessionIds
    for (const userId of [comer(core), comer(core)]) signUp(core, userId, { sessionId: full })
    signUp(core, found.guest.userId, { sessionId: own })
    return found
  })

  /** The guest is no member of the community; `member` is. */
  const withKinds = () => {
    // The community comes before the scene because the party carries its id. Memberships come
    // after, since the host does not exist until scene has run.
    const communityId = id()
    db.insert('community', {
      communityId, name: '晚饭俱乐部', avatar: cover('food', 2, 400, 400).url, shareState: 1, feeState: 0,
    })
    const found = scene(core, {
      party: { communityId },
      sessions: [{
        ...evening(core, 2),
        kinds: [
          { name: '早鸟票', price: 3000, quantity: 1, describe: '只有一张' },
          {
            name: '普通票', price: 6000, quantity: 10, describe: '含一份甜点',
            communityMemberDiscount: 1, communityMemberPrice: 4500, groupDiscount: 1, groupPrice: 4000,
          },
          { name: '旁听票', price: 0, describe: '不吃饭,只聊天' },
        ],
      }],
    })
    const member = meet(core, { nickname: '老朋友小郑', phone: '13900000004', money: 200 })
    for (const { userId } of [found.host, member]) {
      db.insert('communityMember', { communityId, userId, role: userId === member.userId ? 'member' : 'quanzhu', nickname: '' })
    }
    // Names the kinds by position, so this must match the order in which they are listed above.
    const [early, normal, free] = kindsOf(db, found.sessionId).map(({ typeId }) => typeId)
    return { ...found, communityId, member, early, normal, free }
  }
  state('ticket-kinds', () => {
    const found = withKinds()
    // The early kind has a quantity of 1, so this purchase sells it out and leaves the other two
    // open.
    signUp(core, comer(core), { typeId: found.early })
    return found
  })
  /** `member` waits for a second buyer. */
  state('group-buy', () => {
    const found = withKinds()
    // openGroupBuy does not go through signUp, so the approval has to be given here.
    approve(core, found.member.userId)
    const groupId = openGroupBuy(core, found.member.userId, { typeId: found.normal })
    return { ...found, groupId }
  })

  // Splices `where` into the query as a column name, so pass a literal such as 'partyId'. `form`
  // is stored as JSON text and parsed here; text that is not JSON makes the whole request fail.
  const signUps = (where: string, value: string) =>
    db.all<SignUpRow>(`select * from signUp where ${where} = ? order by joinId`, value)
      .map(({ amount, form, ...signUp }) => ({
        ...signUp,
        amount: yuan(amount),
        form: JSON.parse(form),
        ticketNum: db.all('select 1 from ticket where joinId = ? and state >= 0', signUp.joinId).length,
      }))

  // Seats are counted per session and sales per ticket kind. The groupBuy rows are returned as
  // stored, without converting any amounts to yuan.
  local.get('/local/party/:partyId', ({ params: { partyId } }) => ({
    sessions: sessionsOf(db, partyId).map(({ sessionId }) => ({
      sessionId,
      seatsTaken: seatsTaken(db, sessionId),
      kinds: kindsOf(db, sessionId).map(({ typeId, name }) => ({ typeId, name, sold: ticketsSold(db, typeId) })),
    })),
    signUps: signUps('partyId', partyId),
    groupBuys: db.all('select * from groupBuy where partyId = ?', partyId),
  }))

  local.get('/local/person/:userId', ({ params: { userId } }) => ({
    balance: yuan(balance(db, userId)),
    signUps: signUps('userId', userId),
  }))
}
