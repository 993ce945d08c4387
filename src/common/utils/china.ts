import type { PluginFunc } from 'dayjs'
import { AHEAD, now } from '../clock'

/** What dayjs keeps inside. */
interface Inner {
  /** Shows in UTC what the clocks in China show. */
  $d: Date
  $u: boolean
  init(): void
  parse(config: { date?: unknown; utc?: boolean }): void
  toDate(as?: 's'): Date
}

const hasZone = (text: string) => /(Z|[+-]\d\d:?\d\d)$/i.test(text)

/**
 * Parties are in China, so every time is written and read as its clocks show it, wherever the phone is; "now" is the
 * backend's. Without a change of the clocks: summer time ended there in 1991, and what is left of it are dates.
 */
export const china: PluginFunc = (_, { prototype }) => {
  const inner = prototype as unknown as Inner
  const { parse } = inner
  const changed: Partial<Inner> & ThisType<Inner> = {
    parse(config) {
      const { date = now(), utc } = config
      this.$u = true
      parse.call(this, { ...config, date, utc: true })
      // With `utc` dayjs hands on a `$d` of its own.
      if (utc || (typeof date === 'string' && !hasZone(date))) return
      this.$d = new Date(this.$d.getTime() + AHEAD)
      this.init()
    },
    init() {
      const { $d } = this
      Object.assign(this, {
        $y: $d.getUTCFullYear(), $M: $d.getUTCMonth(), $D: $d.getUTCDate(), $W: $d.getUTCDay(),
        $H: $d.getUTCHours(), $m: $d.getUTCMinutes(), $s: $d.getUTCSeconds(), $ms: $d.getUTCMilliseconds(),
      })
    },
    toDate(as) {
      return new Date(this.$d.getTime() - (as === 's' ? 0 : AHEAD))
    },
  }
  Object.assign(prototype, changed, {
    valueOf(this: Inner) {
      return this.toDate().getTime()
    },
    toISOString(this: Inner) {
      return this.toDate().toISOString()
    },
    utcOffset: () => AHEAD / 60_000,
  })
}
