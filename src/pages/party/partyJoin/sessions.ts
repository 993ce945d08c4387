import { computed, reactive, ref } from 'vue'
import { partyDetailApi } from '@/api/partyDetailApi'
import { reportFault } from '@/common/faults'
import { usePager } from '@/components/list'
import type { ChosenSession } from '@/store/state'
import type { Id } from '@contracts/common'
import type { SessionInfo } from '@contracts/party'

/** The sessions of a party, read day by day for the calendar and page by page for the list. */
export const useSessions = (partyId: Id) => {
  /** Adds the ticket kinds as they come; the sessions are shown before, with the kinds that were known. */
  const withKinds = (sessions: SessionInfo[]) => {
    const rows: ChosenSession[] = sessions.map((session) =>
      reactive({ ticketTypeList: find(session.sessionId)[0]?.ticketTypeList, ...session }))
    for (const row of rows) {
      partyDetailApi.getTicketList(row.sessionId).then(
        (kinds) => {
          for (const shown of [row, ...find(row.sessionId)]) shown.ticketTypeList = kinds ?? []
        },
        () => {}, // The person has been told.
      )
    }
    return rows
  }

  const pager = usePager<ChosenSession>(
    async (pageNum, pageSize) => {
      const answer = await partyDetailApi.getSessionList({ partyId, pageSize, pageNum })
      return { ...answer, list: withKinds(answer.list) }
    },
    { pageSize: 30, key: 'sessionId' },
  )

  /** The chosen days, each with its sessions once they have come. */
  const days = ref(new Map<string, ChosenSession[] | undefined>())
  const chosenDays = computed(() => [...days.value.keys()])
  const shownDays = computed(() =>
    [...days.value].filter(([, rows]) => rows?.length).sort(([one], [other]) => one.localeCompare(other)),
  )

  const readDay = async (day: string) => {
    if (!days.value.has(day)) days.value.set(day, undefined)
    try {
      const { list } = await partyDetailApi.getSessionList({ dayList: [day], partyId })
      // It may have been given up meanwhile.
      if (!days.value.has(day)) return
      if (list.length) days.value.set(day, withKinds(list))
      else days.value.delete(day)
    } catch (error) {
      // Another tap on the day asks again.
      if (!days.value.get(day)) days.value.delete(day)
      reportFault(error)
    }
  }

  const toggleDay = (day: string) => {
    if (!days.value.delete(day)) void readDay(day)
  }

  /** Reads again what is shown. */
  const refresh = () => Promise.all([pager.renew(), ...chosenDays.value.map(readDay)])

  /** A session, wherever it is shown. */
  const find = (sessionId?: Id) =>
    [...[...days.value.values()].flatMap((rows) => rows ?? []), ...pager.rows].filter((row) => row.sessionId === sessionId)

  return { pager, chosenDays, shownDays, readDay, toggleDay, refresh, find }
}
