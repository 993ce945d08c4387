import { turn } from '@/common/toggle'
import { isOn } from '@/common/utils'

type Pair = readonly [off: string, on: string]

/** One line of a manager's menu. The texts come in pairs: for what isn't set, and for what is set already. */
export interface Deed<State> {
  /** Which of the state's flags it turns over; without one it is done once and for all. */
  flag?: keyof State
  labels: Pair
  /** Asked first, where there is a question. */
  questions?: Pair
  content?: string
  confirms?: Pair
  /** Said once it is done. */
  words: Pair
  act: () => Promise<unknown>
  /** Why it can't be done, if it can't. */
  refusal?: (state: State) => string | false
  done?: (isSet: boolean) => void
}

export const isSet = <State>({ flag }: Deed<State>, state: State) => !!flag && isOn(state[flag])

/** Another manager may have decided since the menu was opened: what was promised holds, whatever they did. */
export const carryOut = async <State>({ flag, act }: Deed<State>, isWanted: boolean, read: () => Promise<State>) => {
  if (flag) await turn(isWanted, async () => (await read())[flag], act)
  else await act()
}
