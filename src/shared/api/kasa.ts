import type { Check } from './cek'
import {
  type DateRange,
  type Done,
  type DoneMany,
  type LedgerRow,
  type ListPage,
  type ListPart,
  request,
} from './contract'
import type { ExportResult, ImportCommitResult, ImportFileChoice, ImportPreview } from './files'
import {
  isBoolean,
  isNonEmptyIntArray,
  isNonEmptyString,
  isOptionalDateString,
  isOptionalPlainObject,
  isOptionalPositiveInt,
  isPlainObject,
  isPositiveAmount,
  isPositiveInt,
  unchecked,
} from './rules'

export type CashTransactionType = 'income' | 'expense'
export type CashAccountType = 'kasa' | 'banka' | 'pos'
/** How cash-book money moved. A new entry paid by `cek` becomes a pending cheque instead of a cash row. */
export type CashPaymentType = 'cash' | 'card' | 'transfer' | 'cek' | 'other'

export interface CashAccount {
  id: number
  name: string
  account_type: CashAccountType
  is_default: 0 | 1
  is_active: 0 | 1
  is_deleted: 0 | 1
  opening_balance_kurus: number
  created_at: string
  updated_at: string
}

export interface CashAccountInput {
  name?: string | null
  account_type?: CashAccountType | null
  opening_balance_kurus?: number | null
}

/** A row of the cash book as it is stored. */
export interface CashTransaction extends LedgerRow {
  id: number
  transaction_type: CashTransactionType
  amount_kurus: number
  description: string | null
  category: string | null
  transaction_date: string
  payment_type: CashPaymentType | null
  cash_account_id: number | null
  tour_id: number | null
  provider: string | null
  ticket_no: string | null
  passenger_name: string | null
  card_holder: string | null
  card_no: string | null
  bank_name: string | null
  iban: string | null
  hotel_reservation_id: number | null
  vehicle_rental_id: number | null
  visa_application_id: number | null
  insurance_id: number | null
  property_id: number | null
  rent_period: string | null
  related_cari_account_id: number | null
  related_cari_transaction_id: number | null
  travel_participant_id: number | null
}

export interface CashTransactionWithCari extends CashTransaction {
  cari_account_name: string | null
}

export interface CashListRow extends CashTransactionWithCari {
  tour_name: string | null
  property_title: string | null
  /** 1 when the row is the money of a cleared cheque. */
  check_sourced: 0 | 1
}

export interface CashEntryInput {
  transaction_type: CashTransactionType
  amount_kurus: number
  transaction_date: string
  description?: string | null
  category?: string | null
  payment_type?: CashPaymentType | null
  cash_account_id?: number | null
  /** The account that gets the collection or payment written with the entry. */
  cari_account_id?: number | null
  /** Names an account on a plain entry without writing a movement for it. */
  related_cari_account_id?: number | null
  /** Linked expenses of an agency: first owe the agency the amount, then pay it. */
  accrue_payable?: boolean
  tour_id?: number | null
  hotel_reservation_id?: number | null
  vehicle_rental_id?: number | null
  visa_application_id?: number | null
  insurance_id?: number | null
  property_id?: number | null
  rent_period?: string | null
  provider?: string | null
  ticket_no?: string | null
  passenger_name?: string | null
  card_holder?: string | null
  card_no?: string | null
  bank_name?: string | null
  iban?: string | null
  check_no?: string | null
  check_bank?: string | null
  check_drawer?: string | null
  check_due_date?: string | null
}

/** A cheque entered with an account: the account's collection or payment is written at once. */
export type LinkedCheck = Check & { related_cari_transaction_id: number }

export interface CashListFilters extends DateRange {
  search?: string | null
  transaction_type?: CashTransactionType | '' | null
  category?: string | null
  payment_type?: CashPaymentType | '' | null
  /** `none`: the rows without an account. */
  cari_account_id?: number | 'none' | '' | null
  tour_id?: number | '' | null
  property_id?: number | '' | null
  cash_account_id?: number | '' | null
  provider?: string | null
  ticket_no?: string | null
  passenger_name?: string | null
  show_cancelled?: boolean
}

export interface CashTotals {
  incomeKurus: number
  expenseKurus: number
}

export interface NetCashTotals extends CashTotals {
  netKurus: number
}

/** The cash rows linked to one record, newest first, and the totals of the live ones. */
export interface EntitySummary extends CashTotals {
  transactions: CashTransactionWithCari[]
}

export type CashPeriodSummary<Period extends object> = Period & NetCashTotals
export type DailyCashSummary = CashPeriodSummary<{ date: string }>
export type MonthlyCashSummary = CashPeriodSummary<{ year: number; month: number }>

export interface CashBalanceSummary extends CashTotals {
  balanceKurus: number
  openingKurus: number
}

export interface CashImportPreview extends ImportPreview {
  /** Rows that repeat an earlier row of the same file; they are imported only when the user says so. */
  fileDuplicateCount: number
  /** The sheet row numbers of the first few of them. */
  fileDuplicateRows: number[]
}

export interface CashImportOptions {
  includeFileRepeated?: boolean
}

export interface CashImportCommitResult extends ImportCommitResult {
  skippedFileRepeated: number
}

export interface RecurringTemplate {
  id: number
  name: string
  transaction_type: CashTransactionType
  amount_kurus: number
  category: string | null
  payment_type: RecurringPaymentType | null
  description: string | null
  cash_account_id: number | null
  cari_account_id: number | null
  day_of_month: number
  is_active: 0 | 1
  /** YYYY-MM of the newest month posted. */
  last_generated_month: string | null
  is_deleted: 0 | 1
  deleted_at: string | null
  created_at: string
  updated_at: string
  cari_account_name: string | null
  cash_account_name: string | null
}

export type RecurringPaymentType = Exclude<CashPaymentType, 'cek'>

export interface RecurringTemplateInput {
  name: string
  transaction_type: CashTransactionType
  amount_kurus: number
  day_of_month: number
  category?: string | null
  payment_type?: RecurringPaymentType | '' | null
  description?: string | null
  cash_account_id?: number | '' | null
  cari_account_id?: number | '' | null
  is_active?: boolean | 0 | 1
}

export interface RecurringTemplateFilters {
  is_active?: boolean | 0 | 1 | null
  transaction_type?: CashTransactionType | '' | null
}

export interface DueMonth {
  /** YYYY-MM */
  month: string
  date: string
}

/** The most months that one template posts at once, the current one counted. */
export const MAX_CATCHUP_MONTHS = 3

export interface PendingTemplate extends RecurringTemplate {
  due_months: DueMonth[]
  /** Older months were left out, because only the newest few are ever caught up. */
  truncated: boolean
}

export interface RecurringGenerateResult {
  success: true
  created: number
  skipped: number
  items: { template_id: number; month: string; cash_transaction_id: number }[]
  errors: { template_id: number; message: string }[]
}

export interface CashReportRow extends CashTransactionWithCari {
  property_title: string | null
}

export interface DailyCashReport extends DailyCashSummary {
  transactions: CashReportRow[]
}

export type CashRangeReport = CashPeriodSummary<{ date_from: string; date_to: string }> & {
  transactions: CashReportRow[]
}

export interface MonthlyCashReport extends MonthlyCashSummary {
  /** The days that have entries, in order. */
  days: DailyCashSummary[]
}

export interface CashRangeFilters extends DateRange {
  cash_account_id?: number | null
}

export const cashAccounts = {
  list: request<() => CashAccount[]>('kasa:accounts:list'),
  listAll: request<() => CashAccount[]>('kasa:accounts:listAll'),
  get: request<(id: number) => CashAccount | null>('kasa:accounts:get', isPositiveInt),
  create: request<(data: CashAccountInput) => CashAccount>('kasa:accounts:create', isPlainObject),
  update: request<(id: number, data: CashAccountInput) => CashAccount>(
    'kasa:accounts:update',
    isPositiveInt,
    isPlainObject,
  ),
  deactivate: request<(id: number) => Done>('kasa:accounts:deactivate', isPositiveInt),
  activate: request<(id: number) => Done>('kasa:accounts:activate', isPositiveInt),
  setDefault: request<(id: number) => Done>('kasa:accounts:setDefault', isPositiveInt),
  getDefaultId: request<() => number | null>('kasa:accounts:getDefaultId'),
}

export const recurringTemplates = {
  list: request<(filters: RecurringTemplateFilters) => RecurringTemplate[]>('kasa:recurring:list', isPlainObject),
  get: request<(id: number) => RecurringTemplate | null>('kasa:recurring:get', isPositiveInt),
  create: request<(data: RecurringTemplateInput) => RecurringTemplate>('kasa:recurring:create', {
    fields: {
      name: isNonEmptyString,
      transaction_type: isNonEmptyString,
      amount_kurus: isPositiveAmount,
      day_of_month: isPositiveInt,
    },
  }),
  update: request<(id: number, data: Partial<RecurringTemplateInput>) => RecurringTemplate>(
    'kasa:recurring:update',
    isPositiveInt,
    isPlainObject,
  ),
  delete: request<(id: number) => Done>('kasa:recurring:delete', isPositiveInt),
  setActive: request<(id: number, active: boolean) => RecurringTemplate>(
    'kasa:recurring:setActive',
    isPositiveInt,
    isBoolean,
  ),
  pending: request<() => PendingTemplate[]>('kasa:recurring:pending'),
  /** `today` is the day on which the months were shown: what is confirmed after midnight posts no other ones. */
  generate: request<(ids: number[], today?: string) => RecurringGenerateResult>(
    'kasa:recurring:generate',
    isNonEmptyIntArray,
    isOptionalDateString,
  ),
}

export const cashBook = {
  list: request<(filters: CashListFilters, part: ListPart) => ListPage<CashListRow>>(
    'kasa:list',
    isPlainObject,
    isPlainObject,
  ),
  get: request<(id: number) => CashTransaction | null>('kasa:get', isPositiveInt),
  create: request<(data: CashEntryInput) => CashTransaction | Check>('kasa:create', {
    fields: { amount_kurus: isPositiveAmount, transaction_type: isNonEmptyString },
  }),
  createLinked: request<(data: CashEntryInput) => CashTransaction | LinkedCheck>('kasa:createLinked', {
    fields: { amount_kurus: isPositiveAmount },
  }),
  update: request<(id: number, data: CashEntryInput) => CashTransaction>('kasa:update', isPositiveInt, {
    fields: { amount_kurus: isPositiveAmount },
  }),
  cancel: request<(id: number) => Done>('kasa:cancel', isPositiveInt),
  bulkCancel: request<(ids: number[]) => DoneMany>('kasa:bulkCancel', isNonEmptyIntArray),
  dailySummary: request<(date: string, accountId?: number | null) => DailyCashSummary>(
    'kasa:dailySummary',
    isNonEmptyString,
    isOptionalPositiveInt,
  ),
  monthlySummary: request<(year: number, month: number, accountId?: number | null) => MonthlyCashSummary>(
    'kasa:monthlySummary',
    isPositiveInt,
    isPositiveInt,
    isOptionalPositiveInt,
  ),
  balance: request<(accountId?: number | null) => CashBalanceSummary>('kasa:balance', unchecked),
  recent: request<(limit: number) => CashTransactionWithCari[]>('kasa:recent', isPositiveInt),
  exportExcel: request<(filters: CashListFilters) => ExportResult>('kasa:exportExcel', isPlainObject),
  downloadTemplate: request<() => ExportResult>('kasa:downloadTemplate'),
  selectImportFile: request<() => ImportFileChoice>('kasa:selectImportFile'),
  previewImport: request<(token: string) => CashImportPreview>('kasa:previewImport', isNonEmptyString),
  commitImport: request<(token: string, options?: CashImportOptions | null) => CashImportCommitResult>(
    'kasa:commitImport',
    isNonEmptyString,
    isOptionalPlainObject,
  ),
}

export const kasa = { ...cashBook, accounts: cashAccounts, recurring: recurringTemplates }
