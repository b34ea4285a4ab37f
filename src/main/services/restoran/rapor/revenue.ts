/*
 * Adds up the sales of a period, one addSale at a time, into totals and into breakdowns by day,
 * table, hour and discounted tab. tabIds remembers the tabs already met, so that the totals of
 * tabs and guests grow only with a tab's first sale, while money grows with each. result works out
 * the averages and sorts the lists, so it belongs after the last sale.
 */
import type { DiscountedTab, RestaurantReportData } from '../../../../shared/api/restoran'
import { roundedShare } from '../../../../shared/arithmetic'
import { byTotal, Groups } from './groups'
import type { TabSale } from './lines'

/** A tab that was paid in several sales counts once: in the totals, on its table, and once on each of its days. */
export class RevenueTally {
  private readonly sums = { totalKurus: 0, saleCount: 0, discountTotalKurus: 0, guestTotal: 0, guestTabCount: 0 }
  private guestRevenueKurus = 0
  private readonly tabIds = new Set<number>()
  private readonly days = new Groups<Omit<RestaurantReportData['daily'][0], 'tab_count'> & { tabIds: number[] }>()
  private readonly tables = new Groups<RestaurantReportData['tables'][0]>()
  private readonly hours = new Groups<RestaurantReportData['hours'][0]>()
  private readonly discounted = new Groups<DiscountedTab & { firstLineId: number }>()

  addSale(sale: TabSale): void {
    const { open_tab_id, table_no, guest_count, net_kurus } = sale
    // Must be asked before the id is added below, or no tab would ever be new.
    const isNewTab = !this.tabIds.has(open_tab_id)
    this.tabIds.add(open_tab_id)
    this.sums.totalKurus += net_kurus
    this.sums.saleCount += 1

    // A tab without a guest count stays out of both sides of the average per guest. With 782.00
    // and 850.00 from tabs of five guests in all, and 370.00 from a tab without a count, the
    // average is 1,632.00 / 5 = 326.40.
    if (guest_count && guest_count > 0) {
      this.guestRevenueKurus += net_kurus
      if (isNewTab) this.sums.guestTotal += guest_count
      if (isNewTab) this.sums.guestTabCount += 1
    }

    const day = this.days.at(sale.day, { date: sale.day, total_kurus: 0, quantity_milliunit: 0, tabIds: [] })
    day.total_kurus += net_kurus
    day.quantity_milliunit += sale.sold_milliunit
    // isNewTab won't do here: a tab paid on two days must count on both, so each day collects its
    // own ids and result counts the distinct ones.
    day.tabIds.push(open_tab_id)

    const table = this.tables.at(table_no, { table_no, total_kurus: 0, tab_count: 0 })
    table.total_kurus += net_kurus
    if (isNewTab) table.tab_count += 1

    this.addToHour(sale)
    this.addDiscounts(sale)
  }

  result() {
    const { totalKurus, guestTotal, guestTabCount } = this.sums
    const tabCount = this.tabIds.size
    return {
      totals: {
        ...this.sums,
        tabCount,
        averageTabKurus: average(totalKurus, tabCount),
        guestMissingTabCount: tabCount - guestTabCount,
        averagePerGuestKurus: average(this.guestRevenueKurus, guestTotal),
      },
      daily: this.days
        .all()
        .map(({ tabIds, ...day }) => ({ ...day, tab_count: new Set(tabIds).size }))
        .sort((a, b) => (a.date < b.date ? -1 : 1)),
      tables: this.tables.largestFirst(byTotal),
      hours: this.hours.all().sort((a, b) => a.hour - b.hour),
      discountedTabs: this.discounted
        .all()
        .sort((a, b) => b.discount_kurus - a.discount_kurus || a.firstLineId - b.firstLineId)
        .map(({ firstLineId, ...tab }) => tab),
    }
  }

  private addToHour({ created_at, net_kurus }: TabSale): void {
    const hour = localHourOf(created_at)
    // A sale whose stamp can't be read is missing from the hours alone; the totals already have
    // it.
    if (Number.isNaN(hour)) return
    const entry = this.hours.at(hour, { hour, total_kurus: 0, sale_count: 0 })
    entry.total_kurus += net_kurus
    entry.sale_count += 1
  }

  private addDiscounts(sale: TabSale): void {
    const { open_tab_id, table_no, day, first_discounted_id: firstLineId } = sale
    if (firstLineId === null) return
    const empty = { open_tab_id, table_no, sale_date: day, item_count: 0, discount_kurus: 0, firstLineId }
    const tab = this.discounted.at(open_tab_id, empty)
    tab.item_count += sale.discounted_count
    tab.discount_kurus += sale.discount_kurus
    // The lowest line id settles the order of tabs with equal discounts; result drops it before
    // the rows leave.
    tab.firstLineId = Math.min(tab.firstLineId, firstLineId)
    if (day > tab.sale_date) tab.sale_date = day
    this.sums.discountTotalKurus += sale.discount_kurus
  }
}

function average(kurus: number, count: number): number {
  return count > 0 ? roundedShare(kurus, 1n, BigInt(count)) : 0
}

/** NaN for what can't be read. A stamp without a zone is the database's own, and so in UTC. */
function localHourOf(stamp: string): number {
  // "2026-03-06 17:00:00" becomes "2026-03-06T17:00:00Z", which is hour 20 in Istanbul.
  return new Date(/Z|[+-]\d\d:?\d\d$/.test(stamp) ? stamp : `${stamp.replace(' ', 'T')}Z`).getHours()
}
