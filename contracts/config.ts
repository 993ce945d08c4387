import type { Id, Named } from './common'

/** Dotted key to text, such as "party.max.player". */
export type ConfigParams = Record<string, string>

export interface Region extends Named {
  children?: Region[]
}

export interface CheckVersion {
  state: string
  updateType: string
  downloadUrl: string
  version: string
}

export interface PartyCategory extends Named {
  icon: string
  selectIcon: string
}

export interface CoverImage {
  /** Only of pictures from the gallery. */
  id?: Id
  type?: 'image'
  url: string
  name?: string
  scaling?: string
}

export interface LinkIcon {
  icon: string
  name: string
}

export interface ParsedLink {
  title?: string
  favicon?: string
}

export interface WeixinConfig {
  appId: string
  timestamp: number | string
  nonceStr: string
  signature: string
}
