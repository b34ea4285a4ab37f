import type { ServiceColumns } from '../../../../shared/api/turizm'
import { t } from '../../../i18n'
import { listManualPayments, sumManualIncome } from '../money/paid'
import type { ServiceRef } from '../money/serviceRefs'

/** The automatic income stands in the way of neither: the save rewrites it. */

export function assertTotalCoversPayments(ref: ServiceRef, { id }: ServiceColumns, totalKurus: number): void {
  if (totalKurus < sumManualIncome(ref, id)) throw new Error(t('errTravel.service_total_below_paid'))
}

/** A collection cannot move to another account. */
export function assertCariChangeAllowed(ref: ServiceRef, stored: ServiceColumns, cariId: number | null): void {
  if (cariId === stored.cari_account_id) return
  if (listManualPayments(ref, stored.id).some(payment => payment.related_cari_transaction_id)) {
    throw new Error(t('errTravel.service_cari_change_blocked'))
  }
}
