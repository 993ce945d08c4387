import { computed, ref, watch } from 'vue'
import type { RatingTags } from '@contracts/rating'
import { ratingApi } from '@/api/ratingApi'
import { useRecord } from '@/common/record'
import { toast } from '@/store/state'

const most = 3

/** The tags that fit so many stars, and those chosen of them; praise and blame are never mixed. */
export const useTags = (total: () => number) => {
  const isGood = computed(() => total() > 3)
  const kind = computed<RatingTags>(() => (isGood.value ? 'party-member-good-comment' : 'party-member-bad-comment'))
  const chosen = ref<string[]>([])
  const known = useRecord(async () => {
    const asked = kind.value
    return { kind: asked, names: (await ratingApi.getTagList(asked)).map(({ name }) => name) }
  })
  watch(kind, () => {
    chosen.value = []
    void known.load()
  })

  const toggle = (name: string) => {
    if (chosen.value.includes(name)) chosen.value = chosen.value.filter((other) => other !== name)
    else if (chosen.value.length < most) chosen.value.push(name)
    else void toast(`最多选择${most}个标签`)
  }
  const names = computed(() => (known.data?.kind === kind.value ? known.data.names : []))
  return { isGood, names, chosen, toggle }
}
