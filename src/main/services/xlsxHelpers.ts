/** Everything that exports and imports of workbooks share. */

export { todayFileSuffix } from '../utils/dateUtils'
export {
  buildLabelMap,
  findHeaderIndex,
  findWholeHeaderIndex,
  isTemplateSampleRow,
  lookupByLabel,
  normalizeHeaderCell,
  parseImportNumber,
} from './workbook/importCells'
export { chooseImportFile, filledRows, readImportSheet } from './workbook/importFile'
export { type ImportedSheet, readWorkbook, type SheetValue } from './workbook/readWorkbook'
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
} from './workbook/sheet'
export { appendSheet, type Workbook, writeSheets, writeWorkbook } from './workbook/writeWorkbook'
