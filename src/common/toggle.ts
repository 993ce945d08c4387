import { reportFault } from './faults'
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

/** The same for a flag that is shown with its counter; answers how both stand then. */
export const turnCounted = async (
  isWanted: boolean,
  read: () => Promise<readonly [flag: unknown, count: number | string]>,
  flip: () => Promise<unknown>,
) => {
  const [flag, count] = await read()
  await turn(isWanted, async () => flag, flip)
  const change = isOn(flag) === isWanted ? 0 : isWanted ? 1 : -1
  return [Number(isWanted), Math.max(0, (Number(count) || 0) + change)] as const
}

/** Where every tap counts: what one of them does begins once the former has ended. */
export const oneByOne = () => {
  let last: Promise<unknown> = Promise.resolve()
  return (work: () => unknown) => (last = last.then(work).catch(reportFault))
}
