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

/** Whether something failed because the phone doesn't tell where it is. Over an unsafe connection it knows no position at all. */
export const isUnplaced = (error: unknown) =>
  error === noService || ('GeolocationPositionError' in globalThis && error instanceof GeolocationPositionError)
const noService = 'no position service'

/** Where the device is on the map, with its address when asked for. Rejects when that is refused or can't be found. */
export const getPosition = async ({ geocode = false } = {}): Promise<Position> => {
  const { coords } = await new Promise<GeolocationPosition>((resolve, reject) => {
    if (!navigator.geolocation) return reject(noService)
    navigator.geolocation.getCurrentPosition(resolve, reject, { timeout: 10_000, maximumAge: 60_000 })
  })
  const { longitude, latitude } = toMap(coords)
  if (!geocode || !geocoder) return { longitude, latitude }
  return { longitude, latitude, address: await geocoder(longitude, latitude) }
}
