import { ref, watch } from 'vue'
import { readTime } from '@/common/utils/calendar'
import { useTimers } from '@/runtime'
import type { Time } from '@contracts/common'

const two = (count: number) => String(Math.floor(count)).padStart(2, '0')

/** "HH:mm:ss" of the milliseconds left. Whole days are left out. */
export const clockText = (left: number) => {
  const seconds = left > 0 ? left / 1000 : 0
  return [(seconds / 3600) % 24, (seconds / 60) % 60, seconds % 60].map(two).join(':')
}

/** The time left until a deadline. Each change falls on its own second, however late the last one came. */
export const useCountdown = (deadline: () => Time | undefined) => {
  const { after, clear } = useTimers()
  const text = ref('')
  let timer: ReturnType<typeof after> | undefined

  const tick = () => {
    clear(timer)
    const left = readTime(deadline()).valueOf() - Date.now()
    text.value = clockText(left)
    if (left > 0) timer = after((left % 1000) + 1, tick)
  }
  watch(deadline, tick, { immediate: true })
  return text
}
