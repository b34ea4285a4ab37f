/*
 * Tops up the stock movements to a large table, with one product that has far more of them than
 * the rest, then times the product list, that product's detail, saving, the workbooks and an
 * import. The best seller is the link between the two halves: fill gives it its movements, and
 * measure opens and changes it. STOCK is exported as the plain query for products with their
 * stock.
 */
import { getDatabase } from '../../../src/main/database/db'
import type { BenchArea } from '../area'
import { COMPANY } from '../baseCompany'
import { TODAY } from '../periods'
import { clickAndWait, ROWS, type Stopwatch } from '../stopwatch'

/**
 * Deleted and cancelled movements are ruled out in the join, not in a WHERE, so a product without
 * live movements keeps its row, with NULL as its sum.
 */
export const STOCK = `
  SELECT product.*, SUM(CASE WHEN movement_type IN ('in', 'opening', 'adjustment') THEN quantity_milliunit ELSE -quantity_milliunit END)
  FROM products product LEFT JOIN stock_movements movement
    ON movement.product_id = product.id AND movement.is_deleted = 0 AND movement.is_cancelled = 0
  GROUP BY product.id`
const ALL_MOVEMENTS = `
  SELECT movement_date, name, movement_type, quantity_milliunit, description
  FROM stock_movements movement JOIN products product ON product.id = movement.product_id ORDER BY movement_date`

const MOVEMENTS = 600_000
/**
 * The product with the highest id in the base company. The name has to match its row on screen,
 * because the detail measurement finds it by that text.
 */
const BEST_SELLER = { id: COMPANY.products, name: `Ürün ${COMPANY.products}`, movements: 25_000 }
const IMPORTED_ROWS = 10_000

export default {
  fill({ into, next, anyDay }) {
    const movement = into('stock_movements')
    const standing = getDatabase().prepare('SELECT COUNT(*) FROM stock_movements').pluck().get() as number
    // Movements already there count towards the 600,000, but the best seller gets its 25,000 in
    // any case. With 580,000 standing the loop runs 25,000 times, not 20,000, and ends at 605,000.
    for (let i = 0; i < Math.max(MOVEMENTS - standing, BEST_SELLER.movements); i++) {
      // The first 25,000 rounds all go to the best seller and only later ones to random products.
      // Two movements in three are incoming.
      movement({
        product_id: i < BEST_SELLER.movements ? BEST_SELLER.id : 1 + next(COMPANY.products),
        movement_type: i % 3 > 0 ? 'in' : 'out',
        quantity_milliunit: 1_000 + next(9_000),
        unit: 'adet',
        movement_date: anyDay(),
      })
    }
  },

  async measure(bench) {
    await bench.page('menu.inventory', ROWS, STOCK)
    await bench.reading('products with their stock', ['stok.products.list', {}], STOCK)
    await measureDetail(bench)
    await bench.saving('save a product', round => ['stok.products.update', BEST_SELLER.id, { notes: `${round}` }])
    // One thousandth of a piece, so repeated rounds hardly touch the stock.
    const goods = { product_id: BEST_SELLER.id, movement_type: 'out', quantity_milliunit: 1, movement_date: TODAY }
    await bench.saving('save a movement', () => ['stok.movements.create', goods])
    await bench.reading('workbook: the products', ['stok.exportList', {}], STOCK)
    await bench.measure(
      'workbook: all movements',
      () => bench.send(['stok.exportMovements', {}]),
      () => bench.sql.prepare(ALL_MOVEMENTS).all(),
      1,
    )
    await measureImport(bench)
  },
} satisfies BenchArea

function measureDetail(bench: Stopwatch): Promise<void> {
  const { ui, sql } = bench
  // Works on the product list, which must be on screen. The time runs from the click to the first
  // real cell of the detail; going back is not counted but gives the next round its starting
  // point.
  const open = async () => {
    const ms = await ui
      .locator('tr', { hasText: BEST_SELLER.name })
      .getByRole('button', { name: 'Detail' })
      .evaluate(clickAndWait, '.split tbody td:not(.empty)')
    await ui.getByRole('button', { name: 'Back to List' }).click()
    return ms
  }
  const readPlain = () => sql.prepare('SELECT * FROM stock_movements WHERE product_id = ?').all(BEST_SELLER.id)
  return bench.measure('open the product with the most movements', open, readPlain)
}

async function measureImport(bench: Stopwatch): Promise<void> {
  const { sql } = bench
  const names = Array.from({ length: IMPORTED_ROWS }, (_, i) => `Yeni ürün ${i}`)
  // The first row holds the headings; an opening stock of 12 in the sheet matches the 12000
  // milliunits the plain side inserts.
  const rows = [
    ['Product Name', 'Stock Code', 'Barcode', 'Opening Stock', 'Sale Price'],
    ...names.map((name, i) => [name, `N-${i}`, String(8_690_000_000_000 + i), 12, 49.9]),
  ]
  // The workbook is chosen before the clock starts, so the measurement covers only the commit.
  const token = await bench.chooseWorkbook('stok.selectImportFile', 'exports', rows)

  const insertProduct = sql.prepare(`INSERT INTO products (name, sku, created_at, updated_at) VALUES (?, ?, '', '')`)
  const insertOpening = sql.prepare(`
    INSERT INTO stock_movements (product_id, movement_type, quantity_milliunit, unit, movement_date, created_at, updated_at)
    VALUES (?, 'opening', 12000, 'adet', '${TODAY}', '', '')`)
  // One transaction for all 20,000 rows. Without it SQLite would commit each insert by itself, and
  // the yardstick would mostly show the cost of commits.
  const insertPlain = sql.transaction(() => {
    for (const name of names) insertOpening.run(insertProduct.run(name, name).lastInsertRowid)
  })
  // Both sides add products and opening movements, so these are the two tables named here.
  await bench.takingBack(['stock_movements', 'products'], () =>
    bench.measure('import 10,000 products', () => bench.send(['stok.commitImport', token]), insertPlain, 1),
  )
}
