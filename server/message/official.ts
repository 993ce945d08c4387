import { messageApi } from '@/api/messageApi'
import type { NoticeInfo } from '@contracts/message'
import type { Family } from '../core'
import type { Database } from '../database'
import { paged } from '../values'

const DAY = 24 * 3_600_000

/** How many days ago, title, text. */
const notices: [ago: number, title: string, content: string][] = [
  [0.2, '第一次参加局?这五件小事能让你玩得更安心', `
    <p>和新朋友见面是件开心的事。出门之前,花一分钟看看这几条:</p>
    <ul><li>看看局主的评价和实名认证标识</li><li>把时间和地点告诉一位家人或朋友</li><li>首次见面选在人多的公共场所</li>
    <li>费用都在 Velmora 里支付,不要私下转账</li><li>觉得不舒服,随时可以离开,也可以在「场次成员」里投诉</li></ul>
    <p>祝你玩得尽兴。</p>`],
  [3, '退票规则说明', `
    <p>购买了付费门票、又去不了?请在「我的票券」里申请退票。</p><p><b>活动开始前24小时</b>以上可以退票,票款会退回您的钱包,退票手续费在确认前写明。</p>
    <p>免费的局请在局的页面申请退出,由局主审核。被局主请出的,票款全额退回。</p>`],
  [9, '局主请留意:报名申请记得及时审核', `
    <p>开启了报名审核的局,所有申请都会出现在「审核」页面。场次开始时仍未处理的申请会自动过期,票款退回给申请人。</p>
    <p>早一点回复,大家就早一点安排好周末。</p>`],
  [21, '请勿相信任何索要验证码的人', `
    <p>Velmora小助手<b>不会</b>向您索要短信验证码、支付密码或银行卡号。</p>
    <p>收到这样的消息,请不要回复,把对方加入黑名单,并在「设置」里告诉我们。</p>`],
  [40, '社群公约', '<p>友善待人,如实描述,准时赴约。</p><p>发布虚假活动、骚扰他人的账号将被限制使用。</p>'],
]

/** Notices that this person's list hasn't shown yet. */
export const unreadNotices = (db: Database, userId: string) =>
  db.one<{ n: number }>(`select count(*) n from notice
    where createTime > coalesce((select time from noticeRead where userId = ?), 0)`, userId)!.n

/** What the platform tells everybody. */
export const officialNotices: Family = ({ api, db, id, now, seed }) => {
  db.schema(`
    create table if not exists notice (id text primary key, title text, content text, createTime integer);
    create table if not exists noticeRead (userId text primary key, time integer);
  `)
  seed(() => {
    for (const [ago, title, content] of notices) {
      db.insert('notice', { id: id(), title, content: content.replace(/\n\s*/g, ''), createTime: now() - ago * DAY })
    }
  }, 'notice')

  api.on(messageApi.getNoticeList, ({ body }) =>
    paged(body, db.all<NoticeInfo>('select * from notice order by createTime desc, id desc')))

  api.on(messageApi.setNoticeRead, ({ userId }) => {
    db.run('insert or replace into noticeRead values (?, ?)', userId, now())
  })
}
