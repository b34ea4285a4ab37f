import assert from 'node:assert/strict'
import { translationsFor } from '../../i18n'
import { all, totalKurus } from '../choices'
import { page } from '../page'

interface Money {
  day: string
  type: string
  amount_kurus: number
}

/** What tabs have left in the cash book, on accounts and in the cheque register; `open` while no sale has taken it. */
const MONEY_OF_TABS = `
  WITH sale AS (SELECT * FROM sales WHERE is_cancelled = 0 AND id IN (SELECT paid_sale_id FROM open_tab_items))
  SELECT transaction_date AS day, payment_type AS type, amount_kurus FROM cash_transactions
  WHERE id IN (SELECT related_cash_transaction_id FROM sale)
  UNION ALL SELECT transaction_date, 'cari', amount_kurus FROM cari_transactions
  WHERE id IN (SELECT related_cari_transaction_id FROM sale)
  UNION ALL SELECT issue_date, 'cek', amount_kurus FROM checks WHERE id IN (SELECT related_check_id FROM sale)
  UNION ALL SELECT transaction_date, IIF(sale_id, cash.payment_type, 'open'), cash.amount_kurus
  FROM open_tab_payments JOIN cash_transactions cash ON cash.id = cash_transaction_id AND cash.is_cancelled = 0`

const SALES_OF_TILL = `
  SELECT sale_date AS day, 'till' AS type, total_kurus AS amount_kurus FROM sales
  WHERE is_cancelled = 0 AND description IN (SELECT value FROM json_each(?))`

/** The cashier counts the drawer against the end of the day, so each kind of money stands on the day of its row. */
export async function checkEndsOfDays(): Promise<void> {
  const tillNotes = JSON.stringify(translationsFor('restoran.shop_sale_note'))
  const money = [...all<Money>(MONEY_OF_TABS), ...all<Money>(SALES_OF_TILL, tillNotes)]
  for (const [day, rows] of Map.groupBy(money, row => row.day.slice(0, 10))) {
    const end = await page.restoran.dayEnd.get(day)
    const told = {
      ...Object.fromEntries(end.payments.map(entry => [entry.payment_type, entry.total_kurus])),
      open: end.openDepositKurus,
      till: end.deli.total_kurus,
    }
    for (const [type, kurus] of Object.entries(told)) {
      assert.equal(kurus, totalKurus(rows.filter(row => row.type === type)), `${type} at the end of ${day}`)
    }
    assert.equal(end.grandTotalKurus, end.totalKurus + told.till)
  }
}
