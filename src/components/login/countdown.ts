import { computed, ref } from 'vue'
import { useTimers } from '@/runtime'

const start = 60

/** The seconds until a code can be sent again. */
export const useCountdown = () => {
  const timers = useTimers()
  const count = ref(start)
  const isRunning = computed(() => count.value !== start)

  const run = () => {
    count.value -= 1
    const timer = timers.every(1000, () => {
      count.value -= 1
      if (count.value > 0) return
      timers.clear(timer)
      count.value = start
    })
  }
  return { count, isRunning, run }
}
