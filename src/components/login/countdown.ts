import { ref } from 'vue'
import { useTimers } from '@/runtime'

/** The seconds until a code can be sent again; 0 when it can. */
export const useCountdown = () => {
  const timers = useTimers()
  const count = ref(0)

  const run = () => {
    count.value = 59
    const timer = timers.every(1000, () => {
      count.value -= 1
      if (!count.value) timers.clear(timer)
    })
  }
  return { count, run }
}
