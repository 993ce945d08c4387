import { myApi } from '@/api/myApi'
import { smsCodeApi } from '@/api/smsCodeApi'
import type { PayoutAccount } from '@contracts/wallet'
import { verifiedName } from '../identity/authentication'
import { checkCode, sendCode } from '../identity/sms'
import type { Family } from '../core'
import type { Database } from '../database'
import { refuse } from '../refusal'
import { findUser } from '../user/user'
import { needed, text } from '../values'

type Account = Omit<PayoutAccount, 'tradeChannelDesc'>

const columns = 'paymentId, tradeChannel, realName, accountNumber'
const shown = (account: Account): PayoutAccount => ({ ...account, tradeChannelDesc: '支付宝' })

/** One of the person's own accounts. */
export const findPayoutAccount = (db: Database, userId: string, paymentId: string) => {
  const found = db.one<Account>(`select ${columns} from payment where userId = ? and paymentId = ?`, userId, paymentId)
  return found && shown(found)
}

/** Money leaves only to somebody whose name and phone are known. */
export const knownPayee = (db: Database, userId: string) => {
  const realName = verifiedName({ db }, userId)
  const phone = findUser(db, userId)?.phone || refuse('请先绑定手机号')
  return { realName, phone }
}

/** Where a person's withdrawals go. */
export const payoutAccounts: Family = (core) => {
  const { api, db } = core
  db.schema(`create table if not exists payment (
    paymentId text primary key, userId text, tradeChannel text, realName text, accountNumber text
  )`)

  api.on(myApi.getPaymentList, ({ userId }) =>
    db.all<Account>(`select ${columns} from payment where userId = ? order by paymentId`, userId).map(shown))

  api.on(smsCodeApi.getSendCreatePayment, ({ userId }) =>
    sendCode(core, knownPayee(db, userId).phone, 'create-payment'))

  api.on(myApi.setCreatePayment, { stands: (id) => db.one('select 1 from payment where paymentId = ?', id) }, ({ userId, body, newId }) => {
    const { realName, phone } = knownPayee(db, userId)
    if (body.tradeChannel !== 'alipay') refuse('目前仅支持支付宝账户')
    const accountNumber = needed(body.accountNumber, '请填写收款账户', 30)
    if (db.one('select 1 from payment where userId = ? and accountNumber = ?', userId, accountNumber)) refuse('该收款账户已添加')
    checkCode(core, phone, 'create-payment', text(body.verifyCode))
    db.insert('payment', { paymentId: newId(), userId, tradeChannel: 'alipay', realName, accountNumber })
  })

  // A withdrawal keeps its own copy.
  api.on(myApi.setPaymentDelete, ({ userId, body }) =>
    void db.run('delete from payment where userId = ? and paymentId = ?', userId, text(body.id)))

  core.seed(() => {
    const people = db.all<{ userId: string }>("select userId from user where phone <> '' order by userId")
    people.forEach(({ userId }, index) => {
      const realName = findUser(db, userId)?.realName
      if (!realName) return
      db.insert('payment', {
        paymentId: core.id(), userId, tradeChannel: 'alipay', realName, accountNumber: `pay${index + 1}@velmora.example`,
      })
    })
  })
}
