import type { CashListFilters, CashPaymentType, CashTransactionType } from '../../shared/api/kasa'
import { type FilterState, useFilters } from '../kit/useFilters'
import { dateBounds } from '../utils/dateRangePresets'

export interface KasaFilters {
  search: string
  transactionType: CashTransactionType | ''
  category: string
  paymentType: CashPaymentType | ''
  /** An account's id, or `none` for the entries without one. */
  cariAccountId: string
  propertyId: string
  from: string
  to: string
  showsCancelled: boolean
}

const START_FILTERS: KasaFilters = {
  search: '',
  transactionType: '',
  category: '',
  paymentType: '',
  cariAccountId: '',
  propertyId: '',
  from: '',
  to: '',
  showsCancelled: false,
}

export function useKasaFilters(): FilterState<KasaFilters> {
  return useFilters(START_FILTERS)
}

/** What the core is asked for; it holds only the filters that are set. */
export function buildFilters(filters: KasaFilters): CashListFilters {
  const { search, transactionType, category, paymentType, cariAccountId, propertyId, from, to, showsCancelled } =
    filters
  return {
    ...(search.trim() && { search: search.trim() }),
    ...(transactionType && { transaction_type: transactionType }),
    ...(category && { category }),
    ...(paymentType && { payment_type: paymentType }),
    ...(cariAccountId && { cari_account_id: cariAccountId === 'none' ? 'none' : Number(cariAccountId) }),
    ...(propertyId && { property_id: Number(propertyId) }),
    ...dateBounds(from, to),
    ...(showsCancelled && { show_cancelled: true }),
  }
}
