import type { CariAccountFilters, CariTransaction, DateRange } from '../../../shared/api/cari'
import type { ExportResult } from '../../../shared/api/files'
import { ACCOUNT_TYPE_LABELS, CARI_TRANSACTION_TYPE_LABELS, labelOf } from '../../constants'
import { t } from '../../i18n'
import { formatDateLocal, todayLocal } from '../../utils/dateUtils'
import { exportSubfolder } from '../workbook/exportFolder'
import {
  buildHeaderRows,
  buildStyledWorksheet,
  lira,
  type SheetDef,
  todayFileSuffix,
  writeWorkbook,
} from '../workbook/xlsxHelpers'
import { getBalanceEffect, getCariAccountById, listCariAccounts } from './balances'
import { listCariTransactions } from './movements'

export function exportCariListToExcel(filters: CariAccountFilters = {}): Promise<ExportResult> {
  const accounts = listCariAccounts(filters).map(account => [
    account.name,
    labelOf(ACCOUNT_TYPE_LABELS, account.account_type),
    account.phone,
    lira(getBalanceEffect({ transaction_type: 'opening', amount_kurus: account.opening_balance_kurus }, account)),
    lira(account.balance.netKurus),
    account.notes,
    t(account.is_active ? 'export.status_active' : 'export.status_passive'),
  ])
  const header = [
    t('export.col_cari_name'),
    t('export.col_cari_type'),
    t('common.phone'),
    t('export.col_opening_balance_tl'),
    t('export.col_current_balance_tl'),
    t('common.notes'),
    t('common.status'),
  ]
  const rows = [...buildHeaderRows(t('export.cari_list_title')), header, ...accounts]
  return write({ rows, headerRowIndex: 4, letterhead: true }, `cari-listesi-${todayFileSuffix()}.xlsx`)
}

export async function exportCariTransactionsToExcel(
  cariAccountId: number,
  range: DateRange = {},
): Promise<ExportResult> {
  const account = getCariAccountById(cariAccountId)
  if (!account) throw new Error(t('export.err_cari_not_found'))
  const { date_from, date_to } = range
  const movements = listCariTransactions(account.id, { date_from, date_to, status: 'active' }).map(movement => {
    const effectKurus = getBalanceEffect(movement, account)
    return [
      formatDateLocal(dayOf(movement)),
      account.name,
      labelOf(CARI_TRANSACTION_TYPE_LABELS, movement.transaction_type),
      movement.description,
      lira(Math.max(effectKurus, 0)),
      lira(Math.max(-effectKurus, 0)),
      lira(effectKurus),
    ]
  })
  const header = [
    t('common.date'),
    t('export.col_cari_name'),
    t('export.col_transaction_type'),
    t('common.description'),
    t('export.col_debt_tl'),
    t('export.col_credit_tl'),
    t('export.col_balance_effect_tl'),
  ]
  const filter = date_from || date_to ? `${date_from || ''} - ${date_to || ''}` : null
  const title = t('export.cari_transactions_title', { name: account.name })
  const rows = [...buildHeaderRows(title, filter), header, ...movements]
  return write({ rows, headerRowIndex: 4, letterhead: true }, `cari-hareketleri-${todayFileSuffix()}.xlsx`)
}

/** The import knows the two sample rows by their notes and skips them. */
export function downloadCariTemplate(): Promise<ExportResult> {
  const header = [
    t('export.cari_tpl_col_name'),
    t('export.cari_tpl_col_type'),
    t('export.cari_tpl_col_phone'),
    t('export.cari_tpl_col_balance'),
    t('export.cari_tpl_col_notes'),
  ]
  const samples = [
    [
      t('export.cari_tpl_sample_name_a'),
      t('export.cari_tpl_sample_type_a'),
      '0555 555 55 55',
      1000,
      t('export.cari_tpl_sample_note_a'),
    ],
    [
      t('export.cari_tpl_sample_name_b'),
      t('export.cari_tpl_sample_type_b'),
      '0544 444 44 44',
      -500,
      t('export.cari_tpl_sample_note_b'),
    ],
  ]
  return write({ rows: [[t('export.cari_tpl_note')], [], header, ...samples], headerRowIndex: 2 }, 'cari-sablonu.xlsx')
}

function write(sheet: SheetDef & { letterhead?: boolean }, fileName: string): Promise<ExportResult> {
  return writeWorkbook(buildStyledWorksheet(sheet), {
    folder: exportSubfolder('cari'),
    fileName,
    sheetName: t('export.sheet_cari'),
  })
}

/** Movements carry a calendar day; only the opening row may carry the moment it was written, whose day is local. */
function dayOf({ transaction_type, transaction_date }: CariTransaction): string {
  const isMoment = transaction_type === 'opening' && transaction_date.length > 'YYYY-MM-DD'.length
  return isMoment ? todayLocal(new Date(transaction_date)) : transaction_date
}
