/*
 * Exports the year-end report as a single sheet. The build function takes just the year from the
 * filters, fetches the report and passes it to buildYearEndSheet, which stacks cash, sales,
 * purchase and monthly sections under one heading. The sheet's styling information refers to rows
 * by fixed position, so layout and indexes must change together.
 */
import type { YearEndReport } from '../../../shared/api/rapor/yearEnd'
import { t } from '../../i18n'
import { getYearEndReport } from '../rapor/yilSonuRaporService'
import { buildHeaderRows, lira, type SheetDef } from '../workbook/xlsxHelpers'
import type { Reports } from './report'

export const YEAR_END_REPORTS: Reports<'yearEndReport'> = {
  yearEndReport: {
    filePrefix: 'yil-sonu-raporu',
    subfolder: 'yilsonu',
    sheetName: 'export.sheet_rpt_yearEndReport',
    build: ({ year }) => ({ main: buildYearEndSheet(getYearEndReport(year)) }),
  },
}

export function buildYearEndSheet(report: YearEndReport): SheetDef {
  const { cashSummary, salesSummary, purchaseSummary } = report
  const rows = [
    ...buildHeaderRows(t('report.year_end_title'), t('report.filter_year', { year: report.year })),
    [t('report.section_cash_summary')],
    [t('report.col_total_income_tl'), lira(cashSummary.incomeKurus)],
    [t('report.label_total_expense_tl'), lira(cashSummary.expenseKurus)],
    [t('report.col_net_tl'), lira(cashSummary.netKurus)],
    [],
    [t('report.section_sales_summary')],
    [t('report.label_total_sale_tl'), lira(salesSummary.totalKurus)],
    [t('report.label_cash_sale_tl'), lira(salesSummary.cashKurus)],
    [t('report.label_pending_check_sales_tl'), lira(salesSummary.checkKurus)],
    [t('report.label_credit_sale_tl'), lira(salesSummary.cariKurus)],
    [t('report.label_sale_count'), salesSummary.count],
    [],
    [t('report.section_purchases_summary')],
    [t('report.label_total_purchase_tl'), lira(purchaseSummary.totalKurus)],
    [t('report.label_cash_purchase_tl'), lira(purchaseSummary.cashKurus)],
    [t('report.label_pending_check_purchases_tl'), lira(purchaseSummary.checkKurus)],
    [t('report.label_credit_purchase_tl'), lira(purchaseSummary.cariKurus)],
    [t('report.label_purchase_count'), purchaseSummary.count],
    [],
    [t('report.section_monthly')],
    [
      t('report.col_month'),
      t('report.col_cash_income_tl'),
      t('report.col_cash_expense_tl'),
      t('report.col_net_tl'),
      t('report.col_sale_tl'),
      t('report.col_purchase_tl'),
    ],
    ...report.monthlyBreakdown.map(month => [
      month.label,
      lira(month.incomeKurus),
      lira(month.expenseKurus),
      lira(month.netKurus),
      lira(month.salesKurus),
      lira(month.purchasesKurus),
    ]),
  ]
  // These positions count from 0 and hold only while the heading takes up four rows. The cash
  // label is then at 4; three figures and a blank row put the sales label at 9; five figures and a
  // blank row put purchases at 16 and, in the same way, the monthly label at 23, with its column
  // header at 24. Adding or removing a row above shifts all that follow. The months come last, so
  // their number doesn't matter.
  return { rows, headerRowIndex: 24, labelRows: [4, 9, 16, 23] }
}
