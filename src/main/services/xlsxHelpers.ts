/** Everything that exports and imports of workbooks share. */

export {
  buildLabelMap,
  findHeaderIndex,
  findWholeHeaderIndex,
  isTemplateSampleRow,
  type LabelLookup,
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
  type Worksheet,
} from './workbook/sheet'
export { appendSheet, sheetLabel, type Workbook, writeSheets, writeWorkbook } from './workbook/writeWorkbook'
