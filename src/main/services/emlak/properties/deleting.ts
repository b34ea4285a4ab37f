import type { CariTransaction } from '../../../../shared/api/cari'
import type { Done, DoneMany } from '../../../../shared/api/contract'
import { statement } from '../../../database/db'
import { markDeleted } from '../../../database/rows'
import { t } from '../../../i18n'
import { allOrNone } from '../../cari/cariService'
import { cancelUnpaidDebt } from '../../recordMoney/keepDebt'
import { deletePhotosOf } from '../photos/propertyPhotoService'
import { PROPERTIES, requireProperty } from '../propertyRows'
import { reopenLinkedRequests } from './linkedRequests'

export function softDeleteProperty(id: number): Done {
  bulkDeleteProperties([id])
  return { success: true }
}

export function bulkDeleteProperties(ids: readonly number[]): DoneMany {
  const done = allOrNone(ids, deletePropertyRows)
  for (const id of ids) deletePhotosOf(id)
  return done
}

/** Leaves the photos' files alone, so that it can be taken back. Rent months and past tenants stay with the deleted row. */
export function deletePropertyRows(id: number): void {
  requireProperty(id)
  const { count } = statement<{ count: number }>(`
    SELECT COUNT(*) AS count FROM cash_transactions
    WHERE property_id = ? AND is_deleted = 0 AND is_cancelled = 0`).get(id)!
  if (count > 0) throw new Error(t('errTravel.realEstate_has_cash', { count }))
  for (const debt of listPropertyDebts(id)) cancelUnpaidDebt(debt.id)
  markDeleted(PROPERTIES, id)
  reopenLinkedRequests(id)
}

/** What is charged for its rents and commissions, also to former tenants and also once it is deleted. */
export function listPropertyDebts(id: number): CariTransaction[] {
  return statement<CariTransaction>(`
    SELECT * FROM cari_transactions
    WHERE is_cancelled = 0 AND id IN (
      SELECT cari_transaction_id FROM real_estate_rent_periods WHERE property_id = @id
      UNION SELECT commission_cari_transaction_id FROM ${PROPERTIES} WHERE id = @id)
    ORDER BY id`).all({ id })
}
