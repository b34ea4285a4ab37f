import { addMonths } from '../../../src/main/utils/dateUtils'
import type { BenchArea } from '../area'
import { TODAY } from '../periods'
import type { Rows } from '../rows'
import { clickAndWait, type Stopwatch } from '../stopwatch'

const PROPERTIES = 5_000
const LET = 500
const MONTHS = 120
const RENT_KURUS = 900_00
const MONTH = TODAY.slice(0, 7)

const ALL_PROPERTIES = 'SELECT * FROM real_estate_properties WHERE is_deleted = 0 ORDER BY created_at DESC, id DESC'
const PAID_SINCE = `
  SELECT p.id, c.rent_period, SUM(amount_kurus) FROM real_estate_properties p
  CROSS JOIN cash_transactions c ON c.property_id = p.id AND c.rent_period >= ?
  WHERE p.transaction_status = 'kiralandi' AND c.category = 'emlak_kira' AND c.is_cancelled = 0
  GROUP BY 1, 2`

export default {
  fill(rows) {
    const property = rows.into('real_estate_properties')
    const ids = Array.from({ length: PROPERTIES }, (_, index) => {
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
    await bench.page('menu.dashboard', '.chart rect')
    await bench.page('menu.real_estate', 'tbody .acts', ALL_PROPERTIES)
    await bench.measure('open the rent tab', () => openRentTab(bench))
    await bench.reading('unpaid rents of a month', ['emlak.rents.listUnpaid', MONTH], PAID_SINCE, MONTH)
    await bench.reading('rent report of a month', ['emlak.rents.monthReport', MONTH], PAID_SINCE, MONTH)
    await bench.reading('the home page’s card', ['emlak.rents.dashboardSummary'], PAID_SINCE, MONTH)
    await bench.reading('due tracking with rent months', ['rapor.vadeTakibi'], PAID_SINCE, addMonths(MONTH, -11))
    await bench.measure('a property let for ten years', () => bench.send(['emlak.properties.summary', 1]))
    let ahead = 0
    await bench.measure('collect a rent', () =>
      bench.send(['emlak.rents.recordPayment', 1, { rent_period: addMonths(MONTH, ++ahead) }]),
    )
  },
} satisfies BenchArea

/** Month by month, as they come in. One in twenty stays unpaid. */
function fillRents({ into, next }: Rows, propertyIds: number[]): void {
  const [month, cash] = [into('real_estate_rent_periods'), into('cash_transactions')]
  for (let ago = MONTHS - 1; ago >= 0; ago--) {
    const ym = addMonths(MONTH, -ago)
    for (const id of propertyIds) {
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

async function openRentTab({ ui }: Stopwatch): Promise<number> {
  await ui.getByRole('tab', { name: 'Portfolio' }).click()
  await ui.locator('tbody .acts').first().waitFor()
  return ui.getByRole('tab', { name: 'Rent Tracking' }).evaluate(clickAndWait, '.estate-rents')
}
