import type {
  CashListFilters,
  CashListPage,
  CashListPart,
  CashListRow,
  CashTransaction,
  CashTransactionWithCari,
} from '../../../shared/api/kasa'
import { getDatabase, statement } from '../../database/db'
import { readInTurns, readLongList } from '../../database/longList'
import { t } from '../../i18n'
import { likeParam } from '../likeEscape'
import { endOf } from './period'

export const TRANSACTION_TYPES: readonly string[] = ['income', 'expense']

const REF_COLUMN = {
  hotel: 'hotel_reservation_id',
  vehicle: 'vehicle_rental_id',
  visa: 'visa_application_id',
  insurance: 'insurance_id',
} as const

const IS_CHECK_SOURCED = 'EXISTS (SELECT 1 FROM checks WHERE checks.cash_transaction_id = cash.id)'
const CASH_WITH_CARI = `
  SELECT cash.*, cari.name AS cari_account_name
  FROM cash_transactions cash LEFT JOIN cari_accounts cari ON cari.id = cash.related_cari_account_id`
const NEWEST_FIRST = 'ORDER BY cash.transaction_date DESC, cash.id DESC'
const OLDEST_FIRST = 'ORDER BY cash.transaction_date, cash.id'
const EVERYTHING: CashListPart = { offset: 0, limit: -1, isOldestFirst: false }

/** Every matching row, newest first. */
export function listCashTransactions(filters: CashListFilters = {}): CashListRow[] {
  return readRows(filters, EVERYTHING)
}

export function listCashPage(filters: CashListFilters, part: CashListPart): CashListPage {
  const rows = readRows(filters, part)
  // A first page with room left holds everything, so that a search needn't read the book twice.
  const isAll = part.offset === 0 && rows.length < part.limit
  return { rows, total: isAll ? rows.length : countRows(filters) }
}

/** Every matching row for an export, newest first, while the core goes on answering. */
export function convertCashTransactions<Result>(
  filters: CashListFilters,
  convert: (row: CashListRow) => Result,
): Promise<Result[]> {
  const { sql, values } = listQuery(filters, EVERYTHING)
  return readInTurns<CashListRow, Result>(sql, values, row => convert(withPaymentType(row)))
}

function readRows(filters: CashListFilters, part: CashListPart): CashListRow[] {
  const { sql, values } = listQuery(filters, part)
  return readLongList<CashListRow>(sql, values).map(withPaymentType)
}

function listQuery(filters: CashListFilters, { offset, limit, isOldestFirst }: CashListPart) {
  const { condition, values } = conditionFor(filters)
  const sql = `
    SELECT cash.*, cari.name AS cari_account_name, tour.name AS tour_name,
      property.title AS property_title, ${IS_CHECK_SOURCED} AS check_sourced
    FROM cash_transactions cash
    LEFT JOIN cari_accounts cari ON cari.id = cash.related_cari_account_id
    LEFT JOIN tours tour ON tour.id = cash.tour_id
    LEFT JOIN real_estate_properties property ON property.id = cash.property_id
    WHERE ${condition} ${isOldestFirst ? OLDEST_FIRST : NEWEST_FIRST} LIMIT @limit OFFSET @offset`
  return { sql, values: { ...values, limit, offset } }
}

/** Rows of cheques that are older than the column carry no payment type. */
function withPaymentType(row: CashListRow): CashListRow {
  if (row.check_sourced) row.payment_type ??= 'cek'
  return row
}

function countRows(filters: CashListFilters): number {
  const { condition, values } = conditionFor(filters)
  const count = getDatabase().prepare<object, { total: number }>(
    `SELECT COUNT(*) AS total FROM cash_transactions cash WHERE ${condition}`,
  )
  return count.get(values)!.total
}

export function getCashTransactionById(id: number): CashTransaction | null {
  return statement<CashTransaction>('SELECT * FROM cash_transactions WHERE id = ? AND is_deleted = 0').get(id) ?? null
}

export function listRecentCashTransactions(limit = 5): CashTransactionWithCari[] {
  return statement<CashTransactionWithCari>(`
    ${CASH_WITH_CARI} WHERE cash.is_deleted = 0 AND cash.is_cancelled = 0 ${NEWEST_FIRST} LIMIT ?`).all(limit)
}

/** A travel record's rows, cancelled ones included. */
export function listCashTransactionsByRef(type: keyof typeof REF_COLUMN, id: number): CashTransactionWithCari[] {
  if (!Object.hasOwn(REF_COLUMN, type)) throw new Error(t('errCore.kasa_ref_type_invalid'))
  return statement<CashTransactionWithCari>(`
    ${CASH_WITH_CARI} WHERE cash.is_deleted = 0 AND cash.${REF_COLUMN[type]} = ? ${NEWEST_FIRST}`).all(Number(id))
}

function conditionFor(filters: CashListFilters): { condition: string; values: Record<string, unknown> } {
  const conditions = ['cash.is_deleted = 0']
  const values: Record<string, unknown> = {}
  const where = (name: string, value: unknown, condition: string) => {
    if (value === undefined || value === null || value === '') return
    conditions.push(condition)
    values[name] = value
  }
  const contains = (column: string, name: string) => String.raw`tr_lower(${column}) LIKE @${name} ESCAPE '\'`

  if (filters.show_cancelled !== true) conditions.push('cash.is_cancelled = 0')
  if (filters.transaction_type && !TRANSACTION_TYPES.includes(filters.transaction_type)) {
    throw new Error(t('errCore.kasa_type_invalid'))
  }
  where('type', filters.transaction_type, 'cash.transaction_type = @type')
  where('category', filters.category, 'cash.category = @category')
  const isPayment = 'cash.payment_type = @payment'
  where(
    'payment',
    filters.payment_type,
    filters.payment_type === 'cek' ? `(${isPayment} OR ${IS_CHECK_SOURCED})` : isPayment,
  )
  where('from', filters.date_from?.slice(0, 10), 'cash.transaction_date >= @from')
  where('to', filters.date_to && endOf(filters.date_to.slice(0, 10)), 'cash.transaction_date < @to')
  if (filters.cari_account_id === 'none') conditions.push('cash.related_cari_account_id IS NULL')
  else where('cari', filters.cari_account_id, 'cash.related_cari_account_id = @cari')
  where('tour', filters.tour_id, 'cash.tour_id = @tour')
  where('property', filters.property_id, 'cash.property_id = @property')
  where('account', filters.cash_account_id, 'cash.cash_account_id = @account')
  where('provider', filters.provider, 'cash.provider = @provider')
  where('ticket', filters.ticket_no && likeParam(filters.ticket_no), contains('cash.ticket_no', 'ticket'))
  where(
    'passenger',
    filters.passenger_name && likeParam(filters.passenger_name),
    contains('cash.passenger_name', 'passenger'),
  )
  where(
    'search',
    filters.search && likeParam(filters.search),
    `(${contains('cash.description', 'search')}
      OR cash.related_cari_account_id IN (SELECT id FROM cari_accounts WHERE ${contains('name', 'search')}))`,
  )
  return { condition: conditions.join(' AND '), values }
}
