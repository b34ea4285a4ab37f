/*
 * Builds a styled workbook from a workbook kind and writes it to the export folder of its area. An
 * export and a template differ only in the file suffix and in the rows they ask of each sheet; one
 * shared function puts the instructions first and then the data sheets in the order of the kind.
 */
import type { ExportResult } from '../../../../shared/api/files'
import { t } from '../../../i18n'
import { exportSubfolder } from '../../workbook/exportFolder'
import {
  appendSheet,
  buildStyledWorksheet,
  type SheetCell,
  todayFileSuffix,
  type Workbook,
  writeSheets,
} from '../../workbook/xlsxHelpers'
import type { DataSheet, WorkbookKind } from './workbookKind'

const HOWTO_WIDTH = 120
const HOWTO_LINES = [1, 2, 3, 4, 5, 6, 7, 8, 9] as const

export function exportWorkbook<Rows>(kind: WorkbookKind<Rows, unknown>): Promise<ExportResult> {
  return write(kind, todayFileSuffix(), sheet => sheet.exportRows())
}

export function writeTemplate<Rows>(kind: WorkbookKind<Rows, unknown>): Promise<ExportResult> {
  const note = t(`export.${kind.area}_sample_note`)
  // The note is added to the texts that a sheet passes through this function, and by it an import
  // skips the row.
  return write(kind, 'sablonu', sheet => sheet.sampleRows(text => `${t(text)} (${note})`))
}

function write<Rows>(
  { area, sheets }: WorkbookKind<Rows, unknown>,
  fileSuffix: string,
  rowsOf: (sheet: DataSheet<string, unknown>) => Record<string, SheetCell>[],
): Promise<ExportResult> {
  const workbook: Workbook = []
  const howTo = [[t(`export.${area}_howto_title`)], [], ...HOWTO_LINES.map(line => [t(`export.${area}_howto_${line}`)])]
  appendSheet(workbook, buildStyledWorksheet({ rows: howTo, proseWidth: HOWTO_WIDTH }), t(`export.${area}_sheet_howto`))
  for (const sheet of Object.values<DataSheet<string, unknown>>(sheets)) {
    const fields = Object.keys(sheet.columns)
    const header = Object.values(sheet.columns).map(heading => t(heading))
    // Cells are picked in the order of the columns, so they stay under their headings; a field
    // that a row lacks leaves its cell undefined.
    const rows = [header, ...rowsOf(sheet).map(row => fields.map(field => row[field]))]
    appendSheet(workbook, buildStyledWorksheet({ rows, headerRowIndex: 0 }), t(sheet.name))
  }
  return writeSheets(workbook, { folder: exportSubfolder(area), fileName: `${area}-${fileSuffix}.xlsx` })
}
