import { ConversationType } from '@contracts/chat'
import type { Id } from '@contracts/common'
import { reportFault } from '@/common/faults'
import { readPerson } from '@/common/names'
import { sendTo } from '@/common/outgoing'
import { newId } from '@/platform/socket'

/** The numbers that the chosen people gave, each of them once. */
export const phonesOf = (userIds: Id[], phones: Map<Id, string>) => [
  ...new Set(userIds.flatMap((userId) => phones.get(userId) || [])),
]

/** Writes the same to several people, each in a private chat of their own. Another try reaches only those not yet reached. */
export const massMessage = (userIds: Id[]) => {
  let waiting = [...new Set(userIds)]
  /** The same message sent again for want of an answer arrives once. */
  const marks = new Map<string, string>()

  const reach = async (userId: Id, text: string) => {
    const person = await readPerson(userId)
    if (!person) return Promise.reject()
    const key = `${userId} ${text}`
    const messageUId = marks.get(key) ?? newId()
    marks.set(key, messageUId)
    return sendTo({ type: ConversationType.PRIVATE, id: userId, ...person }, {
      messageType: 'RC:TxtMsg',
      content: { content: text, duration: 0, imageUri: '', remoteUrl: '', type: '' },
      messageUId,
    })
  }

  /** Answers whether everybody has got it, or will as soon as there is a connection. */
  return async (text: string) => {
    const failed: Id[] = []
    let isOut = true
    // All at once: what waits for the line goes out by itself, also when the app is closed meanwhile.
    await Promise.all(waiting.map(async (userId) => {
      try {
        isOut = (await reach(userId, text)) && isOut
      } catch (error) {
        if (error) reportFault(error)
        failed.push(userId)
      }
    }))
    waiting = failed
    if (failed.length) return 'failed'
    return isOut ? 'sent' : 'waiting'
  }
}
