import type { PageResult } from '@contracts/common'
import type { WishRow } from '@contracts/message'

/** Rows as their cards and buttons know them; some are named by their target only. */
export const wishRows = <Row extends WishRow>(answer: PageResult<Row>): PageResult<Row> => ({
  ...answer,
  list: answer.list.map((row) => ({ ...row, talkId: row.talkId || row.targetId!, targetType: 'talk-group' })),
})
