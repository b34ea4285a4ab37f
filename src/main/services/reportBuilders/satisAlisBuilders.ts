/*
 * Builds the sales summary, purchase summary and top selling product reports. Sales and purchases
 * run through the same functions, and the document kind picks their wording from `TEXTS`. A
 * summary has a main sheet with figures above the list of documents and, when its count is above
 * zero, a statistics sheet with payment shares and perhaps a table of months. The top selling
 * report is a single table. Amounts are summed in kurus and converted when the cells are made.
 */
import type { DateRange } from '../../../shared/api/contract'
import {
  listedDocuments,
  type SummaryDocument,
  type SummaryReport,
  type TopSellingRow,
} from '../../../shared/api/rapor/trade'
import { type DocumentKindName, documentDate, documentNo } from '../../../shared/api/trade'
import { percentOf } from '../../../shared/cashStatistics'
import { labelOf, PAYMENT_TYPE_LABELS } from '../../constants'
import { type TextKey, t, unitLabel } from '../../i18n'
import { formatDateLocal } from '../../utils/dateUtils'
import { getVatEnabled } from '../settings/vatSettings'
import {
  getPurchaseSummaryReport,
  getSalesSummaryReport,
  getTopSellingProductsReport,
  paymentPartsOf,
} from '../trade/satisAlisRaporService'
import {
  buildHeaderRows,
  lira,
  milliunitToQty,
  periodText,
  rangeText,
  type Section,
  type SheetCell,
  type SheetDef,
  sectionsSheet,
  tableSheet,
  totalsAndTableSheet,
} from '../workbook/xlsxHelpers'
import { type ReportSheets, type Reports, statistics } from './report'

/**
 * Both kinds need the same set of keys, since the builders look up `TEXTS[kind]` without checking.
 * `as const` keeps each value a literal, so it can be checked as a text key.
 */
const TEXTS = {
  satis: {
    title: 'report.sales_summary_title',
    statsTitle: 'report.sales_stats_header',
    total: 'report.label_total_sales_tl',
    paid: 'report.label_cash_other_sales_tl',
    paidInBrief: 'report.label_cash_other_sales_brief_tl',
    checks: 'report.label_pending_check_sales_tl',
    onAccount: 'report.label_credit_sales_total_tl',
    onAccountInBrief: 'report.label_credit_sales_brief_tl',
    count: 'report.label_sale_records',
    quantity: 'report.label_sold_qty',
    number: 'report.col_sale_no',
    countInMonth: 'report.col_sales_count',
  },
  alis: {
    title: 'report.purchase_summary_title',
    statsTitle: 'report.purchase_stats_header',
    total: 'report.label_total_purchases_tl',
    paid: 'report.label_cash_other_purchases_tl',
    paidInBrief: 'report.label_cash_other_purchases_brief_tl',
    checks: 'report.label_pending_check_purchases_tl',
    onAccount: 'report.label_credit_purchases_total_tl',
    onAccountInBrief: 'report.label_credit_purchases_brief_tl',
    count: 'report.label_purchase_records',
    quantity: 'report.label_purchased_qty',
    number: 'report.col_purchase_no',
    countInMonth: 'report.col_purchase_count',
  },
} as const

/**
 * The labels `figureRows` needs. Either entry of `TEXTS` fits, and so does a copy with some labels
 * replaced, as the statistics sheet passes.
 */
type FigureLabels = Record<'total' | 'paid' | 'checks' | 'onAccount' | 'count' | 'quantity', TextKey>

export const TRADE_REPORTS: Reports<'salesSummary' | 'purchaseSummary' | 'topSellingProducts'> = {
  salesSummary: {
    filePrefix: 'satis-raporu',
    subfolder: 'satis',
    sheetName: 'export.sheet_rpt_salesSummary',
    build: period => summarySheets('satis', getSalesSummaryReport(period)),
  },
  purchaseSummary: {
    filePrefix: 'alis-raporu',
    subfolder: 'alis',
    sheetName: 'export.sheet_rpt_purchaseSummary',
    build: period => summarySheets('alis', getPurchaseSummaryReport(period)),
  },
  topSellingProducts: {
    filePrefix: 'en-cok-satilan-raporu',
    subfolder: 'satis',
    sheetName: 'export.sheet_rpt_topSellingProducts',
    build: filters => ({ main: buildTopSellingSheet(getTopSellingProductsReport(filters), filters) }),
  },
}

/**
 * An empty period still gives a main sheet, with its figures and a table without rows.
 */
function summarySheets(kind: DocumentKindName, report: SummaryReport): ReportSheets {
  return {
    main: buildSummarySheet(kind, report),
    extra: report.count > 0 ? [statistics(buildSummaryStatsSheet(kind, report))] : [],
  }
}

function buildSummarySheet(kind: DocumentKindName, report: SummaryReport): SheetDef {
  const texts = TEXTS[kind]
  // Read once for the whole sheet, so the header and each row agree on whether there is a VAT
  // cell. Otherwise a change in between could shift the total and status under the wrong headers.
  const hasVat = getVatEnabled()
  return totalsAndTableSheet({
    heading: buildHeaderRows(t(texts.title), periodText(report)),
    totals: figureRows(report, texts),
    header: [
      t('common.date'),
      t(texts.number),
      t('export.col_cari'),
      t('report.col_payment_type'),
      ...(hasVat ? [t('export.col_vat_tl')] : []),
      t('report.col_total_tl'),
      t('common.status'),
    ],
    rows: listedDocuments(report).map(document => [
      formatDateLocal(documentDate(document)),
      documentNo(document),
      document.cari_account_name,
      labelOf(PAYMENT_TYPE_LABELS, document.payment_type),
      ...(hasVat ? [lira(document.vat_total_kurus)] : []),
      lira(document.total_kurus),
      t(document.is_cancelled ? 'export.status_cancelled' : 'export.status_active'),
    ]),
  })
}

function buildSummaryStatsSheet(kind: DocumentKindName, report: SummaryReport): SheetDef {
  const texts = TEXTS[kind]
  // The shorter labels are spread after `texts` below, so they replace the long ones of the same
  // name; the other labels remain.
  const brief = { paid: texts.paidInBrief, onAccount: texts.onAccountInBrief }
  const sections: Section[] = [
    {
      title: 'report.section_general',
      rows: figureRows(report, { ...texts, ...brief, quantity: 'report.label_total_qty' }),
    },
    {
      title: 'report.section_payment_breakdown',
      header: [t('export.col_payment_type'), t('report.col_amount_tl'), t('report.col_share_pct')],
      rows: paymentRows(report),
    },
  ]
  // Counts months that have documents, not months in the period: a whole year with entries in
  // March alone gives one row.
  const months = monthRows(listedDocuments(report))
  // A single month would just repeat the figures above, so the table needs at least two.
  if (months.length > 1) {
    const header = [t('report.col_month'), t(texts.countInMonth), t('report.col_total_tl')]
    sections.push({ title: 'report.section_monthly', header, rows: months })
  }
  return sectionsSheet(t(texts.statsTitle, { range: rangeText(report) }), sections)
}

/** The amounts never hold VAT; that needs saying only where it is tracked. */
function buildTopSellingSheet(products: readonly TopSellingRow[], period: DateRange): SheetDef {
  // The VAT setting changes one header, never the amounts. Quantities are converted from
  // milliunits, and the unit has its own column so the quantity stays a number.
  return tableSheet(buildHeaderRows(t('report.top_selling_title'), periodText(period)), products, [
    ['export.col_product_name', product => product.product_name],
    ['report.col_sold_quantity', product => milliunitToQty(product.quantity_milliunit)],
    ['export.col_unit', product => String(unitLabel(product.unit))],
    [
      getVatEnabled() ? 'report.col_sale_total_ex_vat_tl' : 'report.col_sale_total_tl',
      product => lira(product.total_kurus),
    ],
    ['report.col_sale_count', product => product.sale_count],
  ])
}

/**
 * Row order is fixed here and shared by the main and statistics sheets; callers can change the
 * wording alone.
 */
function figureRows(report: SummaryReport, labels: FigureLabels): SheetCell[][] {
  return [
    [t(labels.total), lira(report.totalKurus)],
    [t(labels.paid), lira(report.cashKurus)],
    [t(labels.checks), lira(report.checkKurus)],
    [t(labels.onAccount), lira(report.cariKurus)],
    [t(labels.count), report.count],
    [t(labels.quantity), milliunitToQty(report.totalQuantityMilliunit)],
  ]
}

/** Largest first; equal ones as they first occur. Cheques are one row, cleared or not. */
function paymentRows(report: SummaryReport): SheetCell[][] {
  const sums = new Map<string, number>()
  for (const document of listedDocuments(report)) {
    // Parts already on the document are used first, and `paymentPartsOf` is asked when the field
    // is absent or empty of a value. An empty array still counts as present and adds nothing.
    const parts = ('payment_parts' in document && document.payment_parts) || paymentPartsOf(document)
    // One document may add to several types. Parts of 300 cash, 500 card and 400 cash end as cash
    // 700 and card 500.
    for (const part of parts) sums.set(part.payment_type, (sums.get(part.payment_type) ?? 0) + part.amount_kurus)
  }
  // The share is taken of the report's total, not of the sum of these rows. Sorting happens on the
  // kurus, before they become cells.
  return [...sums]
    .sort(([, a], [, b]) => b - a)
    .map(([type, kurus]) => [labelOf(PAYMENT_TYPE_LABELS, type), lira(kurus), percentOf(kurus, report.totalKurus)])
}

/** The earliest month first. */
function monthRows(newestFirst: readonly SummaryDocument[]): SheetCell[][] {
  // A map keeps keys in the order they were first added, and updating a month doesn't move it. The
  // final reversal relies on that.
  const months = new Map<string, { count: number; kurus: number }>()
  for (const document of newestFirst) {
    // The first seven characters of a date like 2024-03-15 are its year and month, 2024-03.
    const month = documentDate(document).slice(0, 7)
    const { count, kurus } = months.get(month) ?? { count: 0, kurus: 0 }
    // A document without a date gives an empty month and is left out of the table.
    if (month) months.set(month, { count: count + 1, kurus: kurus + document.total_kurus })
  }
  // Reversing replaces a sort, so the documents must arrive newest first. Dates in March, March
  // and February give March 2, February 1, which is turned into February, March.
  return [...months].reverse().map(([month, { count, kurus }]) => [month, count, lira(kurus)])
}
