import type { CashEntryInput, CashTransaction } from '../../../shared/api/kasa'
import { idOrNull } from '../../utils/fields'

type Aspect = 'amount' | 'type' | 'category' | 'cari' | 'tour' | 'date'

/** What another record relies on in a cash row; an edit may touch only what that record doesn't need. */
const IS_KEPT: Record<Aspect, (row: CashTransaction, data: CashEntryInput) => boolean> = {
  amount: (row, data) => Number(data.amount_kurus) === row.amount_kurus,
  type: (row, data) => data.transaction_type === row.transaction_type,
  category: (row, data) => (data.category || null) === (row.category || null),
  cari: (row, data) => idOrNull(data.cari_account_id) === row.related_cari_account_id,
  tour: (row, data) => idOrNull(data.tour_id) === row.tour_id,
  date: (row, data) => String(data.transaction_date).slice(0, 10) === row.transaction_date.slice(0, 10),
}

export function keeps(row: CashTransaction, data: CashEntryInput, ...aspects: Aspect[]): boolean {
  return aspects.every(aspect => IS_KEPT[aspect](row, data))
}
