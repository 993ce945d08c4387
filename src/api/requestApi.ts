import { getBy } from './calls'

export const requestApi = {
  /** Whether what was sent under this key has been done, for whoever got no answer. */
  wasMade: getBy<boolean>('/api/request/made/'),
}
