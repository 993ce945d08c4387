import type { Family } from '../core'
import { addressOf, nearest, places, type Place } from './places'
import { tile } from './tiles'

/** Longitude and latitude joined by ",", as the map service writes a position. */
const spot = (location = '') => {
  const [longitude, latitude] = location.split(',').map(Number)
  return Number.isFinite(longitude) && Number.isFinite(latitude) ? { longitude, latitude } : undefined
}

const located = ({ longitude, latitude }: Place) => `${longitude},${latitude}`
const component = ({ province, city, district, street }: Place) =>
  ({ province, city, district, streetNumber: { street } })

/**
 * Stands in for the map service: `/tiles/{z}/{x}/{y}`, `/regeo?location=`, `/around?location=`,
 * `/tips?keywords=&location=`, and by the service's own paths geocoding and input tips.
 */
export const map: Family = ({ http }) => {
  type Query = { Querystring: Partial<Record<'location' | 'keywords' | 'radius' | 'address', string>> }

  http.get<{ Params: { z: string; x: string; y: string } }>('/local/map/tiles/:z/:x/:y', async ({ params }, reply) => {
    const [z, x, y] = [params.z, params.x, params.y].map((number) => parseInt(number, 10))
    if (![z, x, y].every(Number.isInteger)) return reply.status(404).send()
    return reply.type('image/svg+xml').header('cache-control', 'public, max-age=86400').send(tile(z, x, y))
  })

  http.get<Query>('/local/map/regeo', async ({ query }) => {
    const at = spot(query.location)
    if (!at) return []
    const { place } = nearest(at)[0]
    return [{ name: place.name, ...at, regeocodeData: { addressComponent: component(place) } }]
  })

  http.get<Query>('/local/map/around', async ({ query }) => {
    const at = spot(query.location)
    const near = at ? nearest(at).filter(({ distance }) => distance <= Number(query.radius ?? 30_000)) : []
    return {
      markers: near.slice(0, 20).map(({ place }) => ({
        id: place.id, name: place.name, address: place.street, longitude: place.longitude, latitude: place.latitude,
      })),
    }
  })

  const tips = (query: Query['Querystring']) => {
    const words = (query.keywords ?? '').trim()
    const ordered = nearest(spot(query.location) ?? {}).map(({ place }) => place)
    return ordered
      .filter((place) => words && (place.name + addressOf(place)).includes(words))
      .slice(0, 10)
      .map((place) => ({
        id: place.id,
        name: place.name,
        district: place.province === place.city
          ? place.city + place.district
          : place.province + place.city + place.district,
        address: place.street,
        location: located(place),
      }))
  }
  http.get<Query>('/local/map/tips', async ({ query }) => ({ tips: tips(query) }))
  http.get<Query>('/local/map/v3/assistant/inputtips', async ({ query }) => ({ status: '1', tips: tips(query) }))

  http.get<Query>('/local/map/v3/geocode/geo', async ({ query }) => {
    const words = (query.address ?? '').split('/').filter(Boolean)
    const score = (place: Place) => words.filter((word) => (place.name + addressOf(place)).includes(word)).length
    const [best] = [...places].sort((a, b) => score(b) - score(a))
    if (!score(best)) return { status: '1', geocodes: [] }
    return { status: '1', geocodes: [{ formatted_address: addressOf(best), ...component(best), location: located(best) }] }
  })
}
