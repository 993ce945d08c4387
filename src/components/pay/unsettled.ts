import { requestApi } from '@/api/requestApi'
import { now } from '@/common/clock'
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
  /** Costs nothing, as some sign-ups. */
  isFree?: boolean
  /** When it was sent. */
  time: number
}

/** The backend knows for a week what it was asked. */
const KNOWN = 6 * 86_400_000

const name = 'openTransfer'

/** Each person's last one. Kept for all windows, and over a reload. */
const read = () => storage.get<Record<Id, Unsettled>>(name) ?? {}
export const remember = (transfer: Unsettled) => storage.set(name, { ...read(), [transfer.userId]: transfer })
export const forget = ({ key, userId }: Unsettled) => {
  const { [userId]: last, ...others } = read()
  if (last?.key === key) storage.set(name, others)
}
export const findUnsettled = (): Unsettled | undefined => read()[getUserId()]

/** Whether the backend has written this refusal, and not something on the way to it. */
export const isAnswered = (error: unknown) => isRefusal(error) && error.data.code !== undefined

/**
 * What it was answered, or null: then it will never be done. "untold" where no other try can tell: the person looks and
 * decides. What may have been done is forgotten only once they have heard.
 */
export const settle = async (transfer: Unsettled) => {
  const { key, userId } = transfer
  /** Whoever signs in meanwhile neither asks nor hears; it waits for its own person. */
  const stay = () => {
    if (getUserId() !== userId) throw new Error('another person is here')
  }
  try {
    const outcome = await askTwice(() => {
      stay()
      return requestApi.settle({ key }, { custom: { silent: true }, timeout: 20_000 })
    })
    stay()
    if (outcome) return outcome
    if (now() - transfer.time > KNOWN) return 'untold'
    forget(transfer)
    return null
  } catch (error) {
    if (isAnswered(error) ? !needsLogin(error) : (error as TransportFailure).statusCode === 404) return 'untold'
    throw error
  }
}
