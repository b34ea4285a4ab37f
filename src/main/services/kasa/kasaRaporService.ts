import type {
  CashRangeFilters,
  CashRangeReport,
  CashReportRow,
  CashTotals,
  DailyCashReport,
  DailyCashSummary,
  MonthlyCashReport,
  NetCashTotals,
} from '../../../shared/api/kasa'
import { sumOf } from '../../../shared/arithmetic'
import { statement } from '../../database/db'
import { readList } from '../../database/lists'
import { endOf, monthKey, monthOrCurrent, todayLocal } from '../../utils/dateUtils'
import { INCOME_AND_EXPENSE, withNet } from './cashQueryService'

/** The live rows of one text range of dates, of one cash account or of all. */
const IN_PERIOD = `cash.is_deleted = 0 AND cash.is_cancelled = 0
  AND cash.transaction_date >= @from AND cash.transaction_date < @end
  AND (@cashAccountId IS NULL OR cash.cash_account_id = @cashAccountId)`

export function getDailyCashReport(date?: string | null, cashAccountId?: number | null): DailyCashReport {
  const day = date || todayLocal()
  return { date: day, ...reportRows(day, day, cashAccountId) }
}

export function getCashRangeReport({ date_from, date_to, cash_account_id }: CashRangeFilters = {}): CashRangeReport {
  const from = date_from || todayLocal()
  const to = date_to || todayLocal()
  return { date_from: from, date_to: to, ...reportRows(from, to, cash_account_id) }
}

export function getMonthlyCashReport(
  year?: number | null,
  month?: number | null,
  cashAccountId?: number | null,
): MonthlyCashReport {
  const period = monthOrCurrent(year, month)
  const key = monthKey(period.year, period.month)
  const days = statement<DailyCashSummary>(`
    SELECT substr(transaction_date, 1, 10) AS date, ${INCOME_AND_EXPENSE},
      TOTAL(CASE transaction_type WHEN 'income' THEN amount_kurus ELSE -amount_kurus END) AS netKurus
    FROM cash_transactions cash WHERE ${IN_PERIOD} GROUP BY date ORDER BY date`).all(bounds(key, key, cashAccountId))
  return { ...period, ...totalsOf(days), days }
}

function reportRows(from: string, to: string, cashAccountId: number | null | undefined) {
  const transactions = readList<CashReportRow>(
    `SELECT cash.*, cari.name AS cari_account_name, property.title AS property_title
    FROM cash_transactions cash
    LEFT JOIN cari_accounts cari ON cari.id = cash.related_cari_account_id
    LEFT JOIN real_estate_properties property ON property.id = cash.property_id
    WHERE ${IN_PERIOD} ORDER BY cash.transaction_date, cash.id`,
    bounds(from, to, cashAccountId),
  )
  const sums = transactions.map(({ transaction_type, amount_kurus }) => ({
    incomeKurus: transaction_type === 'income' ? amount_kurus : 0,
    expenseKurus: transaction_type === 'expense' ? amount_kurus : 0,
  }))
  return { ...totalsOf(sums), transactions }
}

function bounds(from: string, to: string, cashAccountId: number | null | undefined) {
  return { from, end: endOf(to), cashAccountId: cashAccountId ? Number(cashAccountId) : null }
}

function totalsOf(parts: readonly CashTotals[]): NetCashTotals {
  return withNet({
    incomeKurus: sumOf(parts, part => part.incomeKurus),
    expenseKurus: sumOf(parts, part => part.expenseKurus),
  })
}
