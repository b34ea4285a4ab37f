import type { OpenTab, TabItem, TabLine, TabPayment } from '../../../../shared/api/restoran'
import { isPositiveAmount } from '../../../../shared/api/rules'
import { MAX_QUANTITY_MILLIUNIT } from '../../../../shared/api/stok'
import { sumOf } from '../../../../shared/arithmetic'
import { lineKurus, type PricedLine, splitDiscount } from '../../../../shared/tabLineMoney'
import { statement } from '../../../database/db'
import { timeStamp } from '../../../database/rows'
import { t } from '../../../i18n'
import { insertRow, updateRow } from '../rows'

/** The rows of a tab, and the guards and sums that all its operations share. */

export type NamedLine = TabLine & Pick<TabItem, 'product_name' | 'unit'>

export function getTabRow(tabId: number): OpenTab | undefined {
  return statement<OpenTab>('SELECT * FROM open_tabs WHERE id = ? AND is_deleted = 0').get(tabId)
}

/** "garden" and "Garden" are one place. */
export function findOpenTabAt(tableName: string): OpenTab | undefined {
  return statement<OpenTab>(
    "SELECT * FROM open_tabs WHERE status = 'open' AND is_deleted = 0 AND tr_lower(table_no) = tr_lower(?)",
  ).get(tableName)
}

export function requireTab(tabId: number): OpenTab {
  const tab = getTabRow(tabId)
  if (!tab) throw new Error(t('restoran.err_tab_not_found'))
  return tab
}

export function requireOpenTab(tabId: number): OpenTab {
  const tab = requireTab(tabId)
  assertTabOpen(tab)
  return tab
}

function assertTabOpen(tab: OpenTab): void {
  if (tab.status !== 'open') throw new Error(t('restoran.err_tab_not_open'))
}

/** Only the live, unpaid lines of an open tab change. */
export function getEditableItem(itemId: number): TabLine {
  const line = statement<TabLine>('SELECT * FROM open_tab_items WHERE id = ? AND is_deleted = 0').get(itemId)
  if (!line) throw new Error(t('restoran.err_item_not_found'))
  requireOpenTab(line.open_tab_id)
  if (isPaid(line)) throw new Error(t('restoran.err_item_paid'))
  return line
}

export function listLiveLines(tabId: number): NamedLine[] {
  return statement<NamedLine>(`
    SELECT line.*, COALESCE(item.name, product.name) AS product_name, product.unit
    FROM open_tab_items line
      JOIN products product ON product.id = line.product_id
      LEFT JOIN menu_items item ON item.id = line.menu_item_id
    WHERE line.open_tab_id = ? AND line.is_deleted = 0 ORDER BY line.id`).all(tabId)
}

export function listUnpaidLines(tabId: number): NamedLine[] {
  return listLiveLines(tabId).filter(line => !isPaid(line))
}

export function listTabPayments(tabId: number): TabPayment[] {
  return statement<TabPayment>(`
    SELECT deposit.*, account.name AS cash_account_name
    FROM open_tab_payments deposit LEFT JOIN cash_accounts account ON account.id = deposit.cash_account_id
    WHERE deposit.open_tab_id = ? ORDER BY deposit.id`).all(tabId)
}

export function listActiveDeposits(tabId: number): TabPayment[] {
  return listTabPayments(tabId).filter(isActiveDeposit)
}

export function isPaid(line: TabLine): boolean {
  return line.paid_sale_id !== null
}

/** A line that was paid before it was sent never goes to the kitchen. */
export function isUnsent(line: TabLine): boolean {
  return line.sent_at === null && !isPaid(line)
}

export function isActiveDeposit(deposit: TabPayment): boolean {
  return !deposit.is_cancelled && deposit.sale_id === null
}

export function remainingKurusOf(tabId: number): number {
  return netKurusOf(listUnpaidLines(tabId)) - depositKurusOf(listActiveDeposits(tabId))
}

export function netKurusOf(lines: readonly PricedLine[]): number {
  return sumOf(lines, lineKurus)
}

export function depositKurusOf(deposits: readonly TabPayment[]): number {
  return sumOf(deposits, deposit => deposit.amount_kurus)
}

/** With a price, also the line's amount must stay exact. */
export function assertQuantity(quantityMilliunit: number, unitPriceKurus = 0): void {
  const isQuantity = isPositiveAmount(quantityMilliunit) && quantityMilliunit <= MAX_QUANTITY_MILLIUNIT
  if (!isQuantity || !Number.isSafeInteger(quantityMilliunit * unitPriceKurus)) {
    throw new Error(t('restoran.err_quantity_invalid'))
  }
}

export function updateTab(tabId: number, columns: Partial<OpenTab>): void {
  updateRow('open_tabs', tabId, columns)
}

export function updateLine(itemId: number, columns: Partial<TabLine>): void {
  updateRow('open_tab_items', itemId, columns)
}

/** For a tab or a line, among the other columns of its last change. */
export function markedDeleted(): { is_deleted: 1; deleted_at: string } {
  return { is_deleted: 1, deleted_at: timeStamp() }
}

type LineSource = Pick<TabLine, 'open_tab_id' | 'product_id' | 'menu_item_id' | 'unit_price_kurus' | 'item_note'>

/** The one writer of new lines: more of what `source` is, in the state that `columns` give it. */
export function insertItemRow(
  { open_tab_id, product_id, menu_item_id, unit_price_kurus, item_note }: LineSource,
  columns: Partial<TabLine> & Pick<TabLine, 'quantity_milliunit'>,
): void {
  insertRow('open_tab_items', { open_tab_id, product_id, menu_item_id, unit_price_kurus, item_note, ...columns })
}

/**
 * Gives `columns` to this quantity of the line. Less than all of it becomes a line of its own, which keeps its place
 * in the kitchen, so that the cooks go on seeing the whole order.
 */
export function updateLinePart(line: TabLine, quantityMilliunit: number, columns: Partial<TabLine>): void {
  if (quantityMilliunit === line.quantity_milliunit) {
    updateLine(line.id, columns)
    return
  }
  const { part, rest } = splitDiscount(line, quantityMilliunit)
  const { sent_at, kitchen_status, kitchen_status_at, discount_note } = line
  updateLine(line.id, rest)
  insertItemRow(line, { sent_at, kitchen_status, kitchen_status_at, discount_note, ...part, ...columns })
}

/** For a sale that is cancelled: its lines can be paid anew. Those of closed tabs keep their sale. */
export function releaseOpenTabLines(saleId: number): void {
  statement(`
    UPDATE open_tab_items SET paid_sale_id = NULL, updated_at = ?
    WHERE paid_sale_id = ? AND EXISTS (
      SELECT 1 FROM open_tabs tab WHERE tab.id = open_tab_id AND tab.status = 'open' AND tab.is_deleted = 0
    )`).run(timeStamp(), saleId)
}
