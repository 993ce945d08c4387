/** Ids are decimal integers too large for a double, so they travel and stay as text. */
export type Id = string
/** 0 or 1, as a number or as text. */
export type Flag = number | string
/** A numeric state such as 2 or "-1", as a number or as text. */
export type State = number | string
/** Yuan, as a number or as text. */
export type Money = number | string
/** Milliseconds, or "YYYY-MM-DD HH:mm:ss" text. */
export type Time = number | string

export interface PageQuery {
  pageNum: number | string
  pageSize: number | string
  field?: string
  sort?: string
}

export interface PageResult<T> {
  list: T[]
  total: number
  pages: number
}

export interface ById {
  id: Id
}

export interface Named {
  id: Id
  name: string
}

/** A heading with the choices below it. */
export interface NamedGroup<T = Named> {
  name: string
  children: T[]
}

/** `scaling` is a picture's "width,height". A video is the pair of its poster picture and itself. */
export interface Resource {
  type: 'image' | 'video'
  url: string
  name: string
  scaling: string
}

export interface Place {
  /** Province, city, district and street joined by "/". */
  address: string
  latitude: number | string
  longitude: number | string
}

export type AddressType = 'offline' | 'online' | ''

/** The new place of an item in an order; the lowest weight comes first. */
export interface Weighted {
  weight: number
}
