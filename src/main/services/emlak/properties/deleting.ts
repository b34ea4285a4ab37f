import type { Done, DoneMany } from '../../../../shared/api/contract'
import { sumOf } from '../../../../shared/arithmetic'
import { statement } from '../../../database/db'
import { IS_ASKED } from '../../../database/lists'
import { markDeleted } from '../../../database/rows'
import { t } from '../../../i18n'
import { allOrNone } from '../../cari/cariService'
import { cancelUnpaidDebt } from '../../recordMoney/keepDebt'
import { deletePhotosOf } from '../photos/propertyPhotoService'
import { PROPERTIES, requireProperty } from '../propertyRows'
import { cancelRentDebts } from '../rent/closing'
import { getTenantExitUnpaidRents } from '../rent/dues'
import { reopenLinkedRequests } from './linkedRequests'

export function softDeleteProperty(id: number): Done {
  bulkDeleteProperties([id])
  return { success: true }
}

export function bulkDeleteProperties(ids: readonly number[]): DoneMany {
  const done = allOrNone(ids, deleteProperty)
  for (const id of ids) deletePhotosOf(id)
  return done
}

/** What is owed for rents and commissions, on an account or not yet, and goes with the properties. */
export function getDebtsOfProperties(ids: readonly number[]): { kurus: number } {
  const asked = JSON.stringify(ids)
  const { kurus } = statement<{ kurus: number }>(`
    SELECT COALESCE(SUM(amount_kurus), 0) AS kurus FROM cari_transactions
    WHERE is_deleted = 0 AND is_cancelled = 0 AND settled_amount_kurus = 0 AND id IN (
      SELECT cari_transaction_id FROM real_estate_rent_periods WHERE property_id ${IS_ASKED}
      UNION SELECT commission_cari_transaction_id FROM ${PROPERTIES} WHERE id ${IS_ASKED}
    )`).get(asked, asked)!
  return { kurus: kurus + sumOf(ids, id => getTenantExitUnpaidRents(id).total_kurus) }
}

/** Rent months and past tenants stay with the deleted row. */
function deleteProperty(id: number): void {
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
