import { ref, watch } from 'vue'
import { now } from '@/common/clock'
import { useTimers } from '@/runtime'

/** The milliseconds until a deadline, told each second. They go by a clock: a phone that sleeps counts nothing. */
export const useTimeLeft = (deadline: () => number, clock = now) => {
  const { after, clear } = useTimers()
  const left = ref(0)
  let timer: ReturnType<typeof after> | undefined

  const tick = () => {
    clear(timer)
    left.value = Math.max(0, deadline() - clock())
    // Each change falls on its own second, however late the last one came.
    if (left.value) timer = after((left.value % 1000) + 1, tick)
  }
  watch(deadline, tick, { immediate: true })
  return left
}
