/*
 * Fills a restaurant with a menu, ten years of ended tabs and a full house of open ones, then
 * times the grid, the menu, the reports and the taking of orders. The dishes returned by fillMenu
 * feed both kinds of tabs. Measuring starts with what only reads and ends with ordering, which
 * writes lines, tabs and sales. The ordering part also clicks through the grid, so it relies on
 * the page opened at the start of measure.
 */
import { LINE_NET_SQL } from '../../../src/main/services/restoran/tabs/views'
import type { BenchArea } from '../area'
import type { Rows } from '../rows'
import { clickAndWait, type Stopwatch } from '../stopwatch'
import { fillEndedTabs } from './restoran/history'
import { type Dish, fillMenu, TABLES } from './restoran/menu'
import { lineWriter, orderLines } from './restoran/orders'
import { measureReports } from './restoran/reports'

/**
 * The payments are summed in a subquery, because joining them would repeat each payment once for
 * every line of the tab. The condition on deleted lines sits in the join, so a tab without lines
 * still gets its row.
 */
const GRID = `
  SELECT tab.*, COUNT(line.id), SUM(${LINE_NET_SQL}),
    (SELECT SUM(amount_kurus) FROM open_tab_payments WHERE open_tab_id = tab.id AND is_cancelled = 0)
  FROM open_tabs tab LEFT JOIN open_tab_items line ON line.open_tab_id = tab.id AND line.is_deleted = 0
  WHERE tab.status = 'open' AND tab.is_deleted = 0 GROUP BY tab.id`
const MENU = `
  SELECT *, (
    SELECT SUM(quantity_milliunit) FROM stock_movements
    WHERE product_id = menu_items.product_id AND is_deleted = 0 AND is_cancelled = 0) FROM menu_items`

export default {
  fill(rows) {
    const dishes = fillMenu(rows)
    fillEndedTabs(rows, dishes)
    fillOpenTabs(rows, dishes)
  },

  async measure(bench) {
    await bench.page('restoran.menu_title', '.page .tile.busy', GRID)
    await bench.reading('the grid with 60 open tabs', ['restoran.tabs.list'], GRID)
    await bench.reading('the menu with its stock', ['restoran.menu.items.list', {}], MENU)
    await measureReports(bench)
    await measureOrdering(bench)
  },
} satisfies BenchArea

/** A full house: every table has five lines in the kitchen. */
function fillOpenTabs(rows: Rows, dishes: Dish[]): void {
  const tab = rows.into('open_tabs')
  const writeLines = lineWriter(rows)
  for (let table = 1; table <= TABLES; table++) {
    // Table 1 was opened a minute ago and table 60 an hour ago, so no two tabs share an opening
    // time.
    const opened_at = new Date(Date.now() - table * 60_000).toISOString()
    const open_tab_id = tab({ table_no: String(table), opened_at })
    // orderLines voids a line now and then; overriding that keeps exactly five live lines on each
    // tab.
    const orders = orderLines(rows, dishes, 5).map(order => ({ ...order, isVoided: false }))
    writeLines(orders, { open_tab_id, paid_sale_id: null, sent_at: opened_at, kitchen_status: null })
  }
}

/** On tabs of its own, so that the full house stays as it is for whatever is measured next. */
async function measureOrdering(bench: Stopwatch): Promise<void> {
  const { sql, ui } = bench
  // Read before the never sold item is created below, so it still points at the last item of the
  // filled menu.
  const lastItemId = sql.prepare('SELECT MAX(id) FROM menu_items').pluck().get() as number
  // The last ten items come from stock, whose ten years of movements the close adds up.
  const openWithLines = (count: number) =>
    ui.evaluate(
      async ([count, lastItemId]) => {
        // This body runs in the page, where nothing of the outer scope exists; the count and the
        // id therefore come in as arguments.
        const { tabs, lines } = window.api.restoran
        const { id } = await tabs.open({ table_no: 'Bench' })
        for (let line = 0; line < count; line++) {
          // Steps of three mix the kinds: with 15 lines the ids go down to lastItemId - 42, and
          // with ids in sequence only the first four, at 0, 3, 6 and 9 below, are stocked.
          await lines.add(id, { menu_item_id: lastItemId - 3 * line, quantity_milliunit: 1_000 })
        }
        return id
      },
      [count, lastItemId] as const,
    )

  const tabId = await openWithLines(15)
  const neverSoldId = await ui.evaluate(
    async () => (await window.api.restoran.menu.items.create({ name: 'Günün Yemeği', price_kurus: 250_00 })).id,
  )
  const copyLine = sql.prepare(`
    INSERT INTO open_tab_items (open_tab_id, product_id, quantity_milliunit, unit_price_kurus, created_at, updated_at)
    SELECT open_tab_id, product_id, 1000, unit_price_kurus, created_at, updated_at
    FROM open_tab_items WHERE open_tab_id = ? LIMIT 1`)
  const readLines = sql.prepare('SELECT * FROM open_tab_items WHERE open_tab_id = ?')
  for (const [what, menu_item_id] of [
    ['tap a drink from stock', lastItemId],
    ['tap an item that was never sold', neverSoldId],
  ] as const) {
    // The plain side copies one line and reads the tab's lines again. run returns an object, which
    // is truthy, so the && always goes on to the read.
    await bench.measure(
      what,
      () => bench.send(['restoran.lines.add', tabId, { menu_item_id, quantity_milliunit: 1_000 }]),
      () => copyLine.run(tabId) && readLines.all(tabId),
    )
  }
  // Needs the 'Bench' tab still open, since it finds the tile by that name; the cancel has to come
  // after it.
  await measureTapOnScreen(bench)
  await bench.send(['restoran.tabs.cancel', tabId])

  // A closed tab cannot be closed again, so each round opens a new one. The time is the one send
  // returns, which leaves the opening out.
  await bench.measure('close a tab of 15 lines', async () =>
    bench.send(['restoran.payments.closeTab', await openWithLines(15), { payment_type: 'card' }]),
  )
}

/** The whole road, from the tile to the new line in the bill. The tab appears on the grid with its next poll. */
async function measureTapOnScreen(bench: Stopwatch): Promise<void> {
  const { ui } = bench
  await ui.locator('.tile.busy', { hasText: 'Bench' }).click()
  const tile = ui.locator('.pick .tile').last()
  await tile.waitFor()
  // The lines are counted before the click, so the selector cannot match yet: with 20 lines on the
  // bill it waits for the 21st row.
  await bench.measure('tap an item, until its line shows', async () => {
    const lines = await ui.locator('.lines tbody tr').count()
    return tile.evaluate(clickAndWait, `.lines tbody tr:nth-child(${lines + 1})`)
  })
}
