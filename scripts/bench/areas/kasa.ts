/*
 * Compares the cash book's pages, searches, balance and workbook with plain SQL, then its writes
 * with bare inserts and updates. The queries for reading are put together from `LIVE_ROWS`, which
 * leaves out deleted and cancelled entries; some are exported for other areas. Writing comes after
 * reading, because it adds entries and cancels them for good. Both sides of a cancellation draw
 * from one list of entries, so they never take the same one.
 */
import type { BenchArea } from '../area'
import { LARGEST_ACCOUNT } from '../baseCompany'
import { A_MONTH, TODAY } from '../periods'
import { ROWS, type Stopwatch } from '../stopwatch'

/**
 * Takes its two dates by name, from an object such as `A_MONTH`. Both ends count.
 */
export const CASH_ROWS = 'SELECT * FROM cash_transactions WHERE transaction_date BETWEEN @date_from AND @date_to'
const LIVE_ROWS = 'cash_transactions WHERE is_deleted = 0 AND is_cancelled = 0'
/**
 * Income adds and any other type subtracts: an income of 300 and an expense of 120 give 180.
 */
export const CASH_BALANCE = `SELECT SUM(iif(transaction_type = 'income', amount_kurus, -amount_kurus)) FROM ${LIVE_ROWS}`
export const FIRST_PAGE = { offset: 0, limit: 100, isOldestFirst: false }

/** Its rows, and how many there are in all. */
const firstPage = (condition = 'TRUE') => [
  `SELECT * FROM ${LIVE_ROWS} AND ${condition} ORDER BY transaction_date DESC, id DESC LIMIT ${FIRST_PAGE.limit}`,
  `SELECT COUNT(*) FROM ${LIVE_ROWS} AND ${condition}`,
]
/**
 * Three queries: the first 100 rows, the count and the balance.
 */
export const CASH_PAGE = [...firstPage(), CASH_BALANCE]

export default {
  async measure(bench) {
    const list = (what: string, filters: object, condition?: string) =>
      bench.reading(what, ['kasa.list', filters, FIRST_PAGE], firstPage(condition))
    await bench.page('menu.income_expense', ROWS, CASH_PAGE)
    await list('a page of the cash book', {})
    // The unary plus keeps SQLite from using an index on the type for this condition. The rows are
    // the same.
    await list('a page of its incomes', { transaction_type: 'income' }, "+transaction_type = 'income'")
    await list('a page of one category', { category: 'expense' }, "category = 'expense'")
    await list('search the cash book', { search: 'fiş 1234' }, "description LIKE '%fiş 1234%'")
    await list('search it for one letter', { search: 'k' }, "description LIKE '%k%'")
    await bench.reading('the cash balance', ['kasa.balance'], CASH_BALANCE)
    await bench.reading("workbook: a month's cash book", ['kasa.exportExcel', A_MONTH], CASH_ROWS, A_MONTH)
    await measureWriting(bench)
  },
} satisfies BenchArea

/** The plain side writes the same rows, and reads the accounts whose items have to be settled again. */
async function measureWriting(bench: Stopwatch): Promise<void> {
  const { sql } = bench
  const entry = { transaction_type: 'income', amount_kurus: 100_00, transaction_date: TODAY }
  const insertCash = sql.prepare(`
    INSERT INTO cash_transactions (transaction_type, amount_kurus, transaction_date, created_at, updated_at)
    VALUES ('income', 10000, '${TODAY}', '', '')`)
  const insertMovement = sql.prepare(`
    INSERT INTO cari_transactions (cari_account_id, transaction_type, amount_kurus, transaction_date, created_at, updated_at)
    VALUES (?, 'collection', 10000, '${TODAY}', '', '')`)
  const readItems = sql.prepare(`
    SELECT id, transaction_type, amount_kurus, settled_amount_kurus FROM cari_transactions WHERE cari_account_id = ?`)
  await bench.measure(
    'save a cash entry',
    () => bench.send(['kasa.create', entry]),
    () => insertCash.run(),
  )
  // The plain side does its three steps in one transaction: the cash entry, the movement on the
  // account, and a read of all the account's items.
  await bench.measure(
    'save a collection of the largest account',
    () => bench.send(['kasa.createLinked', { ...entry, cari_account_id: LARGEST_ACCOUNT }]),
    sql.transaction(() => {
      insertCash.run()
      insertMovement.run(LARGEST_ACCOUNT)
      readItems.all(LARGEST_ACCOUNT)
    }),
  )

  // Only collections of accounts with an id above the largest account's, so that its many items do
  // not weigh on these rounds. The list is read once and used up from its end, newest first.
  const rows = sql
    .prepare(`
      SELECT id, related_cari_transaction_id AS movementId, related_cari_account_id AS accountId
      FROM ${LIVE_ROWS} AND category = 'collection' AND related_cari_account_id > ? ORDER BY id`)
    .all(LARGEST_ACCOUNT) as { id: number; movementId: number; accountId: number }[]
  const cancelCash = sql.prepare('UPDATE cash_transactions SET is_cancelled = 1 WHERE id = ?')
  const cancelMovement = sql.prepare('UPDATE cari_transactions SET is_cancelled = 1 WHERE id = ?')
  // `splice` takes the rows out of the shared list as it reads them, so the next call on either
  // side gets others. With fewer than `count` left it takes what there is.
  const cancel = sql.transaction((count: number) => {
    for (const { id, movementId, accountId } of rows.splice(-count)) {
      cancelCash.run(id)
      cancelMovement.run(movementId)
      readItems.all(accountId)
    }
  })
  await bench.measure(
    'cancel a cash entry',
    () => bench.send(['kasa.cancel', rows.pop()!.id]),
    () => cancel(1),
  )
  // A call on either side uses up to 1,000 rows, so the single cancellations go first and need
  // only a few.
  await bench.measure(
    'cancel 1,000 cash entries',
    () =>
      bench.cancel(
        'kasa.bulkCancel',
        'cash_transactions',
        rows.splice(-1_000).map(({ id }) => id),
      ),
    () => cancel(1_000),
  )
}
