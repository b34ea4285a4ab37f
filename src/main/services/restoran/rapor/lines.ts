import type { SoldProduct } from '../../../../shared/api/restoran'
import { statement } from '../../../database/db'
import { LINE_GROSS_SQL, LINE_NET_SQL } from '../tabs/views'
import { dayInPeriod, type Period } from './period'

/**
 * The report's lines: those of tabs that a live sale of the period has paid. Ten years hold a million of them, so the
 * database adds them up twice, by sale and by product, each in the order of the lowest line id.
 */

/** A sale pays lines of one tab only: no paid line is ever moved. */
export interface TabSale {
  day: string
  created_at: string
  payment_type: string
  cari_account_id: number | null
  has_deposits: 0 | 1
  open_tab_id: number
  table_no: string
  guest_count: number | null
  net_kurus: number
  sold_milliunit: number
  discount_kurus: number
  discounted_count: number
  first_discounted_id: number | null
}

/** The sold lines of a product, or its comps with one note. */
export interface ProductLines extends SoldProduct {
  category_id: number | null
  category_name: string | null
  is_comp: 0 | 1
  comp_note: string | null
  gross_kurus: number
  net_kurus: number
}

export const IS_LIVE_SALE = 'sale.is_deleted = 0 AND sale.is_cancelled = 0'
export const IS_LINE_OF_SALE = 'line.paid_sale_id = sale.id AND line.is_deleted = 0'
export const HAS_DEPOSITS = 'EXISTS (SELECT 1 FROM open_tab_payments WHERE sale_id = sale.id AND is_cancelled = 0)'

const IS_COMP = "line.discount_type IS 'comp'"
const IS_DISCOUNTED = `line.discount_kurus > 0 AND NOT ${IS_COMP}`
/** CROSS JOIN: the period's sales come first, by their date's index. */
const REPORT_LINES = `
  sales sale CROSS JOIN open_tab_items line ON ${IS_LINE_OF_SALE}
  WHERE ${IS_LIVE_SALE} AND ${dayInPeriod('sale.sale_date')}`

const BY_SALE = `
  SELECT paid.*, tab.table_no, tab.guest_count FROM (
    SELECT substr(sale.sale_date, 1, 10) AS day, sale.created_at, sale.payment_type, sale.cari_account_id,
      ${HAS_DEPOSITS} AS has_deposits, line.open_tab_id, MIN(line.id) AS first_line_id,
      SUM(${LINE_NET_SQL}) AS net_kurus,
      TOTAL(line.quantity_milliunit) FILTER (WHERE NOT ${IS_COMP}) AS sold_milliunit,
      TOTAL(line.discount_kurus) FILTER (WHERE ${IS_DISCOUNTED}) AS discount_kurus,
      COUNT(*) FILTER (WHERE ${IS_DISCOUNTED}) AS discounted_count,
      MIN(line.id) FILTER (WHERE ${IS_DISCOUNTED}) AS first_discounted_id
    FROM ${REPORT_LINES} GROUP BY sale.sale_date, sale.id
  ) paid CROSS JOIN open_tabs tab ON tab.id = paid.open_tab_id
  ORDER BY first_line_id`

const BY_PRODUCT = `
  SELECT sold.*, COALESCE(item.name, product.name, '') AS product_name,
    category.id AS category_id, category.name AS category_name
  FROM (
    SELECT line.product_id, line.menu_item_id, ${IS_COMP} AS is_comp, IIF(${IS_COMP}, line.discount_note, NULL) AS comp_note,
      MIN(line.id) AS first_line_id, SUM(line.quantity_milliunit) AS quantity_milliunit,
      SUM(${LINE_GROSS_SQL}) AS gross_kurus, SUM(${LINE_NET_SQL}) AS net_kurus
    FROM ${REPORT_LINES} GROUP BY line.product_id, line.menu_item_id, is_comp, comp_note
  ) sold
  LEFT JOIN menu_items item ON item.id = sold.menu_item_id
  LEFT JOIN menu_categories category ON category.id = item.category_id
  LEFT JOIN products product ON product.id = sold.product_id
  ORDER BY first_line_id`

/** One at a time: they are never all in memory. */
export function tabSalesOf(period: Period): Iterable<TabSale> {
  return statement<TabSale>(BY_SALE).iterate(period)
}

export function listProductLines(period: Period): ProductLines[] {
  return statement<ProductLines>(BY_PRODUCT).all(period)
}
