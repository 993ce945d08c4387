import { computed } from 'vue'
import { readTime } from '@/common/utils/calendar'
import type { Time } from '@contracts/common'
import { useTimeLeft } from '../timeLeft'

const two = (count: number) => String(Math.floor(count)).padStart(2, '0')

/** "HH:mm:ss" of the milliseconds left. Whole days are left out. */
export const clockText = (left: number) => {
  const seconds = left > 0 ? left / 1000 : 0
  return [(seconds / 3600) % 24, (seconds / 60) % 60, seconds % 60].map(two).join(':')
}

/** The time left until a deadline, as text. */
export const useCountdown = (deadline: () => Time | undefined) => {
  const left = useTimeLeft(() => readTime(deadline()).valueOf())
  return computed(() => clockText(left.value))
}
