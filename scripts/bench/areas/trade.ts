/*
 * Fills ten years of sales and purchases with their lines, stock movements and money, then times
 * listing, searching, the sale form, saving and cancelling. One function writes both kinds, taking
 * table and column names from the kind. Settlements are recalculated once for each account after
 * both kinds are in. Measuring reads first and writes last, because saved and cancelled documents
 * change the rows that the earlier queries count.
 */
import { statement } from '../../../src/main/database/db'
import { recalculateSettlements } from '../../../src/main/services/cari/cariService'
import { buildDocumentNo, type DocumentKind, PURCHASE, SALE } from '../../../src/main/services/trade/kinds'
import { calculateDocumentAmounts, calculateLineAmounts } from '../../../src/shared/lineAmounts'
import type { BenchArea } from '../area'
import { COMPANY, LARGEST_ACCOUNT } from '../baseCompany'
import { TODAY } from '../periods'
import type { Rows } from '../rows'
import { type Call, clickAndWait, ROWS, type Stopwatch } from '../stopwatch'
import { FIRST_PAGE } from './kasa'

/**
 * The keys are the names of the kinds, by which fillDocuments looks up its number. With three
 * lines each the 170,000 documents bring 510,000 stock movements.
 */
const DOCUMENTS = { satis: 150_000, alis: 20_000 }
const LINES = 3
/**
 * Drawn with equal chances, so naming cash and card twice gives them a third each and leaves a
 * sixth each for transfer and cari.
 */
const PAYMENT_TYPES = ['cash', 'cash', 'card', 'card', 'transfer', 'cari'] as const

/**
 * The names are gathered in a subquery, which keeps one row per sale whatever the number of its
 * lines.
 */
const WITH_LINES = `
  SELECT sale.*, (
    SELECT group_concat(name) FROM sale_items line JOIN products product ON product.id = product_id WHERE sale_id = sale.id
  ) FROM sales sale`
/**
 * Many sales share a date; the id settles their order, so pages neither overlap nor skip a row.
 */
const NEWEST_FIRST = 'ORDER BY sale_date DESC, id DESC'
const LIVE = 'is_deleted = 0 AND is_cancelled = 0'
const COUNT = `SELECT COUNT(*) FROM sales WHERE ${LIVE}`
/**
 * The matches are needed twice, for the count and for the page, and MATERIALIZED has SQLite work
 * them out once. The order is given again at the end because IN does not keep the order of the
 * inner list.
 */
const SEARCH = `
  WITH found AS MATERIALIZED (
    SELECT id, sale_date FROM sales WHERE ${LIVE} AND (sale_no LIKE @pattern OR id IN (
      SELECT sale_id FROM sale_items WHERE is_deleted = 0 AND product_id IN (SELECT id FROM products WHERE name LIKE @pattern))))
  SELECT *, (SELECT COUNT(*) FROM found) FROM (${WITH_LINES})
  WHERE id IN (SELECT id FROM found ${NEWEST_FIRST} LIMIT 100) ${NEWEST_FIRST}`

export default {
  fill(rows) {
    fillDocuments(SALE, rows)
    fillDocuments(PURCHASE, rows)
    for (let id = 1; id <= COMPANY.accounts; id++) recalculateSettlements(id)
  },

  async measure(bench) {
    const page = `${WITH_LINES} WHERE ${LIVE} ${NEWEST_FIRST} LIMIT 100`
    // Skips all but the last hundred live sales: of 150,000 the page starts after 149,900.
    const offset = (bench.sql.prepare(COUNT).pluck().get() as number) - 100
    await bench.page('menu.purchases', ROWS, `SELECT * FROM purchases ORDER BY purchase_date DESC, id DESC LIMIT 100`)
    await bench.page('menu.sales', ROWS, [page, COUNT])
    await bench.reading('a page of the sales', ['satis.list', { status: 'active' }, FIRST_PAGE], [page, COUNT])
    await bench.reading(
      'the last page of the sales',
      ['satis.list', { status: 'active' }, { ...FIRST_PAGE, offset }],
      [`${page} OFFSET ${offset}`, COUNT],
    )
    // One search that few products match and one that matches every product named 'Ürün'. SQLite's
    // LIKE ignores case for ASCII letters only, so 'ürün' would miss 'Ürün'; slice(1) drops the
    // first letter and searches for 'rün'.
    for (const search of ['ürün 1234', 'ürün']) {
      const call: Call = ['satis.list', { status: 'active', search }, FIRST_PAGE]
      await bench.reading(`search the sales for "${search}"`, call, SEARCH, { pattern: `%${search.slice(1)}%` })
    }
    await measureForm(bench)
    await bench.measure(
      'workbook: all sales',
      () => bench.send(['satis.exportList', {}]),
      () => bench.sql.prepare(`${WITH_LINES} ${NEWEST_FIRST}`).all(),
      1,
    )
    await measureWriting(bench)
  },
} satisfies BenchArea

function fillDocuments(kind: DocumentKind, { into, next, anyDay }: Rows): void {
  const [header, line, movement] = [into(kind.table), into(kind.linesTable), into('stock_movements')]
  const [cash, onAccount] = [into('cash_transactions'), into('cari_transactions')]
  // Numbers go on from the highest id in the table, or start from 1 when it is empty, so they do
  // not repeat those of earlier documents.
  const firstId = statement<{ id: number }>(`SELECT COALESCE(MAX(id), 0) + 1 AS id FROM ${kind.table}`).get()!.id
  // A shop enters its documents day by day.
  const days = Array.from({ length: DOCUMENTS[kind.name] }, anyDay).sort()
  for (const [i, date] of days.entries()) {
    const no = buildDocumentNo(kind, firstId + i)
    // Prices lie between 100 and 20,099 kurus, and the VAT rate is 0, 10 or 20.
    const items = Array.from({ length: LINES }, () => ({
      product_id: 1 + next(COMPANY.products),
      // Ten times as much is bought at once, so that the shelves never run empty.
      quantity_milliunit: (1 + next(3)) * (kind === SALE ? 1_000 : 10_000),
      unit_price_kurus: 1_00 + next(200_00),
      vat_rate: 10 * next(3),
    }))
    const { subtotalKurus, vatTotalKurus, totalKurus } = calculateDocumentAmounts(items)
    const payment_type = PAYMENT_TYPES[next(PAYMENT_TYPES.length)]
    // Only 'cari' documents get an account. The draw starts one above LARGEST_ACCOUNT, so that
    // account receives none of these documents.
    const cari_account_id = payment_type === 'cari' ? LARGEST_ACCOUNT + 1 + next(COMPANY.accounts - 1) : null
    const money = { amount_kurus: totalKurus, transaction_date: date, description: no }
    // The debt or cash row is written while this object is being built, which is how its id gets
    // into the header. A document has one of the two links and null in the other.
    const id = header({
      [kind.numberColumn]: no,
      [kind.dateColumn]: date,
      payment_type,
      cari_account_id,
      subtotal_kurus: subtotalKurus,
      vat_total_kurus: vatTotalKurus,
      total_kurus: totalKurus,
      related_cari_transaction_id:
        cari_account_id && onAccount({ ...money, cari_account_id, transaction_type: kind.cariType }),
      related_cash_transaction_id: cari_account_id
        ? null
        : cash({ ...money, ...kind.cash, payment_type, cash_account_id: 1 }),
    })
    for (const item of items) {
      const amounts = calculateLineAmounts(item)
      const goods = { product_id: item.product_id, quantity_milliunit: item.quantity_milliunit, unit: 'adet' }
      // The movement is inserted first, as part of the argument, and the line stores its id. Both
      // take product and quantity from goods, so they cannot disagree.
      line({
        ...item,
        ...goods,
        [kind.lineLink]: id,
        line_total_kurus: amounts.subtotalKurus,
        vat_amount_kurus: amounts.vatTotalKurus,
        related_stock_movement_id: movement({
          ...goods,
          movement_type: kind.movementType,
          movement_date: date,
          source_type: kind.name,
        }),
      })
    }
  }
}

function measureForm(bench: Stopwatch): Promise<void> {
  const { ui, sql } = bench
  // The time ends when the form appears. Cancelling and waiting for the first row bring the list
  // back before the next round looks for the button.
  const open = async () => {
    const ms = await ui.getByRole('button', { name: 'New Sale' }).evaluate(clickAndWait, 'form.trade')
    await ui.getByRole('button', { name: 'Cancel', exact: true }).click()
    await ui.locator(ROWS).first().waitFor()
    return ms
  }
  return bench.measure('open the form of a new sale', open, () => sql.prepare('SELECT * FROM products').all())
}

/** The plain side writes the same rows. */
async function measureWriting(bench: Stopwatch): Promise<void> {
  const { sql } = bench
  const productIds = [1, 2, 3]
  // A thousandth of a piece at 1,000,000 kurus still comes to 1,000 kurus a line, so the sale has
  // a real total while the stock barely moves.
  const items = productIds.map(product_id => ({ product_id, quantity_milliunit: 1, unit_price_kurus: 10_000_00 }))
  const purchase = { purchase_date: TODAY, payment_type: 'cash', items: restocked(items) }
  // Comes before the sales and brings in 1,000 pieces of each of the three products that they then
  // take from.
  await bench.saving('save a purchase', () => ['alis.create', purchase])
  // Adds the two timestamps as empty strings to any insert, so columns and values passed in must
  // match in number without them.
  const insert = (table: string, columns: string, values: string) =>
    sql.prepare(`INSERT INTO ${table} (${columns}, created_at, updated_at) VALUES (${values}, '', '')`)
  const insertCash = insert('cash_transactions', 'transaction_type, amount_kurus, transaction_date', `'income', 1, ?`)
  const insertSale = insert('sales', 'payment_type, sale_date', `'cash', ?`)
  const goods = 'product_id, quantity_milliunit, unit'
  const insertMovement = insert('stock_movements', `${goods}, movement_type, movement_date`, `?, 1, 'adet', 'out', ?`)
  const insertLine = insert('sale_items', `${goods}, unit_price_kurus, line_total_kurus, sale_id`, `?, 1, '', 0, 0, ?`)
  await bench.measure(
    'save a sale',
    () => bench.send(['satis.create', { sale_date: TODAY, payment_type: 'cash', items }]),
    sql.transaction(() => {
      insertCash.run(TODAY)
      const saleId = insertSale.run(TODAY).lastInsertRowid
      for (const productId of productIds) {
        insertMovement.run(productId, TODAY)
        insertLine.run(productId, saleId)
      }
    }),
  )

  // Both sides take their thousand from the front of this one list, so no sale is cancelled twice:
  // the first call gets 1 to 1,000, the next 1,001 to 2,000, whichever side it comes from.
  const ids = Array.from({ length: DOCUMENTS.satis }, (_, i) => i + 1)
  // json_each turns a single bound text into a list of ids, so the prepared statements need no
  // thousand placeholders.
  const asked = 'IN (SELECT value FROM json_each(?))'
  // The movements, cash and debts are found through the links stored on the sale and its lines.
  // These links are not changed by the cancelling, so the four updates do not depend on their
  // order.
  const cancels = [
    `sales SET is_cancelled = 1 WHERE id ${asked}`,
    `stock_movements SET is_cancelled = 1 WHERE id IN (SELECT related_stock_movement_id FROM sale_items WHERE sale_id ${asked})`,
    `cash_transactions SET is_cancelled = 1 WHERE id IN (SELECT related_cash_transaction_id FROM sales WHERE id ${asked})`,
    `cari_transactions SET is_cancelled = 1 WHERE id IN (SELECT related_cari_transaction_id FROM sales WHERE id ${asked})`,
  ].map(change => sql.prepare(`UPDATE ${change}`))
  await bench.measure(
    'cancel 1,000 sales',
    () => bench.cancel('satis.bulkCancel', 'sales', ids.splice(0, 1_000)),
    sql.transaction(() => {
      const some = JSON.stringify(ids.splice(0, 1_000))
      for (const cancel of cancels) cancel.run(some)
    }),
    2,
  )
}

/**
 * Returns new objects, because the same items are used afterwards, unchanged, for the sales.
 * 1,000,000 milliunits are 1,000 pieces.
 */
function restocked(items: object[]): object[] {
  return items.map(item => ({ ...item, quantity_milliunit: 1_000_000, unit_price_kurus: 1_00 }))
}
