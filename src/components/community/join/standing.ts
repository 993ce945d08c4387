import { bus, useEvent } from '@/runtime'
import type { Joinable } from './rules'

type Standing = Pick<Joinable, 'communityId' | 'role' | 'applyJoin'>

const name = 'communityStanding'

/** The viewer has joined, applied or left: lists on the pages below show it, too. */
export const tellStanding = ({ communityId, role, applyJoin }: Standing) =>
  bus.emit(name, { communityId, role, applyJoin })

export const useStanding = (rows: () => Standing[]) =>
  useEvent<Standing>(name, (changed) => {
    for (const row of rows()) if (row.communityId === changed.communityId) Object.assign(row, changed)
  })
