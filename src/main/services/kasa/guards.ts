import type { CashEntryInput, CashTransaction } from '../../../shared/api/kasa'
import { t } from '../../i18n'
import { idOrNull } from '../../utils/fields'
import {
  assertAgencyPaymentUnchanged,
  assertServicePaymentUnchanged,
  assertTourIncomeUnchanged,
} from '../turizm/money/cashBookHooks'
import {
  findCashTransactionSources,
  findCheckSources,
  findTabPaymentSources,
  listActiveAccrualCariTransactionIds,
} from './owners'
import { keeps } from './unchanged'

/** Only the real-estate services write these: their receipts also count for a rent month or a commission. */
export const EMLAK_ONLY_CATEGORIES: readonly string[] = ['emlak_kira', 'emlak_komisyon']

export function assertNotEmlakCategory(category: string | null | undefined): void {
  if (category && EMLAK_ONLY_CATEGORIES.includes(category)) {
    throw new Error(t('errCore.kasa_emlak_category_use_emlak'))
  }
}

/** Money that a deposit, a sale or a purchase stands on is changed there, and a cheque's money with the cheque. */
export function assertNotSourced(rowIds: readonly number[], action: 'edit' | 'cancel'): void {
  const tableNumbers = findTabPaymentSources(rowIds)
  const documents = findCashTransactionSources(rowIds)
  const fromChecks = action === 'cancel' ? findCheckSources(rowIds) : new Set<number>()
  for (const id of rowIds) {
    const table = tableNumbers.get(id)
    const source = documents.get(id)
    if (table !== undefined) throw new Error(t('errCore.kasa_tab_payment_sourced', { table }))
    if (source) throw new Error(t(`errCore.kasa_sourced_${action}`, { source }))
    if (fromChecks.has(id)) throw new Error(t('errCore.kasa_check_sourced_cancel'))
  }
}

/** What the user's edit may not change on a row that another record counts on. */
export function assertEditAllowed(row: CashTransaction, data: CashEntryInput): void {
  if (!keeps(row, data, 'category')) assertNotEmlakCategory(data.category)
  assertNotSourced([row.id], 'edit')
  assertParticipantPaymentUnchanged(row, data)
  assertAccrualUnchanged(row, data)
  assertEmlakRowUnchanged(row, data)
  assertServicePaymentUnchanged(row, data)
  assertAgencyPaymentUnchanged(row, data)
  assertTourIncomeUnchanged(row, data)
}

export function assertCheckSourcedUnchanged(row: CashTransaction, data: CashEntryInput): void {
  const keepsPaymentType = (data.payment_type || null) === (row.payment_type || 'cek')
  const keepsAccount = !('cash_account_id' in data) || idOrNull(data.cash_account_id) === row.cash_account_id
  if (!keeps(row, data, 'amount', 'type', 'category', 'date', 'cari') || !keepsPaymentType || !keepsAccount) {
    throw new Error(t('errCore.kasa_check_sourced_edit'))
  }
}

function assertParticipantPaymentUnchanged(row: CashTransaction, data: CashEntryInput): void {
  if (row.travel_participant_id && !keeps(row, data, 'amount', 'type', 'category', 'tour', 'cari')) {
    throw new Error(t('errCore.kasa_participant_edit'))
  }
}

function assertAccrualUnchanged(row: CashTransaction, data: CashEntryInput): void {
  if (keeps(row, data, 'amount', 'type', 'category', 'cari')) return
  if (listActiveAccrualCariTransactionIds([row.id]).length > 0) throw new Error(t('errCore.kasa_accrual_edit'))
}

function assertEmlakRowUnchanged(row: CashTransaction, data: CashEntryInput): void {
  if (!row.category || !EMLAK_ONLY_CATEGORIES.includes(row.category)) return
  const keepsProperty = !('property_id' in data) || idOrNull(data.property_id) === row.property_id
  const keepsPeriod = !('rent_period' in data) || (data.rent_period || null) === row.rent_period
  // A rent receipt names its month, so its date is free; a commission receipt has nothing but its date.
  const keepsDate = row.rent_period !== null || keeps(row, data, 'date')
  if (!keeps(row, data, 'amount', 'type', 'category', 'cari') || !keepsProperty || !keepsPeriod || !keepsDate) {
    throw new Error(t('errCore.kasa_emlak_row_locked'))
  }
}
