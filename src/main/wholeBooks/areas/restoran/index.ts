import assert from 'node:assert/strict'
import type { TabPayment } from '../../../../shared/api/restoran'
import { inTransaction } from '../../../database/db'
import { cancelCashTransaction } from '../../../services/kasa/cashService'
import { cancelTab, closeTab, getOpenTabById, resolveItemCancelRequest } from '../../../services/restoran/masaService'
import { updateRow } from '../../../services/restoran/rows'
import type { Area } from '../../area'
import { all, shown } from '../../choices'
import { page } from '../../page'
import { assertReportAddsUp } from './report'
import { IS_OPEN, liveTabSales, menuSteps, moneySteps, tabSteps } from './steps'

const GROSS = 'ROUND(quantity_milliunit * unit_price_kurus / 1000.0)'
const netOfLines = (condition: string) =>
  `(SELECT TOTAL(${GROSS} - discount_kurus) FROM open_tab_items WHERE is_deleted = 0 AND ${condition})`
const sumOfDeposits = (condition: string) =>
  `(SELECT TOTAL(amount_kurus) FROM open_tab_payments WHERE is_cancelled = 0 AND ${condition})`
const LIVE_TAB_SALES = 'SELECT id FROM sales WHERE is_cancelled = 0 AND id IN (SELECT paid_sale_id FROM open_tab_items)'

export const restoran: Area = {
  mixesWith: ['cari', 'kasa', 'cek', 'stok', 'trade'],
  ledgers: {
    open_tabs: `NOT (${IS_OPEN})`,
    open_tab_items: 'is_deleted',
    open_tab_payments: 'is_cancelled',
    menu_items: 'is_deleted',
  },

  async prepare() {
    const { tables, menu, tabs, lines } = page.restoran
    await tables.import(['1', '2'])
    const soup = await menu.items.create({ name: 'Soup', price_kurus: 85_00, vat_rate: 10 })
    const tab = await tabs.open({ table_no: '1' })
    await lines.add(tab.id, { menu_item_id: soup.id, quantity_milliunit: 3_000 })
  },

  steps: { ...menuSteps, ...tabSteps, ...moneySteps },

  owns: { cash_transactions: [{ rows: 'SELECT cash_transaction_id FROM open_tab_payments' }] },

  faults: {
    'a tab has taken more than it is owed': `
      SELECT id FROM open_tabs tab WHERE ${netOfLines('open_tab_id = tab.id AND paid_sale_id IS NULL')}
        < ${sumOfDeposits('open_tab_id = tab.id AND sale_id IS NULL')}`,
    'a discount outside its line': `SELECT id FROM open_tab_items WHERE discount_kurus NOT BETWEEN 0 AND ${GROSS}`,
    'a sale and the lines it paid differ': `${LIVE_TAB_SALES} AND total_kurus <> ${netOfLines('paid_sale_id = sales.id')}`,
    "a tab's sale and its money differ": `
      ${LIVE_TAB_SALES} AND total_kurus <> ${sumOfDeposits('sale_id = sales.id')}
        + (SELECT TOTAL(amount_kurus) FROM cash_transactions WHERE id = sales.related_cash_transaction_id AND NOT is_cancelled)
        + (SELECT TOTAL(amount_kurus) FROM cari_transactions WHERE id = sales.related_cari_transaction_id AND NOT is_cancelled)
        + (SELECT TOTAL(amount_kurus) FROM checks WHERE id = sales.related_check_id)`,
    'a deposit and its cash row differ': `
      SELECT deposit.id FROM open_tab_payments deposit LEFT JOIN cash_transactions cash ON cash.id = cash_transaction_id
      WHERE (cash.amount_kurus, cash.is_cancelled, cash.cash_account_id)
        IS NOT (deposit.amount_kurus, deposit.is_cancelled, deposit.cash_account_id)`,
    'a deposit that neither an open tab nor a live sale stands on': `
      SELECT id FROM open_tab_payments WHERE is_cancelled = 0 AND CASE WHEN sale_id IS NULL
        THEN open_tab_id NOT IN (SELECT id FROM open_tabs WHERE ${IS_OPEN}) ELSE sale_id NOT IN (${LIVE_TAB_SALES}) END`,
    'a line counts as paid, but its sale is cancelled': `
      SELECT id FROM open_tab_items WHERE open_tab_id IN (SELECT id FROM open_tabs WHERE ${IS_OPEN})
        AND paid_sale_id IN (SELECT id FROM sales WHERE is_cancelled = 1)`,
    'a closed tab with an unpaid line': `
      SELECT tab.id FROM open_tabs tab JOIN open_tab_items line ON line.open_tab_id = tab.id AND line.is_deleted = 0
      WHERE status = 'closed' AND paid_sale_id IS NULL`,
    'two open tabs under one name': `SELECT MAX(id) FROM open_tabs WHERE ${IS_OPEN} GROUP BY table_no HAVING COUNT(*) > 1`,
    'a service product and its menu item differ': `
      SELECT item.id FROM menu_items item JOIN products product ON product.id = product_id AND is_service = 1
      WHERE (item.name, item.price_kurus) <> (product.name, product.sale_price_kurus)`,
  },

  async check() {
    for (const { item_count, ready_count, cancel_request_count, ...tile } of await page.restoran.tabs.list()) {
      assert.partialDeepStrictEqual(await page.restoran.tabs.get(tile.id), tile)
      assertPaidVatIsStored(tile.id)
      assertCanBeEnded(tile.id)
    }
    for (const id of shown('open_tabs', "status = 'closed'").slice(0, 2)) assertPaidVatIsStored(id)
    await assertReportAddsUp(LIVE_TAB_SALES)
  },

  async takeBack() {
    for (const id of shown('open_tabs', IS_OPEN)) endTab(id)
    // No user can take back a deposit that a sale has absorbed, but the areas below expect empty books.
    for (const deposit of all<TabPayment>('SELECT * FROM open_tab_payments WHERE is_cancelled = 0')) {
      cancelCashTransaction(deposit.cash_transaction_id!)
      updateRow('open_tab_payments', deposit.id, { is_cancelled: 1 })
    }
    for (const id of liveTabSales()) await page.satis.cancel(id)
  },
}

function assertPaidVatIsStored(tabId: number): void {
  const paid = getOpenTabById(tabId)!.items.filter(item => item.is_paid)
  const [stored] = all<{ kurus: number }>(
    `SELECT TOTAL(vat_total_kurus) AS kurus FROM sales
     WHERE id IN (SELECT paid_sale_id FROM open_tab_items WHERE open_tab_id = ?)`,
    tabId,
  )
  const shownKurus = paid.reduce((sum, item) => sum + item.vat_kurus, 0)
  assert.equal(shownKurus, stored!.kurus, `VAT of tab ${tabId}`)
}

/** Tries it and takes it back. */
function assertCanBeEnded(tabId: number): void {
  const endAndUndo = () =>
    inTransaction(() => {
      endTab(tabId)
      throw new Error('The tab could be ended')
    })
  assert.throws(endAndUndo, { message: 'The tab could be ended' })
}

function endTab(tabId: number): void {
  const { items } = getOpenTabById(tabId)!
  for (const item of items) if (item.cancel_request_status === 'pending') resolveItemCancelRequest(item.id, false)
  if (items.length > 0) closeTab(tabId)
  else cancelTab(tabId)
}
