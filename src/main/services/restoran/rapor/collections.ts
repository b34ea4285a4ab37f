import type { PaymentEntry, RestaurantTotals } from '../../../../shared/api/restoran'
import { statement } from '../../../database/db'
import { LINE_NET_SQL } from '../tabs/views'
import { byTotal, Groups } from './groups'
import { HAS_DEPOSITS, IS_LINE_OF_SALE, IS_LIVE_SALE, type TabSale } from './lines'
import { dayInPeriod, type Period, stampInPeriod } from './period'

/**
 * Money counts on the day when it came in. For most sales that is their date. A sale with deposits is dated by the
 * first of them, while each deposit and what remained at the close have days of their own.
 */

/** All that one sale brought in the period by one payment type. */
interface Collection {
  payment_type: string
  cari_account_id: number | null
  kurus: number
}

const DEPOSIT_IN_PERIOD = dayInPeriod(`COALESCE(
  (SELECT transaction_date FROM cash_transactions WHERE id = deposit.cash_transaction_id), deposit.created_at)`)
const CASH_ROWS = `SELECT id FROM cash_transactions WHERE ${dayInPeriod('transaction_date')}`
const ACCOUNT_MOVEMENTS = `SELECT id FROM cari_transactions WHERE ${dayInPeriod('transaction_date')}`
const CHECKS = `SELECT id FROM checks WHERE ${dayInPeriod('issue_date')}`

const DEPOSITS = `
  SELECT sale.id AS sale_id, deposit.payment_type, sale.cari_account_id, deposit.amount_kurus AS kurus
  FROM open_tab_payments deposit CROSS JOIN sales sale ON sale.id = deposit.sale_id AND ${IS_LIVE_SALE}
  WHERE deposit.id IN (
      SELECT id FROM open_tab_payments WHERE cash_transaction_id IN (${CASH_ROWS})
      UNION ALL SELECT id FROM open_tab_payments WHERE cash_transaction_id IS NULL)
    AND deposit.is_cancelled = 0 AND ${DEPOSIT_IN_PERIOD}`

/** By the first that the sale has of a cash row, an account movement and a cheque; else by the closing of its tab. */
const SALES_SETTLED_IN_PERIOD = `
  SELECT id FROM sales WHERE related_cash_transaction_id IN (${CASH_ROWS})
  UNION ALL SELECT id FROM sales WHERE related_cari_transaction_id IN (${ACCOUNT_MOVEMENTS})
    AND related_cash_transaction_id IS NULL
  UNION ALL SELECT id FROM sales WHERE related_check_id IN (${CHECKS})
    AND COALESCE(related_cash_transaction_id, related_cari_transaction_id) IS NULL
  UNION ALL SELECT sale.id FROM open_tabs tab
    CROSS JOIN open_tab_payments deposit ON deposit.open_tab_id = tab.id AND deposit.is_cancelled = 0
    CROSS JOIN sales sale ON sale.id = deposit.sale_id
    WHERE ${stampInPeriod('tab.closed_at')} AND COALESCE(related_cash_transaction_id, related_cari_transaction_id,
      (SELECT issue_date FROM checks WHERE id = related_check_id)) IS NULL`

const REMAINDERS = `
  SELECT sale.id AS sale_id, sale.payment_type, sale.cari_account_id,
    (SELECT SUM(${LINE_NET_SQL}) FROM open_tab_items line WHERE ${IS_LINE_OF_SALE})
      - (SELECT SUM(amount_kurus) FROM open_tab_payments WHERE sale_id = sale.id AND is_cancelled = 0) AS kurus
  FROM sales sale WHERE sale.id IN (${SALES_SETTLED_IN_PERIOD}) AND ${IS_LIVE_SALE} AND ${HAS_DEPOSITS}`

const DEPOSIT_LEDGER = `
  SELECT payment_type, cari_account_id, SUM(kurus) AS kurus FROM (${DEPOSITS} UNION ALL ${REMAINDERS})
  WHERE kurus > 0 GROUP BY sale_id, payment_type ORDER BY sale_id`

/** The period's money by payment type, and that part of it which was put on an account, by account. */
export class CollectionTally {
  private readonly payments = new Groups<PaymentEntry>()
  private readonly accounts = new Groups<{ cari_account_id: number | null; total_kurus: number; sale_count: number }>()

  addSale({ has_deposits, payment_type, cari_account_id, net_kurus }: TabSale): void {
    if (!has_deposits) this.add({ payment_type, cari_account_id, kurus: net_kurus })
  }

  addDepositLedger(period: Period): void {
    for (const collection of getDepositLedger(period)) this.add(collection)
  }

  result() {
    return { payments: this.payments.largestFirst(byTotal), onAccount: this.accounts.largestFirst(byTotal) }
  }

  private add({ payment_type, cari_account_id, kurus }: Collection): void {
    const nothing = { total_kurus: 0, sale_count: 0 }
    const entries: (typeof nothing)[] = [this.payments.at(payment_type, { payment_type, ...nothing })]
    if (payment_type === 'cari') entries.push(this.accounts.at(cari_account_id, { cari_account_id, ...nothing }))
    for (const entry of entries) {
      entry.total_kurus += kurus
      entry.sale_count += 1
    }
  }
}

function getDepositLedger(period: Period): Iterable<Collection> {
  return statement<Collection>(DEPOSIT_LEDGER).iterate(period)
}

export function getOpenDepositStats(period: Period) {
  return statement<Pick<RestaurantTotals, 'openDepositKurus' | 'openDepositTabCount'>>(`
    SELECT TOTAL(deposit.amount_kurus) AS openDepositKurus, COUNT(DISTINCT tab.id) AS openDepositTabCount
    FROM open_tabs tab CROSS JOIN open_tab_payments deposit ON deposit.open_tab_id = tab.id AND deposit.is_cancelled = 0
    WHERE tab.status = 'open' AND tab.is_deleted = 0 AND deposit.sale_id IS NULL AND ${DEPOSIT_IN_PERIOD}`).get(period)!
}
