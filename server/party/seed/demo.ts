import type { Theme } from '../../art'

/** A ticket kind: name, yuan, tickets (0 for no limit), then the lower prices and a description. */
export interface DemoKind {
  name: string
  price: number
  quantity?: number
  member?: number
  group?: number
  describe?: string
}

export interface DemoParty {
  /** People are numbered as their demo phones are. */
  host: number
  subject: string
  category: string
  /** The first is the cover; its size follows. */
  pictures: Theme[]
  size?: [width: number, height: number]
  /**
   * "+3 08:30 6": in three days at half past eight for six hours; "now -1 3": began an hour ago, lasts three;
   * "fri*8 19:30 4": the next eight Fridays.
   */
  when: string
  /** A place that the map knows with the last steps to the door, or a link. */
  place: [name: string, door: string] | string
  price?: number
  kinds?: DemoKind[]
  seats?: number
  joined?: number
  /** Waits for the host's word. */
  pending?: number
  isAudited?: boolean
  form?: [name: string, tips: string, isRequired?: boolean][]
  community?: string
  isCommunityOnly?: boolean
  isCancelled?: boolean
  rebate?: number
  /** Has brought every third guest. */
  promoter?: number
  bright: string
  tags: string
  /** Paragraphs; "# " begins a heading, "- " an entry of a list, "!" a picture of that theme. */
  text: string
  isInBlocks?: boolean
  note?: string
  /** Who asks what, and the host's answer. */
  questions?: [person: number, question: string, answer?: string][]
  photos?: number
  isFilmed?: boolean
  /** Group-buys: those who wait for a second buyer, and pairs. */
  groups?: number[][]
  /** What is said in its chat: minutes ago, who, what. */
  chat?: [ago: number, person: number, text: string][]
}
