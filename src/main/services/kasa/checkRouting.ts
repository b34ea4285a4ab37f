import type { Check } from '../../../shared/api/cek'
import type { CashEntryInput, CashTransaction } from '../../../shared/api/kasa'
import { t } from '../../i18n'
import { idOrNull } from '../../utils/fields'
import { createCheck } from '../cek/register'

/** A cheque has no place for these links, and losing one silently would be worse than a refusal. */
const CEK_UNSUPPORTED_REFS = [
  'tour_id',
  'property_id',
  'hotel_reservation_id',
  'vehicle_rental_id',
  'insurance_id',
  'visa_application_id',
  'travel_participant_id',
] as const

/** An entry paid by cheque brings its money only when the cheque is cleared; until then the register keeps it. */
export function createCheckFromCashData(
  data: CashEntryInput,
  linked?: { cariAccountId: number; movementId: number },
): Check {
  if (CEK_UNSUPPORTED_REFS.some(ref => (data as Partial<CashTransaction>)[ref])) {
    throw new Error(t('errCore.kasa_cek_ref_unsupported'))
  }
  return createCheck(
    {
      check_type: data.transaction_type === 'income' ? 'received' : 'issued',
      amount_kurus: Number(data.amount_kurus),
      check_no: data.check_no,
      bank_name: data.check_bank,
      drawer: data.check_drawer,
      issue_date: data.transaction_date,
      due_date: data.check_due_date || data.transaction_date,
      cari_account_id: linked?.cariAccountId ?? data.cari_account_id,
      notes: data.description,
      source_type: data.transaction_type,
    },
    {
      requireDrawer: true,
      cari_transaction_id: linked?.movementId,
      cash_account_id: idOrNull(data.cash_account_id),
      category: data.category,
    },
  )
}
