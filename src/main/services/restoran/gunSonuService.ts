/*
 * Builds the day-end summary of restaurant takings for one date. The date becomes a one-day
 * period, which goes both to the shared takings reader and to a separate query for deli sales; the
 * two results are then merged. Both payment lists pass through the same helper, so each payment
 * type has an entry even on a day without sales.
 */
import type { DayEndSummary, PaymentEntry } from '../../../shared/api/restoran'
import { isDateString } from '../../../shared/api/rules'
import { PAYMENT_TYPES } from '../../../shared/api/trade'
import { sumOf } from '../../../shared/arithmetic'
import { totalKurusOf } from '../../../shared/restoranSections'
import { statement } from '../../database/db'
import { t } from '../../i18n'
import { getCariName } from '../cari/cariService'
import { isDeliSaleSql } from './deliSales'
import { IS_LIVE_SALE } from './rapor/lines'
import { dayInPeriod, type Period, periodOf } from './rapor/period'
import { readTakings } from './rapor/takings'

/** The summary of one local day. It only reads: nothing is closed or locked by it. */
export function getGunSonu(date: string): DayEndSummary {
  if (!isDateString(date)) throw new Error(t('restoran.gunsonu_err_date'))
  const period = periodOf({ date_from: date, date_to: date })
  const takings = readTakings(period)
  // Takes guestTabCount out, so that the spread below doesn't carry it into the summary.
  const { guestTabCount, ...totals } = takings.totals
  const deli = getDeliSummary(period)
  // The deli's total is added only to the grand total; totalKurus stays without it. Accounts with
  // nothing positive owed are dropped, and an account whose name isn't found is listed with an
  // empty one.
  return {
    date,
    ...totals,
    deli,
    grandTotalKurus: totals.totalKurus + deli.total_kurus,
    payments: withEveryPaymentType(takings.payments),
    cariBreakdown: takings.onAccount
      .filter(entry => entry.total_kurus > 0)
      .map(entry => ({ ...entry, name: getCariName(entry.cari_account_id) ?? '' })),
    discountedTabCount: takings.discountedTabs.length,
    cancelledTabWithoutReasonCount: totals.cancelledTabCount - totals.cancelledTabWithReasonCount,
  }
}

function getDeliSummary(period: Period): DayEndSummary['deli'] {
  const entries = statement<PaymentEntry>(`
    SELECT payment_type, SUM(total_kurus) AS total_kurus, COUNT(*) AS sale_count FROM sales sale
    WHERE ${IS_LIVE_SALE} AND ${dayInPeriod('sale.sale_date')} AND ${isDeliSaleSql()}
    GROUP BY payment_type`).all(period)
  return {
    total_kurus: totalKurusOf(entries),
    sale_count: sumOf(entries, entry => entry.sale_count),
    payments: withEveryPaymentType(entries),
  }
}

function withEveryPaymentType(entries: PaymentEntry[]): PaymentEntry[] {
  const unused = PAYMENT_TYPES.map(payment_type => ({ payment_type, total_kurus: 0, sale_count: 0 }))
  // A later entry replaces an earlier one of the same key but keeps its place, so real figures
  // overwrite the zeros while the order of PAYMENT_TYPES remains.
  return [...new Map([...unused, ...entries].map(entry => [entry.payment_type, entry])).values()]
}
