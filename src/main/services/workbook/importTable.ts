import { type TextKey, t } from '../../i18n'
import { normalizeHeaderCell } from './importCells'
import { filledRows, readImportSheet } from './importFile'
import type { ImportedSheet, SheetValue } from './readWorkbook'

export interface ImportColumns<Field extends string> {
  /** Each field's column among these folded headings; -1 where it has none. */
  find: (header: string[]) => Record<Field, number>
  /** The first row that has a column for each of these is the header; notes may stand above it. */
  required: Field[]
  missingText: TextKey
  /** A row of nothing but blanks is passed over, instead of being judged as one without a name. */
  skipsBlankRows?: boolean
}

/** A row by its fields. A field without a column is empty. */
export interface ImportRow<Field extends string> {
  /** As the spreadsheet shows it. */
  number: number
  /** All that the row holds, also beside the known columns. */
  cells: SheetValue[]
  /** Whether the sheet has a column for the field. */
  has: (field: Field) => boolean
  cell: (field: Field) => SheetValue
  /** Trimmed. */
  text: (field: Field) => string
}

export interface ImportTable<Field extends string> {
  /** Everything below the header, the template's samples included. */
  totalRows: number
  has: (field: Field) => boolean
  /** The headings that stand for no field. Their columns stay out. */
  unreadColumns: string[]
  rows: ImportRow<Field>[]
}

/** The rows that the user filled in below the header of the chosen file. */
export async function readImportTable<Field extends string>(
  token: string,
  columns: ImportColumns<Field>,
): Promise<ImportTable<Field>> {
  const table = findImportTable(await readImportSheet(token), columns)
  if (!table) throw new Error(t(columns.missingText))
  return table
}

/** Null for a sheet without the header. */
export function findImportTable<Field extends string>(
  sheet: ImportedSheet,
  { find, required, skipsBlankRows }: Omit<ImportColumns<Field>, 'missingText'>,
): ImportTable<Field> | null {
  const columnsOf = (row: SheetValue[]) => find(row.map(normalizeHeaderCell))
  const isHeader = (row: SheetValue[]) => {
    const columns = columnsOf(row)
    return required.every(field => columns[field] >= 0)
  }
  // A title above the headings may begin like one of them, but stands alone in its row.
  const header = sheet.rows.find(row => countFilled(row) > 1 && isHeader(row)) ?? sheet.rows.find(isHeader)
  if (!header) return null
  const headerIndex = sheet.rows.indexOf(header)
  const columns = columnsOf(header)
  const known = Object.values(columns)
  const unreadColumns = header.filter((heading, column) => heading !== '' && !known.includes(column)).map(String)
  const has = (field: Field) => columns[field] >= 0
  const filled = filledRows(sheet, headerIndex).filter(({ cells }) => !skipsBlankRows || cells.join('').trim())
  const rows = filled.map(({ row, cells }) => {
    const cell = (field: Field) => cells[columns[field]] ?? ''
    return { number: row, cells, has, cell, text: (field: Field) => String(cell(field)).trim() }
  })
  return { totalRows: sheet.rows.length - headerIndex - 1, has, unreadColumns, rows }
}

function countFilled(row: SheetValue[]): number {
  return row.filter(cell => cell !== '').length
}
