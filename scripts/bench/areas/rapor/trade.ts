/*
 * Times the reports on sales, purchases, stock and VAT, and the search across documents. Small
 * functions build the SQL from a singular kind, 'sale' or 'purchase', so that one template serves
 * both tables, and the alias doc ties the shared conditions to whichever table is being read. The
 * two exported functions hand these queries to the stopwatch together with the matching request.
 * STOCK_ON_HAND is also used by the home page figures.
 */
import { A_MONTH, A_YEAR, LAST_YEAR, TEN_YEARS } from '../../periods'
import type { Stopwatch } from '../../stopwatch'

const IS_LIVE = 'doc.is_deleted = 0 AND doc.is_cancelled = 0'
const inPeriod = (date: string) => `${IS_LIVE} AND ${date} BETWEEN @date_from AND @date_to`

const documents = (kind: string) => `
  SELECT doc.*, name FROM ${kind}s doc LEFT JOIN cari_accounts ON cari_accounts.id = cari_account_id
  WHERE ${inPeriod(`${kind}_date`)} ORDER BY ${kind}_date DESC, doc.id DESC`
/**
 * Starts at FROM so that each caller can choose its own columns. In SQLite a CROSS JOIN fixes the
 * order of the loops: documents of the period first, then their items.
 */
const lines = (kind: string) => `
  FROM ${kind}s doc CROSS JOIN ${kind}_items ON ${kind}_id = doc.id WHERE ${inPeriod(`${kind}_date`)}`
/**
 * The first seven characters of a date are its month: 2024-03-15 falls under 2024-03.
 */
const months = (table: string, date: string, type: string, amount: string) => `
  SELECT substr(${date}, 1, 7), ${type}, SUM(${amount}) FROM ${table} doc WHERE ${inPeriod(date)} GROUP BY 1, 2`
const forBothKinds = (query: (kind: string) => string) => `${query('sale')} UNION ALL ${query('purchase')}`

/**
 * A sale with the same product on two lines counts once, hence the DISTINCT.
 */
const TOP_SELLERS = `
  SELECT product_id, SUM(line_total_kurus), COUNT(DISTINCT sale_id) ${lines('sale')} GROUP BY 1 ORDER BY 2 DESC LIMIT 10`
const VAT = forBothKinds(
  kind => `SELECT vat_rate, SUM(line_total_kurus), SUM(vat_amount_kurus) ${lines(kind)} GROUP BY 1`,
)
const YEAR_END = `${months('cash_transactions', 'transaction_date', 'transaction_type', 'amount_kurus')}
  UNION ALL ${forBothKinds(kind => months(`${kind}s`, `${kind}_date`, 'payment_type', 'total_kurus'))}`
/**
 * 'out' and 'fire' take away and other types add: an opening of 5000, an 'out' of 2000 and a
 * 'fire' of 500 leave 2500.
 */
export const STOCK_ON_HAND = `(
  SELECT SUM(iif(movement_type IN ('out', 'fire'), -quantity_milliunit, quantity_milliunit))
  FROM stock_movements doc WHERE product_id = products.id AND ${IS_LIVE})`
const STOCK = `SELECT *, ${STOCK_ON_HAND} FROM products`
const SEARCH = forBothKinds(
  kind => `SELECT id FROM ${kind}s WHERE is_deleted = 0 AND (${kind}_no LIKE @pattern OR description LIKE @pattern)`,
)

export async function measureTradeReports(bench: Stopwatch): Promise<void> {
  // The same filters go to the request and to the SQL as parameters, so empty filters suit only a
  // query without parameters, such as STOCK. The second name is needed where the workbook calls
  // the report differently, as with topSellingProducts; otherwise the request's name serves for
  // both.
  const withWorkbook = async (what: string, [request, type]: string[], filters: object, plain: string) => {
    await bench.reading(what, [`rapor.${request}`, filters], plain, filters)
    await bench.reading(`workbook: ${what}`, ['rapor.exportExcel', type ?? request, filters], plain, filters)
  }
  await withWorkbook("a year's sales", ['salesSummary'], A_YEAR, documents('sale'))
  // The request goes out without filters, but the plain query still needs values for its two date
  // parameters.
  await bench.reading("ten years' sales", ['rapor.salesSummary', {}], documents('sale'), TEN_YEARS)
  await withWorkbook("a year's purchases", ['purchaseSummary'], A_YEAR, documents('purchase'))
  await withWorkbook("a year's top sellers", ['topSelling', 'topSellingProducts'], A_YEAR, TOP_SELLERS)
  await withWorkbook('stock status', ['stockStatus'], {}, STOCK)
  await withWorkbook('critical stock', ['criticalStock'], {}, STOCK)
  await bench.reading('year end', ['rapor.yearEnd', LAST_YEAR], YEAR_END, A_YEAR)
  await bench.reading(
    'workbook: year end',
    ['rapor.exportExcel', 'yearEndReport', { year: LAST_YEAR }],
    YEAR_END,
    A_YEAR,
  )

  // The VAT reports are timed with VAT tracking on. The user's setting is read first and put back
  // after the two readings, so later measurements meet the app as it was.
  const wasVatTracked = await bench.ui.evaluate(() => window.api.app.vat.isEnabled())
  await bench.send(['app.vat.setEnabled', true])
  await bench.reading("a month's VAT", ['rapor.vatSummary', A_MONTH], VAT, A_MONTH)
  await bench.reading("a year's VAT", ['rapor.vatSummary', A_YEAR], VAT, A_YEAR)
  await bench.send(['app.vat.setEnabled', wasVatTracked])
}

export async function measureSearch(bench: Stopwatch): Promise<void> {
  const nothing = 'hiçbir yerde'
  await bench.reading('a search that finds nothing', ['rapor.search', nothing], SEARCH, { pattern: `%${nothing}%` })
  await bench.measure('a search that finds much', () => bench.send(['rapor.search', '00']))
  // Four exports are started without waiting for them, and after two seconds the search is sent
  // into the middle of that work. Only the search's own time is returned. The exports are awaited
  // before that, so that they do not run on into the next round or measurement.
  const behindReports = async () => {
    const reports = Array.from({ length: 4 }, () => bench.send(['rapor.exportExcel', 'salesSummary', {}]))
    await bench.ui.waitForTimeout(2_000)
    const ms = await bench.send(['rapor.search', nothing])
    await Promise.all(reports)
    return ms
  }
  await bench.measure('a search beside four workbooks of all sales', behindReports, undefined, 1)
}
