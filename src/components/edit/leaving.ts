import { onBeforeUnmount, onMounted } from 'vue'
import { askWhether } from '@/common/navigation'
import { navigateBack, onBackPress } from '@/runtime'

export const saveQuestion = { title: '操作提示', content: '是否保存本次图文编辑的内容?' }

/** The browser asks in its own words before it closes or reloads the page. */
export const useUnloadQuestion = (isChanged: () => boolean) => {
  const keep = (event: BeforeUnloadEvent) => {
    if (isChanged()) event.preventDefault()
  }
  onMounted(() => addEventListener('beforeunload', keep))
  onBeforeUnmount(() => removeEventListener('beforeunload', keep))
}

interface Leaving {
  isChanged: () => boolean
  /** Hands the writing over; whoever gets it then closes the editor, as after any save. */
  save: () => void
}

/**
 * Keeps writing from being lost when the page is left by mistake: the question comes first, and the page
 * goes after its answer. What closes an editor without closing the page (the arrow of a panel) calls
 * `leave` with what it wants to do; from `onBackPress` too, where the same panel closes on the system's back.
 */
export const useLeaving = ({ isChanged, save }: Leaving) => {
  let next: (() => void) | undefined

  const leave = async (go: () => void) => {
    if (!isChanged()) return go()
    const isAsking = Boolean(next)
    next = go
    if (isAsking) return
    const isWanted = await askWhether({ ...saveQuestion, cancelText: '不保存', confirmText: '保存' })
    const decided = next
    next = undefined
    if (isWanted) save()
    else decided()
  }

  onBackPress(() => {
    if (!isChanged()) return false
    if (!next) void leave(navigateBack)
    return true
  })

  useUnloadQuestion(isChanged)
  return leave
}
