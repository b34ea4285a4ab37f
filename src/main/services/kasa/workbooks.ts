import type { ExportResult } from '../../../shared/api/files'
import type { CashListFilters } from '../../../shared/api/kasa'
import { KASA_CATEGORY_LABELS, KASA_TRANSACTION_TYPE_LABELS, labelOf, PAYMENT_TYPE_LABELS } from '../../constants'
import { t } from '../../i18n'
import { formatDateLocal } from '../../utils/dateUtils'
import { exportSubfolder } from '../workbook/exportFolder'
import {
  buildHeaderRows,
  buildStyledWorksheet,
  lira,
  periodText,
  type SheetDef,
  tableSheet,
  templateSheet,
  todayFileSuffix,
  writeWorkbook,
} from '../workbook/xlsxHelpers'
import { listCashTransactions } from './lists'

export async function exportCashTransactionsToExcel(filters: CashListFilters = {}): Promise<ExportResult> {
  const entries = listCashTransactions({ ...filters, show_cancelled: false })
  const sheet = tableSheet(buildHeaderRows(t('export.kasa_title'), filterText(filters)), entries, [
    ['common.date', row => formatDateLocal(row.transaction_date)],
    ['export.col_transaction_type', row => labelOf(KASA_TRANSACTION_TYPE_LABELS, row.transaction_type)],
    ['common.category', row => labelOf(KASA_CATEGORY_LABELS, row.category)],
    ['common.description', row => row.description],
    ['common.income', row => lira(row.transaction_type === 'income' ? row.amount_kurus : 0)],
    ['common.expense', row => lira(row.transaction_type === 'expense' ? row.amount_kurus : 0)],
    ['export.col_payment_type', row => labelOf(PAYMENT_TYPE_LABELS, row.payment_type)],
    ['kasa.col_property', row => row.property_title],
  ])
  return write({ ...sheet, letterhead: true }, `kasa-hareketleri-${todayFileSuffix()}.xlsx`)
}

/** The import knows the sample row by its description and skips it. */
export function downloadKasaTemplate(): Promise<ExportResult> {
  const sheet = templateSheet('export.kasa_tpl_note', [
    ['export.kasa_tpl_col_date', '01.01.2026'],
    ['export.kasa_tpl_col_type', t('export.kasa_tpl_sample_type')],
    ['export.kasa_tpl_col_category', t('export.kasa_tpl_sample_category')],
    ['export.kasa_tpl_col_description', t('export.kasa_tpl_sample_description')],
    ['export.kasa_tpl_col_amount', 1000],
    ['export.kasa_tpl_col_payment', t('export.kasa_tpl_sample_payment')],
  ])
  return write(sheet, 'kasa-sablonu.xlsx')
}

function filterText(filters: CashListFilters): string {
  const { search } = filters
  const parts = [
    periodText(filters),
    labelOf(KASA_TRANSACTION_TYPE_LABELS, filters.transaction_type),
    labelOf(KASA_CATEGORY_LABELS, filters.category),
    labelOf(PAYMENT_TYPE_LABELS, filters.payment_type),
    search ? t('export.search_filter', { term: search }) : '',
  ]
  return parts.filter(Boolean).join(', ')
}

function write(sheet: SheetDef & { letterhead?: boolean }, fileName: string): Promise<ExportResult> {
  return writeWorkbook(buildStyledWorksheet(sheet), {
    folder: exportSubfolder('kasa'),
    fileName,
    sheetName: t('export.sheet_cash'),
  })
}
