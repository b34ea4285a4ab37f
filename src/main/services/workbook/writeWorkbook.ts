import { randomUUID } from 'node:crypto'
import { existsSync, renameSync } from 'node:fs'
import fs from 'node:fs/promises'
import path from 'node:path'
import { setImmediate as nextTurn } from 'node:timers/promises'
import type { ExportResult } from '../../../shared/api/files'
import { t } from '../../i18n'
import { getExportCurrencyLabel } from '../settings/currencySettings'
import type { SheetCell, Worksheet } from './sheet'
import { workbookParts } from './sheetXml'
import { writeZip } from './zipFile'

const MAX_SHEET_NAME_LENGTH = 31
const MIN_LONGEST_TEXT = 8
const MAX_COLUMN_WIDTH = 50
const ROWS_PER_TURN = 2_000

/** Sheets in the order of their tabs. */
export type Workbook = (Worksheet & { name: string })[]

/** Two sheets of one workbook must not end up with the same name. */
export function appendSheet(workbook: Workbook, sheet: Worksheet, name: string, fallback?: string): void {
  workbook.push({ ...sheet, name: sanitizeSheetName(name, fallback) })
}

interface Target {
  folder: string
  fileName: string
  /** A file that already has the name is replaced, unless the new one shall get a number instead. */
  ifTaken?: 'replace' | 'number'
}

/** Writes one sheet as a workbook; its tab is named "Sheet1" in the user's language when no name is given. */
export function writeWorkbook(sheet: Worksheet, target: Target & { sheetName?: string }): Promise<ExportResult> {
  const workbook: Workbook = []
  appendSheet(workbook, sheet, target.sheetName || t('export.sheet_default'))
  return writeSheets(workbook, target)
}

/** The file appears under its name only once it is complete. */
export async function writeSheets(workbook: Workbook, target: Target): Promise<ExportResult> {
  const { folder, fileName, ifTaken = 'replace' } = target
  const unfinished = path.join(folder, `${fileName}.${randomUUID()}.part`)
  const sheets = []
  for (const sheet of workbook) sheets.push({ ...sheet, columnWidths: await measureColumns(sheet) })

  await fs.mkdir(folder, { recursive: true })
  try {
    const file = await fs.open(unfinished, 'w')
    try {
      await writeZip(file, workbookParts(sheets, getExportCurrencyLabel()))
    } finally {
      await file.close()
    }
    // Without a pause between the two, or another export could take the name meanwhile.
    const finalName = ifTaken === 'number' ? firstFreeName(folder, fileName) : fileName
    const filePath = path.join(folder, finalName)
    renameSync(unfinished, filePath)
    return { success: true, fileName: finalName, filePath }
  } catch (error) {
    await fs.rm(unfinished, { force: true })
    throw error
  }
}

/** A name that Excel accepts; what it forbids becomes a hyphen or goes. */
export function sanitizeSheetName(name: string | null | undefined, fallback = 'Sheet1'): string {
  return toSheetName(name) || toSheetName(fallback) || 'Sheet1'
}

/** "kasa-raporu.xlsx", then "kasa-raporu-2.xlsx" and so on. */
function firstFreeName(folder: string, fileName: string): string {
  const { name, ext } = path.parse(fileName)
  let candidate = fileName
  for (let number = 2; existsSync(path.join(folder, candidate)); number++) candidate = `${name}-${number}${ext}`
  return candidate
}

function toSheetName(name: string | null | undefined): string {
  const trimEdges = (text: string) => text.replace(/^[\s']+|[\s']+$/g, '')
  const allowed = trimEdges((name ?? '').replace(/[:\\/?*[\]]/g, '-'))
  // The cut can bring a blank or an apostrophe to the end.
  return trimEdges(allowed.slice(0, MAX_SHEET_NAME_LENGTH))
}

/** In characters, from the longest text of each column; the letterhead's long lines may run over their neighbours. */
async function measureColumns({ rows, letterheadRowCount }: Worksheet): Promise<number[]> {
  const longest: number[] = []
  for (const [i, row] of rows.entries()) {
    for (const [column, cell] of row.entries()) {
      const length = i < letterheadRowCount ? 0 : textLength(cell)
      longest[column] = Math.max(longest[column] ?? MIN_LONGEST_TEXT, length)
    }
    if (i % ROWS_PER_TURN === ROWS_PER_TURN - 1) await nextTurn()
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
