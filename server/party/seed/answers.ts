import { table } from '@/runtime/table'
import { people } from '../../user/people'

/** What guests have written to the hosts' questions. */
const answers = table<string[]>({
  紧急联系人: ['妈妈 13700001234', '室友小何 13600005678', '爱人 13500002468'],
  徒步经验: ['15公里左右,走得慢但不会掉队', '去年走过一次徽杭古道', '平时只爬过公园的山'],
  饮食禁忌: ['不吃香菜', '没有忌口', '对花生过敏'],
  露营经验: ['在自家阳台搭过帐篷', '每年两三次,自己有睡袋', '第一次,有点期待'],
  想聊的一本书: ['《看不见的城市》', '《夜航西飞》', '《我的阿勒泰》'],
  自我介绍: ['白天写代码,晚上看电影,中间吃饭', '刚搬来这座城市,想认识几个邻居', '安静,但会认真听人说话'],
  最近看的一部电影: ['《海街日记》,第三遍', '《银翼杀手》', '一部中途睡着的爱情片'],
})

/** A filled-in sign-up form, as it is kept; an empty one where the party asks nothing. */
export const answersOf = (userId: string, questions: string[] = []) => {
  const index = people.findIndex((person) => person.userId === userId)
  const { nickname, phone = '', realName } = people[index]
  const formItem = questions.map((name) => ({ name, value: answers[name]?.[index % 3] ?? '' }))
  const known = questions.length ? { realName: realName || nickname, phone } : { realName: '', phone: '' }
  return JSON.stringify({ ...known, email: '', weixin: '', formItem: JSON.stringify(formItem) })
}
