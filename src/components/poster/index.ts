import type { SharedRecords, ShareKind } from '../sharePop/kinds'

/**
 * Draws the poster of what is shared. Answers the local path of its picture, to be shown or saved; rejects when
 * there is none to show. Callers draw one at a time.
 */
export const createPoster = async <Kind extends ShareKind>(
  type: Kind,
  _dataInfo: SharedRecords[Kind],
): Promise<{ tempFilePath: string }> => {
  throw new Error(`no poster of kind ${type}`)
}
