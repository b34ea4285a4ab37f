/*
 * Sets the calls behind the account screens beside plain SQL over the same tables. Reading comes
 * first: the page, a search, the largest account with its open items, and two workbooks, all
 * compared with queries built from `ACCOUNTS` and `MOVEMENTS`. Writing comes last, because it adds
 * accounts and debts and cancels movements in the very rows that those queries read.
 */
import type { BenchArea } from '../area'
import { LARGEST_ACCOUNT } from '../baseCompany'
import { TODAY } from '../periods'
import { ROWS, type Stopwatch } from '../stopwatch'

/**
 * The filters on movements stand in the join and not in WHERE, so an account without live
 * movements keeps its row, with a net of 0. An opening counts as 0 too; a debt of 500 and a
 * collection of 200 give 300.
 */
export const ACCOUNTS = `
  SELECT account.*, SUM(CASE WHEN transaction_type IN ('debt', 'adjustment', 'payment') THEN amount_kurus
    WHEN transaction_type <> 'opening' THEN -amount_kurus ELSE 0 END) AS net
  FROM cari_accounts account LEFT JOIN cari_transactions movement
    ON movement.cari_account_id = account.id AND movement.is_deleted = 0 AND movement.is_cancelled = 0
  WHERE account.is_deleted = 0 GROUP BY account.id`
const MOVEMENTS = `SELECT * FROM cari_transactions WHERE cari_account_id = ${LARGEST_ACCOUNT}`

export default {
  async measure(bench) {
    await bench.page('menu.accounts', ROWS, ACCOUNTS)
    // The condition goes in before GROUP BY, while the WHERE clause is still open.
    await bench.reading(
      'search an account',
      ['cari.list', { search: 'yıldız gıda' }],
      ACCOUNTS.replace('GROUP BY', "AND name LIKE '%Yıldız Gıda%' GROUP BY"),
    )
    await bench.reading('the largest account', ['cari.listTransactions', LARGEST_ACCOUNT], MOVEMENTS)
    await bench.reading(
      'its open items',
      ['cari.listOpenItems', LARGEST_ACCOUNT, 'receivable'],
      `${MOVEMENTS} AND settled_amount_kurus < amount_kurus`,
    )
    await bench.reading('workbook: the accounts', ['cari.exportList', {}], ACCOUNTS)
    await bench.reading('workbook: the largest account', ['cari.exportTransactions', LARGEST_ACCOUNT, {}], MOVEMENTS)
    await measureWriting(bench)
  },
} satisfies BenchArea

/** A changed card and a cancelled movement both settle the whole account again. */
async function measureWriting(bench: Stopwatch): Promise<void> {
  const debt = {
    cari_account_id: LARGEST_ACCOUNT,
    transaction_type: 'debt',
    amount_kurus: 1_00,
    transaction_date: TODAY,
  }
  // Read before the new debts are saved, oldest first, so that each round has another debt to
  // cancel.
  const debtIds = bench.idsOf(
    `${MOVEMENTS} AND transaction_type = 'debt' AND is_cancelled = 0 ORDER BY transaction_date`,
  )
  await bench.saving('save a new account', round => ['cari.create', { name: `Yeni Cari ${round}` }])
  await bench.saving("save the largest account's card", round => [
    'cari.update',
    LARGEST_ACCOUNT,
    { notes: `${round}` },
  ])
  await bench.saving('save a debt of the largest account', () => ['cari.createTransaction', debt])
  await bench.saving('cancel its oldest debt', round => ['cari.cancelTransaction', debtIds[round]])
}
