/*
 * Manages the running expenses whose shares are added to the cost of recipes. Writes go through
 * one parser that fills gaps from a previous row or the defaults and checks each field, and the
 * saved row is then read back with its share. The share is derived at each read and isn't part of
 * the stored columns.
 */
import type { Done } from '../../../../shared/api/contract'
import type { ExpenseInput, ExpenseRow } from '../../../../shared/api/restoran'
import { statement } from '../../../database/db'
import { markDeleted } from '../../../database/rows'
import { insertRow, updateRow } from '../rows'
import { expenseShare } from './arithmetic'
import { checkedName, checkedNumber, requireLive } from './checks'

type StoredExpense = Omit<ExpenseRow, 'share_kurus'>
type ExpenseColumns = Pick<ExpenseRow, keyof ExpenseInput>

const NEW_EXPENSE: ExpenseColumns = { name: '', amount_kurus: 0, divisor: 1, is_active: 1 }

export function listExpenses(): ExpenseRow[] {
  return statement<StoredExpense>('SELECT * FROM cost_expenses WHERE is_deleted = 0 ORDER BY id').all().map(withShare)
}

export function createExpense(data: Partial<ExpenseInput>): ExpenseRow {
  return requireExpense(insertRow('cost_expenses', parseExpenseData(data, NEW_EXPENSE)))
}

export function updateExpense(id: number, changes: Partial<ExpenseInput>): ExpenseRow {
  // The current row is fetched first, so an unknown or deleted id throws before anything is
  // written, and fields absent from the changes keep their values.
  updateRow('cost_expenses', id, parseExpenseData(changes, requireExpense(id)))
  return requireExpense(id)
}

export function deleteExpense(id: number): Done {
  requireExpense(id)
  markDeleted('cost_expenses', id)
  return { success: true }
}

/** Every recipe carries all of it, whatever its size. */
export function activeExpenseShareKurus(): number {
  // Each share is rounded before the sum: two active expenses of 67 with a divisor of 2 give 34 +
  // 34 = 68, not 67.
  return listExpenses().reduce((sum, expense) => sum + (expense.is_active ? expense.share_kurus : 0), 0)
}

/** Then that sum lacks a share. */
export function hasFaultyExpense(): boolean {
  // Has to work the share out again, because share_kurus shows 0 both for a fault and for a true
  // share that rounds to 0, such as 10 divided by 30.
  return listExpenses().some(expense => expense.is_active && expenseShare(expense) === null)
}

function requireExpense(id: number): ExpenseRow {
  return withShare(requireLive<StoredExpense>('expense', id))
}

function withShare(expense: StoredExpense): ExpenseRow {
  return { ...expense, share_kurus: expenseShare(expense) ?? 0 }
}

function parseExpenseData(data: Partial<ExpenseInput>, before: ExpenseColumns): ExpenseColumns {
  // Defaults replace only undefined; a null that was passed goes on to the checks.
  const {
    name = before.name,
    amount_kurus = before.amount_kurus,
    divisor = before.divisor,
    is_active = before.is_active,
  } = data
  return {
    name: checkedName(name),
    amount_kurus: checkedNumber(amount_kurus, 'price'),
    divisor: checkedNumber(divisor, 'divisor'),
    is_active: is_active ? 1 : 0,
  }
}
