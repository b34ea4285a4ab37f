/*
 * Sets up the tables and the menu that the restaurant's tabs draw on. Each menu item is paired
 * with a product of the same name and price, and the returned dishes hold both ids along with
 * price and VAT rate, so that orders can be written without reading the menu back.
 */
import { setSetting } from '../../../../src/main/services/settings/settingsStore'
import { TEN_YEARS } from '../../periods'
import type { Rows } from '../../rows'

export const TABLES = 60
const CATEGORIES = ['Çorbalar', 'Mezeler', 'Salatalar', 'Izgaralar', 'Pideler', 'Tatlılar', 'Çay ve Kahve', 'İçecekler']
const ITEMS_PER_CATEGORY = 10

export interface Dish {
  menu_item_id: number
  product_id: number
  unit_price_kurus: number
  vatRate: number
  isStocked: boolean
}

/** The tables, and 80 menu items of which the last category's come from stock. */
export function fillMenu({ into, next }: Rows): Dish[] {
  setSetting('vat_enabled', '1')
  const table = into('restaurant_tables')
  for (let number = 1; number <= TABLES; number++) table({ name: String(number), sort_order: number })

  const [category, product, item, movement] = [
    into('menu_categories'),
    into('products'),
    into('menu_items'),
    into('stock_movements'),
  ]
  const dishes: Dish[] = []
  for (const [index, categoryName] of CATEGORIES.entries()) {
    const category_id = category({ name: categoryName, sort_order: index + 1 })
    // Only the last category is stocked; the other dishes are entered as services and get no
    // movements.
    const isStocked = index === CATEGORIES.length - 1
    const vatRate = isStocked ? 20 : 10
    for (let number = 1; number <= ITEMS_PER_CATEGORY; number++) {
      const name = `${categoryName} ${number}`
      // Prices run from 2500 to 42000 kurus in steps of 500.
      const price_kurus = 25_00 + 5_00 * next(80)
      const product_id = product({ name, unit: 'adet', sale_price_kurus: price_kurus, is_service: Number(!isStocked) })
      // dishes grows by one per item, so the order runs from 1 to 80 across the categories and
      // does not restart in each.
      const sort_order = dishes.length + 1
      const menu_item_id = item({ category_id, name, price_kurus, vat_rate: vatRate, product_id, sort_order })
      dishes.push({ menu_item_id, product_id, unit_price_kurus: price_kurus, vatRate, isStocked })
      if (!isStocked) continue
      const movement_date = TEN_YEARS.date_from
      // 30,000 pieces, dated on the first day so that they precede the sales. A dish sells roughly
      // 23,000 in the ten years: about 13,400 sold lines of 1.75 pieces on average.
      movement({ product_id, movement_type: 'opening', quantity_milliunit: 30_000_000, unit: 'adet', movement_date })
    }
  }
  return dishes
}
