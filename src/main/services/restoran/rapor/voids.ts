import type { CancelledTab, RestaurantTotals, VoidedItem } from '../../../../shared/api/restoran'
import { statement } from '../../../database/db'
import { LINE_GROSS_SQL } from '../tabs/views'
import { type Period, stampInPeriod } from './period'

/** What was ordered and never billed, by the local day on which it was struck off. */

type Totals<Prefix extends string> = Pick<RestaurantTotals, keyof RestaurantTotals & `${Prefix}${string}`>

/** Whatever became of their tab. */
const VOIDED_LINES = `
  SELECT line.id, line.deleted_at AS at, line.open_tab_id, line.menu_item_id, line.product_id, line.quantity_milliunit,
    ${LINE_GROSS_SQL} AS value_kurus, NULLIF(line.delete_reason, '') AS reason
  FROM open_tab_items line WHERE line.is_deleted = 1 AND ${stampInPeriod('line.deleted_at')}`

/**
 * A tab that was merged into another is marked as cancelled too, but nothing of it is lost. The plus keeps the index
 * of the status out: it would lead through the cancelled tabs of all years.
 */
const CANCELLED_TABS = `
  SELECT tab.id, tab.closed_at AS at, tab.table_no, NULLIF(tab.cancel_reason, '') AS reason,
    (SELECT TOTAL(${LINE_GROSS_SQL}) FROM open_tab_items line
      WHERE line.open_tab_id = tab.id AND line.is_deleted = 0) AS value_kurus
  FROM open_tabs tab
  WHERE +tab.status = 'cancelled' AND tab.is_deleted = 0 AND tab.merged_into_tab_id IS NULL
    AND ${stampInPeriod('tab.closed_at')}`

export function getVoidStats(period: Period): Totals<'voidedItem' | 'cancelledTab'> {
  return statement<Totals<'voidedItem' | 'cancelledTab'>>(`
    SELECT * FROM (
      SELECT COUNT(*) AS voidedItemCount, TOTAL(quantity_milliunit) AS voidedItemQuantityMilliunit,
        TOTAL(value_kurus) AS voidedItemValueKurus, COUNT(reason) AS voidedItemWithReasonCount,
        COUNT(*) - COUNT(reason) AS voidedItemWithoutReasonCount
      FROM (${VOIDED_LINES})
    ), (
      SELECT COUNT(*) AS cancelledTabCount, TOTAL(value_kurus) AS cancelledTabValueKurus,
        COUNT(reason) AS cancelledTabWithReasonCount
      FROM (${CANCELLED_TABS})
    )`).get(period)!
}

export function listNewestVoidedItems(period: Period, limit: number): VoidedItem[] {
  return statement<VoidedItem>(`
    SELECT at, table_no, COALESCE(item.name, product.name, '') AS product_name, quantity_milliunit, value_kurus, reason
    FROM (${VOIDED_LINES}) voided
    CROSS JOIN open_tabs tab ON tab.id = voided.open_tab_id
    LEFT JOIN menu_items item ON item.id = voided.menu_item_id
    LEFT JOIN products product ON product.id = voided.product_id
    ORDER BY at DESC, voided.id LIMIT @limit`).all({ ...period, limit })
}

export function listNewestCancelledTabs(period: Period, limit: number): CancelledTab[] {
  return statement<CancelledTab>(`
    SELECT at, table_no, value_kurus, reason FROM (${CANCELLED_TABS})
    ORDER BY at DESC, id LIMIT @limit`).all({ ...period, limit })
}
