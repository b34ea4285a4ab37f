/*
 * Reads the figures of the dashboard from the database and changes nothing there. The summary is
 * put together from the cash and stock services and from two queries of its own on the accounts,
 * while the trend and the two kinds of alerts are asked for separately. What counts as today is
 * the local day. Cancelled and deleted movements are left out of the queries written here.
 */
import type {
  CriticalStockAlert,
  DashboardSummary,
  OverdueCariAlert,
  TrendDay,
} from '../../../shared/api/rapor/dashboard'
import { statement } from '../../database/db'
import { addDays, endOf, todayLocal } from '../../utils/dateUtils'
import { NET_KURUS } from '../cari/cariService'
import { INCOME_AND_EXPENSE } from '../kasa/cashQueryService'
import { getCashBalance, getDailyCashSummary, listRecentCashTransactions } from '../kasa/cashService'
import { getCriticalStockProducts, getStockStatusCounts } from '../stok/stokService'

const RECENT_ROWS = 5
/** Ten years; a longer trend is a mistake of the caller. */
const MAX_TREND_DAYS = 3660

export function getDashboardSummary(): DashboardSummary {
  const today = getDailyCashSummary(todayLocal())
  // One row brings both the sums and the counts; what remains after the two sums are taken out is
  // exactly the object for cariStatus.
  const { totalReceivableKurus, totalPayableKurus, ...cariStatus } = getCariTotals()
  return {
    totalReceivableKurus,
    totalPayableKurus,
    cashBalanceKurus: getCashBalance().balanceKurus,
    todayIncomeKurus: today.incomeKurus,
    todayExpenseKurus: today.expenseKurus,
    recentCariTransactions: getRecentCariTransactions(),
    recentCashTransactions: listRecentCashTransactions(RECENT_ROWS),
    cariStatus,
    stockStatus: getStockStatusCounts(),
  }
}

/** One entry for each of the last days, today last, days without rows included. */
export function getDashboardTrend(days = 7): TrendDay[] {
  const today = todayLocal()
  const length = Math.min(days, MAX_TREND_DAYS)
  // With a length of 7, index 0 gives an offset of -6 and index 6 gives 0, so the list rises from
  // six days ago to today.
  const dates = Array.from({ length }, (_, index) => addDays(today, index + 1 - length))
  // Dates are compared as text and may carry a time. The upper bound is therefore the end of
  // today, and the substr cuts the time off so that entries of one day fall into one group.
  const sums = statement<TrendDay>(
    `SELECT substr(transaction_date, 1, 10) AS date, ${INCOME_AND_EXPENSE} FROM cash_transactions
     WHERE is_deleted = 0 AND is_cancelled = 0 AND transaction_date >= ? AND transaction_date < ?
     GROUP BY 1`,
  ).all(dates[0], endOf(today))
  const sumsByDate = new Map(sums.map(day => [day.date, day]))
  // The query has no row for a day without entries, so such a day gets zeros here. The order comes
  // from the list of dates, not from the database.
  return dates.map(date => sumsByDate.get(date) ?? { date, incomeKurus: 0, expenseKurus: 0 })
}

/** Accounts with unsettled debts whose due date has passed, the largest sum first. A debt due today is not overdue. */
export function getOverdueCariAlerts(limit = 10): OverdueCariAlert[] {
  // A debt of 100_00 with 40_00 settled adds 60_00. Settled debts are removed before grouping, so
  // the earliest due date belongs to one that is still open. A missing due date, NULL or empty,
  // never matches. Equal sums are ordered by id, which keeps the cut at the limit stable.
  return statement<OverdueCariAlert>(
    `SELECT account.id, account.name, account.account_type,
       SUM(movement.amount_kurus - movement.settled_amount_kurus) AS overdue_kurus,
       MIN(movement.due_date) AS earliest_due_date
     FROM cari_transactions AS movement JOIN cari_accounts AS account ON account.id = movement.cari_account_id
     WHERE movement.transaction_type = 'debt' AND movement.is_cancelled = 0 AND movement.is_deleted = 0
       AND movement.due_date <> '' AND movement.due_date < ? AND movement.amount_kurus > movement.settled_amount_kurus
       AND account.is_deleted = 0
     GROUP BY account.id ORDER BY overdue_kurus DESC, account.id LIMIT ?`,
  ).all(todayLocal(), limit)
}

export function getCriticalStockAlerts(limit = 10): CriticalStockAlert[] {
  return getCriticalStockProducts(limit).map(product => ({
    id: product.id,
    name: product.name,
    unit: product.unit,
    currentStockMilliunit: product.current_stock_milliunit,
    criticalStockMilliunit: product.critical_stock_milliunit,
  }))
}

/**
 * The one row that getCariTotals reads; an aggregate without groups yields a row even for no
 * accounts, and COALESCE turns its empty sums into 0. A positive net is owed to the business, a
 * negative one is owed by it and is shown without its sign: nets of 70_00, 5_00 and -250_00 give
 * 75_00 receivable and 250_00 payable.
 */
type CariTotals = DashboardSummary['cariStatus'] & Pick<DashboardSummary, 'totalReceivableKurus' | 'totalPayableKurus'>

/** A passive account still counts while it owes or is owed something. */
function getCariTotals(): CariTotals {
  // Each balance is asked for several times; unless told to keep them, the database sums an account anew each time.
  return statement<CariTotals>(
    `WITH balances AS MATERIALIZED (SELECT is_active, ${NET_KURUS} AS net FROM cari_accounts WHERE is_deleted = 0)
     SELECT COUNT(*) FILTER (WHERE net > 0) AS debtCount,
       COUNT(*) FILTER (WHERE net < 0) AS creditCount,
       COUNT(*) FILTER (WHERE net = 0) AS noneCount,
       COUNT(*) AS total,
       COALESCE(SUM(net) FILTER (WHERE net > 0), 0) AS totalReceivableKurus,
       COALESCE(-SUM(net) FILTER (WHERE net < 0), 0) AS totalPayableKurus
     FROM balances WHERE is_active = 1 OR net <> 0`,
  ).get()!
}

/**
 * Movements of the same date are told apart by id, so the one entered last comes first.
 */
function getRecentCariTransactions(): DashboardSummary['recentCariTransactions'] {
  return statement<DashboardSummary['recentCariTransactions'][number]>(
    `SELECT movement.*, account.name AS cari_account_name
     FROM cari_transactions AS movement JOIN cari_accounts AS account ON account.id = movement.cari_account_id
     WHERE movement.is_deleted = 0 AND movement.is_cancelled = 0
     ORDER BY movement.transaction_date DESC, movement.id DESC LIMIT ?`,
  ).all(RECENT_ROWS)
}
