import assert from 'node:assert/strict'
import { statement } from './db'

/** One row at a time; writing keeps its time stamps. The names stand in the SQL: never pass a request's data as columns. */

export function insertRow(table: string, columns: object): number {
  const now = timeStamp()
  const row = { created_at: now, updated_at: now, ...columns }
  const names = Object.keys(row)
  const insert = statement(`INSERT INTO ${table} (${names.join(', ')}) VALUES (@${names.join(', @')})`)
  return Number(insert.run(row).lastInsertRowid)
}

export function updateRow(table: string, id: number, columns: object): void {
  const row = { updated_at: timeStamp(), ...columns }
  const assignments = Object.keys(row).map(name => `${name} = @${name}`)
  const { changes } = statement(`UPDATE ${table} SET ${assignments.join(', ')} WHERE id = @id`).run({ ...row, id })
  assert(changes === 1, `updateRow: one row of ${table}`)
}

/** `others` are the columns that change with it. */
export function markDeleted(table: string, id: number, others: object = {}): void {
  const now = timeStamp()
  updateRow(table, id, { ...others, is_deleted: 1, deleted_at: now, updated_at: now })
}

export function markCancelled(table: string, id: number, others: object = {}): void {
  const now = timeStamp()
  updateRow(table, id, { ...others, is_cancelled: 1, cancelled_at: now, updated_at: now })
}

/** `hasRow('sale_items WHERE product_id = ?', id)` */
export function hasRow(tableAndCondition: string, ...values: unknown[]): boolean {
  return statement(`SELECT 1 FROM ${tableAndCondition} LIMIT 1`).get(...values) !== undefined
}

export function timeStamp(): string {
  return new Date().toISOString()
}
