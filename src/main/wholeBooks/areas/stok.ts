/*
 * Generates random products and manual stock movements, and checks that the stock shown for a
 * product is the signed sum of its live movements. addedMilliunit holds the sign rule, used both
 * right after a single movement and in the final check over the ledger. The quantity generator and
 * productAt are exported for other areas that put products on their lines.
 */
import assert from 'node:assert/strict'
import fc from 'fast-check'
import type { StockMovement } from '../../../shared/api/stok'
import { type Area, step } from '../area'
import { all, chosen, dayIn, daysFromToday, isLive, pick, shown, shownRows } from '../choices'
import { page } from '../page'

/**
 * Amounts are in thousandths, so 1_000 is one whole unit. Whole units get a branch of their own
 * because the wide range would seldom hit them.
 */
export const quantity = fc.oneof(fc.constantFrom(1_000, 2_000), fc.integer({ min: 1, max: 5_000 }))

export function productAt(index: number): number {
  return chosen(shown('products', 'is_service = 0'), index)
}

export const stok: Area = {
  ledgers: { products: 'is_deleted', stock_movements: 'is_cancelled' },

  async prepare() {
    await page.stok.products.create({
      name: 'Flour',
      unit: 'kg',
      purchase_price_kurus: 20_00,
      sale_price_kurus: 33_35,
      opening_stock_milliunit: 50_000,
    })
  },

  steps: {
    createProduct: step(
      { opening_stock_milliunit: fc.constantFrom(10_000, 0), vat_rate: fc.constantFrom(null, 0, 1, 10, 20) },
      card =>
        page.stok.products.create({
          ...card,
          name: `Product ${all('SELECT id FROM products').length + 1}`,
          unit: 'adet',
          sale_price_kurus: 50_00,
        }),
    ),
    deleteProduct: step({ product: pick }, ({ product }) => page.stok.products.delete(productAt(product))),
    moveStock: step(
      {
        product: pick,
        movement_type: fc.constantFrom('in', 'out', 'adjustment', 'fire'),
        milliunit: quantity,
        sign: fc.constantFrom(1, -1),
        days: daysFromToday,
      },
      async ({ product, movement_type, milliunit, sign, days }) => {
        // Only an adjustment carries its direction in the quantity. The other types imply it, so
        // they are sent as positive amounts and the drawn sign is ignored.
        const movement = await page.stok.movements.create({
          product_id: productAt(product),
          movement_type,
          quantity_milliunit: movement_type === 'adjustment' ? sign * milliunit : milliunit,
          movement_date: dayIn(days),
        })
        const leftMilliunit = await page.stok.stock(movement.product_id)
        // A movement that adds may still leave the stock below zero, but one that takes may not:
        // with 1_000 in stock, an accepted 'out' of 1_500 would leave -500 and fail here.
        assert(addedMilliunit(movement) > 0 || leftMilliunit >= 0, 'more was taken by hand than there was')
      },
      { weight: 3 },
    ),
    cancelStockMovement: step({ movement: pick }, ({ movement }) =>
      page.stok.movements.cancel(chosen(shownRows('stock_movements'), movement)),
    ),
  },

  async check() {
    const movements = all<StockMovement>('SELECT * FROM stock_movements').filter(isLive)
    for (const { id, name, current_stock_milliunit } of await page.stok.products.list({})) {
      // The opening stock has no term of its own in this sum, so it must be present as a movement
      // too.
      const own = movements.filter(movement => movement.product_id === id)
      const milliunit = own.reduce((sum, movement) => sum + addedMilliunit(movement), 0)
      assert.equal(current_stock_milliunit, milliunit, `stock of ${name}`)
    }
  },
}

/**
 * An adjustment of -500 already has its sign and stays -500, while a 'fire' of 500 becomes -500.
 */
function addedMilliunit({ movement_type, quantity_milliunit }: StockMovement): number {
  return movement_type === 'out' || movement_type === 'fire' ? -quantity_milliunit : quantity_milliunit
}
