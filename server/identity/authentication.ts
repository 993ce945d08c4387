/*
 * Keeps the identity papers people send in and runs two reviews on them, one for the real name and
 * one for hosts. The endpoints check the form, store it in `authentication`, set the person's
 * state to "1" and ask for a review; the entries in `reviews` list what waits and write the
 * decision back. States live on the user row, papers and reasons in `authentication`, so most
 * steps touch both tables. A host can be approved only after the real name.
 */
import { myApi } from '@/api/myApi'
import { settingApi } from '@/api/settingApi'
import { idNoFormatCheck } from '@/common/utils/identity'
import { longest } from '@contracts/lengths'
import type { Core, Family } from '../core'
import type { Database } from '../database'
import { missing, refuse } from '../refusal'
import { askReview, reviews } from '../review'
import { isUploaded } from '../storage/storage'
import { people } from '../user/people'
import { findUser } from '../user/user'
import { text } from '../values'

/**
 * What somebody has sent in to prove who they are; nobody else ever gets it. How far the two reviews are
 * stands with the person: "0" nothing sent, "1" under review, "2" verified, "-1" refused.
 */
interface Authentication {
  userId: string
  realName: string
  idNumber: string
  /** Why it was refused. */
  comment: string
  /**
   * Kept apart from `comment`, so deciding or repeating one review leaves the other's reason
   * alone.
   */
  hostComment: string
}

/** The name that a review has found true; refuses whoever has none. */
export const verifiedName = ({ db }: Pick<Core, 'db'>, userId: string) => {
  const user = findUser(db, userId)
  // Reads the user row, not the papers: a name that was merely sent in does not count. A verified
  // state with an empty name is refused as well.
  return (user?.realState === '2' && user.realName) || refuse('请先进行实名认证')
}

const known = (db: Database, userId: string) => findUser(db, userId) ?? missing('用户')

const record = (db: Database, userId: string) => {
  const { realName, realState, masterState } = known(db, userId)
  const sent = db.one<Authentication>('select * from authentication where userId = ?', userId)
  // Somebody who has sent nothing has no row and gets empty strings.
  const { idNumber = '', comment = '', hostComment = '' } = sent ?? {}
  // The name sent in comes before the one on the user row, so the person and the reviewer see what
  // is under review. `||` rather than `??`, because the column defaults to an empty string.
  return { realName: sent?.realName || realName, idNumber, comment, hostComment, realState, masterState }
}

/** A review is decided once. */
const waitsFor = (state: string) => {
  if (state !== '1') refuse('没有等待审核的申请')
}

reviews['real-name'] = {
  waiting: (db, userId) => {
    const { realState, realName } = record(db, userId)
    return realState === '1' ? [{ id: userId, subject: `实名认证：${realName}` }] : []
  },
  decide: ({ db }, userId, isPassed, reason) => {
    const { realState, realName } = record(db, userId)
    waitsFor(realState)
    // Approval copies the name from the papers to the user row, which is where verifiedName looks
    // for it.
    if (isPassed) db.run("update user set realState = '2', realName = ? where userId = ?", realName, userId)
    else {
      db.run("update user set realState = '-1' where userId = ?", userId)
      db.run('update authentication set comment = ? where userId = ?', reason, userId)
    }
  },
}

reviews.host = {
  waiting: (db, userId) =>
    findUser(db, userId)?.masterState === '1' ? [{ id: userId, subject: '职业局主认证' }] : [],
  decide: ({ db }, userId, isPassed, reason) => {
    const { masterState, realState } = known(db, userId)
    waitsFor(masterState)
    // Only approval needs the verified name; a refusal may come earlier. With realState "1" an
    // approval stops here before anything is written, and the application keeps waiting.
    if (isPassed && realState !== '2') refuse('请先审核实名认证')
    db.run('update user set masterState = ? where userId = ?', isPassed ? '2' : '-1', userId)
    // Approval also empties the reason, so none from an earlier round remains.
    db.run('update authentication set hostComment = ? where userId = ?', isPassed ? '' : reason, userId)
  },
}

export const authentication: Family = (core) => {
  const { api, db } = core
  db.schema(`create table if not exists authentication (
    userId text primary key, realName text not null default '', idNumber text not null default '',
    idFront text not null default '', idBack text not null default '', idHand text not null default '',
    comment text not null default '', hostComment text not null default ''
  )`)

  api.on(myApi.getUserAuthState, ({ userId }) => {
    const { realState, masterState, zorviMember } = known(db, userId)
    return { realState, masterState, zorviMember }
  })

  api.on(myApi.getUserAuthInfo, ({ userId }) => {
    const { realName, realState, comment, idNumber } = record(db, userId)
    return { realName, realState, comment, idNumber, country: '中国' }
  })

  api.on(myApi.getMasterAuthInfo, ({ userId }) => {
    const { realName, masterState, hostComment, idNumber } = record(db, userId)
    // The host's reason goes out under the name `comment`, the same field that the real-name
    // answer uses.
    return { realName, masterState, comment: hostComment, idNumber, country: '中国' }
  })

  // Takes only an address that isUploaded finds in the storage; an empty or foreign one is refused
  // with the complaint for that photo.
  const picture = (url: unknown, complaint: string) => {
    const address = text(url, 500)
    return isUploaded(db, address) ? address : refuse(complaint)
  }

  api.on(settingApi.setAuthReal, ({ userId, body }) => {
    // Only "0" and "-1" get past the next two lines: nothing sent yet, or refused and trying
    // again.
    const { realState } = known(db, userId)
    if (realState === '1') refuse('您提交的身份证明正在审核中')
    if (realState === '2') refuse('身份认证绑定后无法修改')
    const realName = text(body.realName, longest.legalName) || refuse('请填写您的真实姓名')
    const idNumber = text(body.idNumber, 20)
    if (!idNoFormatCheck(idNumber)) refuse('格式有误,请填写正确的身份证号码')
    const front = picture(body.idFront, '请上传身份证正面照片')
    const back = picture(body.idBack, '请上传身份证反面照片')
    // Updates the named columns instead of replacing the row, which would wipe idHand and
    // hostComment. The old reason is cleared, since it belonged to the earlier papers.
    db.run(`insert into authentication (userId, realName, idNumber, idFront, idBack) values (?, ?, ?, ?, ?)
      on conflict do update set realName = excluded.realName, idNumber = excluded.idNumber,
      idFront = excluded.idFront, idBack = excluded.idBack, comment = ''`, userId, realName, idNumber, front, back)
    db.run("update user set realState = '1' where userId = ?", userId)
    // Comes after the state is "1", because `waiting` lists only people in that state.
    askReview(core)
  })

  /** Name and card are those of the person's own real-name authentication, whatever else the call brings. */
  api.on(settingApi.setAuthMaster, ({ userId, body }) => {
    const { realState, masterState, zorviMember } = known(db, userId)
    if (!zorviMember) refuse('请先激活Zorvi会员')
    // A name still under review is enough to apply; the reviewer's approval is what waits for "2".
    if (realState !== '1' && realState !== '2') refuse('请先进行实名认证')
    if (masterState === '1') refuse('您提交的身份证明正在审核中')
    if (masterState === '2') refuse('您已通过职业局主认证')
    const hand = picture(body.idHand, '请上传手持身份证照片')
    // Writes only the hand photo, so an existing name, number and card photos stay. If the person
    // has no row yet, the other columns take their empty defaults.
    db.run(`insert into authentication (userId, idHand) values (?, ?)
      on conflict do update set idHand = excluded.idHand, hostComment = ''`, userId, hand)
    db.run("update user set masterState = '1' where userId = ?", userId)
    askReview(core)
  })

  core.seed(() => {
    for (const { userId, realState, masterState, realName = '' } of people) {
      // Whoever has sent nothing gets no row, just as with real users; the others get papers that
      // fit the states given in `people`, with a reason wherever a state is "-1".
      if (realState === '0') continue
      db.insert('authentication', {
        userId,
        realName: realName || '李明',
        idNumber: '11010519491231002X',
        comment: realState === '-1' ? '身份证照片不清晰，请重新拍摄' : '',
        hostComment: masterState === '-1' ? '手持照片中看不清证件号' : '',
      })
    }
  })
}
