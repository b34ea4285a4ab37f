import type { BalanceReportRow, DueSection, DueTrackingReport } from '../../../shared/api/cari'
import { ACCOUNT_TYPE_LABELS, labelOf } from '../../constants'
import { type TextKey, t } from '../../i18n'
import { formatDateLocal } from '../../utils/dateUtils'
import { getCariBalanceReport, getVadeTakibi } from '../cari/cariRaporService'
import { buildHeaderRows, lira, type SheetDef, tableSheet } from '../workbook/xlsxHelpers'
import type { Reports } from './report'

const SECTIONS: readonly { key: DueSection; label: TextKey }[] = [
  { key: 'overdue', label: 'raporlar.overdue' },
  { key: 'upcoming', label: 'raporlar.upcoming_within_30' },
  { key: 'future', label: 'raporlar.future_label' },
]

export const CARI_REPORTS: Reports<'cariBalance' | 'vadeTakibi'> = {
  cariBalance: {
    filePrefix: 'cari-ozet',
    subfolder: 'cari',
    sheetName: 'export.sheet_rpt_cariBalance',
    build: filters => ({ main: buildCariBalanceSheet(getCariBalanceReport(filters)) }),
  },
  vadeTakibi: {
    filePrefix: 'vade-takibi-raporu',
    subfolder: 'cari',
    sheetName: 'export.sheet_rpt_vadeTakibi',
    build: filters => ({ main: buildVadeTakibiSheet(getVadeTakibi(), filters) }),
  },
}

function buildCariBalanceSheet(accounts: readonly BalanceReportRow[]): SheetDef {
  return tableSheet(buildHeaderRows(t('report.cari_balance_title')), accounts, [
    ['export.col_cari_name', account => account.name],
    ['export.col_cari_type', account => labelOf(ACCOUNT_TYPE_LABELS, account.account_type)],
    ['common.phone', account => account.phone],
    ['report.col_debt_to_us_tl', account => lira(account.debtToUsKurus)],
    ['report.col_our_debt_tl', account => lira(account.debtByUsKurus)],
    ['report.col_net_tl', account => lira(account.netKurus)],
    ['common.status', account => account.status],
  ])
}

/** The totals always cover all sections; the list below them only those that are open on the screen. */
export function buildVadeTakibiSheet(report: DueTrackingReport, filters: { sections?: unknown } = {}): SheetDef {
  const { sections } = filters
  const open = Array.isArray(sections) ? SECTIONS.filter(({ key }) => sections.includes(key)) : SECTIONS
  const total = (label: TextKey, kurus: number) => [t(label), lira(kurus)]
  const { totalOverdueKurus, totalUpcomingKurus, totalFutureKurus } = report
  const top = [
    ...buildHeaderRows(t('report.vade_takibi_title'), open.map(({ label }) => t(label)).join(', ') || '-'),
    total('raporlar.overdue', totalOverdueKurus),
    total('raporlar.upcoming_30', totalUpcomingKurus),
    total('raporlar.future_30', totalFutureKurus),
    total('raporlar.total_receivable', totalOverdueKurus + totalUpcomingKurus + totalFutureKurus),
    [],
  ]
  const header = [
    t('report.vade_col_section'),
    t('raporlar.col_cari_account'),
    t('raporlar.col_type_label'),
    t('raporlar.col_due_date'),
    t('raporlar.col_days_left'),
    t('report.col_amount_tl'),
    t('common.description'),
  ]
  const items = open.flatMap(({ key, label }) =>
    report[key].map(item => [
      t(label),
      item.cari_name,
      labelOf(ACCOUNT_TYPE_LABELS, item.account_type),
      formatDateLocal(item.due_date),
      daysText(item.daysLeft),
      lira(item.amount_kurus),
      item.description,
    ]),
  )
  return { rows: [...top, header, ...items], headerRowIndex: top.length }
}

function daysText(daysLeft: number): string {
  if (daysLeft === 0) return t('raporlar.today')
  return daysLeft < 0
    ? t('raporlar.days_passed', { days: -daysLeft })
    : t('raporlar.days_remaining', { days: daysLeft })
}
