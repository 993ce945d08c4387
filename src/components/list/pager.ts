import { reactive } from 'vue'
import { reportFault } from '@/common/faults'
import { today, type Day } from '../calendar/dates'

export interface PageAnswer<Row> {
  list: Row[]
  total?: number | string
  pages?: number | string
}

/** An array is the whole list; no answer is an empty page. */
type Answer<Row> = PageAnswer<Row> | Row[] | null | undefined | void

const rowsOf = <Row>(answer: Answer<Row>) => (Array.isArray(answer) ? answer : (answer?.list ?? []))

export interface PagerOptions<Row> {
  pageSize?: number
  /**
   * Names a row: one that moved to a later page while the list was read isn't shown twice. Needed for `find` and
   * `remove`. A row without a name is taken for one that isn't shown yet.
   */
  key?: keyof Row | ((row: Row) => unknown)
}

export interface Pager<Row> {
  /** The rows read so far. Pages may change what they say. */
  rows: Row[]
  total: number
  /** The last page read; 0 before the first. */
  page: number
  /** The day on which the first page was read. */
  readOn: Day
  loading: boolean
  finished: boolean
  /** Why the last page could not be read. */
  error: unknown
  /** Reads page 1 again; the rows stay until it has come. */
  refresh: () => Promise<void>
  /**
   * Reads all rows shown again. Those that are still there stay the same objects, with what they say now, so that
   * the page draws nothing anew and the person keeps their place; as many more are read as new ones have pushed down.
   * For another reader all is drawn anew.
   */
  renew: (reader?: { isOther?: boolean }) => Promise<void>
  /** Empties the list and reads page 1, as after a change of filter. */
  reset: () => Promise<void>
  /** Only empties it: what is on its way is no longer wanted, and what is read next is page 1. */
  clear: () => void
  /** Reads the page after the last one, unless one is on its way or none is left. */
  loadMore: () => Promise<void>
  /** The row of this id, wherever it stands by now. */
  find: (id: unknown) => Row | undefined
  /** What the feed says of this row now; nothing when it is gone from there. Rejects where it can't be read. */
  ask: (id: unknown) => Promise<Row | undefined>
  /** Takes a row away that is gone at the backend too; the next page read is the one that now follows. */
  remove: (id: unknown) => void
}

/** Reads a feed page by page. The promises never reject: a failure ends in `error`, and the same page can be asked for again. */
export const usePager = <Row>(
  fetch: (pageNum: number, pageSize: number) => Promise<Answer<Row>>,
  { pageSize = 10, key }: PagerOptions<Row> = {},
): Pager<Row> => {
  /** Pages that the backend gives at once. */
  const most = Math.max(1, Math.floor(100 / pageSize))
  let latest = 0
  /** How many rows of the feed lie before what comes next. */
  let passed = 0
  /** Where in the feed the last reading began. */
  let start = 0
  /** Rows went while a page was on its way: nobody knows whether it was cut before or after that. */
  let isOutdated = false

  const nameOf = (row: Row) => (typeof key === 'function' ? key(row) : key && row[key]) || undefined
  const idOf = (row: Row): unknown => nameOf(row) ?? row

  const keepShown = (rows: Row[]) => {
    const shown = new Map(pager.rows.map((row) => [idOf(row), row]))
    return rows.map((row) => {
      const known = shown.get(idOf(row))
      if (!known) return row
      for (const name in known) if (!(name in (row as object))) delete known[name]
      return Object.assign(known, row)
    })
  }

  /** Several pages in one answer, as many at a time as the backend gives. */
  const readPages = async (page: number, pages: number): Promise<Answer<Row>> => {
    if (pages <= most) return fetch(page, pageSize * pages)
    const parts = await Promise.all(
      Array.from({ length: pages / most }, (_, part) => fetch(part + 1, pageSize * most)))
    const rows = parts.flatMap(rowsOf)
    return { ...(parts.at(-1) as PageAnswer<Row>), list: [...new Map(rows.map((row) => [idOf(row), row])).values()] }
  }

  const inAnswers = (pages: number) => (pages > most ? Math.ceil(pages / most) * most : Math.max(1, pages))

  /** How many new rows stand before those that are shown already. */
  const countNew = (answer: Answer<Row>) => {
    const shown = new Set(pager.rows.map(nameOf))
    // Nobody knows that of a row without a name.
    const isNew = rowsOf(answer).map(nameOf).map((name) => name !== undefined && !shown.has(name))
    return isNew.slice(0, isNew.lastIndexOf(false) + 1 || undefined).filter(Boolean).length
  }

  const take = (answer: Answer<Row>, first: number, page: number, isAnew: boolean, isKept: boolean) => {
    const { list, total, pages }: PageAnswer<Row> = Array.isArray(answer)
      ? { list: answer, pages: 1 }
      : { ...answer, list: answer?.list ?? [] }
    const shown = new Set(isAnew ? [] : pager.rows.map(idOf))
    const added = list.filter((row) => !shown.has(idOf(row)))
    if (isAnew) pager.rows = isKept ? keepShown(added) : added
    else pager.rows.push(...added)
    pager.page = page
    passed = page * pageSize
    start = (first - 1) * pageSize
    pager.total = Number(total ?? pager.rows.length)
    // Removed and left-out rows count too, so the place in the feed says more than the number of rows.
    if (!list.length) pager.finished = true
    else if (total !== undefined) pager.finished = Math.max(page * pageSize, pager.rows.length) >= Number(total)
    else if (pages !== undefined) pager.finished = page >= Number(pages)
    else pager.finished = list.length < pageSize
  }

  const nextPage = () => Math.floor(passed / pageSize) + 1

  const read = async (page: number, isAnew = page === 1, pages = 1, isKept = false): Promise<void> => {
    const request = ++latest
    isOutdated = false
    pager.loading = true
    pager.error = undefined
    try {
      const day = today()
      let answer = await readPages(page, pages)
      const pushed = isKept && rowsOf(answer).length >= pages * pageSize ? countNew(answer) : 0
      if (pushed && request === latest) {
        pages = inAnswers(pages + Math.ceil(pushed / pageSize))
        answer = await readPages(page, pages)
      }
      if (request === latest && isOutdated) return read(isAnew ? page : nextPage(), isAnew, pages, isKept)
      if (request !== latest) return
      take(answer, page, page + pages - 1, isAnew, isKept)
      if (isAnew) pager.readOn = day
    } catch (error) {
      if (request === latest) pager.error = error
      reportFault(error)
    }
    if (request === latest) pager.loading = false
  }

  const pager = reactive({
    rows: [],
    total: 0,
    page: 0,
    readOn: '',
    loading: false,
    finished: false,
    error: undefined,
    refresh: () => read(1),
    renew({ isOther = false } = {}) {
      const shown = Math.max(pager.page, Math.ceil(pager.rows.length / pageSize))
      return read(1, true, inAnswers(shown), !isOther)
    },
    reset() {
      pager.clear()
      return read(1)
    },
    clear() {
      latest += 1
      Object.assign(pager, { rows: [], total: 0, page: 0, readOn: '', loading: false, finished: false })
      passed = start = 0
    },
    async loadMore() {
      if (pager.loading || pager.finished) return
      await read(nextPage(), !pager.page)
    },
    find: (id) => pager.rows.find((row) => idOf(row) === id),
    async ask(id) {
      const place = Math.floor(pager.rows.findIndex((row) => idOf(row) === id) / pageSize) + 1
      // Others before it may have come or gone.
      for (const page of [place, place + 1, place - 1].filter((number) => number > 0)) {
        const answer = await fetch(page, pageSize)
        const found = rowsOf(answer).find((row) => idOf(row) === id)
        if (found) return found
      }
    },
    remove(id) {
      const rest = pager.rows.filter((row) => idOf(row) !== id)
      const count = pager.rows.length - rest.length
      if (!count) return
      pager.rows = rest
      pager.total -= count
      isOutdated = true
      // The last page may have been cut after the backend had let the row go: then one is missing before it.
      if (start) pager.finished = false
      passed = Math.max(0, (start || passed) - count)
      start = 0
    },
  }) as Pager<Row>
  return pager
}
