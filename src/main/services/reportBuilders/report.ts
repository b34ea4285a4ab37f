import type { ReportFilters, ReportType } from '../../../shared/api/rapor'
import type { VatFilters } from '../../../shared/api/rapor/vat'
import { type TextKey, t } from '../../i18n'
import type { ExportArea } from '../workbook/exportFolder'
import type { SheetDef } from '../workbook/xlsxHelpers'

export interface ReportSheets {
  main: SheetDef
  /** Further sheets, in their order; they carry no letterhead. */
  extra?: { name: string; sheet: SheetDef }[]
  /** While VAT is tracked, the summary of this period is the last sheet. */
  vatPeriod?: VatFilters
}

export interface Report<Filters> {
  filePrefix: string
  subfolder: ExportArea
  sheetName: TextKey
  /** Reads the data again, so the workbook never shows older figures than the books hold. */
  build: (filters: Filters) => ReportSheets
}

/** What an area says of its reports; `rapor/exportService` writes the workbooks. */
export type Reports<Types extends ReportType> = { [Type in Types]: Report<ReportFilters[Type]> }

export function statistics(sheet: SheetDef): { name: string; sheet: SheetDef } {
  return { name: t('export.sheet_stats'), sheet }
}
