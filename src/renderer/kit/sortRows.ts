import type { Column } from './DataTable'

export interface SortState {
  /** The column's key. */
  column: string
  direction: 'ascending' | 'descending'
}

/** Rows with the same value stand in the order of their ids, so a list never reshuffles by itself. */
export function sortRows<Row>(
  rows: readonly Row[],
  columns: readonly Column<Row>[],
  sort: SortState | undefined,
  rowId: (row: Row) => number | string,
): readonly Row[] {
  const sortBy = columns.flatMap(column => [column, column.below]).find(column => column?.key === sort?.column)?.sortBy
  if (!sort || !sortBy) return rows
  const sign = sort.direction === 'ascending' ? 1 : -1
  return rows.toSorted((a, b) => sign * (compare(sortBy(a) ?? '', sortBy(b) ?? '') || compare(rowId(a), rowId(b))))
}

function compare(a: string | number, b: string | number): number {
  return a < b ? -1 : a > b ? 1 : 0
}
