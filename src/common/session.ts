import type { Id } from '@contracts/common'
import type { UserInfo } from '@contracts/user'
import { storage } from '@/platform/storage'
import { env } from './config'

export interface AddressRecord {
  province?: string
  city?: string
  district?: string
  street?: string
}

/** What every request says of the device; filled at launch. */
export const system = {
  TERMINAL: 'h5',
  'TERMINAL-IMEI': '',
  'TERMINAL-LATITUDE': '' as string | number,
  'TERMINAL-LONGITUDE': '' as string | number,
  'TERMINAL-VERSION': '',
  'APP-VERSION': env.appVersion as string,
  address: '' as AddressRecord | '',
}

// A window keeps its person: what it asks for is asked in the name of whom it shows.
storage.hold('token', 'userInfo', 'rongToken')
// What one page leaves for the next: other windows have pages of their own.
storage.keepInWindow('discussId')
// The session of an outside account that still waits for its phone: until that is bound, nobody is signed in with it.
storage.keepInWindow('token_openBind')

export const getUserInfo = (): UserInfo | '' => {
  const user = storage.get<UserInfo>('userInfo')
  return user?.userId ? user : ''
}

export const getUserId = () => {
  const user = getUserInfo()
  return user ? user.userId : ''
}

/** Whether a row that names its person is the viewer's own. */
export const isViewer = ({ userId }: { userId?: Id }) => !!userId && String(userId) === String(getUserId())

/** The stored token, as every request sends it. */
export const storedToken = () => {
  const token = storage.get('token')
  return typeof token === 'string' ? token : ''
}

/** What belongs to the device. The draft names its owner, and an unsettled payment is still theirs when they come back. */
const lasting = [
  'agreement', 'configParams', 'rongNotify', 'rongToken', 'globalPartyTips', 'push_clientid', 'communityLists', 'global_draft', 'openPayment', 'openTransfer',
]

/** The session has ended: nothing that its person left for later pages meets the next one. */
export const forgetPerson = () => storage.keepOnly(lasting)

const startToken = storedToken()

/** The token with which this run started outlives a sign-out; the first refused request then asks for a login. */
export const getToken = () => startToken || storedToken()
