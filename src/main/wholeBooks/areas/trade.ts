/*
 * Exercises sales and purchases with one body of code: stepsOf and faultsOf run once per kind, and
 * the kind supplies the table, column and type names. Steps create, edit, save again and cancel
 * documents through the page API. The faults are SQL queries for rows that break the tie between a
 * document and its lines, stock movements and money record. takeBack undoes sales before
 * purchases, so that sold goods are back before the purchases that brought them in are cancelled.
 */
import assert from 'node:assert/strict'
import fc from 'fast-check'
import { type DocumentDetail, documentNo, PAYMENT_TYPES } from '../../../shared/api/trade'
import { type DocumentKind, PURCHASE, SALE } from '../../services/trade/kinds'
import { type Area, step } from '../area'
import { amount, chosen, dayIn, daysFromToday, optionalPick, pick, picks, shown, shownRows } from '../choices'
import { page } from '../page'
import { checkTradeOfYear } from '../reports/trade'
import { saveAgain } from '../saveAgain'
import { accountOrNone } from './cari'
import { cashAccountOrNone } from './kasa'
import { productAt, quantity } from './stok'

const KINDS = [SALE, PURCHASE]

/**
 * About one price in ten is forced to 0, which lets documents with nothing to pay occur; those
 * must have no money record at all.
 */
const line = fc.record({
  product: pick,
  quantity_milliunit: quantity,
  unit_price_kurus: fc.oneof({ weight: 9, arbitrary: amount }, { weight: 1, arbitrary: fc.constant(0) }),
  vat_rate: fc.constantFrom(0, 20, 8.25),
})
const entry = fc.record({
  days: daysFromToday,
  payment_type: fc.constantFrom('cari', 'cek', ...PAYMENT_TYPES),
  account: optionalPick,
  cashAccount: fc.option(pick, { freq: 2 }),
  lines: fc.array(line, { minLength: 1, maxLength: 3 }),
})
/**
 * Reads the value type out of the generator, so inputOf follows a change to entry without a second
 * declaration.
 */
type Entry = typeof entry extends fc.Arbitrary<infer Values> ? Values : never

export const trade: Area = {
  mixesWith: ['cari', 'kasa', 'cek', 'stok'],
  ledgers: { sales: 'is_cancelled', sale_items: 'is_deleted', purchases: 'is_cancelled', purchase_items: 'is_deleted' },
  steps: { ...stepsOf(SALE), ...stepsOf(PURCHASE) },

  async prepare() {
    await page.app.vat.setEnabled(true)
  },

  owns: {
    cash_transactions: KINDS.map(({ table }) => ({ rows: `SELECT related_cash_transaction_id FROM ${table}` })),
    cari_transactions: KINDS.map(({ table }) => ({ rows: `SELECT related_cari_transaction_id FROM ${table}` })),
    stock_movements: KINDS.map(({ linesTable }) => ({ rows: `SELECT related_stock_movement_id FROM ${linesTable}` })),
  },

  faults: { ...faultsOf(SALE), ...faultsOf(PURCHASE) },
  check: () => checkTradeOfYear(new Date().getFullYear()),

  async takeBack() {
    // Sales into which a tab's deposits went are left out here. TOTAL gives 0 when there are no
    // deposits, so the comparison also holds for ordinary sales, where SUM would give NULL.
    const sales = shown('sales', `${depositsOf('sales')} = 0`)
    if (sales.length > 0) await page.satis.bulkCancel(sales)
    for (const id of shown('purchases', 'is_cancelled = 0')) {
      // What was bought may have been used up meanwhile.
      for (const { product_id, quantity_milliunit } of (await page.alis.get(id))!.items) {
        // Stock is read afresh for each line, and any shortfall is booked in on top of the bought
        // quantity. At -300 with 2_000 bought, 2_300 go in, the stock becomes 2_000, and the
        // cancellation can take its 2_000 back out.
        const missingMilliunit = Math.max(0, -(await page.stok.stock(product_id)))
        const found = { product_id, quantity_milliunit: quantity_milliunit + missingMilliunit }
        await page.stok.movements.create({ ...found, movement_type: 'in', movement_date: dayIn(0) })
      }
      await page.alis.cancel(id)
    }
  },
}

/**
 * Step names start with the kind's name, so the two sets can be spread into one object without
 * overwriting each other.
 */
function stepsOf({ name, table, dateColumn }: DocumentKind): Area['steps'] {
  const requests = page[name]
  const documentAt = (index: number) => chosen(shownRows(table), index)
  return {
    [`${name}Create`]: step({ entry }, ({ entry }) => requests.create(inputOf(entry)), { weight: 3 }),
    [`${name}Edit`]: step({ document: pick, entry }, ({ document, entry }) =>
      requests.update(documentAt(document), inputOf(entry)),
    ),
    [`${name}Describe`]: step({ document: pick, days: daysFromToday }, async ({ document, days }) => {
      const stored = (await requests.get(documentAt(document)))!
      // The whole stored document is sent back with only its dates and description changed, so the
      // number, totals and line count must come out the same.
      const edited = await requests.update(stored.id, { ...stored, ...datesOf(days), description: 'Changed' })
      assert.deepEqual(figuresOf(edited), figuresOf(stored))
    }),
    [`${name}SaveAgain`]: saveAgain(async document => {
      const stored = (await requests.get(documentAt(document)))!
      // The date column is known only through the kind, hence the lookup by name. The stored date
      // is sent under both names to keep this save free of changes.
      const date: string = Reflect.get(stored, dateColumn)
      await requests.update(stored.id, { ...stored, sale_date: date, purchase_date: date })
    }),
    [`${name}Cancel`]: step({ document: pick }, ({ document }) => requests.cancel(documentAt(document))),
    [`${name}BulkCancel`]: step({ documents: picks }, ({ documents }) =>
      requests.bulkCancel(documents.map(documentAt)),
    ),
  }
}

function inputOf({ days, payment_type, account, cashAccount, lines }: Entry) {
  return {
    ...datesOf(days),
    payment_type,
    cari_account_id: accountOrNone(account),
    cash_account_id: cashAccountOrNone(cashAccount),
    items: lines.map(({ product, ...line }) => ({ ...line, product_id: productAt(product) })),
  }
}

/** Each kind reads its own. */
function datesOf(days: number) {
  return { sale_date: dayIn(days), purchase_date: dayIn(days) }
}

/**
 * Dates and description are left out because the Describe step changes them on purpose.
 */
function figuresOf(document: DocumentDetail) {
  return [documentNo(document), document.total_kurus, document.vat_total_kurus, document.items.length]
}

/** What a tab's guests had paid before it became this sale. */
function depositsOf(sale: string): string {
  // The subquery is correlated, so the caller passes the name its outer query uses for the sale:
  // the table name in takeBack, the alias doc in the faults.
  return `(SELECT TOTAL(amount_kurus) FROM open_tab_payments WHERE sale_id = ${sale}.id)`
}

/**
 * Maps a description to a query that returns the ids of offending rows. The table name in each key
 * keeps the faults of the two kinds apart.
 */
function faultsOf(kind: DocumentKind): Area['faults'] {
  const { table, linesTable, lineLink } = kind
  // This fragment works only inside a query that calls the document doc.
  const liveLines = `FROM ${linesTable} line WHERE line.${lineLink} = doc.id AND line.is_deleted = 0`
  // Deposits were already booked when the guests paid them, so a sale of 10_000 with 4_000 in
  // deposits needs a money record of 6_000, and one fully covered by deposits needs none.
  const payableKurus = `(doc.total_kurus - ${kind === SALE ? depositsOf('doc') : 0})`
  // IS NOT compares NULLs as values: a document without live lines, whose sums are NULL, is
  // reported, and so is a line whose movement is absent. In the money query the three NOT NULL
  // tests add up to the number of linked records, which must be 1 when something is payable and 0
  // otherwise. A cheque may be deleted while its document lives, but it must be deleted once the
  // document is cancelled; that is what the >= expresses.
  return {
    [`${table}: the header is not the sum of its lines`]: `
      SELECT id FROM ${table} doc
      WHERE total_kurus <> subtotal_kurus + vat_total_kurus OR (subtotal_kurus, vat_total_kurus) IS NOT (
        SELECT SUM(line_total_kurus), SUM(vat_amount_kurus) ${liveLines})`,
    [`${table}: a line and its movement differ`]: `
      SELECT line.id FROM ${linesTable} line
      JOIN ${table} doc ON doc.id = line.${lineLink} JOIN products product ON product.id = line.product_id
      LEFT JOIN stock_movements movement ON movement.id = line.related_stock_movement_id
      WHERE CASE WHEN product.is_service AND NOT ${kind.movesServices} THEN movement.id IS NOT NULL
        ELSE (movement.is_cancelled, movement.product_id, movement.quantity_milliunit, movement.movement_type)
          IS NOT (line.is_deleted OR doc.is_cancelled, line.product_id, line.quantity_milliunit, '${kind.movementType}')
          OR (NOT line.is_deleted AND movement.movement_date <> doc.${kind.dateColumn}) END`,
    [`${table}: a movement without its line`]: `
      SELECT id FROM stock_movements WHERE source_type = '${kind.name}'
      EXCEPT SELECT related_stock_movement_id FROM ${linesTable}`,
    // Only a cheque can leave by itself, deleted in the register.
    [`${table}: the money record is not what there was to pay`]: `
      SELECT doc.id FROM ${table} doc
      LEFT JOIN cash_transactions cash ON cash.id = doc.related_cash_transaction_id
      LEFT JOIN cari_transactions movement ON movement.id = doc.related_cari_transaction_id
      LEFT JOIN checks cheque ON cheque.id = doc.related_check_id
      WHERE (cash.id NOT NULL) + (movement.id NOT NULL) + (cheque.id NOT NULL) <> (${payableKurus} > 0)
        OR COALESCE(cash.amount_kurus, movement.amount_kurus, cheque.amount_kurus, 0) <> ${payableKurus}
        OR (cash.is_cancelled, cash.payment_type, cash.transaction_type)
          <> (doc.is_cancelled, doc.payment_type, '${kind.cash.transaction_type}') AND cash.id NOT NULL
        OR (movement.is_cancelled, 'cari', movement.cari_account_id, movement.transaction_type)
          <> (doc.is_cancelled, doc.payment_type, doc.cari_account_id, '${kind.cariType}') AND movement.id NOT NULL
        OR (cheque.is_deleted >= doc.is_cancelled, 'cek', cheque.check_type)
          <> (TRUE, doc.payment_type, '${kind.check.check_type}') AND cheque.id NOT NULL`,
    [`${table}: a cheque that its document has replaced`]: `
      SELECT cheque.id FROM checks cheque JOIN ${table} doc ON doc.id = cheque.${kind.checkLink}
      WHERE cheque.is_deleted = 0 AND doc.related_check_id IS NOT cheque.id`,
  }
}
