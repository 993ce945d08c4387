import { reactive } from 'vue'
import { reportFault } from '@/common/faults'

export interface PageAnswer<Row> {
  list: Row[]
  total?: number | string
  pages?: number | string
}

/** An array is the whole list; no answer is an empty page. */
type Answer<Row> = PageAnswer<Row> | Row[] | null | undefined | void

export interface PagerOptions<Row> {
  pageSize?: number
  /** Names a row: one that moved to a later page while the list was read isn't shown twice. */
  key?: keyof Row
}

export interface Pager<Row> {
  /** The rows read so far. Pages may change and remove them. */
  rows: Row[]
  total: number
  /** The last page read; 0 before the first. */
  page: number
  loading: boolean
  finished: boolean
  /** Why the last page could not be read. */
  error: unknown
  /** Reads page 1 again; the rows stay until it has come. */
  refresh: () => Promise<void>
  /** Empties the list and reads page 1, as after a change of filter. */
  reset: () => Promise<void>
  /** Reads the page after the last one, unless one is on its way or none is left. */
  loadMore: () => Promise<void>
}

/** Reads a feed page by page. The promises never reject: a failure ends in `error`, and the same page can be asked for again. */
export const usePager = <Row>(
  fetch: (pageNum: number, pageSize: number) => Promise<Answer<Row>>,
  { pageSize = 10, key }: PagerOptions<Row> = {},
): Pager<Row> => {
  let latest = 0

  const take = (answer: Answer<Row>, page: number) => {
    const { list, total, pages }: PageAnswer<Row> = Array.isArray(answer)
      ? { list: answer, pages: 1 }
      : { ...answer, list: answer?.list ?? [] }
    const shown = new Set(page > 1 && key ? pager.rows.map((row) => row[key]) : [])
    const added = key ? list.filter((row) => !shown.has(row[key])) : list
    if (page === 1) pager.rows = added
    else pager.rows.push(...added)
    pager.page = page
    pager.total = Number(total ?? pager.rows.length)
    // Removed and left-out rows count too, so the place in the feed says more than the number of rows.
    if (!list.length) pager.finished = true
    else if (total !== undefined) pager.finished = Math.max(page * pageSize, pager.rows.length) >= Number(total)
    else if (pages !== undefined) pager.finished = page >= Number(pages)
    else pager.finished = list.length < pageSize
  }

  const read = async (page: number) => {
    const request = ++latest
    pager.loading = true
    pager.error = undefined
    try {
      const answer = await fetch(page, pageSize)
      if (request === latest) take(answer, page)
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
    loading: false,
    finished: false,
    error: undefined,
    refresh: () => read(1),
    reset() {
      Object.assign(pager, { rows: [], total: 0, page: 0, finished: false })
      return read(1)
    },
    async loadMore() {
      if (!pager.loading && !pager.finished) await read(pager.page + 1)
    },
  }) as Pager<Row>
  return pager
}
