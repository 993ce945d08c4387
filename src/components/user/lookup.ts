import { onMounted, ref, shallowRef, watch } from 'vue'
import { communityApi } from '@/api/communityApi'
import { reportFault } from '@/common/faults'
import { useTimers } from '@/runtime'
import type { Id } from '@contracts/common'
import type { PersonRow } from './people'

/**
 * What the backend knows of the person whom a component shows. Rows are reused: when the key changes,
 * the former answer goes at once, and one still on its way is dropped. An empty key asks nothing.
 */
export const useLookup = <T>(key: () => string, read: (key: string) => Promise<T | undefined>, wait: number) => {
  const answer = shallowRef<T>()
  /** Whether it is known what there is to show, nothing included. */
  const settled = ref(false)
  const isFailed = ref(false)
  const timers = useTimers()
  let isStarted = false
  let current: { key: string } | undefined

  const load = async () => {
    const asked = { key: key() }
    if (!isStarted || current?.key === asked.key) return
    current = asked
    let found: T | undefined
    let hasFailed = false
    try {
      if (asked.key) found = await read(asked.key)
    } catch (error) {
      hasFailed = true
      reportFault(error)
    }
    if (current !== asked) return
    current = undefined
    answer.value = found
    isFailed.value = hasFailed
    settled.value = true
  }

  onMounted(() => {
    timers.after(wait, () => {
      isStarted = true
      void load()
    })
  })
  watch(key, () => {
    answer.value = undefined
    settled.value = isFailed.value = false
    void load()
  })

  return { answer, settled, isFailed, load }
}

/** Reads something of a row in a community, and again whenever the row is replaced. */
export const useRowLookup = <T>(
  row: () => PersonRow,
  communityId: () => Id | undefined,
  read: (communityId: string, userId: string) => Promise<T | null>,
) => {
  const key = () => {
    const [community, user] = [row().communityId && communityId(), row().userId]
    return community && user ? `${community}/${user}` : ''
  }
  const { answer, load } = useLookup(
    key,
    async (asked) => {
      const [community = '', user = ''] = asked.split('/')
      return (await read(community, user)) ?? undefined
    },
    500,
  )
  watch(row, () => void load())
  return answer
}

/** The person's member card in the row's community. */
export const useMemberCard = (row: () => PersonRow) =>
  useRowLookup(row, () => row().communityId, communityApi.getCardUserInfo)
