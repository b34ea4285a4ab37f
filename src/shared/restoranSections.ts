import type { RestaurantReportData } from './api/restoran'
import { sumOf } from './arithmetic'
import type { TextKey } from './translator'

/** The restaurant report's lists as data. The tables, the charts and the workbook differ only in how they write a cell. */

export interface CellWriter<Cell> {
  translate(key: TextKey): string
  paymentType(type: string): string
  day(day: string): string
  moment(stamp: string): string
  hour(hour: number): string
  count(count: number): Cell
  quantity(milliunits: number): Cell
  money(kurus: number): Cell
  share(wholePercent: number): Cell
}

interface ReportColumn<Row, Cell> {
  header: TextKey
  /** A sheet's amounts are bare numbers, so there the heading names the currency. */
  sheetHeader?: TextKey
  /** How a table on the screen sets it. */
  kind?: 'grow' | 'cut' | 'wrap' | 'number' | 'amount'
  cell(row: Row): Cell | string
}

export interface ReportSection<Row, Cell> {
  title: TextKey
  /** The first one tells the rows apart. */
  columns: ReportColumn<Row, Cell>[]
  rows: Row[]
}

export function reportSections<Cell>(report: RestaurantReportData, write: CellWriter<Cell>) {
  const section = <Row>(title: TextKey, rows: Row[], columns: NoInfer<ReportColumn<Row, Cell>>[]) => ({
    title,
    rows,
    columns,
  })
  const numbers =
    (kind: 'number' | 'amount', as: (value: number) => Cell) =>
    <Field extends string>(field: Field, header: TextKey, sheetHeader?: TextKey) => ({
      header,
      sheetHeader,
      kind,
      cell: (row: Record<Field, number>) => as(row[field]),
    })
  const count = numbers('number', write.count)
  const amount = numbers('amount', write.money)
  const text = <Field extends string>(
    kind: 'grow' | 'cut' | 'wrap',
    field: Field,
    header: TextKey,
    none?: TextKey,
  ) => ({
    header,
    kind,
    cell: (row: Record<Field, string | null>) => row[field] || (none ? write.translate(none) : ''),
  })

  const quantity = numbers('number', write.quantity)('quantity_milliunit', 'restoran_rapor.col_quantity')
  const revenue = amount('total_kurus', 'restoran_rapor.col_revenue', 'restoran_rapor.xl_col_revenue')
  const value = amount('value_kurus', 'restoran_rapor.col_value', 'restoran_rapor.xl_col_value')
  const tabs = count('tab_count', 'restoran_rapor.col_tab_count')
  const sales = count('sale_count', 'restoran_rapor.col_sale_count')
  const product = text('grow', 'product_name', 'restoran_rapor.col_product')
  const table = text('cut', 'table_no', 'restoran_rapor.col_table')
  const reason = text('wrap', 'reason', 'restoran_rapor.col_reason', 'restoran_rapor.no_reason')
  const time = { header: 'restoran_rapor.col_time', cell: (row: { at: string }) => write.moment(row.at) } as const
  const collectedKurus = totalKurusOf(report.payments)

  return {
    daily: section('restoran_rapor.daily_title', report.daily, [
      { header: 'common.date', cell: row => write.day(row.date) },
      tabs,
      quantity,
      revenue,
    ]),
    topProducts: section('restoran_rapor.top_products_title', report.topProducts, [product, quantity, revenue]),
    categories: section('restoran_rapor.categories_title', report.categories, [
      text('grow', 'category_name', 'restoran_rapor.col_category', 'restoran_rapor.uncategorized'),
      quantity,
      revenue,
    ]),
    tables: section('restoran_rapor.tables_title', report.tables, [table, tabs, revenue]),
    payments: section('restoran_rapor.payments_title', report.payments, [
      {
        header: 'raporlar.col_payment_type',
        sheetHeader: 'export.col_payment_type',
        cell: row => write.paymentType(row.payment_type),
      },
      sales,
      revenue,
      {
        header: 'restoran_rapor.col_share',
        kind: 'number',
        cell: row => write.share(sharePct(row.total_kurus, collectedKurus)),
      },
    ]),
    hours: section('restoran_rapor.hours_title', report.hours, [
      { header: 'restoran_rapor.col_hour', cell: row => write.hour(row.hour) },
      sales,
      revenue,
    ]),
    losses: [
      section('restoran_rapor.voided_items_title', report.voidedItems, [time, table, product, quantity, value, reason]),
      section('restoran_rapor.cancelled_tabs_title', report.cancelledTabs, [time, table, value, reason]),
      section('restoran_rapor.comp_products_title', report.complimentaryByProduct, [
        product,
        quantity,
        value,
        text('wrap', 'notes', 'restoran_rapor.col_note', 'restoran_rapor.no_reason'),
      ]),
      section('restoran_rapor.discounted_tabs_title', report.discountedTabs, [
        { header: 'common.date', cell: row => write.day(row.sale_date) },
        table,
        count('item_count', 'restoran_rapor.col_item_count'),
        amount('discount_kurus', 'restoran_rapor.col_discount', 'restoran_rapor.xl_col_discount'),
      ]),
    ] as ReportSection<object, Cell>[],
  }
}

export function totalKurusOf(rows: { total_kurus: number }[]): number {
  return sumOf(rows, row => row.total_kurus)
}

/** A whole percentage, halves up. */
export function sharePct(part: number, total: number): number {
  return total > 0 ? Math.round((part * 100) / total) : 0
}
