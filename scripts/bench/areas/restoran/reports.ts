/*
 * Times the report of a day's end and the reports of a month, a year and ten years against one
 * plain grouping of the sold lines. Only the bound dates differ between the runs. The unary plus
 * in its GROUP BY keeps SQLite from using an index on the product for the grouping, which leaves
 * the period to lead the query.
 */
import { LINE_NET_SQL } from '../../../../src/main/services/restoran/tabs/views'
import { A_MONTH, A_YEAR, TEN_YEARS } from '../../periods'
import type { Stopwatch } from '../../stopwatch'

/** One grouping of the period's lines; the report makes two, and reads the deposits and the voids besides. */
const BY_PRODUCT = `
  SELECT line.product_id, SUM(${LINE_NET_SQL}) FROM sales sale JOIN open_tab_items line ON line.paid_sale_id = sale.id
  WHERE sale.sale_date BETWEEN @date_from AND @date_to AND sale.is_cancelled = 0 AND line.is_deleted = 0
  GROUP BY +line.product_id`

export async function measureReports(bench: Stopwatch): Promise<void> {
  // A single day is a period whose two bounds are equal, since BETWEEN includes both.
  const day = A_MONTH.date_from
  await bench.reading('the end of a day', ['restoran.dayEnd.get', day], BY_PRODUCT, { date_from: day, date_to: day })
  for (const [what, period] of Object.entries({ 'a month': A_MONTH, 'a year': A_YEAR, 'ten years': TEN_YEARS })) {
    await bench.reading(`the report of ${what}`, ['restoran.reports.get', period], BY_PRODUCT, period)
  }
}
