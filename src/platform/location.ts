import { toMap } from './coordinates'

export interface Position {
  longitude: number
  latitude: number
  address?: { province: string; city: string; district: string; street: string }
}

/** Set at start-up: turns a position into an address. */
let geocoder: ((longitude: number, latitude: number) => Promise<Position['address']>) | undefined
export const setGeocoder = (find: NonNullable<typeof geocoder>) => {
  geocoder = find
}

/** Where the device is on the map, with its address when asked for. Rejects when that is refused or can't be found. */
export const getPosition = async ({ geocode = false } = {}): Promise<Position> => {
  const { coords } = await new Promise<GeolocationPosition>((resolve, reject) => {
    if (!navigator.geolocation) return reject(new Error('no position service'))
    navigator.geolocation.getCurrentPosition(resolve, reject, { timeout: 10_000, maximumAge: 60_000 })
  })
  const { longitude, latitude } = toMap(coords)
  if (!geocode || !geocoder) return { longitude, latitude }
  return { longitude, latitude, address: await geocoder(longitude, latitude) }
}
