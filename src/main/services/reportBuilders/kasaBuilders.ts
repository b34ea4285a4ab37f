/*
 * Builds the sheets of the daily, date range and monthly cash reports. Each `build` fetches a
 * report, makes a main sheet with totals above a table, and names the period for the VAT summary.
 * The range and monthly reports add a statistics sheet when they have transactions or days to
 * show. Small row functions are shared between the sheets, and their cells must stay in the order
 * of the matching header function. Totals come from the fetched report and are not added up again
 * here.
 */
import type {
  CashRangeReport,
  CashReportRow,
  CashTransactionType,
  DailyCashReport,
  DailyCashSummary,
  MonthlyCashReport,
  NetCashTotals,
} from '../../../shared/api/kasa'
import { percentOf, sumByLabel, sumByMonth } from '../../../shared/cashStatistics'
import { PARTICIPANT_CATEGORY_KEYS } from '../../../shared/labels'
import { KASA_CATEGORY_LABELS, labelOf } from '../../constants'
import { type TextKey, t } from '../../i18n'
import { formatDateLocal, monthKey } from '../../utils/dateUtils'
import { getCashRangeReport, getDailyCashReport, getMonthlyCashReport } from '../kasa/kasaRaporService'
import {
  buildHeaderRows,
  lira,
  rangeText,
  type Section,
  type SheetCell,
  type SheetDef,
  sectionsSheet,
  totalsAndTableSheet,
} from '../workbook/xlsxHelpers'
import { type Reports, statistics } from './report'

/**
 * Upper limit for each of the two lists of top days in the monthly statistics.
 */
const TOP_DAYS = 5

export const KASA_REPORTS: Reports<'dailyCash' | 'cashRange' | 'monthlyCash'> = {
  dailyCash: {
    filePrefix: 'kasa-raporu',
    subfolder: 'kasa',
    sheetName: 'export.sheet_rpt_dailyCash',
    // The VAT period is a single day, with the report's own date as both ends.
    build: ({ date, cash_account_id }) => {
      const report = getDailyCashReport(date, cash_account_id)
      return { main: buildDailyCashSheet(report), vatPeriod: { date_from: report.date, date_to: report.date } }
    },
  },
  cashRange: {
    filePrefix: 'kasa-raporu',
    subfolder: 'kasa',
    sheetName: 'export.sheet_rpt_cashRange',
    // The report itself serves as the VAT period, since it carries the dates it covers. Without
    // transactions there is no statistics sheet, but the main sheet is still built.
    build: filters => {
      const report = getCashRangeReport(filters)
      return {
        main: buildCashRangeSheet(report),
        extra: report.transactions.length > 0 ? [statistics(buildCashRangeStatsSheet(report))] : [],
        vatPeriod: report,
      }
    },
  },
  monthlyCash: {
    filePrefix: 'kasa-raporu',
    subfolder: 'kasa',
    sheetName: 'export.sheet_rpt_monthlyCash',
    // Tests for days rather than transactions, because the monthly report arrives already summed
    // by day.
    build: ({ year, month, cash_account_id }) => {
      const report = getMonthlyCashReport(year, month, cash_account_id)
      return {
        main: buildMonthlyCashSheet(report),
        extra: report.days.length > 0 ? [statistics(buildMonthlyCashStatsSheet(report))] : [],
        vatPeriod: report,
      }
    },
  },
}

function buildDailyCashSheet(report: DailyCashReport): SheetDef {
  const heading = buildHeaderRows(t('report.daily_cash_title'), t('report.filter_date', { date: report.date }))
  return totalsAndTable(heading, report, txHeaderRow(), report.transactions.map(txRow))
}

export function buildCashRangeSheet(report: CashRangeReport): SheetDef {
  const period = t('report.filter_range', { from: report.date_from, to: report.date_to })
  const heading = buildHeaderRows(t('report.range_cash_title'), period)
  return totalsAndTable(heading, report, txHeaderRow(), report.transactions.map(txRow))
}

export function buildMonthlyCashSheet(report: MonthlyCashReport): SheetDef {
  const period = t('report.filter_month', { month: monthKey(report.year, report.month) })
  const heading = buildHeaderRows(t('report.monthly_cash_title'), period)
  // A day carries the same three sums as the whole report, so one row function serves both the
  // days here and the months in the range statistics.
  const days = report.days.map(day => sumsRow(day.date, day))
  return totalsAndTable(heading, report, sumsHeaderRow('common.date'), days)
}

export function buildCashRangeStatsSheet(report: CashRangeReport): SheetDef {
  // The monthly sums hold income and expense but no net that is used, so the net is worked out for
  // each row below: 120000 less 45000 kurus gives 75000.
  const months = sumByMonth(report.transactions)
  return statisticsSheet(rangeText(report), [
    { title: 'report.section_summary', rows: summaryRows(report) },
    { title: 'report.section_income_cats', ...categoryTable(report, 'income') },
    { title: 'report.section_expense_cats', ...categoryTable(report, 'expense') },
    {
      title: 'report.section_monthly',
      header: sumsHeaderRow('report.col_month'),
      rows: months.map(sums => sumsRow(sums.month, { ...sums, netKurus: sums.incomeKurus - sums.expenseKurus })),
    },
  ])
}

export function buildMonthlyCashStatsSheet(report: MonthlyCashReport): SheetDef {
  // A day with either income or expense counts once, even if the two cancel out to a net of zero.
  // Days with neither are skipped.
  const activeDays = report.days.filter(day => day.incomeKurus > 0 || day.expenseKurus > 0).length
  const topDays: Section[] = [
    {
      title: 'report.section_top_income_days',
      header: [t('common.date'), t('report.col_income_tl')],
      rows: topDaysBy('incomeKurus', report.days),
    },
    {
      title: 'report.section_top_expense_days',
      header: [t('common.date'), t('report.col_expense_tl')],
      rows: topDaysBy('expenseKurus', report.days),
    },
  ]
  // A month with income but no expense loses the expense ranking altogether, rather than showing a
  // header with nothing under it. The summary always stays.
  return statisticsSheet(monthKey(report.year, report.month), [
    { title: 'report.section_summary', rows: [...summaryRows(report), [t('report.label_active_days'), activeDays]] },
    ...topDays.filter(section => section.rows.length > 0),
  ])
}

function totalsAndTable(
  heading: SheetCell[][],
  sums: NetCashTotals,
  header: SheetCell[],
  rows: SheetCell[][],
): SheetDef {
  // Any report with the three net totals fits here, which is why the daily, range and monthly
  // sheets share this block.
  const totals = [
    [t('report.col_total_income_tl'), lira(sums.incomeKurus)],
    [t('report.label_total_expense_tl'), lira(sums.expenseKurus)],
    [t('report.col_net_tl'), lira(sums.netKurus)],
  ]
  return totalsAndTableSheet({ heading, totals, header, rows })
}

function statisticsSheet(range: string, sections: Section[]): SheetDef {
  return sectionsSheet(t('report.stats_header', { range }), sections)
}

/**
 * Seven headers in the order of the cells in `txRow`; a column added to one must be added to the
 * other at the same place.
 */
function txHeaderRow(): SheetCell[] {
  return [
    t('common.date'),
    t('report.col_tip'),
    t('common.category'),
    t('common.description'),
    t('report.col_amount_tl'),
    t('report.col_related_cari'),
    t('kasa.col_property'),
  ]
}

/**
 * Any type other than `income` is labelled as an expense. The amount is written as stored, without
 * a sign, so the type column tells the direction.
 */
function txRow(tx: CashReportRow): SheetCell[] {
  return [
    formatDateLocal(tx.transaction_date),
    t(tx.transaction_type === 'income' ? 'common.income' : 'common.expense'),
    labelOf(KASA_CATEGORY_LABELS, tx.category),
    tx.description,
    lira(tx.amount_kurus),
    tx.cari_account_name,
    tx.property_title,
  ]
}

/**
 * The period column's header is passed in, as the rows below may be days or months. The rest
 * matches `sumsRow`.
 */
function sumsHeaderRow(period: TextKey): SheetCell[] {
  return [t(period), t('report.col_income_tl'), t('report.col_expense_tl'), t('report.col_net_tl')]
}

function sumsRow(period: string, sums: NetCashTotals): SheetCell[] {
  return [period, lira(sums.incomeKurus), lira(sums.expenseKurus), lira(sums.netKurus)]
}

/**
 * The last row compares net with income: a net of 50000 kurus on an income of 200000 is a margin
 * of one quarter. Its cell is a percentage, not an amount.
 */
function summaryRows(totals: NetCashTotals): SheetCell[][] {
  return [
    [t('report.col_total_income_tl'), lira(totals.incomeKurus)],
    [t('report.label_total_expense_tl'), lira(totals.expenseKurus)],
    [t('report.label_net_profit_tl'), lira(totals.netKurus)],
    [t('report.label_profit_margin_pct'), percentOf(totals.netKurus, totals.incomeKurus)],
  ]
}

function categoryTable(report: CashRangeReport, type: CashTransactionType): Omit<Section, 'title'> {
  // Shares are measured against the report's total for the same side, so income categories are
  // never compared with expenses.
  const totalKurus = type === 'income' ? report.incomeKurus : report.expenseKurus
  const categories = sumByLabel(report.transactions, type, statsCategoryLabel)
  return {
    header: [t('common.category'), t('report.col_amount_tl'), t('report.col_share_pct')],
    rows: categories.map(({ label, kurus }) => [label, lira(kurus), percentOf(kurus, totalKurus)]),
  }
}

function topDaysBy(side: 'incomeKurus' | 'expenseKurus', days: readonly DailyCashSummary[]): SheetCell[][] {
  // Filtering first makes a new array, so sorting leaves the report's days in their order. Daily
  // incomes of 0, 300, 500 and 300 give 500, 300, 300, with the two equal days in their original
  // order.
  const active = days.filter(day => day[side] > 0).sort((a, b) => b[side] - a[side])
  return active.slice(0, TOP_DAYS).map(day => [day.date, lira(day[side])])
}

/** Statistics tell apart what tour participants paid for; the tables of entries don't. */
function statsCategoryLabel(tx: CashReportRow): string {
  // The first listed column with a value decides the label, so the order of the key list matters
  // when an entry has several. Other categories give false here and skip the search.
  const link = tx.category === 'turizm_katilimci' && PARTICIPANT_CATEGORY_KEYS.find(([column]) => tx[column])
  // The fallback to the "other" label belongs to the category branch alone: it applies when the
  // category's own label comes out empty.
  return link ? t(link[1]) : labelOf(KASA_CATEGORY_LABELS, tx.category) || t('report.other_category')
}
