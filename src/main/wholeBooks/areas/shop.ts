/*
 * Works the deli's till with random sales, cancellations and deliveries, and compares the till's
 * figures for today with the day-end report. Steps draw product indexes, itemsOf maps them to ids,
 * and atTill runs the service call and separates expected refusals from real failures.
 */
import assert from 'node:assert/strict'
import fc from 'fast-check'
import { PAYMENT_TYPES } from '../../../shared/api/lan/shop'
import { CodedRefusal } from '../../services/lan/refusal'
import * as till from '../../services/lan/shop/shopService'
import { type Area, step } from '../area'
import { chosen, dayIn, pick, shown } from '../choices'
import { DISK_FULL, keptWrites } from '../disk'
import { page, Refusal } from '../page'
import { accountOrNone } from './cari'

const lines = fc.array(fc.record({ product: pick, quantity: fc.integer({ min: 1, max: 12 }) }), {
  minLength: 1,
  maxLength: 3,
})

/** The deli's till. What it books are ordinary sales and movements, which their own areas check and take back. */
export const shop: Area = {
  mixesWith: ['cari', 'kasa', 'stok', 'trade'],

  async prepare() {
    till.createProduct({ name: 'Olives', price_kurus: 7_45 })
  },

  steps: {
    tillSale: step(
      { lines, payment_type: fc.constantFrom(...PAYMENT_TYPES), account: pick },
      ({ lines, payment_type, account }) =>
        atTill(() => till.createSale({ items: itemsOf(lines), payment_type, cari_account_id: accountOrNone(account) })),
      { weight: 3 },
    ),
    tillCancel: step({ sale: pick }, ({ sale }) => atTill(() => till.cancelSale(chosen(shown('sales'), sale)))),
    tillGoodsIn: step({ lines }, ({ lines }) => atTill(() => till.stockIn({ items: itemsOf(lines) }))),
  },

  async check() {
    // The day-end report lists the deli's sales apart, so its count and total for today must equal
    // what the till itself shows.
    const { deli } = await page.restoran.dayEnd.get(dayIn(0))
    assert.deepEqual(till.getInfo().today, { count: deli.sale_count, total_kurus: deli.total_kurus }, "the till's day")
  },
}

function itemsOf(lines: { product: number; quantity: number }[]) {
  // Quantities here are whole numbers from 1 to 12, so only products counted by the piece are
  // offered. Two lines may pick the same product.
  const products = shown('products', "is_service = 0 AND unit = 'adet'")
  return lines.map(({ product, quantity }) => ({ product_id: chosen(products, product), quantity }))
}

/** Whatever else the till's service throws would reach the cashier as an internal error. */
async function atTill(work: () => unknown): Promise<void> {
  const writesBefore = keptWrites()
  try {
    work()
  } catch (error) {
    // Only a coded refusal or a full disk may pass as a refusal; anything else is rethrown
    // untouched.
    if (!(error instanceof CodedRefusal) && (error as Error).message !== DISK_FULL) throw error
    // A refusal must leave nothing behind, so the count of kept writes has to be the one taken
    // before the call.
    assert.equal(keptWrites(), writesBefore, 'the till has refused, but the books have changed')
    throw new Refusal((error as Error).message, { cause: error })
  }
}
