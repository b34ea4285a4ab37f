/*
 * Breaks the lines of a period down into what was sold and what was given away. The lines are read
 * once and split by is_comp, so no line counts in both halves. Sold lines are valued at net_kurus,
 * complimentary ones at gross_kurus. Each grouping loop asks Groups for the entry of a key,
 * passing a zeroed one to start from, and adds to the entry it gets back.
 */
import type { RestaurantReportData, SoldProduct } from '../../../../shared/api/restoran'
import { sumOf } from '../../../../shared/arithmetic'
import { byTotal, Groups } from './groups'
import { listProductLines, type ProductLines } from './lines'
import type { Period } from './period'

/** What was sold and what was given away, by product and by category. */
export function getProductStats(period: Period) {
  const lines = listProductLines(period)
  const sold = lines.filter(line => !line.is_comp)
  const comps = lines.filter(line => line.is_comp)
  return {
    totals: {
      soldQuantityMilliunit: sumOf(sold, line => line.quantity_milliunit),
      complimentaryQuantityMilliunit: sumOf(comps, line => line.quantity_milliunit),
      complimentaryValueKurus: sumOf(comps, line => line.gross_kurus),
    },
    topProducts: soldByProduct(sold),
    categories: soldByCategory(sold),
    complimentaryByProduct: compsByProduct(comps),
  }
}

function soldByProduct(sold: ProductLines[]): RestaurantReportData['topProducts'] {
  const products = new Groups<RestaurantReportData['topProducts'][0]>()
  for (const line of sold) {
    const product = products.at(breakdownKey(line), { ...emptyProduct(line), total_kurus: 0 })
    product.quantity_milliunit += line.quantity_milliunit
    product.total_kurus += line.net_kurus
  }
  // Quantity decides first and revenue only among equals, so three teas stand above two steaks
  // whatever they brought in.
  return products.largestFirst(product => product.quantity_milliunit, byTotal)
}

function soldByCategory(sold: ProductLines[]): RestaurantReportData['categories'] {
  const categories = new Groups<RestaurantReportData['categories'][0]>()
  for (const { category_id, category_name, quantity_milliunit, net_kurus } of sold) {
    const category = categories.at(category_id, { category_id, category_name, quantity_milliunit: 0, total_kurus: 0 })
    category.quantity_milliunit += quantity_milliunit
    category.total_kurus += net_kurus
  }
  return categories.largestFirst(byTotal)
}

function compsByProduct(comps: ProductLines[]): RestaurantReportData['complimentaryByProduct'] {
  const products = new Groups<SoldProduct & { value_kurus: number; notes: Set<string> }>()
  for (const line of comps) {
    const product = products.at(breakdownKey(line), { ...emptyProduct(line), value_kurus: 0, notes: new Set() })
    product.quantity_milliunit += line.quantity_milliunit
    product.value_kurus += line.gross_kurus
    // The set keeps a note that several lines share from being repeated: two teas marked
    // "birthday" give "birthday" once. Lines without a note add nothing.
    if (line.comp_note) product.notes.add(line.comp_note)
  }
  return products
    .largestFirst(product => product.value_kurus)
    .map(product => ({ ...product, notes: [...product.notes].join(', ') }))
}

/** Two menu items on one product stay two; one menu item stays one when it is given another product. */
function breakdownKey({ menu_item_id, product_id }: SoldProduct): string {
  // The words in front keep the two kinds of id apart: menu item 7 and product 7 would otherwise
  // fall into one group.
  return menu_item_id ? `menu item ${menu_item_id}` : `product ${product_id}`
}

function emptyProduct({ product_id, menu_item_id, product_name }: SoldProduct): SoldProduct {
  return { product_id, menu_item_id, product_name, quantity_milliunit: 0 }
}
