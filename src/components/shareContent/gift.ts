/*
 * Lets the reader of a message take up the membership in it. open runs takeUp, which either ends
 * with a word and a way into the community, or opens a form whose answers come back through onForm
 * for a second run. The shared gift ref holds the last known state, for the card to show.
 */
import { ref } from 'vue'
import type { FormDraft } from '@contracts/form'
import { communityApi } from '@/api/communityApi'
import { reportFault } from '@/common/faults'
import { useSending } from '@/common/sending'
import { isOn } from '@/common/utils'
import { toast } from '@/store/state'
import { useOpenCommunity } from '../community/open'
import { useLookup } from '../user/lookup'
import { idOf, type Content } from './chatCard'

/** A membership given to the reader of a message, from looking at it to taking it up. */
export const useGift = (content: () => Content, isMy: () => boolean) => {
  const openCommunity = useOpenCommunity()
  const { send, leave } = useSending()
  const { answer: gift } = useLookup(() => idOf(content(), 'recordId'), communityApi.getInviate, 200)
  const isFormOpen = ref(false)

  const tell = async (word: string, messageFrom?: string) => {
    void toast(word)
    await leave(() => void openCommunity(idOf(content(), 'communityId'), messageFrom).catch(reportFault))
  }

  // Runs once without answers and, if the community asks for a form, again with them. The giver is
  // turned away before anything is fetched.
  const takeUp = async (answers?: FormDraft) => {
    if (isMy()) return tell('这是您赠送的邀请资格')
    const id = idOf(content(), 'recordId')
    // Asked anew on every run, as the gift may have been used or have expired since it was shown.
    gift.value = await communityApi.getInviate(id)
    const { state, formState } = gift.value
    if (Number(state) === 1) return tell('赠送资格已使用')
    if (Number(state) === -1) return tell('已过期')
    // A state that is neither used, expired nor open, such as undefined, ends here without a word.
    if (Number(state) !== 0) return
    if (isOn(formState) && !answers) {
      isFormOpen.value = true
      return
    }
    const none = { realName: '', phone: '', email: '', weixin: '' }
    await communityApi.setInviteJoin({ id, form: answers ? { ...answers, formItem: JSON.stringify(answers.formItem) } : none })
    // Marks the gift as used on the spot, without another request.
    gift.value = { ...gift.value, state: 1 }
    await tell('激活成功', 'active')
  }

  // The answers passed along keep the second run from opening the form again.
  const onForm = (answers: FormDraft) => {
    isFormOpen.value = false
    void send(() => takeUp(answers))
  }
  return { gift, isFormOpen, onForm, open: () => send(takeUp) }
}
