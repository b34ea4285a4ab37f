import { type Done, request } from './contract'
import { isCheckType, isNonEmptyString, isPlainObject, isPositiveAmount, isPositiveInt } from './rules'

/** `received`: money will come in; `issued`: money will go out. */
export type CheckType = 'received' | 'issued'
export type CheckStatus = 'pending' | 'cleared' | 'cancelled' | 'bounced'
/** The road a cheque came by: the cheques screen, a cash income or expense, a sale or a purchase. */
export type CheckSource = 'manual' | 'income' | 'expense' | 'sale' | 'purchase'

export interface Check {
  id: number
  check_type: CheckType
  amount_kurus: number
  check_no: string | null
  bank_name: string | null
  drawer: string | null
  issue_date: string
  due_date: string
  status: CheckStatus
  /** Null only on cheques that are older than the column. */
  source_type: CheckSource | null
  cari_account_id: number | null
  related_sale_id: number | null
  related_purchase_id: number | null
  /** The cash row written when the cheque was cleared. */
  cash_transaction_id: number | null
  /** The collection or payment that stands for the cheque on its account. */
  cari_transaction_id: number | null
  /** The debt written when a received cheque bounced. */
  bounce_cari_transaction_id: number | null
  cash_account_id: number | null
  category: string | null
  notes: string | null
  cleared_at: string | null
  is_deleted: 0 | 1
  created_at: string
  updated_at: string
  cari_account_name: string | null
}

export interface CheckFilters {
  check_type?: CheckType | '' | null
  status?: CheckStatus | '' | null
  /** Bounds of the due date. */
  date_from?: string | null
  date_to?: string | null
}

/** What the cheques screen may edit. A field left out is cleared. */
export interface CheckFields {
  check_type: CheckType
  amount_kurus: number
  check_no?: string | null
  bank_name?: string | null
  drawer?: string | null
  issue_date: string
  due_date: string
  cari_account_id?: number | null
  notes?: string | null
}

export const cek = {
  list: request<(filters: CheckFilters) => Check[]>('cek:list', isPlainObject),
  get: request<(id: number) => Check | null>('cek:get', isPositiveInt),
  create: request<(data: CheckFields) => Check>('cek:create', {
    fields: {
      check_type: isCheckType,
      amount_kurus: isPositiveAmount,
      issue_date: isNonEmptyString,
      due_date: isNonEmptyString,
    },
  }),
  update: request<(id: number, data: CheckFields) => Check>('cek:update', isPositiveInt, isPlainObject),
  updateStatus: request<(id: number, status: CheckStatus) => Check>(
    'cek:updateStatus',
    isPositiveInt,
    isNonEmptyString,
  ),
  delete: request<(id: number) => Done>('cek:delete', isPositiveInt),
  listUpcoming: request<(days: number) => Check[]>('cek:listUpcoming', isPositiveInt),
}
