import { configApi } from '@/api/configApi'
import { getResetLocation } from './location'

/** The region in which the person is; rejects where that can't be found out. */
export const regionHere = async () => {
  const { address } = await getResetLocation()
  const { province = '', city = '', district = '', street = '' } = address ?? {}
  return configApi.getRegionId({ address: [province, city, district, street].join('/') })
}
