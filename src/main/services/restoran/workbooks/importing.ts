/*
 * Runs a workbook import from the chosen file to the stored records, either as a preview or for
 * good. Both go through applyImport, which reads the sheets into rows and lets the workbook's kind
 * apply them inside one transaction. Reading and applying report into the same list of errors, and
 * a single error is enough to undo the whole import. The token stands for the chosen file, and
 * commitWorkbook gives it up only after a successful import.
 */
import type { ImportFileChoice } from '../../../../shared/api/files'
import type { SheetLeftOut, SheetRowError, WorkbookPreview, WorkbookResult } from '../../../../shared/api/restoran'
import { foldText } from '../../../../shared/textFold'
import { inTransaction } from '../../../database/db'
import { getNumberLocale, t, translationsFor } from '../../../i18n'
import { deleteToken } from '../../../ipc/importTokenStore'
import { isRefusal } from '../../../utils/isRefusal'
import { mapValues } from '../../../utils/mapValues'
import { exportSubfolder } from '../../workbook/exportFolder'
import {
  chooseImportFile,
  findImportTable,
  findWholeHeaderIndex,
  type ImportedSheet,
  type ImportRow,
  readImportSheets,
  reasonToPassOver,
} from '../../workbook/xlsxHelpers'
import type { DataSheet, ImportRun, Placed, RowsBySheet, WorkbookArea, WorkbookKind } from './workbookKind'

/** A preview is the import itself, taken back: so the two can't tell different numbers. */

const MAX_ROWS_PER_SHEET = 2000

/**
 * Thrown to make the transaction roll back, and caught again just outside it. It is a class of its
 * own so that real failures can be told apart and passed on.
 */
class RollbackSignal extends Error {}

export function chooseWorkbook({ area }: { area: WorkbookArea }): Promise<ImportFileChoice> {
  return chooseImportFile(t(`export.${area}_dialog_import_title`), exportSubfolder(area))
}

export function previewWorkbook<Rows, Totals>(
  kind: WorkbookKind<Rows, Totals>,
  token: string,
): Promise<WorkbookPreview<Totals>> {
  return applyImport(kind, token, { isPreview: true })
}

/** The file is read anew. After a refusal the token still stands for it. */
export async function commitWorkbook<Rows, Totals>(
  kind: WorkbookKind<Rows, Totals>,
  token: string,
): Promise<WorkbookResult<Totals>> {
  // Errors don't make applyImport throw; it has rolled back by then and says so through valid.
  const { valid, totals } = await applyImport(kind, token, { isPreview: false })
  if (!valid) throw new Error(t(`export.${kind.area}_err_has_errors`))
  deleteToken(token)
  return { success: true, totals, ...kind.countRecords(totals) }
}

async function applyImport<Rows, Totals>(
  kind: WorkbookKind<Rows, Totals>,
  token: string,
  { isPreview }: { isPreview: boolean },
): Promise<WorkbookPreview<Totals>> {
  const errors: SheetRowError[] = []
  const leftOut: SheetLeftOut[] = []
  const rows = await readRows(kind, token, { errors, leftOut })
  // Counted before the rows are applied, while the errors are still those of reading. Three
  // accepted rows and one refused make 4; counted later, a row refused on applying would count
  // twice.
  const totalRows = Object.values(rows).flat().length + errors.length
  if (totalRows === 0) throw new Error(t('export.err_excel_empty'))

  // Set inside the transaction before the signal is thrown, so the numbers outlive the rollback.
  let totals!: Totals
  try {
    inTransaction(() => {
      // Rows are applied even when reading has found errors, so that the user sees the faults of
      // both steps at once. Each attempt gets an inTransaction of its own, which undoes a refused
      // row and lets the next ones go on.
      totals = kind.apply(rows, runReportingTo(errors, inTransaction))
      if (isPreview || errors.length > 0) throw new RollbackSignal()
    })
  } catch (error) {
    if (!(error instanceof RollbackSignal)) throw error
  }
  const bySheet = new Intl.Collator(getNumberLocale()).compare
  // Errors of applying were added after those of reading, so sorting brings them together by sheet
  // and row.
  errors.sort((a, b) => bySheet(a.sheet, b.sheet) || a.row - b.row)
  return { totals, errors, valid: errors.length === 0, totalRows, leftOut }
}

/**
 * Reading changes nothing in the database, so by default the work is simply called.
 */
function runReportingTo(errors: SheetRowError[], enclose = (work: () => void) => work()): ImportRun {
  const refuse: ImportRun['refuse'] = (place, message) => errors.push({ ...place, message })
  return {
    refuse,
    errorCount: () => errors.length,
    // A refused row becomes an entry in the list and the caller's loop goes on. The enclosing call
    // stands inside the try, so its rollback is done before the error is recorded.
    attempt(place, work) {
      try {
        enclose(work)
      } catch (error) {
        // Anything else is not the row's fault, and ends the import.
        if (!isRefusal(error)) throw error
        refuse(place, error.message)
      }
    },
  }
}

async function readRows<Rows>(
  { area, sheets }: WorkbookKind<Rows, unknown>,
  token: string,
  { errors, leftOut }: Pick<WorkbookPreview<unknown>, 'errors' | 'leftOut'>,
): Promise<RowsBySheet<Rows>> {
  // Widened to plain string keys, since the sheets are handled alike here whatever their row types
  // are.
  const described: Record<string, DataSheet<string, unknown>> = sheets
  const found = await readImportSheets(
    token,
    mapValues(described, sheet => sheet.name),
  )
  // One known sheet is enough. The others give no rows, so a file with ingredients alone can be
  // imported.
  if (Object.keys(found).length === 0) throw new Error(t(`export.${area}_err_sheets_missing`))
  const run = runReportingTo(errors)
  return mapValues(described, (sheet, key) =>
    found[key] ? readSheet(found[key], { area, sheet, run, leftOut }) : [],
  ) as RowsBySheet<Rows>
}

interface Reading<Row> {
  area: WorkbookArea
  sheet: DataSheet<string, Row>
  run: ImportRun
  leftOut: SheetLeftOut[]
}

/** Only a row without fault takes its names, so that a faulty one doesn't keep its corrected copy out. */
function readSheet<Row>(file: ImportedSheet, reading: Reading<Row>): Placed<Row>[] {
  const { sheet, run } = reading
  const accepted = new Map<string, Placed<Row>>()
  for (const cells of readTable(file, reading)) {
    const place = { sheet: file.name, row: cells.number }
    run.attempt(place, () => {
      const row = sheet.readRow(cells)
      const { names, repeatedText } = sheet.identify(row)
      // The names are encoded as a list because joined text could collide: "a b" with "c" and "a"
      // with "b c" would look the same.
      const key = JSON.stringify(names.map(foldText))
      if (accepted.has(key)) throw new Error(repeatedText)
      accepted.set(key, { ...row, place })
    })
  }
  // A map keeps the order of insertion, so the rows stay in the order of the file.
  return [...accepted.values()]
}

function readTable(file: ImportedSheet, { area, sheet, run, leftOut }: Reading<unknown>): ImportRow<string>[] {
  // Reports one error for the whole sheet and returns no rows, so that none of it is applied.
  const refuseSheet = (row: number, message: string) => {
    run.refuse({ sheet: file.name, row }, message)
    return []
  }
  // Holds each heading in all translations, so a file made in another language is recognised as
  // well.
  const headings = mapValues(sheet.columns, translationsFor)
  const table = findImportTable(file, {
    required: sheet.required,
    percents: sheet.percents,
    find: header => mapValues(headings, texts => findWholeHeaderIndex(header, texts)),
  })
  if (!table) {
    // A blank sheet is no fault; it just adds nothing.
    if (file.rows.every(row => reasonToPassOver(row) === 'blank')) return []
    const columns = sheet.required.map(field => t(sheet.columns[field]!)).join(', ')
    return refuseSheet(file.rowNumbers[0]!, t(`export.${area}_err_cols_missing`, { columns }))
  }
  leftOut.push({ sheet: file.name, ...table.leftOut })
  // Counting starts at zero, so index 2000 is row 2001 of the table. With exactly 2000 rows there
  // is nothing at that index and the sheet passes.
  const firstTooMany = table.rows[MAX_ROWS_PER_SHEET]
  if (!firstTooMany) return table.rows
  return refuseSheet(firstTooMany.number, t(`export.${area}_err_too_many_rows`, { max: MAX_ROWS_PER_SHEET }))
}
