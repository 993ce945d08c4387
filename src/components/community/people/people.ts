import { reactive, watch } from 'vue'
import type { CommunityMember } from '@contracts/community'
import type { Id, PageQuery } from '@contracts/common'
import { usePager, type PageAnswer, type Pager } from '@/components/list'

export type Query = PageQuery & { communityId: Id; keyword: string }
/** Known by their card in the community that the row names. */
export type Shown<Row> = Row & { communityId?: Id }

export interface People<Row extends CommunityMember = CommunityMember> {
  keyword: string
  pager: Pager<Shown<Row>>
}

/** A community's people of one kind, with a line to search among them. */
export const usePeople = <Row extends CommunityMember>(
  communityId: Id,
  read: (query: Query) => Promise<PageAnswer<Row>>,
  { pageSize = 10, areKnownByCard = true } = {},
) => {
  const pager = usePager<Shown<Row>>(
    async (pageNum, size) => {
      if (!communityId) return []
      const answer = await read({ communityId, field: '', pageNum, pageSize: size, keyword: people.keyword })
      return areKnownByCard ? { ...answer, list: answer.list.map((row) => ({ ...row, communityId })) } : answer
    },
    { key: 'userId', pageSize },
  )
  const people = reactive({ keyword: '', pager }) as People<Row>
  watch(() => people.keyword, () => pager.refresh())
  return people
}
