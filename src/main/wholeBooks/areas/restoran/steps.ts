/*
 * Generates random operations for restaurant tabs: upkeep of the menu and tables, orders and
 * discounts, and the taking of money. Steps draw plain indexes, and the helpers at the end turn
 * them into ids of rows that exist at the moment the step runs, so a step adapts to whatever ran
 * before it. Lines can be edited while they are unpaid and their tab is open; paying a line or
 * closing a tab ties lines to sales, which liveTabSales finds again through paid_sale_id. The
 * money steps also compare what a tab announced before payment with what was booked.
 */
import assert from 'node:assert/strict'
import fc from 'fast-check'
import { TAB_PAYMENT_TYPES } from '../../../../shared/api/restoran/tabRecords'
import { PAYMENT_TYPES } from '../../../../shared/api/trade'
import { partialLineNetKurus } from '../../../../shared/tabLineMoney'
import { requestItemCancel } from '../../../services/restoran/masaService'
import { step } from '../../area'
import { amount, chosen, chosenOrNone, idsOf, optionalPick, pick, shown } from '../../choices'
import { DISK_FULL } from '../../disk'
import { page, Refusal } from '../../page'
import { accountOrNone } from '../cari'
import { cashAccountOrNone } from '../kasa'
import { productAt, quantity } from '../stok'

const { tables, menu, tabs, lines, discounts, payments } = page.restoran

export const IS_OPEN = "status = 'open' AND is_deleted = 0"
/**
 * Both halves are needed: an open tab can hold lines that payLine has already tied to a sale, and
 * an unpaid line may belong to a tab that is no longer open.
 */
const IS_EDITABLE = `paid_sale_id IS NULL AND open_tab_id IN (SELECT id FROM open_tabs WHERE ${IS_OPEN})`

const tableName = fc.constantFrom('1', '2', '3', 'Garden')
const vatRate = fc.constantFrom(null, 0, 8.125, 10, 20)
const discount = fc.oneof(
  fc.record({ type: fc.constant('percent' as const), value: fc.integer({ min: 0, max: 10_000 }) }),
  fc.record({ type: fc.constant('amount' as const), value: amount }),
)
/**
 * Shared by payLine and closeTab. The two accounts are indexes or null at this point; optionsOf
 * turns them into ids when the step runs.
 */
const saleTerms = { payment_type: fc.constantFrom(...PAYMENT_TYPES), account: optionalPick, cashAccount: optionalPick }

/**
 * deleteMenuItem leaves the last item shown out of its choice, so it cannot empty the menu, and
 * menuItemAt still has something to pick for later orders.
 */
export const menuSteps = {
  createMenuItem: step({ price_kurus: amount, vat_rate: vatRate, stock: optionalPick }, ({ stock, ...item }) =>
    menu.items.create({ ...item, name: 'Dish', stock_product_id: stockProductOrNone(stock) }),
  ),
  editMenuItem: step({ item: pick, price_kurus: amount, vat_rate: vatRate, stock: optionalPick }, values => {
    const { item, stock, ...changes } = values
    // The drawn stock value is an index and must not reach the API, so it is split off above and
    // replaced here by a product id or null.
    return menu.items.update(menuItemAt(item), { ...changes, stock_product_id: stockProductOrNone(stock) })
  }),
  deleteMenuItem: step({ item: pick }, ({ item }) => menu.items.delete(chosen(shown('menu_items').slice(0, -1), item))),
  renameTable: step({ table: pick, name: tableName }, ({ table, name }) =>
    tables.rename(chosen(shown('restaurant_tables'), table), name),
  ),
  switchVat: step({ isOn: fc.boolean() }, ({ isOn }) => page.app.vat.setEnabled(isOn)),
}

/**
 * Ordering has the highest weight because most of the other steps need a tab with lines to work
 * on. mergeTabs takes two neighbouring indexes of one list of open tabs instead of two independent
 * picks.
 */
export const tabSteps = {
  openTab: step({ table_no: tableName }, tabs.open, { weight: 4 }),
  moveTab: step({ tab: pick, name: tableName }, ({ tab, name }) => tabs.move(tabAt(tab), name)),
  mergeTabs: step({ tab: pick }, ({ tab }) => tabs.merge(tabAt(tab + 1), tabAt(tab))),
  cancelTab: step({ tab: pick }, ({ tab }) => tabs.cancel(tabAt(tab))),
  discardTab: step({ tab: pick }, ({ tab }) => tabs.discardEmpty(tabAt(tab))),

  order: step(
    { tab: pick, item: pick, quantity_milliunit: quantity },
    ({ tab, item, quantity_milliunit }) =>
      lines.add(tabAt(tab), { menu_item_id: menuItemAt(item), quantity_milliunit }),
    { weight: 10 },
  ),
  orderFromStock: step({ tab: pick, product: pick, quantity_milliunit: quantity }, ({ tab, product, ...line }) =>
    lines.add(tabAt(tab), { ...line, product_id: productAt(product) }),
  ),
  changeQuantity: step({ line: pick, milliunit: quantity }, v => lines.setQuantity(lineAt(v.line), v.milliunit)),
  removeLine: step({ line: pick }, ({ line }) => lines.remove(lineAt(line)), { weight: 2 }),
  sendToKitchen: step({ tab: pick }, ({ tab }) => lines.sendToKitchen(tabAt(tab)), { weight: 3 }),
  requestCancel: step({ line: pick }, async ({ line }) => {
    // IS NOT matters here: for a line without any request the status is NULL, and a plain <> would
    // yield NULL and drop the line.
    const itemId = lineAt(line, "sent_at IS NOT NULL AND cancel_request_status IS NOT 'pending'")
    try {
      requestItemCancel(itemId, 'Wrong table')
    } catch (error) {
      // The service is called directly here, so its full-disk error is turned into a Refusal by
      // hand. Any other error goes on unchanged and stays recognisable as a failure.
      throw (error as Error).message === DISK_FULL ? new Refusal(DISK_FULL) : error
    }
  }),
  resolveRequest: step({ line: pick, approve: fc.boolean() }, ({ line, approve }) =>
    lines.resolveCancelRequest(lineAt(line, "cancel_request_status = 'pending'"), approve),
  ),

  discountLine: step({ line: pick, discount }, v => discounts.setOnLine(lineAt(v.line), v.discount)),
  discountTab: step({ tab: pick, discount }, v => discounts.setOnTab(tabAt(v.tab), v.discount)),
  compLine: step({ line: pick, quantity_milliunit: fc.option(quantity) }, ({ line, ...part }) =>
    discounts.compLine(lineAt(line), part),
  ),
  compTab: step({ tab: pick }, ({ tab }) => discounts.compTab(tabAt(tab))),
  clearDiscounts: step({ tab: pick }, ({ tab }) => discounts.clearTab(tabAt(tab))),
}

export const moneySteps = {
  takeDeposit: step(
    { tab: pick, kurus: amount, payment_type: fc.constantFrom(...TAB_PAYMENT_TYPES), cashAccount: optionalPick },
    async ({ tab, kurus, payment_type, cashAccount }) => {
      const { id, remaining_kurus } = await shownTab(tab)
      // The remaining sum read just before serves twice: it caps the deposit and is sent along as
      // the sum the caller expects. With 3_000 kuruş left and 5_000 drawn, 3_000 is paid.
      await payments.addDeposit(id, {
        amount_kurus: Math.min(kurus, remaining_kurus),
        payment_type,
        cash_account_id: cashAccountOrNone(cashAccount),
        expected_remaining_kurus: remaining_kurus,
      })
    },
    { weight: 3 },
  ),
  undoDeposit: step({ deposit: pick }, ({ deposit }) =>
    payments.cancelDeposit(chosen(idsOf('SELECT id FROM open_tab_payments ORDER BY id DESC'), deposit)),
  ),
  payLine: step(
    { tab: pick, line: pick, milliunit: quantity, ...saleTerms },
    async ({ tab, line, milliunit, ...terms }) => {
      const { id, items } = await shownTab(tab)
      const unpaid = items.filter(item => !item.is_paid)
      const item = chosen(unpaid, line)
      // A line can be paid in part. Of a line of 1_500, a draw of 2_000 is cut to 1_500 and pays
      // all of it, while a draw of 1_000 pays only that share.
      const quantity_milliunit = Math.min(milliunit, item.quantity_milliunit)
      // Worked out from the line as it stood before the payment, so that the total of the
      // resulting sale can be held against the announced price.
      const announcedKurus = partialLineNetKurus(item, quantity_milliunit)
      const paid = await payments.payItems(id, [{ item_id: item.id, quantity_milliunit }], optionsOf(terms))
      assert.equal((await page.satis.get(paid.payment_sale_id))?.total_kurus, announcedKurus)
    },
    { weight: 3 },
  ),
  closeTab: step(
    { tab: pick, ...saleTerms },
    async ({ tab, ...terms }) => {
      const { id, remaining_kurus, vat_total_kurus } = await shownTab(tab)
      const closed = await payments.closeTab(id, { ...optionsOf(terms), expected_remaining_kurus: remaining_kurus })
      // The bill's VAT was read while the tab was still open; closing must book the same figure,
      // without a rounding difference.
      assert.equal(closed.vat_total_kurus, vat_total_kurus, 'the VAT on the bill is the VAT that was booked')
    },
    { weight: 2 },
  ),
  cancelTabSale: step({ sale: pick }, ({ sale }) => page.satis.cancel(chosen(liveTabSales(), sale))),
}

/**
 * A sale counts as a tab's as soon as one line points to it, so both partial payments and closed
 * tabs are found.
 */
export function liveTabSales(): number[] {
  return shown('sales', 'is_cancelled = 0 AND id IN (SELECT paid_sale_id FROM open_tab_items)')
}

function tabAt(index: number): number {
  return chosen(shown('open_tabs', IS_OPEN), index)
}

/**
 * The non-null assertion rests on tabAt, which has just taken the id from the open tabs.
 */
async function shownTab(index: number) {
  return (await tabs.get(tabAt(index)))!
}

/**
 * The condition is appended with a bare AND, so one with an OR at its top level needs its own
 * parentheses or it would escape IS_EDITABLE.
 */
function lineAt(index: number, condition = 'TRUE'): number {
  return chosen(shown('open_tab_items', `${IS_EDITABLE} AND ${condition}`), index)
}

function menuItemAt(index: number): number {
  return chosen(shown('menu_items'), index)
}

function stockProductOrNone(index: number | null): number | null {
  return chosenOrNone(shown('products', 'is_service = 0'), index)
}

interface SaleTerms {
  payment_type: (typeof PAYMENT_TYPES)[number]
  account: number | null
  cashAccount: number | null
}

function optionsOf({ payment_type, account, cashAccount }: SaleTerms) {
  return { payment_type, cari_account_id: accountOrNone(account), cash_account_id: cashAccountOrNone(cashAccount) }
}
