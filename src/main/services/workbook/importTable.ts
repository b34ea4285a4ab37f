import type { LeftOut } from '../../../shared/api/files'
import { singleSpaced } from '../../../shared/textFold'
import { type TextKey, t } from '../../i18n'
import { normalizeHeaderCell, reasonToPassOver } from './importCells'
import { readImportSheet } from './importFile'
import type { ImportedSheet, SheetValue } from './readWorkbook'

/** A title and a few lines about the list may stand between the top and the headings. */
const MAX_ROWS_UNDER_TITLE = 10

export interface ImportColumns<Field extends string> {
  /** Each field's column among these folded headings; -1 where it has none. */
  find: (header: string[]) => Record<Field, number>
  /** A row that has a column for each of these is the header; notes may stand above it. */
  required: Field[]
  missingText: TextKey
  /** The fields that count in percent: a cell that shows 10% is 10 there. */
  percents?: Field[]
  /** How headings begin, folded, that the program's own list has beside the fields. */
  listOnly?: string[]
}

/** A row by its fields. A field without a column is empty. */
export interface ImportRow<Field extends string> {
  /** As the spreadsheet shows it. */
  number: number
  /** Whether the sheet has a column for the field. */
  has: (field: Field) => boolean
  cell: (field: Field) => SheetValue
  /** Trimmed. */
  text: (field: Field) => string
}

export interface ImportTable<Field extends string> {
  /** Everything below the header, also what is left out. */
  totalRows: number
  has: (field: Field) => boolean
  rows: ImportRow<Field>[]
  leftOut: LeftOut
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
  { rows, rowNumbers, percentColumns }: ImportedSheet,
  { find, required, percents = [], listOnly = [] }: Omit<ImportColumns<Field>, 'missingText'>,
): ImportTable<Field> | null {
  const columnsOf = (row: SheetValue[]) => find(row.map(normalizeHeaderCell))
  const headerIndex = findHeader(rows, row => {
    const columns = columnsOf(row)
    const isHeader = required.every(field => columns[field] >= 0)
    return isHeader ? Object.values<number>(columns).filter(column => column >= 0).length : 0
  })
  if (headerIndex < 0) return null

  const header = rows[headerIndex]!
  const columns = columnsOf(header)
  const has = (field: Field) => columns[field] >= 0
  const leftOut: LeftOut = {
    rows: { samples: [], totals: [], blank: [] },
    columns: findUnreadHeadings(header, Object.values(columns), listOnly),
  }
  const table: ImportTable<Field> = { totalRows: rows.length - headerIndex - 1, has, rows: [], leftOut }
  for (let index = headerIndex + 1; index < rows.length; index++) {
    const [cells, number] = [rows[index]!, rowNumbers[index]!]
    const reason = reasonToPassOver(cells)
    if (reason) {
      leftOut.rows[reason].push(number)
      continue
    }
    const cell = (field: Field) => {
      const value = cells[columns[field]] ?? ''
      const isPercent = percents.includes(field) && percentColumns[index]!.includes(columns[field])
      // Without the rounding, 7% would be 7.000000000000001.
      return isPercent ? Number((Number(value) * 100).toPrecision(15)) : value
    }
    table.rows.push({ number, has, cell, text: field => String(cell(field)).trim() })
  }
  return table
}

/** `countKnown` tells how many headings a row has, 0 for one that can't be the header. */
function findHeader(rows: SheetValue[][], countKnown: (row: SheetValue[]) => number): number {
  const first = rows.findIndex(row => countKnown(row) > 0)
  if (first < 0 || countKnown(rows[first]!) > 1) return first
  // "ÜRÜN ADI VE FİYAT LİSTESİ" is no heading, although it begins like one.
  const below = rows.slice(first + 1, first + 1 + MAX_ROWS_UNDER_TITLE)
  return first + 1 + below.findIndex(row => countKnown(row) > 1)
}

/** The headings that stand for no field. */
function findUnreadHeadings(header: SheetValue[], columns: number[], listOnly: string[]): string[] {
  const others = header.filter((_, column) => !columns.includes(column))
  // Only the program's own list has a column for every field, and it says nothing new beside them.
  const isOwnList = !columns.includes(-1)
  const isKnown = (heading: string) => isOwnList && listOnly.some(text => normalizeHeaderCell(heading).startsWith(text))
  return others.map(heading => singleSpaced(String(heading)).trim()).filter(heading => heading && !isKnown(heading))
}
