import type { LeftOut } from '../../../shared/api/files'
import { foldText, singleSpaced } from '../../../shared/textFold'
import { type TextKey, t } from '../../i18n'
import { normalizeHeaderCell, parseImportNumber, reasonToPassOver } from './importCells'
import { readImportSheet } from './importFile'
import type { ImportedSheet, SheetValue } from './readWorkbook'
import { columnLetters } from './sheetXml'

/** A title and a few lines about the list may stand between the top and the headings. */
const MAX_ROWS_UNDER_TITLE = 10
/** "No", "Sıra No" and the like, folded: nobody misses the numbers of the rows. */
const ROW_NUMBERS = /^(#|sira|(sira |s\.? ?)?(no|nr)\.?)$/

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
  /**
   * For records that may be called "Total", as a filling station or an oil is. One is told from a row of totals by its
   * type, unit or note in words, and by an amount that isn't the sum of the rows above it, or of those of its type or unit.
   */
  calledTotal?: { describedBy: Field[]; addedUp: Field }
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
  { find, required, percents = [], listOnly = [], calledTotal }: Omit<ImportColumns<Field>, 'missingText'>,
): ImportTable<Field> | null {
  const columnsOf = (row: SheetValue[]) => find(row.map(normalizeHeaderCell))
  const headerIndex = findHeader(rows, row => {
    const columns = columnsOf(row)
    const isHeader = required.every(field => columns[field] >= 0)
    return isHeader ? Object.values<number>(columns).filter(column => column >= 0).length : 0
  })
  if (headerIndex < 0) return null

  const columns = columnsOf(rows[headerIndex]!)
  const has = (field: Field) => columns[field] >= 0
  const toImportRow = (index: number): ImportRow<Field> => {
    const cell = (field: Field) => {
      const value = rows[index]![columns[field]] ?? ''
      const isPercent = percents.includes(field) && percentColumns[index]!.includes(columns[field])
      // Without the rounding, 7% would be 7.000000000000001.
      return isPercent ? Number((Number(value) * 100).toPrecision(15)) : value
    }
    return { number: rowNumbers[index]!, has, cell, text: field => String(cell(field)).trim() }
  }

  const passedOver: LeftOut['rows'] = { samples: [], totals: [], blank: [] }
  const taken: number[] = []
  /** Of all rows, under no word, and of those with the same type, unit or note. */
  const sums = new Map<string, number>()
  for (let index = headerIndex + 1; index < rows.length; index++) {
    const row = toImportRow(index)
    const words = calledTotal?.describedBy.map(field => foldText(row.text(field))).filter(isInWords) ?? []
    const amount = calledTotal ? thousandthsIn(row.cell(calledTotal.addedUp)) : 0
    const isName = foldText(row.text(required[0]!)) === 'total' && words.length > 0
    // In doubt the row stays out: a row of totals that became a record would double what the others owe.
    const isSum =
      passedOver.totals.length > 0 || (amount !== 0 && ['', ...words].some(word => sums.get(word) === amount))
    const reason = reasonToPassOver(rows[index]!)
    if (reason === null || (reason === 'totals' && isName && !isSum)) {
      taken.push(index)
      for (const word of ['', ...words]) sums.set(word, (sums.get(word) ?? 0) + amount)
    } else {
      passedOver[reason].push(row.number)
    }
  }
  const unread = findUnreadColumns(
    [headerIndex, ...taken].map(index => rows[index]!),
    Object.values(columns),
    listOnly,
  )
  return {
    totalRows: rows.length - headerIndex - 1,
    has,
    rows: taken.map(toImportRow),
    leftOut: { rows: passedOver, columns: unread },
  }
}

function isInWords(text: string): boolean {
  return /^\D*\p{L}\D*$/u.test(text)
}

/** Whole numbers, so that a sum meets the total. What is no number counts nothing. */
function thousandthsIn(cell: SheetValue): number {
  return Math.round((parseImportNumber(cell) || 0) * 1000)
}

/** `countKnown` tells how many headings a row has, 0 for one that can't be the header. */
function findHeader(rows: SheetValue[][], countKnown: (row: SheetValue[]) => number): number {
  const first = rows.findIndex(row => countKnown(row) > 0)
  const likely = rows.slice(first, first + 1 + MAX_ROWS_UNDER_TITLE).filter(row => countKnown(row) > 0)
  // "ÜRÜN ADI VE FİYAT LİSTESİ" is no heading, although it begins like one: headings have others beside them.
  const header =
    likely.find(row => countKnown(row) > 1) ?? likely.find(row => row.filter(cell => String(cell).trim()).length > 1)
  return header ? rows.indexOf(header) : first
}

/** The names of the columns that hold something below the header and stand for no field. */
function findUnreadColumns([header, ...rows]: SheetValue[][], known: number[], listOnly: string[]): string[] {
  const filled = new Set<number>()
  for (const row of rows) for (const [column, value] of row.entries()) if (String(value).trim()) filled.add(column)
  // Only the program's own list has a column for every field, and it says nothing new beside them.
  const isOwnList = !known.includes(-1)
  return [...filled]
    .filter(column => !known.includes(column))
    .sort((a, b) => a - b)
    .map(column => ({ column, heading: singleSpaced(String(header![column] ?? '')).trim() }))
    .filter(({ heading }) => !ROW_NUMBERS.test(foldText(heading)))
    .filter(({ heading }) => !(isOwnList && listOnly.some(text => foldText(heading).startsWith(text))))
    .map(({ column, heading }) => heading || t('export.column_without_heading', { letter: columnLetters(column) }))
}
