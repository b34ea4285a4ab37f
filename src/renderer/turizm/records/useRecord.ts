import type { ParentColumn, ParticipantView } from '../../../shared/api/turizm'
import { api } from '../../api'
import { type TextKey, t } from '../../i18n'
import { type LoadedRequest, useRequest } from '../../kit/useRequest'

type Read<Data> = (id: number) => Promise<Data | null>

/** Without an id nothing is asked. A record that is gone is a failure like any other. */
export function useRecord<Data>(read: Read<Data>, id: number | undefined, failure: TextKey): LoadedRequest<Data> {
  const readOrFail = async (id: number) => {
    const record = await read(id)
    if (!record) throw new Error(t(failure))
    return record
  }
  return useRequest(readOrFail, id === undefined ? null : [id], failure)
}

export interface People {
  parent: { column: ParentColumn; id: number }
  rows: readonly ParticipantView[]
  error: string
}

/** A record's summary and its people. They appear together, so that nothing on the page moves, and reload together. */
export function useRecordDetail<Summary>(read: Read<Summary>, parent: People['parent'], failure: TextKey) {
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
