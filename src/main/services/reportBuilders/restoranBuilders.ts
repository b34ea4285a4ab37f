/*
 * Builds the restaurant report's main sheet and, when there are tabs, a statistics sheet. Shared
 * section definitions supply columns and rows, and `sheetCells` tells them how to write each kind
 * of value for a workbook. `tableOf` turns such a section into translated headers and cells, while
 * `sharesOf` first swaps the later columns for an amount and a share. Summary and loss figures are
 * written out by hand as labelled rows. Both sheets start from the same fetched report.
 */
import type { RestaurantReportData } from '../../../shared/api/restoran'
import {
  type CellWriter,
  type ReportSection,
  reportSections,
  sharePct,
  totalKurusOf,
} from '../../../shared/restoranSections'
import { labelOf, PAYMENT_TYPE_LABELS } from '../../constants'
import { getNumberLocale, type TextKey, t } from '../../i18n'
import { getRestoranReport } from '../restoran/restoranRaporService'
import {
  lira,
  milliunitToQty,
  periodText,
  quantityCell,
  rangeText,
  type Section,
  type SheetCell,
  type SheetDef,
  sectionsSheet,
} from '../workbook/xlsxHelpers'
import { type Reports, statistics } from './report'

/**
 * A text key followed by any number of cells; `labelled` translates the key and leaves the cells
 * as they are.
 */
type Line = [label: TextKey, ...cells: SheetCell[]]

export const RESTORAN_REPORTS: Reports<'restoranReport'> = {
  restoranReport: {
    filePrefix: 'restoran-raporu',
    subfolder: 'restoran',
    sheetName: 'export.sheet_rpt_restoranReport',
    // The main sheet is built even for a period without tabs; the statistics are then left out.
    build: filters => {
      const report = getRestoranReport(filters)
      return {
        main: buildRestoranReportSheet(report),
        extra: report.tabCount > 0 ? [statistics(buildRestoranStatsSheet(report))] : [],
      }
    },
  },
}

function buildRestoranReportSheet(report: RestaurantReportData): SheetDef {
  const { daily, topProducts, categories, tables, losses } = reportSections(report, sheetCells())
  // The loss tables come as a group: if one has rows, all are added, including empty ones. If none
  // has, just the loss figures remain.
  const sections: Section[] = [
    { title: 'restoran_rapor.section_summary', rows: summaryRows(report) },
    ...[daily, topProducts, categories, tables].map(tableOf<object>),
    { title: 'restoran_rapor.loss_title', rows: lossRows(report) },
    ...(losses.some(({ rows }) => rows.length > 0) ? losses.map(tableOf) : []),
  ]
  return sectionsSheet(t('restoran_rapor.xl_title'), sections, periodText(report))
}

function buildRestoranStatsSheet(report: RestaurantReportData): SheetDef {
  const { payments, categories, hours } = reportSections(report, sheetCells())
  // The bases differ on purpose of meaning: payments and categories are measured against their own
  // sums, hours against the report's revenue. The payment title stands after the spread so that it
  // replaces the section's own.
  return sectionsSheet(t('restoran_rapor.stats_header', { range: rangeText(report) }), [
    { title: 'report.section_general', rows: summaryRows(report) },
    // Of the collections, not of the revenue: with deposits the two fall on different days.
    { ...sharesOf(payments, totalKurusOf(payments.rows)), title: 'report.section_payment_breakdown' },
    sharesOf(categories, totalKurusOf(categories.rows)),
    sharesOf(hours, report.totalKurus, { keptColumns: 2 }),
    {
      title: 'restoran_rapor.loss_title',
      header: (
        [
          'restoran_rapor.col_metric',
          'restoran_rapor.col_count',
          'report.col_amount_tl',
          'report.col_share_pct',
        ] as const
      ).map(key => t(key)),
      rows: lossShareRows(report),
    },
  ])
}

function summaryRows(report: RestaurantReportData): SheetCell[][] {
  // Tabs without a guest count add a one-cell note directly below the guest figures it qualifies.
  // With zero guests the average shows a dash instead of an amount.
  const missing = report.guestMissingTabCount
  return [
    ...labelled(
      ['restoran_rapor.xl_total_revenue', lira(report.totalKurus)],
      ['restoran_rapor.tab_count', report.tabCount],
      ['restoran_rapor.xl_average_tab', lira(report.averageTabKurus)],
      ['restoran_rapor.guest_total', report.guestTotal],
      ['restoran_rapor.xl_average_per_guest', report.guestTotal > 0 ? lira(report.averagePerGuestKurus) : '-'],
    ),
    ...(missing > 0 ? [[t('restoran_rapor.guest_missing_note', { count: missing })]] : []),
    ...labelled(
      ['restoran_rapor.sold_quantity', quantityCell(report.soldQuantityMilliunit)],
      ['restoran_rapor.complimentary_quantity', quantityCell(report.complimentaryQuantityMilliunit)],
    ),
  ]
}

function lossRows(report: RestaurantReportData): SheetCell[][] {
  // This quantity goes into a sentence, not a numeric cell, so it is formatted as text in the
  // user's number locale first.
  const comps = milliunitToQty(report.complimentaryQuantityMilliunit).toLocaleString(getNumberLocale())
  return [
    [t('restoran_rapor.complimentary_value'), lira(report.complimentaryValueKurus)],
    [t('restoran_rapor.comp_fire_qty_sub', { qty: comps })],
    ...labelled(
      ['restoran_rapor.discount_total', lira(report.discountTotalKurus)],
      ['restoran_rapor.deleted_count', report.voidedItemCount],
      ['restoran_rapor.voided_quantity', quantityCell(report.voidedItemQuantityMilliunit)],
      ['restoran_rapor.deleted_value', lira(report.voidedItemValueKurus)],
      ['restoran_rapor.voided_with_reason', report.voidedItemWithReasonCount],
      ['restoran_rapor.voided_without_reason', report.voidedItemWithoutReasonCount],
      ['restoran_rapor.cancelled_tab_count', report.cancelledTabCount],
      ['restoran_rapor.cancelled_tab_value', lira(report.cancelledTabValueKurus)],
      ['restoran_rapor.cancelled_tab_with_reason', report.cancelledTabWithReasonCount],
    ),
  ]
}

function lossShareRows(report: RestaurantReportData): SheetCell[][] {
  const { complimentaryValueKurus, discountTotalKurus, voidedItemCount, cancelledTabCount } = report
  // Adds back what was discounted or given away. Revenue of 90000, discounts of 6000 and
  // complimentary items of 4000 kurus make a base of 100000, so the discounts are 6% of it. Voided
  // items and cancelled tabs are not part of this base.
  const grossKurus = report.totalKurus + discountTotalKurus + complimentaryValueKurus
  // Fills the last two columns, amount and share; the caller supplies the count or a blank before
  // them.
  const ofGross = (kurus: number) => [lira(kurus), sharePct(kurus, grossKurus)]
  // Fills all three columns after the label and leaves the amount blank. With 8 voided items, 6 of
  // them with a reason, the share is 6 of 8, not a share of money.
  const among = (count: number, allCount: number) => [count, '', sharePct(count, allCount)]
  return labelled(
    [
      'restoran_rapor.complimentary_value',
      quantityCell(report.complimentaryQuantityMilliunit),
      ...ofGross(complimentaryValueKurus),
    ],
    ['restoran_rapor.discount_total', '', ...ofGross(discountTotalKurus)],
    ['restoran_rapor.voided_card', voidedItemCount, lira(report.voidedItemValueKurus), ''],
    ['restoran_rapor.voided_with_reason', ...among(report.voidedItemWithReasonCount, voidedItemCount)],
    ['restoran_rapor.voided_without_reason', ...among(report.voidedItemWithoutReasonCount, voidedItemCount)],
    ['restoran_rapor.cancelled_tab_card', cancelledTabCount, lira(report.cancelledTabValueKurus), ''],
    ['restoran_rapor.cancelled_tab_with_reason', ...among(report.cancelledTabWithReasonCount, cancelledTabCount)],
  )
}

/** The section's first columns, then each row's amount and its share of the base. */
function sharesOf<Row extends { total_kurus: number }>(
  section: ReportSection<Row, SheetCell>,
  baseKurus: number,
  { keptColumns = 1 } = {},
): Section {
  // Keeps one leading column unless told otherwise; the hours keep two. Whatever followed in the
  // original section is dropped, and both new columns read `total_kurus`, which is why the row
  // type must have it.
  return tableOf<Row>({
    ...section,
    columns: [
      ...section.columns.slice(0, keptColumns),
      { header: 'report.col_amount_tl', cell: row => lira(row.total_kurus) },
      { header: 'report.col_share_pct', cell: row => sharePct(row.total_kurus, baseKurus) },
    ],
  })
}

/**
 * Headers and cells both run over `columns`, so they can't get out of step. A header meant for
 * sheets wins over the general one.
 */
function tableOf<Row>({ title, columns, rows }: ReportSection<Row, SheetCell>): Section {
  return {
    title,
    header: columns.map(column => t(column.sheetHeader ?? column.header)),
    rows: rows.map(row => columns.map(column => column.cell(row))),
  }
}

function labelled(...lines: Line[]): SheetCell[][] {
  return lines.map(([label, ...cells]) => [t(label), ...cells])
}

/**
 * Made anew for each sheet, so the number locale is the one in force at that moment.
 */
function sheetCells(): CellWriter<SheetCell> {
  const locale = getNumberLocale()
  // A bare date such as 2024-03-01 is parsed as midnight UTC. Formatting it in UTC keeps the day;
  // a zone west of UTC would show the day before.
  const days = new Intl.DateTimeFormat(locale, { timeZone: 'UTC' })
  // Text that doesn't parse as a date is passed through unchanged. Without this test the day
  // formatter would throw a RangeError on it.
  const readAs = (write: (moment: Date) => string) => (stored: string) =>
    Number.isNaN(Date.parse(stored)) ? stored : write(new Date(stored))
  return {
    translate: t,
    paymentType: type => labelOf(PAYMENT_TYPE_LABELS, type),
    day: readAs(days.format),
    moment: readAs(moment => moment.toLocaleString(locale)),
    hour: hourLabel,
    // Counts stay plain numbers, so the sheet can calculate with them; `share` below does the
    // same.
    count: count => count,
    quantity: quantityCell,
    money: lira,
    share: percent => percent,
  }
}

function hourLabel(hour: number): string {
  // Pads to two digits: hour 9 becomes "09:00 - 09:59".
  const digits = String(hour).padStart(2, '0')
  return `${digits}:00 - ${digits}:59`
}
