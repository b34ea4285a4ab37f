import type { AccountType, CariTransaction } from '../cari'
import { request } from '../contract'
import type { CashTransactionWithCari } from '../kasa'
import { isPositiveInt } from '../rules'

export interface DashboardSummary {
  totalReceivableKurus: number
  totalPayableKurus: number
  cashBalanceKurus: number
  todayIncomeKurus: number
  todayExpenseKurus: number
  recentCariTransactions: (CariTransaction & { cari_account_name: string })[]
  recentCashTransactions: CashTransactionWithCari[]
  /** Accounts that owe the business (`debt`), that it owes (`credit`), and that are even. */
  cariStatus: { debtCount: number; creditCount: number; noneCount: number; total: number }
  stockStatus: { normalCount: number; criticalCount: number; total: number }
}

export interface TrendDay {
  date: string
  incomeKurus: number
  expenseKurus: number
}

export interface OverdueCariAlert {
  id: number
  name: string
  account_type: AccountType
  overdue_kurus: number
  earliest_due_date: string
}

export interface CriticalStockAlert {
  id: number
  name: string
  unit: string
  currentStockMilliunit: number
  criticalStockMilliunit: number
}

export const dashboard = {
  summary: request<() => DashboardSummary>('dashboard:summary'),
  trend: request<(days: number) => TrendDay[]>('dashboard:trend', isPositiveInt),
  overdueAccounts: request<(limit: number) => OverdueCariAlert[]>('dashboard:overdueAccounts', isPositiveInt),
  criticalStock: request<(limit: number) => CriticalStockAlert[]>('dashboard:criticalStock', isPositiveInt),
}
