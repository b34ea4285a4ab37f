import type { ListPage, ListPart } from '../../../shared/api/contract'
import type { CashListFilters, CashListRow, CashTransaction, CashTransactionWithCari } from '../../../shared/api/kasa'
import { statement } from '../../database/db'
import { contains, likeParam } from '../../database/likeEscape'
import { countRows, dayRange, filterList, pageOf, readList, WHOLE_LIST } from '../../database/lists'
import { t } from '../../i18n'
import { tourCashMatchSql } from '../turizm/money/tourCash'

export const TRANSACTION_TYPES: readonly string[] = ['income', 'expense']

/** Which rows belong to the record `@id`, by the column that links them. */
const LINKS = {
  hotel_reservation_id: 'cash.hotel_reservation_id = @id',
  vehicle_rental_id: 'cash.vehicle_rental_id = @id',
  visa_application_id: 'cash.visa_application_id = @id',
  insurance_id: 'cash.insurance_id = @id',
  property_id: 'cash.property_id = @id',
  tour_id: tourCashMatchSql('@id'),
}
export type CashLink = keyof typeof LINKS

const IS_CHECK_SOURCED = 'EXISTS (SELECT 1 FROM checks WHERE checks.cash_transaction_id = cash.id)'
const CHECK_ROWS = 'SELECT cash_transaction_id FROM checks WHERE cash_transaction_id IS NOT NULL'
const CASH_WITH_CARI = `
  SELECT cash.*, cari.name AS cari_account_name
  FROM cash_transactions cash LEFT JOIN cari_accounts cari ON cari.id = cash.related_cari_account_id`
const NEWEST_FIRST = 'ORDER BY cash.transaction_date DESC, cash.id DESC'
const OLDEST_FIRST = 'ORDER BY cash.transaction_date, cash.id'

/** Every matching row, newest first. */
export function listCashTransactions(filters: CashListFilters = {}): CashListRow[] {
  return readRows(filters, WHOLE_LIST)
}

export function listCashPage(filters: CashListFilters, part: ListPart): ListPage<CashListRow> {
  const { condition, values } = conditionFor(filters)
  return pageOf(readRows(filters, part), part, () => countRows(`cash_transactions cash WHERE ${condition}`, values))
}

export function getCashTransactionById(id: number): CashTransaction | null {
  return statement<CashTransaction>('SELECT * FROM cash_transactions WHERE id = ? AND is_deleted = 0').get(id) ?? null
}

export function listRecentCashTransactions(limit = 5): CashTransactionWithCari[] {
  return statement<CashTransactionWithCari>(`
    ${CASH_WITH_CARI} WHERE cash.is_deleted = 0 AND cash.is_cancelled = 0 ${NEWEST_FIRST} LIMIT ?`).all(limit)
}

/** A record's rows, cancelled ones included. */
export function listCashTransactionsByRef(link: CashLink, id: number): CashTransactionWithCari[] {
  if (!Object.hasOwn(LINKS, link)) throw new Error(t('errCore.kasa_ref_type_invalid'))
  return statement<CashTransactionWithCari>(`
    ${CASH_WITH_CARI} WHERE cash.is_deleted = 0 AND ${LINKS[link]} ${NEWEST_FIRST}`).all({ id })
}

function readRows(filters: CashListFilters, { offset, limit, isOldestFirst }: ListPart): CashListRow[] {
  const { condition, values } = conditionFor(filters)
  // Joins would also be made for all the rows before the page.
  const sql = `
    SELECT cash.*, (SELECT name FROM cari_accounts WHERE id = cash.related_cari_account_id) AS cari_account_name,
      (SELECT name FROM tours WHERE id = cash.tour_id) AS tour_name,
      (SELECT title FROM real_estate_properties WHERE id = cash.property_id) AS property_title,
      ${IS_CHECK_SOURCED} AS check_sourced
    FROM cash_transactions cash
    WHERE ${condition} ${isOldestFirst ? OLDEST_FIRST : NEWEST_FIRST} LIMIT @limit OFFSET @offset`
  return readList<CashListRow>(sql, { ...values, limit, offset }).map(withPaymentType)
}

/** Rows of cheques that are older than the column carry no payment type. */
function withPaymentType(row: CashListRow): CashListRow {
  if (row.check_sourced) row.payment_type ??= 'cek'
  return row
}

/**
 * What most rows share stands in `idx_cash_transactions_listed`, so counting and searching read no rows. A plus keeps
 * out the column's own index, through which most of the cash book would be read and sorted for one page.
 */
function conditionFor(filters: CashListFilters): { condition: string; values: Record<string, unknown> } {
  const { transaction_type, payment_type, cari_account_id, search, ticket_no, passenger_name } = filters
  if (transaction_type && !TRANSACTION_TYPES.includes(transaction_type)) throw new Error(t('errCore.kasa_type_invalid'))
  const isPayment = 'cash.payment_type = @payment'
  const { conditions, values } = filterList({
    type: [transaction_type, '+cash.transaction_type = @type'],
    category: [filters.category, 'cash.category = @category'],
    payment: [payment_type, payment_type === 'cek' ? `(${isPayment} OR cash.id IN (${CHECK_ROWS}))` : isPayment],
    ...dayRange('cash.transaction_date', filters),
    cari: [
      cari_account_id,
      cari_account_id === 'none' ? '+cash.related_cari_account_id IS NULL' : 'cash.related_cari_account_id = @cari',
    ],
    tour: [filters.tour_id, 'cash.tour_id = @tour'],
    property: [filters.property_id, 'cash.property_id = @property'],
    account: [filters.cash_account_id, '+cash.cash_account_id = @account'],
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
