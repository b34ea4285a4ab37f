import type { CashEntryInput, CashTransaction } from '../../../shared/api/kasa'
import { isPositiveAmount } from '../../../shared/api/rules'
import { hasRow } from '../../database/rows'
import { t } from '../../i18n'
import { idOrNull } from '../../utils/fields'
import { getCariAccountById } from '../cari/cariService'
import { assertServiceIncomeAllowed } from '../turizm/money/cashBookHooks'
import { assertNotEmlakCategory } from './guards'
import { TRANSACTION_TYPES } from './lists'

/** What the data of an entry must fulfil before anything is written. */

export const KASA_CEK_VALUE = 'cek'

export function assertNewEntryAllowed(data: CashEntryInput): void {
  assertNotEmlakCategory(data.category)
  assertServiceIncomeAllowed(data)
}

export function assertEntryComplete(data: CashEntryInput): void {
  if (!TRANSACTION_TYPES.includes(data.transaction_type)) throw new Error(t('errCore.kasa_type_invalid'))
  if (!isPositiveAmount(Number(data.amount_kurus))) throw new Error(t('errCore.kasa_amount_number'))
  if (!data.transaction_date) throw new Error(t('errCore.kasa_date_required'))
}

export function assertAccrualAllowed(data: CashEntryInput, cariAccountId: number): void {
  if (data.transaction_type !== 'expense') throw new Error(t('errCore.kasa_accrual_expense_only'))
  if (getCariAccountById(cariAccountId)?.account_type !== 'agency') {
    throw new Error(t('errCore.kasa_accrual_agency_only'))
  }
  if (data.payment_type === KASA_CEK_VALUE) throw new Error(t('errCore.kasa_cek_ref_unsupported'))
}

export function assertPropertyUsable(propertyId: unknown, paymentType: string | null | undefined): void {
  if (!propertyId) return
  if (paymentType === KASA_CEK_VALUE) throw new Error(t('errCore.kasa_cek_ref_unsupported'))
  const exists = hasRow('real_estate_properties WHERE id = ? AND is_deleted = 0', propertyId)
  if (!exists) throw new Error(t('errCore.kasa_property_not_found'))
}

export function requireCariAccountId(id: number | null | undefined): number {
  const account = id ? getCariAccountById(Number(id)) : null
  if (!account) throw new Error(t('errCore.kasa_cari_not_found'))
  return account.id
}

/** Property and rent month stay as they are unless the edit names them. */
export function editedProperty(
  row: CashTransaction,
  data: CashEntryInput,
): Pick<CashTransaction, 'property_id' | 'rent_period'> {
  const propertyId = 'property_id' in data ? idOrNull(data.property_id) : row.property_id
  if (propertyId !== row.property_id) assertPropertyUsable(propertyId, data.payment_type)
  else if (propertyId && data.payment_type === KASA_CEK_VALUE) throw new Error(t('errCore.kasa_cek_ref_unsupported'))
  const rentPeriod = 'rent_period' in data ? data.rent_period || null : row.rent_period
  return { property_id: propertyId, rent_period: propertyId ? rentPeriod : null }
}
