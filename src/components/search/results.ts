import { watch, type Ref } from 'vue'
import type { PageQuery, PageResult } from '@contracts/common'
import { usePager } from '../list'

/**
 * What is found by a text that is searched for as it is typed. Without a text nothing is asked and nothing found,
 * except in lists that then recommend something.
 */
export const useResults = <Row>(
  text: Readonly<Ref<string>>,
  read: (text: string, query: PageQuery) => Promise<PageResult<Row>>,
  { key, recommends = false }: { key: keyof Row; recommends?: boolean },
) => {
  const pager = usePager<Row>(
    async (pageNum, pageSize) => {
      const asked = text.value.trim()
      return asked || recommends ? read(asked, { field: '', pageNum, pageSize }) : []
    },
    { key },
  )
  watch(text, async (asked) => {
    await pager.refresh()
    // What was found by the former text is no answer to this one.
    if (pager.error && asked === text.value) pager.clear()
  })
  return pager
}
