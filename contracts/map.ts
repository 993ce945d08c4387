/** What the map service has nothing to say about is an empty list, also where it would be a text. */
export type Told = string | never[]

export interface MapRequest {
  key: string
  /** Longitude and latitude joined by ",". */
  location?: string
  extensions?: 'base' | 'all'
  address?: string
  keywords?: string
  /** Kinds of places joined by "|"; `types` around a position, `type` for suggestions. */
  types?: string
  type?: string
  /** Metres. */
  radius?: string
}

/** Every answer has the HTTP status 200; `status` is "0" when the service refuses, and `info` says why. */
export interface MapAnswer {
  status: '0' | '1'
  info: string
  infocode: string
}

interface AddressComponent {
  province: Told
  /** Empty in cities that are provinces, and in places that belong to no city. */
  city: Told
  district: Told
  streetNumber: { street: Told }
}

export interface Poi {
  id: string
  name: string
  address: Told
  location: Told
  distance: Told
}

export interface RegeoAnswer extends MapAnswer {
  regeocode: {
    formatted_address: Told
    addressComponent: AddressComponent
    /** Only with `extensions` "all". */
    pois?: Poi[]
  }
}

export interface AroundAnswer extends MapAnswer {
  count: string
  /** With the names of the province, city and district in which each place lies. */
  pois: (Poi & { pname?: Told; cityname?: Told; adname?: Told })[]
}

export interface TipsAnswer extends MapAnswer {
  count: string
  tips: { id: Told; name: string; district: Told; address: Told; location: Told }[]
}

export interface GeoAnswer extends MapAnswer {
  count: string
  geocodes: { formatted_address: string; province: Told; city: Told; district: Told; street: Told; location: string }[]
}
