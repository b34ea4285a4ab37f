import type {
  CashListFilters,
  CashListPart,
  CashListRow,
  CashTransaction,
  CashTransactionWithCari,
} from '../../../shared/api/kasa'
import { statement } from '../../database/db'
import { readLongList } from '../../database/longList'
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

const LIST_COLUMNS = [
  'id',
  'transaction_type',
  'amount_kurus',
  'description',
  'category',
  'transaction_date',
  'payment_type',
  'cash_account_id',
  'tour_id',
  'provider',
  'ticket_no',
  'passenger_name',
  'card_holder',
  'card_no',
  'bank_name',
  'iban',
  'hotel_reservation_id',
  'vehicle_rental_id',
  'visa_application_id',
  'insurance_id',
  'property_id',
  'rent_period',
  'related_cari_account_id',
  'related_cari_transaction_id',
  'is_cancelled',
  'travel_participant_id',
] satisfies (keyof CashListRow)[]
const IS_CHECK_SOURCED = 'EXISTS (SELECT 1 FROM checks WHERE checks.cash_transaction_id = cash.id)'
const CASH_WITH_CARI = `
  SELECT cash.*, cari.name AS cari_account_name
  FROM cash_transactions cash LEFT JOIN cari_accounts cari ON cari.id = cash.related_cari_account_id`
const NEWEST_FIRST = 'ORDER BY cash.transaction_date DESC, cash.id DESC'

/** Every matching row, newest first, or a part of them. */
export function listCashTransactions(filters: CashListFilters = {}, part?: CashListPart | null): CashListRow[] {
  const { conditions, values } = conditionsFor(filters)
  if (part?.after) {
    conditions.push('(cash.transaction_date, cash.id) < (@afterDate, @afterId)')
    Object.assign(values, { afterDate: part.after.transaction_date, afterId: part.after.id })
  }
  const rows = readLongList<CashListRow>(
    `
    SELECT ${LIST_COLUMNS.map(column => `cash.${column}`)}, cari.name AS cari_account_name, tour.name AS tour_name,
      property.title AS property_title, ${IS_CHECK_SOURCED} AS check_sourced
    FROM cash_transactions cash
    LEFT JOIN cari_accounts cari ON cari.id = cash.related_cari_account_id
    LEFT JOIN tours tour ON tour.id = cash.tour_id
    LEFT JOIN real_estate_properties property ON property.id = cash.property_id
    WHERE ${conditions.join(' AND ')} ${NEWEST_FIRST} LIMIT @limit`,
    { ...values, limit: part?.limit ?? -1 },
  )
  for (const row of rows) if (row.check_sourced) row.payment_type ??= 'cek'
  return rows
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

function conditionsFor(filters: CashListFilters): { conditions: string[]; values: Record<string, unknown> } {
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
    `(${contains('cash.description', 'search')} OR ${contains('cari.name', 'search')})`,
  )
  return { conditions, values }
}
