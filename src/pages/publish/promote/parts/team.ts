import { reactive } from 'vue'
import { reportFault } from '@/common/faults'
import { readAvatarInfo } from '@/components/user/people'
import { table } from '@/runtime/table'
import type { Id } from '@contracts/common'
import type { AvatarInfo } from '@contracts/user'

/** Promoters, by their ids: the rows only show them, so a search or a failed reading loses nobody. */
export const useTeam = (first: Id[] = []) => {
  const team = reactive({
    ids: first,
    people: table<AvatarInfo>(),
    /** Why some could not be read. */
    error: undefined as unknown,
    /** Those whose name has the text in it. */
    rows: (text: string): AvatarInfo[] =>
      team.ids.flatMap((id) => team.people[id] ?? []).filter(({ nickname }) => nickname.includes(text)),
    /** Everybody stands in it once. Ids that are nobody's leave it as soon as that is known. */
    async set(ids: Id[]) {
      team.ids = [...new Set(ids.map(String))]
      await team.load()
    },
    remove: (id: Id) => void (team.ids = team.ids.filter((other) => other !== id)),
    async load() {
      const unknown = team.ids.filter((id) => !team.people[id])
      team.error = undefined
      try {
        const found = await Promise.all(unknown.map(readAvatarInfo))
        found.forEach((person) => person && (team.people[person.userId] = person))
        team.ids = team.ids.filter((id) => team.people[id] || !unknown.includes(id))
      } catch (error) {
        reportFault(error)
        team.error = error
      }
    },
  })
  if (first.length) void team.load()
  return team
}

export type Team = ReturnType<typeof useTeam>

/** Saves what goes on changing: one request at a time, and once more if it has changed meanwhile. */
export const useLatest = (save: () => Promise<unknown>) => {
  let running: Promise<void> | undefined
  let isStale = false
  const run = async () => {
    while (isStale) {
      isStale = false
      await save().catch(reportFault)
    }
    running = undefined
  }
  return {
    save() {
      isStale = true
      return (running ??= run())
    },
    /** What is still on its way. */
    pending: () => running,
  }
}
