import { getPages, type Page } from '@/runtime'
import { storage } from '@/platform/storage'
import { leftBy } from './left'
import { getUserId } from './session'

/** A party form that was open when the app died. */
export interface PartyFormDraft {
  name: string
  /** The form as JSON text. */
  content: string
  sysCreate: 0
  type: 'party-fast' | 'party-good'
  /** Nobody else is offered it. */
  userId?: string
  /** With what the form was opened. */
  query?: string
  /** The run of the app that wrote it, and the page there. */
  launch?: string
  page?: string
}

export const partyForms: Record<PartyFormDraft['type'], string> = {
  'party-fast': '/pages/publish/fast/index',
  'party-good': '/pages/publish/good/index',
}

export const isPartyForm = ({ route }: Page) => Object.values(partyForms).includes(route)

const key = 'global_draft'
const launch = Math.random().toString(36).slice(2)

/** The browser lets go of a lock with the window that holds it, however that ends. */
const lockOf = (run: string) => `party-form ${run}`
/** A page that was left for another address may come back, but until then nobody writes there. */
const hold = () => {
  const left = () => new Promise((resolve) => addEventListener('pagehide', resolve, { once: true }))
  navigator.locks?.request(lockOf(launch), left).catch(() => {})
}
let isHeld = false
const holdLock = () => {
  if (isHeld) return
  isHeld = true
  hold()
  addEventListener('pageshow', ({ persisted }) => persisted && hold())
}

/** Whether the form is still open, here or in another window. After a reload it may wait below others to be drawn. */
const isAlive = async ({ launch: run = '', page }: PartyFormDraft) => {
  const { held = [] } = (await navigator.locks?.query()) ?? {}
  return run === launch || getPages().some(({ key }) => key === page) || held.some(({ name }) => name === lockOf(run))
}

const own = () => {
  const draft = storage.get<PartyFormDraft>(key)
  return draft?.type && (!draft.userId || draft.userId === getUserId()) ? draft : undefined
}

/** What somebody was writing when the app died. */
export const abandonedForm = async () => {
  const draft = own()
  return draft && !(await isAlive(draft)) ? draft : undefined
}

export const dropForm = () => storage.remove(key)

const queryOf = ({ address }: Page) => address.split('?')[1] ?? ''

/**
 * The copy that one open form keeps of itself. It is the form's own also after a reload. Of several forms the uppermost
 * is offered after a crash.
 */
export const useFormCopy = (page: Page, type: PartyFormDraft['type']) => {
  const userId = getUserId()
  const left = leftBy(page)
  const isMine = (draft = storage.get<PartyFormDraft>(key)) => draft?.page === page.key
  const keep = (content: string) => {
    const draft: PartyFormDraft = {
      name: '系统保存', content, sysCreate: 0, type, userId, query: queryOf(page), launch, page: page.key,
    }
    left.set('copy', draft)
    const above = getPages().slice(getPages().indexOf(page) + 1)
    if (!above.some(isPartyForm)) storage.set(key, draft)
  }
  holdLock()
  return {
    keep,
    /** What was left of a form that was opened in the same way. From now on it is this one's. */
    async take() {
      const copy = left.get<PartyFormDraft>('copy')
      if (copy && copy.userId === userId) {
        keep(copy.content)
        return copy.content
      }
      const draft = own()
      const isSame = draft?.type === type && (draft.query ?? '') === queryOf(page)
      if (!draft || !isSame || !(isMine(draft) || !(await isAlive(draft)))) return undefined
      keep(draft.content)
      return draft.content
    },
    drop: () => {
      left.remove('copy')
      if (isMine()) dropForm()
    },
  }
}
