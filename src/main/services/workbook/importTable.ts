import { type TextKey, t } from '../../i18n'
import { normalizeHeaderCell } from './importCells'
import { filledRows, readImportSheet } from './importFile'
import type { SheetValue } from './readWorkbook'

export interface ImportColumns<Field extends string> {
  /** Each field's column among these folded headings; -1 where it has none. */
  find: (header: string[]) => Record<Field, number>
  /** The first row that has a column for each of these is the header; notes may stand above it. */
  required: Field[]
  missingText: TextKey
}

/** A row by its fields. A field without a column is empty. */
export interface ImportRow<Field extends string> {
  /** As the spreadsheet shows it. */
  number: number
  cell: (field: Field) => SheetValue
  /** Trimmed. */
  text: (field: Field) => string
}

export interface ImportTable<Field extends string> {
  /** Everything below the header, the template's samples included. */
  totalRows: number
  rows: ImportRow<Field>[]
}

/** The rows that the user filled in below the header of the chosen file. */
export async function readImportTable<Field extends string>(
  token: string,
  { find, required, missingText }: ImportColumns<Field>,
): Promise<ImportTable<Field>> {
  const sheet = await readImportSheet(token)
  for (const [headerIndex, header] of sheet.rows.entries()) {
    const columns = find(header.map(normalizeHeaderCell))
    if (required.some(field => columns[field] < 0)) continue
    const rows = filledRows(sheet, headerIndex).map(({ row, cells }) => {
      const cell = (field: Field) => cells[columns[field]] ?? ''
      return { number: row, cell, text: (field: Field) => String(cell(field)).trim() }
    })
    return { totalRows: sheet.rows.length - headerIndex - 1, rows }
  }
  throw new Error(t(missingText))
}
