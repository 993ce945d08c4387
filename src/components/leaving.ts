import { inject, onBeforeUnmount, onMounted, onScopeDispose, provide, type InjectionKey } from 'vue'
import { askEither } from '@/common/navigation'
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

/** Goes on with what would lose the writing, now or after a question. */
type Leave = (go: () => void) => void

/** A sheet asks what stands in it before it closes. */
const sheetKey: InjectionKey<{ leave?: Leave }> = Symbol('sheet')

/** For the sheet: closes it once its content agrees. */
export const useSheetLeaving = (close: () => void) => {
  const sheet: { leave?: Leave } = {}
  provide(sheetKey, sheet)
  return () => (sheet.leave ? sheet.leave(close) : close())
}

/** Whether the calling component stands in a sheet and not on the page itself. */
export const isInSheet = () => Boolean(inject(sheetKey, undefined))

interface Leaving {
  isChanged: () => boolean
  /** Hands the writing over; whoever gets it then closes the sheet or the page, as after any save. */
  save: () => void
  question: { title: string; content?: string }
}

/**
 * Keeps writing from being lost by mistake. Whichever way back is taken, the question comes first; then the
 * sheet in which the form stands closes, or the page where it stands in none.
 */
export const useLeaving = ({ isChanged, save, question }: Leaving) => {
  const leave: Leave = (go) => {
    if (!isChanged()) return go()
    void askEither({ ...question, cancelText: '不保存', confirmText: '保存' }).then((answer) => {
      if (answer === 'right') save()
      else if (answer === 'left') go()
    })
  }

  const sheet = inject(sheetKey, undefined)
  if (sheet) {
    sheet.leave = leave
    onScopeDispose(() => {
      if (sheet.leave === leave) sheet.leave = undefined
    })
  } else {
    onBackPress(() => {
      if (!isChanged()) return false
      leave(navigateBack)
      return true
    })
  }

  useUnloadQuestion(isChanged)
}
