import { getPosition } from '@/platform/location'
import { consentAnswered } from './consent'
import { system } from './session'

/** Where the device is; later requests say so too. Rejects when that can't be found out. */
export const locate = async ({ geocode = false } = {}) => {
  await consentAnswered()
  const position = await getPosition({ geocode })
  system['TERMINAL-LONGITUDE'] = position.longitude
  system['TERMINAL-LATITUDE'] = position.latitude
  system.address = position.address ?? ''
  return position
}

/** The same with the place's address: province, city, district and street. */
export const getResetLocation = () => locate({ geocode: true })
