import { ref, shallowRef } from 'vue'
import { ConversationType, type OutgoingMessage } from '@contracts/chat'
import { reportFault } from '@/common/faults'
import { useNavigation } from '@/common/navigation'
import { LATER, sendTo, type Addressee } from '@/common/outgoing'
import { useSending } from '@/common/sending'
import { newId } from '@/platform/socket'
import { toast } from '@/store/state'
import { isGroup, keyOf, personOf, type Contact } from './contacts'

export type Card = Omit<OutgoingMessage, 'type' | 'targetId' | 'messageUId'>

const addressee = (row: Contact): Addressee =>
  isGroup(row)
    ? { type: ConversationType.GROUP, id: row.groupId!, name: row.groupName || row.name, avatar: row.groupAvatar }
    : { type: ConversationType.PRIVATE, id: personOf(row), name: row.nickname, avatar: row.avatar }

/** Sends a card to everybody chosen, one after another. Whom it does not reach stays chosen, for another try. */
export const useDelivery = (cardFor: (row: Contact) => Card | Promise<Card>, done: string) => {
  const chosen = shallowRef<Contact[]>([])
  const { isSending, send, leave } = useSending()
  const { go } = useNavigation()
  /** Made once for each, whatever the number of tries: some cards hold a gift. */
  const cards = new Map<string, Card & { messageUId: string }>()
  const isOver = ref(false)

  const deliver = async (row: Contact) => {
    const key = keyOf(row)
    const card = cards.get(key) ?? { ...(await cardFor(row)), messageUId: newId() }
    cards.set(key, card)
    return sendTo(addressee(row), card)
  }

  const act = () => send(async () => {
    if (isOver.value) return
    if (!chosen.value.length) return toast('请选择需要邀请的对象')
    if (chosen.value.length > 10) return toast('一次最多邀请10个对象')
    const failed: Contact[] = []
    let isOut = true
    for (const row of chosen.value) {
      try {
        isOut = (await deliver(row)) && isOut
      } catch (error) {
        if (error) reportFault(error)
        failed.push(row)
      }
    }
    chosen.value = failed
    if (failed.length) return toast('发送失败')
    isOver.value = true
    void toast(isOut ? done : LATER)
    await leave(() => go.navigateBack())
  })

  return { chosen, isSending, act }
}
