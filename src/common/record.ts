import { computed, reactive, ref, toRaw, watch } from 'vue'
import { onShow, useTimers } from '@/runtime'
import { useArrival } from './arrival'
import { reportFault } from './faults'
import { today } from './utils/calendar'
import { useNewDay } from './newDay'

export interface Stored<T> {
  /** What was read; undefined until it is there. `null` is an answer: there is no such thing. */
  data: T | undefined
  loading: boolean
  /** Why it could not be read. */
  error: unknown
  /** Reads it anew; what is shown stays meanwhile. Of several readings only the last one counts. */
  load: () => Promise<void>
}

/**
 * The stored record that a page shows or edits. `RecordView` shows its page only once it is there, so that
 * a form is never saved over what it hasn't read; `taken` gets it once a reading, to fill the fields.
 */
export const useRecord = <T>(read: () => Promise<T>, taken?: (data: T) => void): Stored<T> => {
  let latest = 0
  const record = reactive({
    data: undefined,
    loading: false,
    error: undefined,
    async load() {
      const own = ++latest
      noteReader()
      Object.assign(record, { loading: true, error: undefined })
      try {
        const data = await read()
        if (own !== latest) return
        taken?.(data)
        record.data = data
      } catch (error) {
        reportFault(error)
        if (own === latest) record.error = error
      } finally {
        if (own === latest) record.loading = false
      }
    },
  }) as Stored<T>
  const noteReader = useArrival(() => record.data && record.load())
  void record.load()
  return record
}

/** Fields give numbers as text. */
const asText = (value: unknown) => (typeof value === 'object' && value ? JSON.stringify(value) : String(value ?? ''))

/**
 * Tells which fields differ from what was read: the others may have been saved by somebody else since. A field that was
 * told once stays one of them: it may be saved although no answer came, and then taken back.
 */
export const followChanges = () => {
  const told = new Set<string>()
  return <T extends object>(read: T, now: T): Partial<T> => {
    const fields = Object.entries(now)
    for (const [name, value] of fields) if (asText(value) !== asText(read[name as keyof T])) told.add(name)
    return Object.fromEntries(fields.filter(([name]) => told.has(name))) as Partial<T>
  }
}

/**
 * A stored record as a form. Whatever is read later never overwrites what the person has changed in it. What is saved
 * takes the place of the whole record: `latest` reads it once more, so that what others have saved since stays.
 */
export const useRecordForm = <T extends object>(read: () => Promise<T | null>) => {
  const form = reactive({}) as T
  let stored = {} as T
  const changesIn = followChanges()
  const changes = () => changesIn(stored, toRaw(form) as T)
  const record = useRecord(read, (found) => {
    const own = changes()
    stored = structuredClone(found ?? {}) as T
    Object.assign(form, found && structuredClone(found), own)
  })
  const latest = async () => {
    const found = await read()
    return { ...found, ...changes() } as T
  }
  return { record, form, changes, latest }
}

/** The same for what somebody else may decide meanwhile: it is read again whenever the page is back in front. */
export const useFreshRecord = <T>(read: () => Promise<T>, taken?: (data: T) => void): Stored<T> => {
  const record = useRecord(read, taken)
  onShow(() => {
    if (!record.loading) void record.load()
  })
  return record
}

/** The same for what another day makes untrue, such as a party's state; no form, since it is read again on that day. */
export const useDailyRecord = <T>(read: () => Promise<T>, taken?: (data: T) => void): Stored<T> => {
  let readOn = ''
  const record = useRecord(async () => {
    const day = today()
    const data = await read()
    readOn = day
    return data
  }, taken)
  useNewDay(() => readOn, record.load)
  return record
}

/** How much longer than the page's own record the others may take. */
const PATIENCE = 1000

/**
 * The first of them still on its way. What stands below waits for it, or would fall when it comes; a lost answer to
 * one of the others doesn't hold it up.
 */
export const useAwaited = (own: Stored<unknown>, ...others: Stored<unknown>[]) => {
  const { after } = useTimers()
  const isLate = ref(false)
  watch(() => own.data !== undefined, () => after(PATIENCE, () => (isLate.value = true)), { once: true })
  return computed(() => [own, ...(isLate.value ? [] : others)].find(({ data, error }) => data === undefined && !error))
}

/** For a tap that goes where the record says: waits for the latest answer, and asks again where none came. */
export const known = async <T>(record: Stored<T>) => {
  if (record.loading || record.data === undefined) await record.load()
  return record.error ? undefined : record.data
}
