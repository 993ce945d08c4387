import { isOn } from './utils'

/**
 * Some endpoints turn over whatever they find: pin, hide, follow, collect. Where a dialog or a button has
 * promised one direction, the state is read right before, and nothing is sent where it is so already.
 * Rejects, having sent nothing, where it can't be read.
 */
export const turn = async (isWanted: boolean, read: () => Promise<unknown>, flip: () => Promise<unknown>) => {
  if (isOn(await read()) !== isWanted) await flip()
}
