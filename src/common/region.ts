import { configApi } from '@/api/configApi'
import type { Position } from '@/platform/location'
import { getResetLocation } from './location'

export const regionAt = ({ address }: Position) => {
  const { province = '', city = '', district = '', street = '' } = address ?? {}
  return configApi.getRegionId({ address: [province, city, district, street].join('/') })
}

/** The region in which the person is; rejects where that can't be found out. */
export const regionHere = async () => regionAt(await getResetLocation())
