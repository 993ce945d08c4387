import { partyDetailApi } from '@/api/partyDetailApi'
import { addressCity, timediff } from '@/common/filters'
import { isFinal } from '@/common/http'
import { isOn } from '@/common/utils'
import { showToast } from '@/runtime'
import { toast } from '@/store/state'
import type { Id } from '@contracts/common'
import type { SignUp } from '@contracts/party'
import { closedWord } from './joinButtons'

/** The seat is sure at once unless the host decides on every guest. */
export const isCertain = ({ enableCheck }: Pick<SignUp, 'enableCheck'>) => !isOn(enableCheck)

/** Resolves once the words are on screen. A sure seat is celebrated in the middle, so its words keep below. */
export const tellJoined = (record: Pick<SignUp, 'enableCheck'>) =>
  showToast(isCertain(record) ? '报名成功' : '报名成功,等待局主审核')

/** How a session stands by now. One that is closed or gone is told of before anybody fills in a form or types a password. */
export const readOpen = async (sessionId: Id) => {
  const session = await partyDetailApi.getSessionDetail(sessionId).catch((error: unknown) => {
    if (!isFinal(error)) throw error
  })
  if (!session) return
  const closed = closedWord(session)
  if (!closed) return session
  toast(closed)
}

export const placeAndTime = ({ addressType, address, startTime }: SignUp) => {
  const time = timediff(startTime)
  if (!addressType) return `${time} 开始`
  return `${addressType === 'online' ? '线上互动' : addressCity(address)}·${time}`
}
