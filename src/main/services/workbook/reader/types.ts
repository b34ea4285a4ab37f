/** An empty cell is an empty text; a date cell is its day, written YYYY-MM-DD. */
export type SheetValue = string | number

export interface ImportedSheet {
  name: string
  /** The rows that hold anything, each from column A to its last value. */
  rows: SheetValue[][]
  /** For each of these rows its number in the workbook, counted from 1. */
  rowNumbers: number[]
  /** For each of these rows the columns, counted from 0, that show their number in percent: it is 0.1 for 10%. */
  percentColumns: number[][]
}

/** Which sheets are read; in a list of names, letter case does not matter. */
export type SheetChoice = 'all' | 'first' | string[]

/** What the reader's thread tells. Rows belong to the sheet that was named last. */
export type ReaderMessage =
  | { kind: 'sheet'; name: string }
  | ({ kind: 'rows' } & Omit<ImportedSheet, 'name'>)
  | { kind: 'tooMuchData' }
  | { kind: 'done' }
