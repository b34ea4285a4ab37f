import type { BalanceReportRow, DueSection, DueTrackingReport } from '../../../shared/api/cari'
import { ACCOUNT_TYPE_LABELS, labelOf } from '../../constants'
import { type TextKey, t } from '../../i18n'
import { formatDateLocal } from '../../utils/dateUtils'
import { buildHeaderRows, lira, type SheetDef } from '../workbook/xlsxHelpers'

const SECTIONS: readonly { key: DueSection; label: TextKey }[] = [
  { key: 'overdue', label: 'raporlar.overdue' },
  { key: 'upcoming', label: 'raporlar.upcoming_within_30' },
  { key: 'future', label: 'raporlar.future_label' },
]

export function buildCariBalanceSheet(accounts: readonly BalanceReportRow[]): SheetDef {
  const rows = [
    ...buildHeaderRows(t('report.cari_balance_title')),
    [
      t('export.col_cari_name'),
      t('export.col_cari_type'),
      t('common.phone'),
      t('report.col_debt_to_us_tl'),
      t('report.col_our_debt_tl'),
      t('report.col_net_tl'),
      t('common.status'),
    ],
    ...accounts.map(account => [
      account.name,
      labelOf(ACCOUNT_TYPE_LABELS, account.account_type),
      account.phone,
      lira(account.debtToUsKurus),
      lira(account.debtByUsKurus),
      lira(account.netKurus),
      account.status,
    ]),
  ]
  return { rows, headerRowIndex: 4 }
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
