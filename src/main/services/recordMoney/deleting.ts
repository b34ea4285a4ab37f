import type { DoneMany } from '../../../shared/api/contract'
import { updateRow } from '../../database/rows'
import { settleAccountsOnce } from '../cari/cariService'

export function markDeleted(table: string, id: number, cleared: object = {}): void {
  const now = new Date().toISOString()
  updateRow(table, id, { ...cleared, is_deleted: 1, deleted_at: now, updated_at: now })
}

/** All or none. */
export function deleteEach(ids: readonly number[], deleteOne: (id: number) => void): DoneMany {
  settleAccountsOnce(() => {
    for (const id of ids) deleteOne(id)
  })
  return { success: true, count: ids.length }
}
