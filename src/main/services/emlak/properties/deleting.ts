import type { Done, DoneMany } from '../../../../shared/api/contract'
import { statement } from '../../../database/db'
import { markDeleted } from '../../../database/rows'
import { t } from '../../../i18n'
import { allOrNone } from '../../cari/cariService'
import { cancelUnpaidDebt } from '../../recordMoney/keepDebt'
import { deletePhotosOf } from '../photos/propertyPhotoService'
import { PROPERTIES, requireProperty } from '../propertyRows'
import { cancelRentDebts } from '../rent/closing'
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
  const property = requireProperty(id)
  const { count } = statement<{ count: number }>(`
    SELECT COUNT(*) AS count FROM cash_transactions
    WHERE property_id = ? AND is_deleted = 0 AND is_cancelled = 0`).get(id)!
  if (count > 0) throw new Error(t('errTravel.realEstate_has_cash', { count }))
  cancelRentDebts(id)
  cancelUnpaidDebt(property.commission_cari_transaction_id)
  markDeleted(PROPERTIES, id)
  reopenLinkedRequests(id)
}
