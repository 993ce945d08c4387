/*
 * Signs people in and up, by phone code or by an account of WeChat or QQ, and binds or releases
 * such accounts and phones. The table outside leads from an account to its user. A sign-in first
 * proves the phone or recognises the account, then finds the user or creates one, and lastly takes
 * a token from core.signIn. Routes marked open serve people without a session; the others act for
 * the userId of theirs. The outside accounts are fixed samples, served by local routes in place of
 * the real services.
 */
import { loginApi } from '@/api/loginApi'
import { myApi } from '@/api/myApi'
import { settingApi } from '@/api/settingApi'
import { chatTokenOf, type Family, type Terminal } from '../core'
import type { OpenAccount, OpenName } from '@contracts/user'
import { allowPayPassword } from '../identity/pay-password'
import { isDeviceOf, sendText } from '../chat/chat'
import { rewardInviter } from '../promote/invitations'
import { session } from '../meet'
import { refuse } from '../refusal'
import { settings } from '../settings'
import { checkCode, sendCode, type CodeUse } from '../identity/sms'
import { createUser, findUser, type User } from '../user/user'
import { text } from '../values'
import { people } from '../user/people'

/**
 * A request is recognised by its openId, while a binding is stored under the unionId.
 */
interface Outside {
  openName: OpenName
  openId: string
  unionId: string
  nickname: string
  avatar: string
}

/** The accounts that the stand-ins of WeChat and QQ offer; only these can sign in from outside. */
const samples = (['wechat', 'qq'] as const).flatMap((openName, service) =>
  [
    { kind: 'bound', nickname: service ? '林小满' : '山野阿澈', picture: service ? 7 : 4 },
    { kind: 'phoneless', nickname: '半夏微凉', picture: 101 },
    { kind: 'unknown', nickname: '新来的朋友', picture: 102 },
    { kind: 'other', nickname: '风从海上来', picture: 103 },
  ].map(({ kind, nickname, picture }): Outside => {
    const openId = `${openName}-open-${kind}`
    // The index service is 0 for WeChat and 1 for QQ: wechat-open-bound goes with
    // wechat-union-bound, while for QQ both ids are qq-open-bound.
    const unionId = service ? openId : `${openName}-union-${kind}`
    return { openName, openId, unionId, nickname, avatar: `/local/art/avatar/${picture}.jpg` }
  }))

/** Each service names a person's fields in its own way. */
const profile = ({ openName, openId, unionId, nickname, avatar }: Outside) =>
  openName === 'qq' ? { openId, nickname, figureurl_qq: avatar } : { openId, unionId, nickName: nickname, avatarUrl: avatar }

export const login: Family = (core) => {
  const { api, db, local, seed } = core
  // The key gives an outside account one user at most; that a user has one account per service is
  // up to bind.
  db.schema(`create table if not exists outside (
    openName text, unionId text, openId text, userId text, primary key (openName, unionId)
  )`)

  const byPhone = (phone: string) => db.one<User>('select * from user where phone = ?', phone)
  // Names the use that a code is sent and checked under, so both steps must get it from here. On a
  // device d1 known to belong to the phone's owner it is 'sign-in on d1', elsewhere plain
  // 'sign-in', and an unknown phone has no owner to match.
  const signingIn = (phone: string, { device }: Terminal): CodeUse =>
    isDeviceOf(core, device, byPhone(phone)?.userId ?? '') ? `sign-in on ${device}` : 'sign-in'
  const bound = ({ openName, unionId }: Outside) =>
    db.one<{ userId: string }>('select userId from outside where openName = ? and unionId = ?', openName, unionId)

  /** The ids alone prove nothing, so they must be those of an account that the stand-in gave out. */
  const sample = (body: Record<string, unknown>) =>
    samples.find(({ openName, openId }) => openName === body.openName && openId === body.openId)
    ?? refuse('第三方授权已失效,请重新登录')

  const bind = (userId: string, { openName, openId, unionId }: Outside) => {
    // A new account replaces the person's earlier one of the same service. The routes make sure
    // beforehand that nobody else holds it.
    db.run('delete from outside where openName = ? and userId = ?', openName, userId)
    db.insert('outside', { openName, unionId, openId, userId })
  }

  const signUp = (given: Partial<User>, inviteCode: unknown) => {
    // Without the second condition, a sign-up that brings no code could match a user whose own
    // code is empty.
    const inviter = db.one<User>("select * from user where inviteCode = ? and inviteCode <> ''", text(inviteCode))
    // What is given overrides the default picture, and invitedBy comes last so that nothing given
    // can replace it.
    const user = createUser(core, { avatar: '/static/img/default/avatar.jpg', ...given, invitedBy: inviter?.userId ?? '' })
    // Without a phone the inviter's reward has to wait until one is bound.
    if (user.phone) rewardInviter(core, user)
    sendText(core, { from: people[0].userId, to: user.userId, text: '欢迎来到Velmora~ 有任何问题都可以在这里找我' })
    return user
  }

  api.on(loginApi.sendCode, { open: true }, ({ body, terminal }) => {
    const phone = text(body.phone)
    sendCode(core, phone, signingIn(phone, terminal))
    return { isSignUp: Number(!!byPhone(phone)) }
  })

  api.on(loginApi.loginPhone, { open: true }, ({ body, terminal }) => {
    const phone = text(body.phone)
    // Has to come before the lookup: only a proved phone may open an account or create one.
    checkCode(core, phone, signingIn(phone, terminal), text(body.verifyCode))
    const { userId } = byPhone(phone) ?? signUp({ phone }, body.inviteCode)
    return { token: core.signIn(userId) }
  })

  api.on(loginApi.loginOpen, { open: true }, ({ body }) => {
    const account = sample(body)
    const user = findUser(db, bound(account)?.userId ?? '')
    // Nobody is signed up here. The ids go back so that they can be sent to openBindLogin with a
    // phone.
    if (!user) return { openName: account.openName, openId: account.openId, unionId: account.unionId }
    return { token: core.signIn(user.userId), bindPhone: Number(!!user.phone) }
  })

  api.on(loginApi.openBindLogin, { open: true }, ({ body, terminal }) => {
    const account = sample(body)
    const phone = text(body.phone)
    checkCode(core, phone, signingIn(phone, terminal), text(body.verifyCode))
    // A bound account has loginOpen to sign in by; going on here would move it to the owner of
    // another phone.
    if (bound(account)) refuse('该账号已绑定其他用户')
    const { nickname, avatar } = account
    // Somebody already known by this phone keeps their own name and picture; those of the account
    // serve a new user only.
    const { userId } = byPhone(phone) ?? signUp({ phone, nickname, avatar }, body.inviteCode)
    bind(userId, account)
    return { token: core.signIn(userId) }
  })

  /** An authorisation code of the stand-in is the open id of one of its accounts. */
  api.on(loginApi.setWxWebLogin, { open: true }, ({ body }) => {
    if (body.appId !== settings.wechatAppId) refuse('应用标识错误')
    const account = sample({ openName: 'wechat', openId: body.authCode })
    const known = bound(account)
    if (known) return { token: core.signIn(known.userId) }
    const { nickname, avatar } = account
    // Creates a user without a phone, who can bind one later through setOpenBindPhone.
    const { userId } = signUp({ nickname, avatar }, body.inviteCode)
    bind(userId, account)
    return { token: core.signIn(userId) }
  })

  /** Whoever holds an unlocked phone must not get at the wallet by a number of their own. */
  const refuseSecondPhone = (userId: string, phone: string) => {
    // Two cases pass: the person has no phone and nobody else holds this one, or it is the phone
    // they already have.
    const own = findUser(db, userId)?.phone
    if (own && own !== phone) refuse('您已绑定手机号')
    if (!own && byPhone(phone)) refuse('该手机号已绑定其他账号')
  }

  api.on(loginApi.sendBindPhoneCode, ({ userId, body }) => {
    const phone = text(body.phone)
    refuseSecondPhone(userId, phone)
    sendCode(core, phone, 'bind-phone')
  })

  api.on(loginApi.setOpenBindPhone, ({ userId, body }) => {
    const phone = text(body.phone)
    // Checked again although sending the code did so, because the number may have been taken in
    // between or the code obtained in another way.
    refuseSecondPhone(userId, phone)
    // Sent again, as after a lost answer.
    const user = findUser(db, userId)!
    // Returns before checkCode, since the first request has used the code up, and so gives neither
    // a second reward nor a new permission for a pay password.
    if (user.phone === phone) return
    checkCode(core, phone, 'bind-phone', text(body.verifyCode))
    db.run('update user set phone = ? where userId = ?', phone, userId)
    // Only somebody who had no phone until now gets this far, so this is the reward that signUp
    // held back.
    rewardInviter(core, user)
    // The code has just proved the phone, so a first pay password needs no second one.
    allowPayPassword(core, userId)
  })

  api.on(loginApi.loginOut, { open: true }, ({ token }) => core.signOut(token))
  api.on(loginApi.getUserRongToken, ({ token }) => chatTokenOf(token))

  api.on(myApi.getUserOpenList, ({ userId }) =>
    db.all<Pick<OpenAccount, 'openName'>>('select openName from outside where userId = ?', userId))

  api.on(settingApi.setthreeBind, ({ userId, body }) => {
    const account = sample(body)
    const other = bound(account)
    // Binding one's own account again is fine: bind removes the old row before it writes the new.
    if (other && other.userId !== userId) refuse('该账号已绑定其他用户')
    bind(userId, account)
  })

  api.on(settingApi.setOpenRemove, ({ userId, body }) => {
    // Without a phone the outside account may be the only way in, and removing it would shut the
    // person out.
    if (!findUser(db, userId)?.phone) refuse('请先绑定手机号')
    db.run('delete from outside where userId = ? and openName = ?', userId, text(body.openName))
  })

  local.get('/local/accounts/:provider', ({ params }) => {
    // The path says weixin where the samples say wechat; other names pass unchanged, and an
    // unknown one gives an empty list.
    const openName = params.provider === 'weixin' ? 'wechat' : params.provider
    return samples.filter((account) => account.openName === openName).map(profile)
  })

  /** Stands in for the page on which a person lets a web site sign them in by WeChat. */
  core.http.get<{ Querystring: Partial<Record<'redirect_uri' | 'state', string>> }>(
    '/local/wechat/authorize',
    async ({ query, protocol, host }, reply) => {
      const origin = `${protocol}://${host}`
      // An address that can't be parsed would make new URL throw. It becomes undefined instead and
      // fails the comparison of origins, as does an address on another host.
      const back = URL.canParse(query.redirect_uri ?? '') ? new URL(query.redirect_uri!) : undefined
      if (back?.origin !== origin) return reply.status(400).send('redirect_uri')
      const links = samples.filter(({ openName }) => openName === 'wechat').map(({ openId, nickname, avatar }) => {
        // One URL object serves each link in turn: set replaces the code of the account before,
        // and href is read before the next turn.
        back.searchParams.set('code', openId)
        back.searchParams.set('state', query.state ?? '')
        return `<p><a href="${back.href.replaceAll('&', '&amp;')}"><img src="${avatar}" alt=""> ${nickname}</a></p>`
      })
      return reply.type('text/html; charset=utf-8').send(`<!doctype html><meta name="viewport" content="width=device-width">
        <title>微信登录</title><style>body{font:18px sans-serif;max-width:20em;margin:3em auto}a{display:flex;gap:1em;
        align-items:center;color:#222;text-decoration:none}img{width:48px;border-radius:8px}</style>
        <h3>选择一个微信账号</h3>${links.join('')}`)
    },
  )

  /** Signs a test in by phone; an unknown one is signed up. */
  local.post('/local/sign-in', ({ body }) => {
    const phone = text(body.phone)
    // No code is asked for here, so the phone isn't proved and no pay password may be set yet.
    const { userId } = byPhone(phone) ?? signUp({ phone }, '')
    return session(core, userId)
  })

  seed(() => {
    // Leaves the unknown and other samples without a user, so that signing up from outside can be
    // tried with them.
    for (const account of samples) {
      if (account.openId.endsWith('bound') && account.openName === 'wechat') bind(people[1].userId, account)
      if (account.openId.endsWith('bound') && account.openName === 'qq') bind(people[2].userId, account)
      // True once for each service, so two users without a phone are created.
      if (account.openId.endsWith('phoneless')) {
        const { nickname, avatar } = account
        bind(createUser(core, { nickname, avatar, sex: 'female' }).userId, account)
      }
    }
  })
}
