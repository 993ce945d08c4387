import type { AroundAnswer, GeoAnswer, MapAnswer, MapRequest, RegeoAnswer, TipsAnswer, Told } from '@contracts/map'
import type { Position } from '@/platform/location'
import { env } from './config'

/** A place that the map service knows. */
export interface Place {
  id: string
  name: string
  /** Province, city and district in one text; empty where they aren't known. */
  district: string
  address: string
  /** Longitude and latitude joined by ","; empty for a place without a position. */
  location: string
}

const fetchAnswer = async <T>(path: string, params: Omit<MapRequest, 'key'>): Promise<T> => {
  const given = Object.entries({ ...params, key: env.mapWebKey }).filter(([, value]) => value)
  const url = `${env.mapWebUrl}/v3/${path}?${new URLSearchParams(given)}`
  const response = await fetch(url, { signal: AbortSignal.timeout(8000) })
  if (!response.ok) throw new Error(`the map service answers ${response.status}`)
  return response.json() as Promise<T>
}

const ask = async <T extends MapAnswer>(path: string, params: Omit<MapRequest, 'key'>) => {
  const answer = await fetchAnswer<T>(path, params)
  if (answer.status !== '1') throw new Error(`the map service refuses: ${answer.info}`)
  return answer
}

const text = (told?: Told) => (typeof told === 'string' ? told : '')

/** A city that is a province has its name; a county without a city stands for one. */
export const cityOf = (province: string, city: string, district: string) =>
  city || (/(省|自治区)$/.test(province) ? district : province)

export const getRegeo = async (location: string) => {
  const { regeocode } = await ask<RegeoAnswer>('geocode/regeo', { location, extensions: 'all' })
  const { addressComponent, formatted_address, pois = [] } = regeocode
  const [province, district] = [text(addressComponent.province), text(addressComponent.district)]
  if (!province) throw new Error('no address is known there')
  return {
    name: pois[0]?.name ?? text(formatted_address),
    province,
    city: cityOf(province, text(addressComponent.city), district),
    district,
    street: text(addressComponent.streetNumber.street),
  }
}

export const getPoiAround = async (location: string, types: string, radius: number): Promise<Place[]> => {
  const { pois } = await ask<AroundAnswer>('place/around', { location, types, radius: String(radius) })
  return pois.map(({ id, name, address, location, ...told }) => {
    const [province, city, district] = [text(told.pname), text(told.cityname), text(told.adname)]
    const region = province && [province, cityOf(province, city, district), district].join('/')
    return { id, name, district: region, address: text(address), location: text(location) }
  })
}

export const getInputtips = async (keywords: string, type: string, location: string): Promise<Place[]> => {
  const { tips } = await ask<TipsAnswer>('assistant/inputtips', { keywords, type, location })
  return tips.map(({ id, name, district, address, location }) => ({
    // A mere word has no id.
    id: text(id) || name, name, district: text(district), address: text(address), location: text(location),
  }))
}

/** What the map service knows about a written address. */
export const getCityLocation = (address: string) => fetchAnswer<GeoAnswer>('geocode/geo', { address })

/** A position stays useful when its address can't be found out. */
export const findAddress = async (longitude: number, latitude: number): Promise<Position['address']> => {
  try {
    const { province, city, district, street } = await getRegeo(`${longitude},${latitude}`)
    return { province, city, district, street }
  } catch {
    return undefined
  }
}
