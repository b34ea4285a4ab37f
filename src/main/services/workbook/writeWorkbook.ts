import type { ExportResult } from '../../../shared/api/files'
import { getNumberLocale, t } from '../../i18n'
import { getExportCurrencyLabel } from '../settings/currencySettings'
import { type Target, writeCompleteFile } from './completeFile'
import type { SheetCell, Worksheet } from './sheet'
import { workbookParts } from './sheetXml'
import { writeZip } from './zipFile'

const MAX_SHEET_NAME_LENGTH = 31
const MIN_LONGEST_TEXT = 8
const MAX_COLUMN_WIDTH = 50
/** Excel opens no longer sheet. */
const MAX_SHEET_ROWS = 1_048_576

/** Sheets in the order of their tabs. */
export type Workbook = (Worksheet & { name: string })[]

/** Two sheets of one workbook must not end up with the same name. */
export function appendSheet(workbook: Workbook, sheet: Worksheet, name: string, fallback?: string): void {
  workbook.push({ ...sheet, name: sanitizeSheetName(name, fallback) })
}

/** Writes one sheet as a workbook; its tab is named "Sheet1" in the user's language when no name is given. */
export function writeWorkbook(sheet: Worksheet, target: Target & { sheetName?: string }): Promise<ExportResult> {
  const workbook: Workbook = []
  appendSheet(workbook, sheet, target.sheetName || t('export.sheet_default'))
  return writeSheets(workbook, target)
}

export async function writeSheets(workbook: Workbook, target: Target): Promise<ExportResult> {
  if (workbook.some(sheet => sheet.rows.length > MAX_SHEET_ROWS)) {
    throw new Error(t('export.err_sheet_too_long', { max: MAX_SHEET_ROWS.toLocaleString(getNumberLocale()) }))
  }
  const sheets = workbook.map(sheet => ({ ...sheet, columnWidths: measureColumns(sheet) }))
  return writeCompleteFile(target, file => writeZip(file, workbookParts(sheets, getExportCurrencyLabel())))
}

/** A name that Excel accepts; what it forbids becomes a hyphen or goes. */
export function sanitizeSheetName(name: string | null | undefined, fallback = 'Sheet1'): string {
  return toSheetName(name) || toSheetName(fallback) || 'Sheet1'
}

function toSheetName(name: string | null | undefined): string {
  const trimEdges = (text: string) => text.replace(/^[\s']+|[\s']+$/g, '')
  const allowed = trimEdges((name ?? '').replace(/[:\\/?*[\]]/g, '-'))
  // The cut can bring a blank or an apostrophe to the end.
  return trimEdges(allowed.slice(0, MAX_SHEET_NAME_LENGTH))
}

/** In characters, from the longest text of each column; the letterhead's long lines may run over their neighbours. */
function measureColumns({ rows, letterheadRowCount, proseWidth }: Worksheet): number[] {
  if (proseWidth) return [proseWidth]
  const longest: number[] = []
  for (const [i, row] of rows.entries()) {
    for (const [column, cell] of row.entries()) {
      const length = i < letterheadRowCount ? 0 : textLength(cell)
      longest[column] = Math.max(longest[column] ?? MIN_LONGEST_TEXT, length)
    }
  }
  return longest.map(length => Math.min(length + 2, MAX_COLUMN_WIDTH))
}

function textLength(cell: SheetCell): number {
  if (cell === null || cell === undefined) return 0
  if (typeof cell !== 'object') return String(cell).length
  return '__money' in cell ? moneyLength(cell.v) : String(cell.v).length
}

/** As it shows, with two decimals and a point between the thousands: a column too narrow for it would show "###". */
function moneyLength(value: number): number {
  const { length } = value.toFixed(2)
  return length + Math.floor((length - '1.00'.length) / 3)
}
