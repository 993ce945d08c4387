import type { AroundAnswer, GeoAnswer, MapAnswer, MapRequest, Poi, RegeoAnswer, TipsAnswer, Told } from '@contracts/map'
import type { Family } from '../core'
import { settings } from '../settings'
import { addressOf, nearest, places, type Place } from './places'
import { tile } from './tiles'

/** Longitude and latitude joined by ",", as the map service writes a position. */
const spot = (location = '') => {
  const [longitude, latitude] = location.split(',').map(Number)
  return Number.isFinite(longitude) && Number.isFinite(latitude) ? { longitude, latitude } : undefined
}

const located = ({ longitude, latitude }: Place) => `${longitude},${latitude}`
/** Cities that are provinces are told as these only. */
const cityOf = ({ province, city }: Place): Told => (province === city ? [] : city)
const writtenRegion = ({ province, city, district }: Place) => [...new Set([province, city, district])].join('')

const poi = ({ place, distance }: { place: Place; distance: number }): Poi => ({
  id: place.id, name: place.name, address: place.street, location: located(place), distance: String(distance),
})

type Answers = {
  'geocode/regeo': RegeoAnswer
  'geocode/geo': GeoAnswer
  'place/around': AroundAnswer
  'assistant/inputtips': TipsAnswer
}
type Said<Answer> = Omit<Answer, keyof MapAnswer>

const refusal = (info: string, infocode: string): MapAnswer => ({ status: '0', info, infocode })

/** Stands in for the map service, by its own paths and records, and for its tiles. */
export const map: Family = ({ http }) => {
  http.get<{ Params: { z: string; x: string; y: string } }>('/local/map/tiles/:z/:x/:y', async ({ params }, reply) => {
    const [z, x, y] = [params.z, params.x, params.y].map((number) => parseInt(number, 10))
    if (![z, x, y].every(Number.isInteger)) return reply.status(404).send()
    return reply.type('image/svg+xml').header('cache-control', 'public, max-age=86400').send(tile(z, x, y))
  })

  /** An answer of nothing refuses the request. */
  const answer = <Path extends keyof Answers>(path: Path, find: (query: Partial<MapRequest>) => Said<Answers[Path]> | undefined) =>
    http.get<{ Querystring: Partial<MapRequest> }>(`/local/map/v3/${path}`, async ({ query }) => {
      if (query.key !== settings.mapKey) return refusal('INVALID_USER_KEY', '10001')
      const found = find(query)
      return found ? { status: '1', info: 'OK', infocode: '10000', ...found } : refusal('INVALID_PARAMS', '20000')
    })

  answer('geocode/regeo', ({ location, extensions }) => {
    const at = spot(location)
    if (!at) return undefined
    const near = nearest(at)
    const { place } = near[0]
    const { province, district, street } = place
    return {
      regeocode: {
        formatted_address: writtenRegion(place) + street + place.name,
        addressComponent: { province, city: cityOf(place), district, streetNumber: { street } },
        ...(extensions === 'all' && { pois: near.slice(0, 10).map(poi) }),
      },
    }
  })

  answer('place/around', ({ location, radius = '5000' }) => {
    const at = spot(location)
    if (!at) return undefined
    const near = nearest(at).filter(({ distance }) => distance <= Number(radius))
    const pois = near.slice(0, 20).map((found) => {
      const { province: pname, city: cityname, district: adname } = found.place
      return { ...poi(found), pname, cityname, adname }
    })
    return { count: String(near.length), pois }
  })

  answer('assistant/inputtips', ({ keywords = '', location }) => {
    const words = keywords.trim()
    if (!words) return undefined
    const tips = nearest(spot(location) ?? {})
      .filter(({ place }) => (place.name + addressOf(place)).includes(words))
      .slice(0, 10)
      .map(({ place }) => ({
        id: place.id, name: place.name, district: writtenRegion(place), address: place.street, location: located(place),
      }))
    return { count: String(tips.length), tips }
  })

  answer('geocode/geo', ({ address = '' }) => {
    const words = address.split('/').filter(Boolean)
    if (!words.length) return undefined
    const score = (place: Place) => words.filter((word) => (place.name + addressOf(place)).includes(word)).length
    const [best] = [...places].sort((a, b) => score(b) - score(a))
    if (!score(best)) return { count: '0', geocodes: [] }
    const { province, city, district, street } = best
    const found = { formatted_address: writtenRegion(best) + street, province, city, district, street, location: located(best) }
    return { count: '1', geocodes: [found] }
  })
}
