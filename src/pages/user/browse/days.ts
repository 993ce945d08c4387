import type { BrowseRow } from '@contracts/user'
import { readTime } from '@/common/utils/calendar'

/** The rows under the day of each, in the order in which the days first appear. Years aren't told apart. */
export const byDay = (rows: BrowseRow[]) => {
  const days = new Map<string, BrowseRow[]>()
  for (const row of rows) {
    const day = readTime(row.createTime).format('MM月DD日')
    const group = days.get(day)
    if (group) group.push(row)
    else days.set(day, [row])
  }
  return [...days].map(([day, group]) => ({ day, rows: group }))
}
