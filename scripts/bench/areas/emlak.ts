/*
 * Fills the company with properties and ten years of rents, then measures the pages, reports and
 * writes that work on them. The steps share one browser page and one database, so their order
 * counts: the photos are opened from the portfolio that the step before has loaded, and the import
 * of past rents comes last and is wrapped in `takingBack`. The plain side of the rent reports is
 * one query, `PAID_SINCE`, with a different first month for each report.
 */
import { addMonths } from '../../../src/main/utils/dateUtils'
import type { BenchArea } from '../area'
import { TODAY } from '../periods'
import type { Rows } from '../rows'
import { clickAndWait, HOME_FIGURES, type Stopwatch } from '../stopwatch'
import { measurePhotos } from './emlak/photos'

const PROPERTIES = 5_000
const LET = 500
const MONTHS = 120
const RENT_KURUS = 900_00
const MONTH = TODAY.slice(0, 7)
/**
 * Eleven months back and the current one make twelve: for 2024-06 it is 2023-07.
 */
const FIRST_DUE_MONTH = addMonths(MONTH, -11)
const IMPORTED = { properties: 100, months: 60 }

const ALL_PROPERTIES = 'SELECT * FROM real_estate_properties WHERE is_deleted = 0 ORDER BY created_at DESC, id DESC'
/**
 * CROSS JOIN makes SQLite keep the written order, so it goes from each let property to its
 * receipts. Periods are text as YYYY-MM, which sorts by date, so `>=` works on them as they are.
 */
const PAID_SINCE = `
  SELECT p.id, c.rent_period, SUM(amount_kurus) FROM real_estate_properties p
  CROSS JOIN cash_transactions c ON c.property_id = p.id AND c.rent_period >= ?
  WHERE p.transaction_status = 'kiralandi' AND c.category = 'emlak_kira' AND c.is_cancelled = 0
  GROUP BY 1, 2`

export default {
  fill(rows) {
    const property = rows.into('real_estate_properties')
    const ids = Array.from({ length: PROPERTIES }, (_, index) => {
      // The let properties are the first 500, and `fill` passes just these ids on to `fillRents`.
      // Their leases start 119 months ago, the same month as the first rent there.
      const isLet = index < LET
      return property({
        title: `Daire ${index + 1}`,
        property_type: 'daire',
        transaction_status: isLet ? 'kiralandi' : 'portfoy',
        address: `Caferağa Mah. Moda Cad. No: ${index + 1}, Kadıköy`,
        price_kurus: RENT_KURUS,
        tenant_name: isLet ? `Kiracı ${index + 1}` : null,
        rent_day: isLet ? 1 + rows.next(31) : null,
        rent_amount_kurus: isLet ? RENT_KURUS : 0,
        lease_start_date: isLet ? `${addMonths(MONTH, 1 - MONTHS)}-01` : null,
      })
    })
    fillRents(rows, ids.slice(0, LET))
  },

  async measure(bench) {
    await bench.page('menu.dashboard', HOME_FIGURES)
    await bench.page('menu.real_estate', 'tbody .acts', ALL_PROPERTIES)
    await measurePhotos(bench)
    await bench.measure('open the rent tab', () => openRentTab(bench))
    await bench.reading('unpaid rents of a month', ['emlak.rents.listUnpaid', MONTH], PAID_SINCE, MONTH)
    await bench.reading('rent report of a month', ['emlak.rents.monthReport', MONTH], PAID_SINCE, MONTH)
    await bench.reading('the home page’s card', ['emlak.rents.dashboardSummary'], PAID_SINCE, MONTH)
    await bench.reading('due tracking: totals and first rows', ['rapor.vadeTakibi', 50], PAID_SINCE, FIRST_DUE_MONTH)
    await bench.reading('due tracking: all rows, which follow', ['rapor.vadeTakibi'], PAID_SINCE, FIRST_DUE_MONTH)
    await bench.measure('a property let for ten years', () => bench.send(['emlak.properties.summary', 1]))
    await bench.saving('save that property', round => ['emlak.properties.update', 1, { notes: `${round}` }])
    // Only months after the current one are collected, since the rents up to now are mostly paid
    // already. Each round takes the next month, so none is paid twice.
    await bench.saving('collect a rent', round => [
      'emlak.rents.recordPayment',
      1,
      { rent_period: addMonths(MONTH, 1 + round) },
    ])
    await measurePastRents(bench)
  },
} satisfies BenchArea

/** Month by month, as they come in. One in twenty stays unpaid. */
function fillRents({ into, next }: Rows, propertyIds: number[]): void {
  const [month, cash] = [into('real_estate_rent_periods'), into('cash_transactions')]
  // Runs from 119 months ago down to 0, the current month, so row ids grow with the dates.
  for (let ago = MONTHS - 1; ago >= 0; ago--) {
    const ym = addMonths(MONTH, -ago)
    for (const id of propertyIds) {
      // An unpaid month has neither a period row nor a receipt; a paid one has both, with the same
      // property, month and amount.
      if (next(20) === 0) continue
      month({ property_id: id, rent_period: ym, period_total_kurus: RENT_KURUS })
      cash({
        transaction_type: 'income',
        amount_kurus: RENT_KURUS,
        category: 'emlak_kira',
        description: `Kira — Daire ${id}`,
        transaction_date: `${ym}-01`,
        cash_account_id: 1,
        property_id: id,
        rent_period: ym,
      })
    }
  }
}

/** Five years before the ten that stand. */
async function measurePastRents(bench: Stopwatch): Promise<void> {
  const { sql } = bench
  // A hundred properties for each month, going backwards. Index 250 gives property 51 and the
  // month 122 before the current one. The latest month is 120 back, just before the oldest that
  // `fillRents` wrote, so no rent is there twice.
  const rents = Array.from({ length: IMPORTED.properties * IMPORTED.months }, (_, index) => ({
    id: 1 + (index % IMPORTED.properties),
    ym: addMonths(MONTH, -MONTHS - Math.floor(index / IMPORTED.properties)),
  }))
  // The rows name a property by its title, so `Daire ${id}` has to match the titles given in
  // `fill`. The amount is in lira here and not in kuruş: 900.
  const token = await bench.chooseWorkbook('emlak.imports.rentHistory.selectImportFile', 'exports/emlak', [
    ['Property', 'Period (YYYY-MM)', 'Amount Received', 'Collection Date'],
    ...rents.map(({ id, ym }) => [`Daire ${id}`, ym, RENT_KURUS / 100, `${ym}-01`]),
  ])
  const preview = () => bench.send(['emlak.imports.rentHistory.previewImport', token])
  await bench.measure('preview 6,000 past rents', preview)

  const insertMonth = sql.prepare(`
    INSERT INTO real_estate_rent_periods (property_id, rent_period, period_total_kurus, created_at)
    VALUES (@id, @ym, ${RENT_KURUS}, '')`)
  const insertReceipt = sql.prepare(`
    INSERT INTO cash_transactions (transaction_type, amount_kurus, category, transaction_date, cash_account_id,
      property_id, rent_period, created_at, updated_at)
    VALUES ('income', ${RENT_KURUS}, 'emlak_kira', @ym || '-01', 1, @id, @ym, '', '')`)
  const insertPlain = sql.transaction(() => {
    for (const { id, ym } of rents) {
      // The import has just taken these properties' months.
      const rent = { id: id + IMPORTED.properties, ym }
      insertMonth.run(rent)
      insertReceipt.run(rent)
    }
  })
  const commit = () => bench.send(['emlak.imports.rentHistory.commitImport', token, { cash_account_id: 1 }])
  // One round only: a second commit would meet the months that the first has already paid. Both
  // tables that the import and the plain inserts write to are named for taking back.
  await bench.takingBack(['cash_transactions', 'real_estate_rent_periods'], () =>
    bench.measure('import 6,000 past rents', commit, insertPlain, 1),
  )
}

/**
 * Goes to the portfolio first and waits for its rows, so that each round starts from the other tab
 * and the time covers nothing but the switch to the rents.
 */
async function openRentTab({ ui }: Stopwatch): Promise<number> {
  await ui.getByRole('tab', { name: 'Portfolio' }).click()
  await ui.locator('tbody .acts').first().waitFor()
  return ui.getByRole('tab', { name: 'Rent Tracking' }).evaluate(clickAndWait, '.estate-rents')
}
