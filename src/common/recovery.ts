import { getUserId } from './session'
import { storage } from '@/platform/storage'

/** A party form that was open when the app died. */
export interface PartyFormDraft {
  name: string
  /** The form as JSON text. */
  content: string
  sysCreate: 0
  type: 'party-fast' | 'party-good'
  /** Nobody else is offered it. */
  userId?: string
}

export const forms: Record<string, string> = {
  'party-fast': '/pages/publish/fast/index',
  'party-good': '/pages/publish/good/index',
}

let recovered: PartyFormDraft | undefined

/** Puts the draft aside for the form that opens next: once that form saves, the stored record is overwritten. */
export const recover = (draft: PartyFormDraft) => {
  recovered = draft
}

/** The content to fill into the form of this type, handed over once. */
export const takeRecovered = (type: PartyFormDraft['type']) => {
  if (recovered?.type !== type) return undefined
  const { content } = recovered
  recovered = undefined
  return content
}

export const storedDraft = () => {
  const draft = storage.get<PartyFormDraft>('global_draft')
  const isOwn = !draft?.userId || draft.userId === getUserId()
  return draft?.type && isOwn ? draft : undefined
}
