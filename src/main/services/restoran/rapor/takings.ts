import { CollectionTally, getOpenDepositStats } from './collections'
import { tabSalesOf } from './lines'
import type { Period } from './period'
import { getProductStats } from './products'
import { RevenueTally } from './revenue'
import { getVoidStats } from './voids'

/** The one reading behind the report and the end of a day, so that the two agree to the kuruş. No list is cut. */
export function readTakings(period: Period) {
  const revenueTally = new RevenueTally()
  const collectionTally = new CollectionTally()
  for (const sale of tabSalesOf(period)) {
    revenueTally.addSale(sale)
    collectionTally.addSale(sale)
  }
  collectionTally.addDepositLedger(period)

  const revenue = revenueTally.result()
  const products = getProductStats(period)
  return {
    ...revenue,
    ...products,
    ...collectionTally.result(),
    totals: { ...revenue.totals, ...products.totals, ...getVoidStats(period), ...getOpenDepositStats(period) },
  }
}
