import { computed, onBeforeUnmount, ref, watch } from 'vue'

/**
 * Rows that are much to draw: those that have just come appear one a frame, so that a finger on the list
 * never waits for a whole page of them. `missing` tells for how many room must be kept.
 */
export const useGradually = <Row>(rows: () => Row[], atOnce = 2) => {
  const count = ref(0)
  let frame = 0

  const grow = () => {
    frame = 0
    if (count.value >= rows().length) return
    count.value += 1
    frame = requestAnimationFrame(grow)
  }

  let former: Row[] = []
  watch(
    () => [rows(), rows().length],
    () => {
      const now = rows()
      // A list that was read anew begins again; one whose rows have come or gone still shows those that it showed.
      if (now !== former) {
        const drawn = new Set(former.slice(0, count.value))
        count.value = now.findLastIndex((row) => drawn.has(row)) + 1
      }
      former = now
      count.value = Math.min(Math.max(count.value, atOnce), now.length)
      frame ||= requestAnimationFrame(grow)
    },
    { immediate: true, flush: 'sync' },
  )
  onBeforeUnmount(() => cancelAnimationFrame(frame))

  const shown = computed(() => rows().slice(0, count.value))
  return { shown, missing: computed(() => rows().length - shown.value.length) }
}
