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
  type SheetDef,
  todayFileSuffix,
  writeWorkbook,
} from '../workbook/xlsxHelpers'
import { listCashTransactions } from './lists'

export async function exportCashTransactionsToExcel(filters: CashListFilters = {}): Promise<ExportResult> {
  const entries = listCashTransactions({ ...filters, show_cancelled: false }).map(row => [
    formatDateLocal(row.transaction_date),
    labelOf(KASA_TRANSACTION_TYPE_LABELS, row.transaction_type),
    labelOf(KASA_CATEGORY_LABELS, row.category),
    row.description,
    lira(row.transaction_type === 'income' ? row.amount_kurus : 0),
    lira(row.transaction_type === 'expense' ? row.amount_kurus : 0),
    labelOf(PAYMENT_TYPE_LABELS, row.payment_type),
    row.property_title,
  ])
  const header = [
    t('common.date'),
    t('export.col_transaction_type'),
    t('common.category'),
    t('common.description'),
    t('common.income'),
    t('common.expense'),
    t('export.col_payment_type'),
    t('kasa.col_property'),
  ]
  const rows = [...buildHeaderRows(t('export.kasa_title'), filterText(filters)), header, ...entries]
  return write({ rows, headerRowIndex: 4, letterhead: true }, `kasa-hareketleri-${todayFileSuffix()}.xlsx`)
}

/** The import knows the sample row by its description and skips it. */
export function downloadKasaTemplate(): Promise<ExportResult> {
  const header = [
    t('export.kasa_tpl_col_date'),
    t('export.kasa_tpl_col_type'),
    t('export.kasa_tpl_col_category'),
    t('export.kasa_tpl_col_description'),
    t('export.kasa_tpl_col_amount'),
    t('export.kasa_tpl_col_payment'),
  ]
  const sample = [
    '01.01.2026',
    t('export.kasa_tpl_sample_type'),
    t('export.kasa_tpl_sample_category'),
    t('export.kasa_tpl_sample_description'),
    1000,
    t('export.kasa_tpl_sample_payment'),
  ]
  return write({ rows: [[t('export.kasa_tpl_note')], [], header, sample], headerRowIndex: 2 }, 'kasa-sablonu.xlsx')
}

function filterText(filters: CashListFilters): string {
  const { date_from: from, date_to: to, search } = filters
  const parts = [
    from || to ? `${from || ''} - ${to || ''}` : '',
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
