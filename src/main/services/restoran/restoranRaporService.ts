/*
 * Builds the restaurant report for one period: the filters become a period, one reading of the
 * takings supplies the totals and lists, and two further calls add the voided items and cancelled
 * tabs.
 */
import type { RestaurantReportData, RestoranReportFilters } from '../../../shared/api/restoran'
import { periodOf } from './rapor/period'
import { readTakings } from './rapor/takings'
import { listNewestCancelledTabs, listNewestVoidedItems } from './rapor/voids'

const DEFAULT_TOP_LIMIT = 10
const DETAIL_LIMIT = 50

export function getRestoranReport(filters: RestoranReportFilters = {}): RestaurantReportData {
  const period = periodOf(filters)
  const { totals, daily, categories, tables, payments, hours, ...lists } = readTakings(period)
  // A limit of 0, a negative one, NaN or a text falls back to 10. It cuts topProducts alone; the
  // four detail lists stay at 50.
  const topLimit = typeof filters.limit === 'number' && filters.limit > 0 ? filters.limit : DEFAULT_TOP_LIMIT
  return {
    date_from: filters.date_from || null,
    date_to: filters.date_to || null,
    ...totals,
    daily,
    topProducts: lists.topProducts.slice(0, topLimit),
    categories,
    tables,
    payments,
    hours,
    voidedItems: listNewestVoidedItems(period, DETAIL_LIMIT),
    cancelledTabs: listNewestCancelledTabs(period, DETAIL_LIMIT),
    complimentaryByProduct: lists.complimentaryByProduct.slice(0, DETAIL_LIMIT),
    discountedTabs: lists.discountedTabs.slice(0, DETAIL_LIMIT),
  }
}
