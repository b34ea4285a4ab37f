/*
 * Ties each table name to its column types at compile time and hands the actual writing to the
 * general row helpers. Positions in the sorted lists are also given out and rewritten here,
 * counting from 1.
 */
import type {
  CostRecord,
  ExpenseRow,
  Ingredient,
  MenuCategory,
  MenuItemRow,
  OpenTab,
  RecipeLineInput,
  TabLine,
  TableRow,
  TabPayment,
} from '../../../shared/api/restoran'
import { statement } from '../../database/db'
import * as anyTable from '../../database/rows'

/** Writes the restaurant's own tables, and lets the compiler check the columns. */

interface Rows {
  restaurant_tables: TableRow & Pick<OpenTab, 'is_deleted' | 'created_at' | 'updated_at'>
  menu_categories: MenuCategory
  menu_items: MenuItemRow
  open_tabs: OpenTab
  open_tab_items: TabLine
  open_tab_payments: TabPayment
  cost_ingredients: Ingredient
  cost_expenses: ExpenseRow
  cost_products: CostRecord & { name: string | null } & Record<
      'menu_item_id' | 'price_kurus' | 'vat_rate',
      number | null
    >
  cost_product_lines: CostRecord & RecipeLineInput & { product_id: number; sort_order: number }
}

export function insertRow<Table extends keyof Rows>(table: Table, columns: Partial<Rows[Table]>): number {
  return anyTable.insertRow(table, columns)
}

export function updateRow<Table extends keyof Rows>(table: Table, id: number, columns: Partial<Rows[Table]>): void {
  anyTable.updateRow(table, id, columns)
}

type OrderedTable = 'restaurant_tables' | 'menu_categories' | 'menu_items'

export function nextSortOrder(table: OrderedTable): number {
  // The inner MAX is NULL when no live row exists, and COALESCE makes that 0, so an empty list
  // starts at 1 and live orders 1, 2, 5 give 6. An aggregate returns a row even then, hence the
  // non-null assertion.
  return statement<{ next: number }>(
    `SELECT MAX(COALESCE(MAX(sort_order), 0), 0) + 1 AS next FROM ${table} WHERE is_deleted = 0`,
  ).get()!.next
}

/**
 * Rows whose id is missing from the list keep their old position, so callers pass every live id,
 * inside a transaction.
 */
export function renumber(table: OrderedTable, ids: readonly number[]): void {
  for (const [index, id] of ids.entries()) updateRow(table, id, { sort_order: index + 1 })
}
