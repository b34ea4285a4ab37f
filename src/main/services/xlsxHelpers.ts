/** Everything that exports and imports of workbooks share. */

export {
  buildLabelMap,
  findHeaderIndex,
  findWholeHeaderIndex,
  isTemplateSampleRow,
  lookupByLabel,
  normalizeHeaderCell,
  parseImportNumber,
} from './workbook/importCells'
export { type ImportedSheet, readWorkbook, type SheetValue } from './workbook/readWorkbook'
export {
  buildHeaderRows,
  buildStyledWorksheet,
  kurusToTL,
  milliunitToQty,
  money,
  qty,
  type SheetCell,
  type SheetDef,
  todayFileSuffix,
} from './workbook/sheet'
export { appendSheet, type Workbook, writeSheets, writeWorkbook } from './workbook/writeWorkbook'
