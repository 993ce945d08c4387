import { computed, reactive } from 'vue'
import type { Id } from '@contracts/common'

/** Several rows chosen from a list, by their ids and in the order of the taps. Ticks, counters and "all" all ask here. */
export const useChoice = <Row>(rows: () => Row[], idOf: (row: Row) => Id, { most = Infinity } = {}) => {
  const chosen = computed(() => new Set(choice.ids))
  const choice = reactive({
    ids: [] as Id[],
    has: (id: Id): boolean => chosen.value.has(id),
    /** Answers whether there was room. */
    toggle(id: Id): boolean {
      if (choice.has(id)) choice.ids = choice.ids.filter((other) => other !== id)
      else if (choice.ids.length >= most) return false
      else choice.ids.push(id)
      return true
    },
    /** The chosen rows that are loaded, in their order in the choice. */
    rows(): Row[] {
      const loaded = new Map(rows().map((row) => [idOf(row), row]))
      return choice.ids.flatMap((id) => loaded.get(id) ?? [])
    },
    isAll: (): boolean => rows().length > 0 && rows().every((row) => choice.has(idOf(row))),
    /** Adds every loaded row, or takes all of them away where all are chosen. */
    toggleAll() {
      const loaded = new Set(rows().map(idOf))
      if (choice.isAll()) choice.ids = choice.ids.filter((id) => !loaded.has(id))
      else choice.ids = [...new Set([...choice.ids, ...loaded])].slice(0, most)
    },
    clear: () => void (choice.ids = []),
  })
  return choice
}
