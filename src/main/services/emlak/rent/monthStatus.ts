import type { Property, RentFigures } from '../../../../shared/api/emlak'
import { statement } from '../../../database/db'
import type { MonthRange } from './months'

/** Where one month of one property stands. Every list of rents is a choice among these. */
export interface RentMonth {
  ym: string
  figures: RentFigures
  /** The total that a collection, a change of the rent or a move-out has fixed. */
  frozenKurus: number | null
  /** The month's live debt. */
  debt: { id: number; cariId: number; dueDate: string | null } | null
}

type Rented = Pick<Property, 'id' | 'rent_amount_kurus'>

interface StoredMonth {
  key: string
  frozenKurus: number | null
  debtId: number | null
  cariId: number
  dueDate: string | null
}

/** A receipt of an older version may name no month; then its date does. */
const MONTH_OF_DATE = 'substr(cash.transaction_date, 1, 7)'

/** One search of the index for each way of naming the month: joined by OR, they would read all years of a property. */
const RECEIPTS = [
  ['cash.rent_period', 'TRUE'],
  [MONTH_OF_DATE, 'cash.rent_period IS NULL'],
  [MONTH_OF_DATE, `cash.rent_period = ''`],
]
  .map(
    ([month, condition]) => `
    SELECT cash.id, cash.property_id || ' ' || ${month} AS key, cash.amount_kurus, cash.transaction_date
    FROM json_each(@ids) AS wanted
    CROSS JOIN cash_transactions AS cash INDEXED BY idx_cash_transactions_property_rent_period
    WHERE cash.property_id = wanted.value AND ${condition} AND ${month} BETWEEN @from AND @to
      AND cash.category = 'emlak_kira' AND cash.transaction_type = 'income'
      AND cash.is_deleted = 0 AND cash.is_cancelled = 0`,
  )
  .join(' UNION ALL ')

const PAID = `SELECT key, SUM(amount_kurus) AS kurus FROM (${RECEIPTS}) GROUP BY key`

/** A month without a total, or whose debt was cancelled on the account, is open again. */
const STORED_MONTHS = `
  SELECT month.property_id || ' ' || month.rent_period AS key,
    CASE WHEN month.cari_transaction_id IS debt.id THEN NULLIF(month.period_total_kurus, 0) END AS frozenKurus,
    debt.id AS debtId, debt.cari_account_id AS cariId, debt.due_date AS dueDate
  FROM json_each(@ids) AS wanted
  CROSS JOIN real_estate_rent_periods AS month
  LEFT JOIN cari_transactions AS debt
    ON debt.id = month.cari_transaction_id AND debt.is_deleted = 0 AND debt.is_cancelled = 0
  WHERE month.property_id = wanted.value AND month.rent_period BETWEEN @from AND @to`

/** Reads these months of these properties in two queries, and answers for any one of them. */
export function readRentMonths(
  properties: readonly Rented[],
  range: MonthRange,
): (property: Rented, ym: string) => RentMonth {
  const values = { ids: idsOf(properties), ...range }
  const paid = byKey(statement<{ key: string; kurus: number }>(PAID).all(values))
  const stored = byKey(statement<StoredMonth>(STORED_MONTHS).all(values))

  return (property, ym) => {
    const key = `${property.id} ${ym}`
    const row = stored.get(key)
    const paidKurus = paid.get(key)?.kurus ?? 0
    // Paid without a row, a month is closed at what came in, so that a later rise doesn't reopen it.
    const totalKurus = row?.frozenKurus ?? (paidKurus || property.rent_amount_kurus)
    return {
      ym,
      figures: {
        period_total_kurus: totalKurus,
        paid_kurus: paidKurus,
        remaining_kurus: Math.max(0, totalKurus - paidKurus),
      },
      frozenKurus: row?.frozenKurus ?? null,
      debt: row?.debtId ? { id: row.debtId, cariId: row.cariId, dueDate: row.dueDate } : null,
    }
  }
}

/** Reads the live receipts of these months once, and answers whether a certain one is among them. */
export function readReceiptTest(
  properties: readonly Rented[],
  range: MonthRange,
): (property: Rented, receipt: { ym: string; date: string; kurus: number }) => boolean {
  const rows = statement<{ key: string; date: string; kurus: number }>(`
    SELECT key, substr(transaction_date, 1, 10) AS date, amount_kurus AS kurus FROM (${RECEIPTS})
  `).all({ ids: idsOf(properties), ...range })
  const receipts = new Set(rows.map(({ key, date, kurus }) => `${key} ${date} ${kurus}`))
  return (property, { ym, date, kurus }) => receipts.has(`${property.id} ${ym} ${date} ${kurus}`)
}

export function rentStatusFor(property: Rented, ym: string): RentMonth {
  return readRentMonths([property], { from: ym, to: ym })(property, ym)
}

export function listRentReceiptIds(propertyId: number, ym: string): number[] {
  return statement<{ id: number }>(`SELECT id FROM (${RECEIPTS}) ORDER BY id`)
    .all({ ids: `[${propertyId}]`, from: ym, to: ym })
    .map(receipt => receipt.id)
}

/** Whether the books hold anything of the month, so that its total no longer follows the rent. */
export function isRecorded(month: RentMonth): boolean {
  return month.frozenKurus !== null || month.figures.paid_kurus > 0
}

function idsOf(properties: readonly Rented[]): string {
  return JSON.stringify([...new Set(properties.map(property => property.id))])
}

function byKey<Row extends { key: string }>(rows: Row[]): Map<string, Row> {
  return new Map(rows.map(row => [row.key, row]))
}
