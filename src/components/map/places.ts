import { cityOf, type getRegeo, type Place } from '@/common/map'
import { getAddressCitySplit } from '@/common/utils'

/** A place as the address picker hands it over. */
export interface LocationRecord {
  latitude: string
  longitude: string
  name: string
  province: string
  /** Province and city joined by "/". */
  city: string
  district: string
  addressText: string
}

/** A row of the picker's list: `district` ends in "/", `location` is empty for a place without a position. */
export type PlaceRow = Place

type Address = Awaited<ReturnType<typeof getRegeo>>

export const nowhere = (): LocationRecord => ({
  latitude: '',
  longitude: '',
  name: '',
  province: '',
  city: '',
  district: '',
  addressText: '',
})

export const regionOf = ({ province, city, district }: Address) => ({
  province,
  city: `${province}/${city}`,
  district,
})

export const located = (longitude: number, latitude: number, address: Address): LocationRecord => ({
  longitude: String(longitude),
  latitude: String(latitude),
  name: address.name,
  ...regionOf(address),
  addressText: [address.province, address.city, address.district, address.street].join('/'),
})

/** A place that doesn't say where it lies is taken for one of the region around which it was found. */
export const nearbyRows = (places: Place[], { province, city, district }: Address): PlaceRow[] =>
  places.map((place) => ({ ...place, district: `${place.district || [province, city, district].join('/')}/` }))

/** A written region names a city that is a province, and a county without a city, only once. */
const regionOfTip = (written: string) => {
  const parts = getAddressCitySplit(written).split('/')
  const [province = '', district = ''] = parts
  return parts.length === 2 ? [province, cityOf(province, '', district), district].join('/') : parts.join('/')
}

export const tipRows = (tips: Place[]): PlaceRow[] =>
  tips.map((tip) => ({ ...tip, district: `${regionOfTip(tip.district)}/` }))

/** Province, city and district stay those of the position from which the place was found. */
export const withPlace = (record: LocationRecord, row: PlaceRow): LocationRecord => {
  const [longitude = '', latitude = ''] = row.location.split(',')
  return { ...record, longitude, latitude, name: row.name, addressText: row.district + row.name }
}

export const handedOver = (record: LocationRecord): LocationRecord => ({
  ...record,
  addressText: record.addressText.replace(/\/$/, ''),
})
