import type {
  CashListFilters,
  CashListPage,
  CashListPart,
  CashListRow,
  CashTransaction,
  CashTransactionWithCari,
} from '../../../shared/api/kasa'
import { getDatabase, statement } from '../../database/db'
import { contains, likeParam } from '../../database/likeEscape'
import { filterList, readInTurns, readList } from '../../database/lists'
import { t } from '../../i18n'
import { endOf } from '../../utils/dateUtils'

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

function readRows(filters: CashListFilters, part: CashListPart): CashListRow[] {
  const { sql, values } = listQuery(filters, part)
  return readList<CashListRow>(sql, values).map(withPaymentType)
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
  const sql = `SELECT COUNT(*) AS total FROM cash_transactions cash WHERE ${condition}`
  return getDatabase().prepare<object, { total: number }>(sql).get(values)!.total
}

/** The rows' own condition and the filters, and their values. */
function conditionFor(filters: CashListFilters): { condition: string; values: Record<string, unknown> } {
  const { transaction_type, payment_type, date_from, date_to, cari_account_id, search, ticket_no, passenger_name } =
    filters
  if (transaction_type && !TRANSACTION_TYPES.includes(transaction_type)) throw new Error(t('errCore.kasa_type_invalid'))
  const isPayment = 'cash.payment_type = @payment'
  const { conditions, values } = filterList({
    type: [transaction_type, 'cash.transaction_type = @type'],
    category: [filters.category, 'cash.category = @category'],
    payment: [payment_type, payment_type === 'cek' ? `(${isPayment} OR ${IS_CHECK_SOURCED})` : isPayment],
    from: [date_from?.slice(0, 10), 'cash.transaction_date >= @from'],
    to: [date_to && endOf(date_to.slice(0, 10)), 'cash.transaction_date < @to'],
    cari: [cari_account_id, `cash.related_cari_account_id ${cari_account_id === 'none' ? 'IS NULL' : '= @cari'}`],
    tour: [filters.tour_id, 'cash.tour_id = @tour'],
    property: [filters.property_id, 'cash.property_id = @property'],
    account: [filters.cash_account_id, 'cash.cash_account_id = @account'],
    provider: [filters.provider, 'cash.provider = @provider'],
    ticket: [ticket_no && likeParam(ticket_no), contains('cash.ticket_no', 'ticket')],
    passenger: [passenger_name && likeParam(passenger_name), contains('cash.passenger_name', 'passenger')],
    search: [
      search && likeParam(search),
      `(${contains('cash.description', 'search')}
        OR cash.related_cari_account_id IN (SELECT id FROM cari_accounts WHERE ${contains('name', 'search')}))`,
    ],
  })
  const isShown = filters.show_cancelled === true ? '' : ' AND cash.is_cancelled = 0'
  return { condition: `cash.is_deleted = 0${isShown}${conditions}`, values }
}
