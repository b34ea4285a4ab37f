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
  isTemplateSampleRow,
  lookupByLabel,
  normalizeHeaderCell,
  parseImportNumber,
} from './importCells'
export { chooseImportFile, filledRows, readImportSheet, readImportSheets } from './importFile'
export { findImportTable, type ImportColumns, type ImportRow, readImportTable } from './importTable'
export { type ImportedSheet, readWorkbook, type SheetValue } from './readWorkbook'
export {
  buildHeaderRows,
  buildStyledWorksheet,
  kurusToTL,
  lira,
  milliunitToQty,
  money,
  qty,
  type SheetCell,
  type SheetDef,
} from './sheet'
export { appendSheet, type Workbook, writeSheets, writeWorkbook } from './writeWorkbook'
