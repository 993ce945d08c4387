import { computed, reactive, ref, shallowRef } from 'vue'
import type { Id, State } from '@contracts/common'
import type { SubmittedForm } from '@contracts/form'
import { messageApi } from '@/api/messageApi'
import { reportFault } from '@/common/faults'
import { useNavigation } from '@/common/navigation'
import { useSending } from '@/common/sending'
import type { Pager } from '@/components/list'
import { useTimers } from '@/runtime'
import { toast } from '@/store/state'

interface Application {
  recordId: Id
  state: State
}

const answers = {
  pass: { title: '是否通过申请', confirmText: '确认通过', request: messageApi.setExamineOk, done: '通过成功', state: '1' },
  reject: { title: '是否拒绝申请', confirmText: '确认拒绝', request: messageApi.setExamineReject, done: '已拒绝', state: '-1' },
}
type Answer = keyof typeof answers
type Words = Partial<Record<Answer, { confirmText?: string; done?: string }>>

/**
 * The host's word on the applications of a list, from a row or from the form that came with it. `words` are a
 * list's own for answers from a row.
 */
export const useDeciding = <Row extends Application>(applications: Pager<Row>, words: Words) => {
  const { askWhether } = useNavigation()
  const { isSending, send } = useSending()
  const timers = useTimers()

  const isPending = ({ state }: Application) => String(state) === '0'
  const settle = (recordId: Id, answer: Answer) => {
    const row = applications.find(recordId)
    if (row) row.state = answers[answer].state
  }

  /** Whether the answer was given. A refusal means that somebody else, or time, was faster. */
  const ask = async (answer: Answer, { recordId }: Application, { confirmText }: { confirmText: string }) => {
    const { title, request } = answers[answer]
    if (!(await askWhether({ title, confirmText }))) return false
    try {
      await request({ id: recordId })
    } catch (error) {
      void applications.refresh()
      throw error
    }
    return true
  }

  const decide = (answer: Answer, row: Row) =>
    send(async () => {
      const said = { ...answers[answer], ...words[answer] }
      if (!(await ask(answer, row, said))) return
      if (said.done) toast(said.done)
      timers.after(200, () => settle(row.recordId, answer))
    })

  /** The form stays beside the application it belongs to. */
  const opened = shallowRef<{ row: Row; form: SubmittedForm }>()
  const isOpen = ref(false)
  const isOpenPending = computed(() => {
    const row = opened.value?.row
    return !!row && isPending(applications.find(row.recordId) ?? row)
  })

  let wanted: Row | undefined
  const seeForm = async (row: Row) => {
    wanted = row
    try {
      const form = await messageApi.getFormInfo(row.recordId)
      if (wanted !== row) return
      opened.value = { row, form }
      isOpen.value = true
    } catch (error) {
      reportFault(error)
    }
  }

  const decideOpened = (answer: Answer) =>
    send(async () => {
      const { row } = opened.value!
      if (!(await ask(answer, row, answers[answer]))) return
      toast(answers[answer].done)
      settle(row.recordId, answer)
      isOpen.value = false
      await applications.refresh()
    })

  const form = computed(() => opened.value?.form)
  return reactive({ isSending, isPending, decide, seeForm, form, isOpen, isOpenPending, decideOpened })
}

export type Deciding = Pick<ReturnType<typeof useDeciding>, 'isSending' | 'form' | 'isOpen' | 'isOpenPending' | 'decideOpened'>
