import { type DateRange, type Done, type DoneMany, type LedgerRow, request } from './contract'
import type { ExportResult, ImportCommitResult, ImportFileChoice, ImportPreview } from './files'
import { isNonEmptyIntArray, isNonEmptyString, isPlainObject, isPositiveInt, unchecked } from './rules'

export type AccountType = 'customer' | 'supplier' | 'both' | 'agency'
/** `debt`: the account owes the business; `credit`: the business owes the account. */
export type BalanceType = 'none' | 'debt' | 'credit'
export type CariTransactionType = 'debt' | 'credit' | 'collection' | 'payment' | 'opening' | 'adjustment'
/** What accounts owe the business (`receivable`) is settled apart from what the business owes them (`payable`). */
export type SettlementSide = 'receivable' | 'payable'

export interface CariAccount {
  id: number
  account_type: AccountType
  name: string
  phone: string | null
  email: string | null
  tax_number: string | null
  tax_office: string | null
  address: string | null
  notes: string | null
  opening_balance_kurus: number
  opening_balance_type: BalanceType
  is_active: 0 | 1
  is_deleted: 0 | 1
  deleted_at: string | null
  created_at: string
  updated_at: string
}

/** `netKurus` is above 0 when the account owes the business; `amountKurus` is the same amount without its sign. */
export interface CariBalance {
  netKurus: number
  amountKurus: number
  type: BalanceType
}

export type CariAccountWithBalance = CariAccount & { balance: CariBalance }

/** What a picker needs of an account. */
export type CariName = Pick<CariAccount, 'id' | 'name' | 'account_type' | 'is_active'>

export interface CariSummary {
  account: CariAccount
  balance: CariBalance
}

export interface CariAccountFilters extends DateRange {
  search?: string | null
  account_type?: AccountType | '' | null
  is_active?: boolean | null
}

export interface CariAccountInput {
  name: string
  account_type?: AccountType | null
  phone?: string | null
  email?: string | null
  tax_number?: string | null
  tax_office?: string | null
  address?: string | null
  notes?: string | null
  opening_balance_kurus?: number | null
  opening_balance_type?: BalanceType | null
  is_active?: boolean
}

export interface CariTransaction extends LedgerRow {
  id: number
  cari_account_id: number
  transaction_type: CariTransactionType
  amount_kurus: number
  /** How much of an open item is closed already; always 0 on collections and payments. */
  settled_amount_kurus: number
  description: string | null
  transaction_date: string
  due_date: string | null
  related_cash_transaction_id: number | null
}

export interface CariTransactionFilters extends DateRange {
  status?: 'active' | 'cancelled' | 'all' | '' | null
}

/** One open item that a user chose for a new collection or payment, and the most it may take from it. */
export interface SettlementAllocation {
  transaction_id: number
  amount_kurus?: number | null
}

export interface CariTransactionInput {
  cari_account_id: number
  transaction_type: CariTransactionType
  amount_kurus: number
  description?: string | null
  transaction_date?: string | null
  due_date?: string | null
  allocations?: SettlementAllocation[] | null
}

export interface OpenCariItem {
  id: number
  transaction_type: CariTransactionType
  transaction_date: string
  due_date: string | null
  description: string | null
  amount_kurus: number
  settled_amount_kurus: number
  remaining_kurus: number
}

export interface BalanceReportRow {
  id: number
  name: string
  account_type: AccountType
  phone: string | null
  debtToUsKurus: number
  debtByUsKurus: number
  netKurus: number
  status: string
}

/** An open receivable with a due date. */
export interface DueItem {
  id: number | string
  due_date: string
  /** What is still open. */
  amount_kurus: number
  remaining_kurus: number
  original_amount_kurus: number
  settled_amount_kurus: number
  description: string | null
  cari_id: number | null
  cari_name: string
  account_type: AccountType
  /** Below 0 when the due date has passed. */
  daysLeft: number
  /** Only on an unpaid rent month that stands on no account yet. */
  source?: 'emlak_kira'
  property_id?: number
}

export type DueSection = 'overdue' | 'upcoming' | 'future'

export interface DueTrackingReport extends Record<DueSection, DueItem[]> {
  today: string
  /** Of the whole sections, also where only their beginnings were asked for. */
  counts: Record<DueSection, number>
  totalOverdueKurus: number
  totalUpcomingKurus: number
  totalFutureKurus: number
}

export const cari = {
  list: request<(filters: CariAccountFilters) => CariAccountWithBalance[]>('cari:list', isPlainObject),
  listNames: request<() => CariName[]>('cari:listNames'),
  get: request<(id: number) => CariAccount | null>('cari:get', isPositiveInt),
  create: request<(data: CariAccountInput) => CariAccount>('cari:create', isPlainObject),
  update: request<(id: number, data: Partial<CariAccountInput>) => CariAccount>(
    'cari:update',
    isPositiveInt,
    isPlainObject,
  ),
  delete: request<(id: number) => Done>('cari:delete', isPositiveInt),
  bulkDelete: request<(ids: number[]) => DoneMany>('cari:bulkDelete', isNonEmptyIntArray),
  listTransactions: request<(cariAccountId: number, filters?: CariTransactionFilters | null) => CariTransaction[]>(
    'cari:listTransactions',
    isPositiveInt,
    unchecked,
  ),
  createTransaction: request<(data: CariTransactionInput) => CariTransaction>('cari:createTransaction', isPlainObject),
  cancelTransaction: request<(id: number) => Done>('cari:cancelTransaction', isPositiveInt),
  listOpenItems: request<(cariAccountId: number, side: SettlementSide) => OpenCariItem[]>(
    'cari:listOpenItems',
    isPositiveInt,
    isNonEmptyString,
  ),
  balance: request<(cariAccountId: number) => CariBalance>('cari:balance', isPositiveInt),
  summary: request<(cariAccountId: number) => CariSummary>('cari:summary', isPositiveInt),
  exportList: request<(filters: CariAccountFilters) => ExportResult>('cari:exportList', isPlainObject),
  exportTransactions: request<(cariAccountId: number, range: DateRange) => ExportResult>(
    'cari:exportTransactions',
    isPositiveInt,
    isPlainObject,
  ),
  exportStatement: request<(cariAccountId: number, range: DateRange) => ExportResult>(
    'cari:exportStatement',
    isPositiveInt,
    isPlainObject,
  ),
  downloadTemplate: request<() => ExportResult>('cari:downloadTemplate'),
  selectImportFile: request<() => ImportFileChoice>('cari:selectImportFile'),
  previewImport: request<(token: string) => ImportPreview>('cari:previewImport', isNonEmptyString),
  commitImport: request<(token: string) => ImportCommitResult>('cari:commitImport', isNonEmptyString),
}
