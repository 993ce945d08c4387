import { isOn } from './utils'

/** Most answers say nothing. */
const isFlag = (answer: unknown) => [0, 1, '0', '1'].includes(answer as string)

/**
 * Some endpoints turn over whatever they find: pin, hide, follow, collect. Where a dialog or a button has
 * promised one direction, the state is read right before, and nothing is sent where it is so already. Some
 * answer what holds now: if somebody else was faster, it is turned once more.
 * Rejects, having sent nothing, where it can't be read.
 */
export const turn = async (isWanted: boolean, read: () => Promise<unknown>, flip: () => Promise<unknown>) => {
  if (isOn(await read()) === isWanted) return
  const now = await flip()
  if (isFlag(now) && isOn(now) !== isWanted) await flip()
}
