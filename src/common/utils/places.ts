import type { Amount } from './numbers'
import type { Text } from './text'

export { getCityLocation } from '../map'

/** The city of "province/city/district/street"; n adds a further part, 100 the last one. */
export const addressCity = (region: Text, n?: number) => {
  if (!region) return ''
  const parts = region.split('/')
  const city = parts[1] ?? ''
  if (!n || n <= 1 || n > 100) return city
  return `${city} · ${(n === 100 ? parts.at(-1) : parts[n]) ?? ''}`
}

/** Cuts a written address after each name of a province, city or district. */
export const getAddressCity = (address: Text) =>
  address ? address.match(/.+?(省|市|自治区|自治州|县|区)/gy) : ''

export const getAddressCitySplit = (address: Text) =>
  [...(getAddressCity(address) || [])]
    .slice(0, 3)
    .map((piece, index) => (index ? piece.replace('/', '') : piece))
    .join('/')

/** Nothing where the distance isn't known. */
export const getDistance = (metres: Amount) => {
  if (metres === '' || metres === null || metres === undefined) return ''
  const distance = Number(metres) || 0
  return distance > 1000 ? `${(distance / 1000).toFixed(1)}km` : `${Math.floor(distance)}m`
}
