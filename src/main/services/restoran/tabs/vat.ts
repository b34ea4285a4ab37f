import type { TabLine } from '../../../../shared/api/restoran'
import { sumOf } from '../../../../shared/arithmetic'
import { statement } from '../../../database/db'
import { IS_ASKED } from '../../../database/lists'
import { lineVatRateResolver } from '../../settings/vatSettings'
import { isPaid, netKurusOf } from './tabRows'

type RatedRow = Pick<TabLine, 'menu_item_id' | 'product_id'>

/** The menu item's rate, else the product's, else the default; the same for the tab's view, its sale and costing. */
export function buildVatRateResolver(rows: readonly RatedRow[]): (row: RatedRow) => number {
  const itemRates = readOwnRates(
    'menu_items',
    rows.map(row => row.menu_item_id),
  )
  const productRates = readOwnRates(
    'products',
    rows.map(row => row.product_id),
  )
  const rateOf = lineVatRateResolver()
  return row => rateOf(itemRates.get(row.menu_item_id) ?? productRates.get(row.product_id))
}

interface PaidSaleVat {
  /** Kuruş by the id of the tab's line. */
  itemVat: Map<number, number>
  salesVatTotal: number
  /** Earlier releases added the VAT on top of the prices; such a sale's VAT is not contained in the tab's total. */
  legacy: boolean
}

/** Paid lines show the VAT that their sale stored, whatever the rates are today. */
export function loadPaidSaleVat(lines: readonly TabLine[]): PaidSaleVat {
  const paidLines = lines.filter(isPaid)
  const saleIds = JSON.stringify(paidLines.map(line => line.paid_sale_id))
  const sales = statement<{ id: number; total_kurus: number; vat_total_kurus: number | null }>(
    `SELECT id, total_kurus, vat_total_kurus FROM sales WHERE id ${IS_ASKED}`,
  ).all(saleIds)
  const unmatched = statement<SoldLine>(`
    SELECT sale_id, product_id, quantity_milliunit, unit_price_kurus,
      COALESCE(discount_kurus, 0) AS discount_kurus, COALESCE(vat_amount_kurus, 0) AS vat_kurus
    FROM sale_items WHERE is_deleted = 0 AND sale_id ${IS_ASKED} ORDER BY id`).all(saleIds)

  const itemVat = new Map<number, number>()
  for (const line of paidLines) {
    const index = unmatched.findIndex(
      sold => sold.sale_id === line.paid_sale_id && MATCHED_COLUMNS.every(column => sold[column] === line[column]),
    )
    if (index >= 0) itemVat.set(line.id, unmatched.splice(index, 1)[0]!.vat_kurus)
  }
  return {
    itemVat,
    salesVatTotal: sumOf(sales, sale => sale.vat_total_kurus ?? 0),
    legacy: sales.some(
      sale => sale.total_kurus !== netKurusOf(paidLines.filter(line => line.paid_sale_id === sale.id)),
    ),
  }
}

/** A sale's line does not name the tab's line that it was made of. */
const MATCHED_COLUMNS = ['product_id', 'quantity_milliunit', 'unit_price_kurus', 'discount_kurus'] as const
type SoldLine = Pick<TabLine, (typeof MATCHED_COLUMNS)[number]> & { sale_id: number; vat_kurus: number }

function readOwnRates(table: 'menu_items' | 'products', ids: (number | null)[]): Map<number | null, number> {
  const rows = statement<{ id: number; vat_rate: number }>(
    `SELECT id, vat_rate FROM ${table} WHERE vat_rate IS NOT NULL AND id ${IS_ASKED}`,
  ).all(JSON.stringify(ids))
  return new Map(rows.map(row => [row.id, row.vat_rate]))
}
