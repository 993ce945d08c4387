/*
 * Drives `usePager` with feeds held in memory and compares the ids of its rows, and its flags,
 * with what the feed holds. Where the order of answers matters, `backend` leaves each promise open
 * until the test settles it; elsewhere an async function cuts pages out of an array that the test
 * may change between two calls. Rows are made with consecutive ids, so that one that is lost,
 * doubled or out of place shows in the comparison.
 */
import { describe, expect, it, vi } from 'vitest'
import { usePager, type PageAnswer } from './pager'

interface Row {
  id: number
}

/**
 * Both ends are included: `rows(11, 20)` is the second page of ten.
 */
const rows = (first: number, last: number): Row[] =>
  Array.from({ length: last - first + 1 }, (_, index) => ({ id: first + index }))
const ids = (list: Row[]) => list.map(({ id }) => id)

/** A backend whose answers the test gives one by one, in any order. */
const backend = () => {
  // In the order of the calls, whatever page they ask for: `requests[2]` is the third call of the
  // test.
  const requests: { page: number; answer: (answer: PageAnswer<Row>) => void; fail: (error: unknown) => void }[] = []
  const fetch = vi.fn(
    (page: number) =>
      new Promise<PageAnswer<Row>>((answer, fail) => requests.push({ page, answer, fail })),
  )
  return { requests, fetch }
}

describe('a list read page by page', () => {
  it('appends later pages and replaces everything by page 1', async () => {
    const pager = usePager<Row>(async (page) => ({ list: rows(page * 10 - 9, Math.min(page * 10, 25)), total: 25 }))
    await pager.loadMore()
    await pager.loadMore()
    await pager.loadMore()
    expect(ids(pager.rows)).toEqual(ids(rows(1, 25)))
    expect(pager).toMatchObject({ total: 25, finished: true, loading: false })
    // Page 3 brought only 21 to 25 and finished the list, as three pages of ten reach past the
    // total of 25. Reading page 1 anew must open it again.
    await pager.refresh()
    expect(ids(pager.rows)).toEqual(ids(rows(1, 10)))
    expect(pager.finished).toBe(false)
  })

  it('asks for one row, also where others before it have come or gone', async () => {
    let feed = rows(1, 40)
    const pager = usePager<Row>(async (page, size) => ({ list: feed.slice((page - 1) * size, page * size), total: feed.length }), { key: 'id' })
    await pager.loadMore()
    await pager.loadMore()
    // Row 20 is the last of page 2 and row 11 its first, so one row more in front pushes 20 to
    // page 3, and three fewer pull 11 to page 1: the neighbouring pages are needed to find them.
    // In the last feed both are gone.
    const held = [feed, [{ id: 0 }, ...feed], feed.slice(3), feed.filter(({ id }) => id !== 20 && id !== 11)]
    const seen = []
    // The loop assigns the outer `feed`, the one that the pager's fetch reads, so each round asks
    // another state of the backend.
    for (feed of held) seen.push([(await pager.ask(11))?.id, (await pager.ask(20))?.id])
    expect(seen).toEqual([[11, 20], [11, 20], [11, 20], [undefined, undefined]])
    expect(ids(pager.rows)).toEqual(ids(rows(1, 20)))
  })

  it('renews what is shown and goes on from there', async () => {
    let word = 'old'
    const pager = usePager<Row & { word: string }>(async (page, size) => ({
      list: rows((page - 1) * size + 1, Math.min(page * size, 35)).map((row) => ({ ...row, word })),
      total: 35,
    }))
    await pager.loadMore()
    await pager.loadMore()
    word = 'new'
    await pager.renew()
    expect(ids(pager.rows)).toEqual(ids(rows(1, 20)))
    expect(new Set(pager.rows.map((row) => row.word))).toEqual(new Set(['new']))
    // The renewal was a single request for 20 rows, yet it counts as two pages of ten. So this
    // reads page 3, not page 2 again.
    await pager.loadMore()
    expect(ids(pager.rows)).toEqual(ids(rows(1, 30)))
  })

  it('renews every row of a long list, and keeps each the object that it was', async () => {
    let word: string | undefined = 'old'
    const sizes: number[] = []
    const pager = usePager<Row & { word?: string }>(async (page, size) => {
      sizes.push(size)
      return { list: rows((page - 1) * size + 1, Math.min(page * size, 234)).map((row) => ({ ...row, ...(word && { word }) })), total: 234 }
    }, { key: 'id' })
    while (pager.rows.length < 210) await pager.loadMore()
    const former = [...pager.rows]
    // From now on the rows come without the field. Merging alone would leave the old word on the
    // objects that are kept, so the pager has to delete what an answer no longer has.
    word = undefined
    await pager.renew()
    // The 210 rows are 21 pages, rounded up to 30 and read as three requests of 100. That reaches
    // past the end, so all 234 rows come, not just those shown before.
    expect(ids(pager.rows)).toEqual(ids(rows(1, 234)))
    expect(Math.max(...sizes)).toBe(100)
    expect(former.every((row, place) => row === pager.rows[place] && !('word' in row))).toBe(true)
    expect(pager.finished).toBe(true)
    // For another reader nothing is merged: the rows are the new objects of the answer, though
    // their ids are the same.
    await pager.renew({ isOther: true })
    expect(former.some((row) => pager.rows.includes(row))).toBe(false)
  })

  // With 15 new rows on top, the 20 read first hold only five known ones; 15 more need two more
  // pages, so 40 are read: the 15 and rows 1 to 25. Where all 20 are new, all count as pushed in,
  // with the same 40 read. Where rows 1 to 8 are gone, 21 to 28 are unknown too, but they stand
  // behind the last known row and so don't count.
  it.each([
    ['new ones above them', [...rows(101, 115), ...rows(1, 60)], [...rows(101, 115), ...rows(1, 25)]],
    ['only new ones in their place', [...rows(101, 120), ...rows(1, 60)], [...rows(101, 120), ...rows(1, 20)]],
    ['some of them gone', rows(9, 60), rows(9, 28)],
  ])('a renewed list still holds what was shown, with %s', async (_, later, shown) => {
    let feed = rows(1, 60)
    const fetch = vi.fn(async (page: number, size: number) => ({ list: feed.slice((page - 1) * size, page * size), total: feed.length }))
    const pager = usePager<Row>(fetch, { key: 'id' })
    await pager.loadMore()
    await pager.loadMore()
    feed = later
    await pager.renew()
    expect(ids(pager.rows)).toEqual(ids(shown))
    await pager.loadMore()
    expect(ids(pager.rows)).toEqual(ids(later.slice(0, shown.length + 10)))
  })

  it('drops the answers and failures of requests older than a reset', async () => {
    const { requests, fetch } = backend()
    const pager = usePager(fetch)
    void pager.loadMore()
    requests[0]!.answer({ list: rows(1, 10), total: 30 })
    await vi.waitFor(() => expect(pager.loading).toBe(false))

    // These are requests 1 to 3: page 2, then page 1 twice. They are settled in reverse, and only
    // the newest may change the pager; the failure of the oldest must not show in `error` either.
    const more = pager.loadMore()
    const first = pager.reset()
    const second = pager.reset()
    expect(pager.rows).toEqual([])
    requests[3]!.answer({ list: rows(101, 110), total: 20 })
    await second
    requests[2]!.answer({ list: rows(51, 60), total: 10 })
    requests[1]!.fail({ errMsg: 'lost' })
    await Promise.all([more, first])
    expect(ids(pager.rows)).toEqual(ids(rows(101, 110)))
    expect(pager).toMatchObject({ page: 1, total: 20, error: undefined, loading: false })

    const late = pager.refresh()
    // `clear` has to end `loading` itself, since the refresh that it outdates no longer may.
    pager.clear()
    requests[4]!.answer({ list: rows(1, 10), total: 10 })
    await late
    expect(pager).toMatchObject({ rows: [], page: 0, loading: false })
  })

  it('keeps the rows when a page fails, and asks for the same page again', async () => {
    const { requests, fetch } = backend()
    const pager = usePager(fetch)
    const first = pager.loadMore()
    requests[0]!.answer({ list: rows(1, 10), total: 20 })
    await first

    const failing = pager.loadMore()
    // Sends nothing, because a page is on its way. Otherwise `requests[2]` below would be this
    // call and not the repeated one.
    void pager.loadMore()
    requests[1]!.fail({ errMsg: 'lost' })
    await failing
    expect(ids(pager.rows)).toEqual(ids(rows(1, 10)))
    expect(pager).toMatchObject({ loading: false, finished: false, error: { errMsg: 'lost' } })

    const again = pager.loadMore()
    requests[2]!.answer({ list: rows(11, 20), total: 20 })
    await again
    expect(requests.map(({ page }) => page)).toEqual([1, 2, 2])
    expect(ids(pager.rows)).toEqual(ids(rows(1, 20)))
    expect(pager.error).toBeUndefined()
  })

  it('goes on after the last page when only a refresh failed', async () => {
    const { requests, fetch } = backend()
    const pager = usePager(fetch)
    const first = pager.loadMore()
    requests[0]!.answer({ list: rows(1, 10), total: 20 })
    await first
    const refresh = pager.refresh()
    requests[1]!.fail({ errMsg: 'lost' })
    await refresh
    // A failed refresh leaves the place in the feed as it was, ten rows in, so page 2 is next.
    void pager.loadMore()
    expect(requests[2]!.page).toBe(2)
  })

  // An empty page ends the list whatever its total says. Then `total` decides, then `pages`, and
  // only without both the length of the page. Four rows of 25 are therefore not the end: the page
  // counts as ten rows passed, filtered or not.
  it.each<[string, PageAnswer<Row> | Row[] | undefined, boolean]>([
    ['nothing', undefined, true],
    ['an empty page of a larger total', { list: [], total: 12 }, true],
    ['a short page', { list: rows(1, 9) }, true],
    ['a full page', { list: rows(1, 10) }, false],
    ['a full page that is the last by its total', { list: rows(1, 10), total: '10' }, true],
    ['a filtered page of a larger total', { list: rows(1, 4), total: 25 }, false],
    ['the last page by its number', { list: rows(1, 10), pages: '1' }, true],
    ['all rows whatever the page size', { list: rows(1, 25), total: 25 }, true],
    ['a bare array', rows(1, 25), true],
  ])('after %s, more is left or not', async (_, answer, finished) => {
    const pager = usePager<Row>(async () => answer)
    await pager.loadMore()
    expect(pager.finished).toBe(finished)
  })

  // Row 10 comes with both pages, as two objects. Only the key tells that they are the same row.
  it('shows a row once though it moved to the next page meanwhile', async () => {
    const pager = usePager<Row>(async (page) => ({ list: page === 1 ? rows(1, 10) : rows(10, 15), total: 16 }), { key: 'id' })
    await pager.loadMore()
    await pager.loadMore()
    expect(ids(pager.rows)).toEqual(ids(rows(1, 15)))
  })

  it.each([
    ['nothing names', {}],
    ['only some have the name', { key: (row: Row) => (row.id % 3 ? row.id : undefined) }],
  ])('reads to the end and renews in place where %s', async (_, options) => {
    const fetch = vi.fn(async (page: number, size: number) => ({ list: rows((page - 1) * size + 1, Math.min(page * size, 235)), total: 235 }))
    const pager = usePager<Row>(fetch, options)
    while (pager.rows.length < 20) await pager.loadMore()
    // More than once, because a nameless row that was taken for a new one would make each renewal
    // read further pages, and the list would grow beyond its 20 rows.
    for (let times = 0; times < 3; times++) await pager.renew()
    expect(ids(pager.rows)).toEqual(ids(rows(1, 20)))
    while (!pager.finished) await pager.loadMore()
    await pager.renew()
    expect(ids(pager.rows)).toEqual(ids(rows(1, 235)))
  })

  it('misses no row and doubles none after some have been removed', async () => {
    let stored = rows(1, 35)
    const fetch = async (page: number) => ({ list: stored.slice(page * 10 - 10, page * 10), total: stored.length })
    const pager = usePager<Row>(fetch, { key: 'id' })
    const remove = (id: number) => {
      stored = stored.filter((row) => row.id !== id)
      pager.remove(id)
    }
    await pager.loadMore()
    ;[2, 5].forEach(remove)
    // Two of the ten rows passed are gone, which leaves eight, so page 1 is read once more. It now
    // ends with 11 and 12, and these are added; the eight known ones are left out by their key.
    await pager.loadMore()
    await pager.loadMore()
    ;[7, 11, 12].forEach(remove)
    // The place is now counted from where the last page began: 10 less the three removed is 7. So
    // page 1 comes again and adds nothing, then page 2 adds 23 to 25, and page 3 the rest.
    while (!pager.finished) await pager.loadMore()
    expect(ids(pager.rows)).toEqual(ids(stored))
    expect([pager.total, pager.find(7), pager.find(8)]).toEqual([30, undefined, { id: 8 }])
  })

  it.each([
    ['before the page is cut, told before it comes', 'delete cut tell answer'],
    ['before the page is cut, told after it has come', 'delete cut answer tell'],
    ['after the page was cut, told before it comes', 'cut delete tell answer'],
    ['after the page was cut, told after it has come', 'cut answer delete tell'],
  ])('misses no row that moves up when one goes %s', async (_, order) => {
    let stored = rows(1, 15)
    const cut = (page: number) => ({ list: stored.slice(page * 10 - 10, page * 10), total: stored.length })
    const { requests, fetch } = backend()
    let isHeld = false
    const pager = usePager<Row>((page) => (isHeld ? fetch(page) : Promise.resolve(cut(page))), { key: 'id' })
    await pager.loadMore()
    isHeld = true
    // The fetch is called before `loadMore` first waits, so holding for just this line catches
    // this one request. Later ones are answered at once from what is stored by then.
    const more = pager.loadMore()
    isHeld = false
    let answer = cut(2)
    const steps: Record<string, () => unknown> = {
      delete: () => (stored = stored.filter(({ id }) => id !== 3)),
      cut: () => (answer = cut(2)),
      tell: () => pager.remove(3),
      // Hands back `more`, so that the loop waits until the page has been taken, or read again
      // where the removal made it outdated.
      answer: () => (requests[0]!.answer(answer), more),
    }
    for (const step of order.split(' ')) await steps[step]!()
    while (!pager.finished) await pager.loadMore()
    // Sorted, because row 11 may come last: a page cut after the deletion starts with 12, and 11
    // is only found when page 1 is read again.
    expect(ids(pager.rows).sort((one, other) => one - other)).toEqual(ids(stored))
    expect(pager.total).toBe(14)
  })
})
