/** Everything that exports and imports of workbooks share. */

export { todayFileSuffix } from '../../utils/dateUtils'
export {
  type CardImport,
  commitCardImport,
  type DuplicateCheck,
  previewCardImport,
  type RowOutcome,
} from './cardImport'
export {
  buildLabelMap,
  findHeaderIndex,
  findWholeHeaderIndex,
  lookupByLabel,
  PAID_TYPE_ALIASES,
  PAID_TYPE_KEYS,
  parseImportDate,
  parseImportNumber,
  reasonToPassOver,
} from './importCells'
export { chooseImportFile, readImportSheets } from './importFile'
export { findImportTable, type ImportColumns, type ImportRow, type ImportTable, readImportTable } from './importTable'
export {
  periodText,
  rangeText,
  type Section,
  sectionsSheet,
  tableSheet,
  templateSheet,
  totalsAndTableSheet,
} from './layouts'
export { type ImportedSheet, readWorkbook, type SheetValue } from './readWorkbook'
export {
  buildHeaderRows,
  buildStyledWorksheet,
  lira,
  milliunitToQty,
  qty,
  quantityCell,
  type SheetCell,
  type SheetDef,
} from './sheet'
export { appendSheet, type Workbook, writeSheets, writeWorkbook } from './writeWorkbook'
