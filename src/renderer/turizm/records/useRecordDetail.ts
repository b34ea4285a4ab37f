import type { ParentColumn, ParticipantView } from '../../../shared/api/turizm'
import { api } from '../../api'
import type { TextKey } from '../../i18n'
import { useRecord } from '../../kit/useRecord'
import { useRequest } from '../../kit/useRequest'

export interface People {
  parent: { column: ParentColumn; id: number }
  rows: readonly ParticipantView[]
  error: string
}

/** A record's summary and its people. They appear together, so that nothing on the page moves, and reload together. */
export function useRecordDetail<Summary>(
  read: (id: number) => Promise<Summary | null>,
  parent: People['parent'],
  failure: TextKey,
) {
  const summary = useRecord(read, parent.id, failure)
  const list = useRequest(api.turizm.participants.list, [{ [parent.column]: parent.id }], 'turizm.katilimci_load_error')
  const people: People = { parent, rows: (!list.error && list.data) || [], error: list.error }
  const isWaitingForPeople = list.isLoading && !list.data && !list.error
  return {
    summary: isWaitingForPeople ? undefined : summary.data,
    error: summary.error,
    people,
    reload: () => {
      summary.reload()
      list.reload()
    },
  }
}
