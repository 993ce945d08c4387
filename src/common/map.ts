import type { Position } from '@/platform/location'
import { env } from './config'

/** What the map service knows of the place at a position. */
interface Regeo {
  name: string
  longitude: number | string
  latitude: number | string
  regeocodeData: {
    addressComponent: { province: string; city: string; district: string; streetNumber: { street: string } }
  }
}

interface Marker {
  id: string
  name: string
  address: string
  longitude: number | string
  latitude: number | string
}

export interface Tip {
  id: string
  name: string
  district: string
  address: string
  /** Longitude and latitude joined by ","; empty for a place without a position. */
  location: string
}

const ask = async <T>(path: string, params: Record<string, string>): Promise<T> => {
  const query = new URLSearchParams({ ...params, key: env.mapWebKey })
  const response = await fetch(`${env.mapWebUrl}/${path}?${query}`, { signal: AbortSignal.timeout(8000) })
  if (!response.ok) throw new Error(`the map service answers ${response.status}`)
  return response.json() as Promise<T>
}

/** Positions are written "longitude,latitude". */
export const getRegeo = async (location: string) => {
  const [found] = await ask<Regeo[]>('regeo', { location })
  if (!found) throw new Error('no address is known there')
  const { province, city, district, streetNumber } = found.regeocodeData.addressComponent
  return { name: found.name, province, city, district, street: streetNumber.street }
}

export const getPoiAround = async (location: string, types: string, radius: number) =>
  (await ask<{ markers?: Marker[] }>('around', { location, types, radius: String(radius) })).markers

export const getInputtips = async (keywords: string, types: string, location: string) =>
  (await ask<{ tips?: Tip[] }>('tips', { keywords, types, location })).tips

/** A position stays useful when its address can't be found out. */
export const findAddress = async (longitude: number, latitude: number): Promise<Position['address']> => {
  try {
    const { province, city, district, street } = await getRegeo(`${longitude},${latitude}`)
    return { province, city, district, street }
  } catch {
    return undefined
  }
}
