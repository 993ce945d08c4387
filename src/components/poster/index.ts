import type { SharedRecords, ShareKind } from '../sharePop/kinds'

type Draw<Kind extends ShareKind> = (record: SharedRecords[Kind]) => Promise<{ tempFilePath: string }>

/** Each family's drawing comes with its first poster. */
const posters: { [Kind in ShareKind]: () => Promise<Draw<Kind>> } = {
  '1': async () => (await import('./party')).partyPoster,
  '2': async () => (await import('./people')).userPoster,
  '3': async () => (await import('./dynamic')).dynamicPoster,
  '11': async () => (await import('./promote')).promotePoster,
  '12': async () => (await import('./promote')).zorviCardPoster,
  '21': async () => (await import('./people')).talkPoster,
  '31': async () => (await import('./groups')).communityPoster,
  '41': async () => (await import('./people')).sitePoster,
  '51': async () => (await import('./groups')).groupPoster,
}

/**
 * Draws the poster of what is shared. Answers the local path of its picture, to be shown or saved; rejects when
 * there is none to show. Callers draw one at a time.
 */
export const createPoster = async <Kind extends ShareKind>(type: Kind, dataInfo: SharedRecords[Kind]) => {
  const draw: Draw<Kind> = await posters[type]()
  return draw(dataInfo)
}
