import { computed, ref } from 'vue'
import { now } from '@/common/clock'
import { useTimeLeft } from '../timeLeft'

/** The seconds until a code can be sent again; 0 when it can. */
export const useCountdown = () => {
  const end = ref(0)
  const left = useTimeLeft(() => end.value)
  const run = () => {
    end.value = now() + 59_000
  }
  return { count: computed(() => Math.ceil(left.value / 1000)), run }
}
