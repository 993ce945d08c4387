import { computed, ref } from 'vue'
import { useTimeLeft } from '../timeLeft'

/** The seconds until a code can be sent again; 0 when it can. */
export const useCountdown = () => {
  // The backend's time is heard more exactly with each answer, and would jump meanwhile.
  const end = ref(0)
  const left = useTimeLeft(() => end.value, Date.now)
  const run = () => {
    end.value = Date.now() + 59_000
  }
  return { count: computed(() => Math.ceil(left.value / 1000)), run }
}
