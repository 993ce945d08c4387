import type { Core } from '../core'
import { sendPush } from '../chat/chat'
import { idsOf, remind, type Reminder } from './reminders'
import { ruleOf, wantsNotice } from './rules'

/** For what needs the person now: a row among their reminders, and a push that opens its page unless they want none. */
export const notify = (core: Core, notice: Reminder) => {
  const { userId, senderId, targetType, action, targetId } = notice
  if (userId === senderId) return
  remind(core, { isNew: true, ...notice })
  const rule = ruleOf(targetType, action)
  if (rule && !wantsNotice(core.db, userId, rule)) return
  sendPush(core, userId, { targetType, action, targetId, extra: idsOf(notice) })
}
