import type { OpenTab, OpenTabDetail, OpenTabSummary, TabItem } from '../../../../shared/api/restoran'
import { sumOf } from '../../../../shared/arithmetic'
import { grossKurus, lineKurus } from '../../../../shared/tabLineMoney'
import { extractVatFromGross } from '../../../../shared/vat'
import { statement } from '../../../database/db'
import {
  depositKurusOf,
  getTabRow,
  isActiveDeposit,
  isPaid,
  isUnsent,
  listLiveLines,
  listTabPayments,
  type NamedLine,
  netKurusOf,
} from './tabRows'
import { buildVatRateResolver, loadPaidSaleVat } from './vat'

/** `grossKurus` in SQL, for the queries that add up the rows of `open_tab_items line`. */
export const LINE_GROSS_SQL = '((line.quantity_milliunit * line.unit_price_kurus + 500) / 1000)'
export const LINE_NET_SQL = `(${LINE_GROSS_SQL} - line.discount_kurus)`

export function listOpenTabs(): OpenTabSummary[] {
  const unpaid = 'line.paid_sale_id IS NULL'
  const tabs = statement<OpenTabSummary>(`
    SELECT tab.*,
      COALESCE(SUM(${LINE_GROSS_SQL}), 0) AS gross_kurus,
      COALESCE(SUM(line.discount_kurus), 0) AS discount_total_kurus,
      COALESCE(SUM(line.discount_kurus) FILTER (WHERE line.discount_type = 'comp'), 0) AS comp_total_kurus,
      COALESCE(SUM(${LINE_NET_SQL}), 0) AS total_kurus,
      COALESCE(SUM(${LINE_NET_SQL}) FILTER (WHERE ${unpaid}), 0) AS remaining_kurus,
      COUNT(line.id) AS item_count,
      COUNT(line.id) FILTER (WHERE ${unpaid} AND line.sent_at IS NULL) AS unsent_count,
      COUNT(line.sent_at) FILTER (WHERE ${unpaid} AND line.kitchen_status = 'ready') AS ready_count,
      COUNT(line.id) FILTER (WHERE ${unpaid} AND line.cancel_request_status = 'pending') AS cancel_request_count,
      (SELECT COALESCE(SUM(amount_kurus), 0) FROM open_tab_payments
        WHERE open_tab_id = tab.id AND is_cancelled = 0 AND sale_id IS NULL) AS deposit_kurus
    FROM open_tabs tab LEFT JOIN open_tab_items line ON line.open_tab_id = tab.id AND line.is_deleted = 0
    WHERE tab.status = 'open' AND tab.is_deleted = 0
    GROUP BY tab.id ORDER BY tab.opened_at, tab.id`).all()
  for (const tab of tabs) tab.remaining_kurus -= tab.deposit_kurus
  return tabs
}

/** A tab of any status, unless it is deleted. */
export function getOpenTabById(id: number): OpenTabDetail | null {
  const tab = getTabRow(id)
  return tab ? detailOf(tab) : null
}

export function detailOf(tab: OpenTab): OpenTabDetail {
  const lines = listLiveLines(tab.id)
  const { vatKurusOf, vatTotalKurus } = containedVat(lines)
  const items = lines.map(line => itemOf(line, vatKurusOf(line)))
  const payments = listTabPayments(tab.id)
  const totalKurus = netKurusOf(lines)
  const itemsPaidKurus = netKurusOf(lines.filter(isPaid))
  const depositKurus = depositKurusOf(payments.filter(isActiveDeposit))
  return {
    ...tab,
    items,
    payments,
    gross_kurus: sumOf(items, item => item.gross_kurus),
    discount_total_kurus: sumOf(items, item => item.discount_kurus),
    comp_total_kurus: sumOf(items, item => (item.is_comp ? item.discount_kurus : 0)),
    total_kurus: totalKurus,
    vat_total_kurus: vatTotalKurus,
    items_paid_kurus: itemsPaidKurus,
    deposit_kurus: depositKurus,
    paid_kurus: itemsPaidKurus + depositKurus,
    remaining_kurus: totalKurus - itemsPaidKurus - depositKurus,
    unsent_count: lines.filter(isUnsent).length,
  }
}

function itemOf(line: NamedLine, vatKurus: number): TabItem {
  return {
    ...line,
    is_paid: isPaid(line),
    is_comp: line.discount_type === 'comp',
    gross_kurus: grossKurus(line),
    net_kurus: lineKurus(line),
    vat_kurus: vatKurus,
  }
}

/** Prices include their VAT, so it is taken out of the net and never added. */
function containedVat(lines: NamedLine[]): { vatKurusOf: (line: NamedLine) => number; vatTotalKurus: number } {
  const { itemVat, salesVatTotal, legacy } = loadPaidSaleVat(lines)
  if (legacy) return { vatKurusOf: () => 0, vatTotalKurus: 0 }
  const unpaidLines = lines.filter(line => !isPaid(line))
  const rateOf = buildVatRateResolver(unpaidLines)
  const vatKurusOf = (line: NamedLine) =>
    isPaid(line) ? (itemVat.get(line.id) ?? 0) : extractVatFromGross(lineKurus(line), rateOf(line))
  return { vatKurusOf, vatTotalKurus: salesVatTotal + sumOf(unpaidLines, vatKurusOf) }
}
