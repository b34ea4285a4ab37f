import type { CariAccount, CariAccountFilters, CariTransaction } from '../../../shared/api/cari'
import type { DateRange } from '../../../shared/api/contract'
import type { ExportResult } from '../../../shared/api/files'
import { ACCOUNT_TYPE_LABELS, CARI_TRANSACTION_TYPE_LABELS, labelOf } from '../../constants'
import { t } from '../../i18n'
import { formatDateLocal, todayLocal } from '../../utils/dateUtils'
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
import { getBalanceEffect, getCariAccountById, listCariAccounts } from './balances'
import { listCariTransactions } from './movements'

export function exportCariListToExcel(filters: CariAccountFilters = {}): Promise<ExportResult> {
  const sheet = tableSheet(buildHeaderRows(t('export.cari_list_title')), listCariAccounts(filters), [
    ['export.col_cari_name', account => account.name],
    ['export.col_cari_type', account => labelOf(ACCOUNT_TYPE_LABELS, account.account_type)],
    ['common.phone', account => account.phone],
    ['export.col_opening_balance_tl', account => lira(signedOpeningKurus(account))],
    ['export.col_current_balance_tl', account => lira(account.balance.netKurus)],
    ['common.notes', account => account.notes],
    ['common.status', account => t(account.is_active ? 'export.status_active' : 'export.status_passive')],
  ])
  return write({ ...sheet, letterhead: true }, `cari-listesi-${todayFileSuffix()}.xlsx`)
}

export async function exportCariTransactionsToExcel(
  cariAccountId: number,
  range: DateRange = {},
): Promise<ExportResult> {
  const account = getCariAccountById(cariAccountId)
  if (!account) throw new Error(t('export.err_cari_not_found'))
  const heading = buildHeaderRows(t('export.cari_transactions_title', { name: account.name }), periodText(range))
  const effectKurus = (movement: CariTransaction) => getBalanceEffect(movement, account)
  const sheet = tableSheet(heading, listCariTransactions(account.id, { ...range, status: 'active' }), [
    ['common.date', movement => formatDateLocal(dayOf(movement))],
    ['export.col_cari_name', () => account.name],
    ['export.col_transaction_type', movement => labelOf(CARI_TRANSACTION_TYPE_LABELS, movement.transaction_type)],
    ['common.description', movement => movement.description],
    ['export.col_debt_tl', movement => lira(Math.max(effectKurus(movement), 0))],
    ['export.col_credit_tl', movement => lira(Math.max(-effectKurus(movement), 0))],
    ['export.col_balance_effect_tl', movement => lira(effectKurus(movement))],
  ])
  return write({ ...sheet, letterhead: true }, `cari-hareketleri-${todayFileSuffix()}.xlsx`)
}

/** The import knows the two sample rows by their notes and skips them. */
export function downloadCariTemplate(): Promise<ExportResult> {
  const sheet = templateSheet('export.cari_tpl_note', [
    ['export.cari_tpl_col_name', t('export.cari_tpl_sample_name_a'), t('export.cari_tpl_sample_name_b')],
    ['export.cari_tpl_col_type', t('export.cari_tpl_sample_type_a'), t('export.cari_tpl_sample_type_b')],
    ['export.cari_tpl_col_phone', '0555 555 55 55', '0544 444 44 44'],
    ['export.cari_tpl_col_balance', 1000, -500],
    ['export.cari_tpl_col_notes', t('export.cari_tpl_sample_note_a'), t('export.cari_tpl_sample_note_b')],
  ])
  return write(sheet, 'cari-sablonu.xlsx')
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

function signedOpeningKurus(account: CariAccount): number {
  return getBalanceEffect({ transaction_type: 'opening', amount_kurus: account.opening_balance_kurus }, account)
}
