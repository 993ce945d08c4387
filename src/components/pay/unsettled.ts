import { requestApi } from '@/api/requestApi'
import { isRefusal, needsLogin, type TransportFailure } from '@/common/http'
import { getUserId } from '@/common/session'
import { storage } from '@/platform/storage'
import type { Id } from '@contracts/common'
import { askTwice } from './turn'

/** Money that was asked to move, as long as nobody knows whether it has. */
export interface Unsettled {
  key: string
  userId: Id
  /** In the person's words: a payment, an exchange … */
  what: string
}

const name = 'openTransfer'

/** Kept for all windows, and over a reload. */
export const remember = (transfer: Unsettled) => storage.set(name, transfer)
export const forget = () => storage.remove(name)
export const findUnsettled = () => {
  const transfer = storage.get<Unsettled>(name)
  return transfer?.userId === getUserId() ? transfer : undefined
}

/** What it was answered, or null: then it will never be done. */
export const settle = async ({ key }: Unsettled) => {
  try {
    const outcome = await askTwice(() => requestApi.settle({ key }, { custom: { silent: true } }))
    forget()
    return outcome
  } catch (error) {
    // A backend that can't tell won't do so later: the person looks and decides.
    if (isRefusal(error) ? !needsLogin(error) : (error as TransportFailure).statusCode === 404) forget()
    throw error
  }
}
