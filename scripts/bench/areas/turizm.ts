/*
 * Fills a travel office with tours, reservations, participants and airline income, then times
 * requests, screens and writes of the program on them. The fill inserts debts and collections
 * straight into the account ledger, so settlements are recalculated once the rows are there. The
 * SQL constants are the plain side, whose time the stopwatch sets beside the program's. Screens
 * depend on the page or tab that the step before left open, and writing comes last, so this area's
 * readings do not meet rows that it saved or cancelled itself.
 */
import { recalculateSettlements } from '../../../src/main/services/cari/cariService'
import { addDays } from '../../../src/main/utils/dateUtils'
import type { BenchArea } from '../area'
import { COMPANY } from '../baseCompany'
import { A_YEAR, TODAY } from '../periods'
import type { Rows } from '../rows'
import { clickAndWait, ROWS, type Stopwatch } from '../stopwatch'
import { CASH_PAGE } from './kasa'

const TOURS = 5_000
const RESERVATIONS = 20_000
/** Half of them on tours, half in reservations. */
const PARTICIPANTS = 50_000
const AIRLINE_ROWS = 20_000
/**
 * Divisible by three, so that the third which is paid, 300_00, stays a whole number.
 */
const PRICE_KURUS = 900_00

/**
 * The unary plus keeps SQLite from using an index on transaction_type for this term. The fragment
 * needs cash_transactions under the alias c.
 */
const LIVE_INCOME = `c.is_deleted = 0 AND c.is_cancelled = 0 AND +c.transaction_type = 'income'`
/**
 * Table, alias and condition in one, to stand after a FROM. It works only inside a query that
 * calls the reservations h.
 */
const PEOPLE = 'travel_participants p WHERE p.hotel_reservation_id = h.id AND p.is_deleted = 0'
/**
 * As filled, reservation 7 has two guests who each owe 900_00 and have paid 300_00: people is 2,
 * prices 1800_00, and paid and theirs are both 600_00, because a guest's payment names the
 * reservation too. The text ends without a WHERE, so that one can be appended.
 */
const ALL_RESERVATIONS = `
  SELECT h.*, a.name AS cari_name, t.name AS tour_name,
    (SELECT TOTAL(amount_kurus) FROM cash_transactions c WHERE hotel_reservation_id = h.id AND ${LIVE_INCOME}) AS paid,
    (SELECT COUNT(*) FROM ${PEOPLE}) AS people, (SELECT TOTAL(price_kurus) FROM ${PEOPLE}) AS prices,
    (SELECT TOTAL(amount_kurus) FROM cash_transactions c
      WHERE travel_participant_id IN (SELECT id FROM ${PEOPLE}) AND ${LIVE_INCOME}) AS theirs
  FROM hotel_reservations h LEFT JOIN cari_accounts a ON a.id = h.cari_account_id LEFT JOIN tours t ON t.id = h.tour_id`
/**
 * A payment can belong to a tour by its own tour_id and through its reservation. UNION then keeps
 * one copy, and the id in the select keeps two payments of the same amount apart. Tours without
 * payments stay in the list with a null sum.
 */
const ALL_TOURS = `
  SELECT t.*, totals.kurus FROM tours t LEFT JOIN (
    SELECT tour_id, TOTAL(amount_kurus) AS kurus FROM (
      SELECT tour_id, id, amount_kurus FROM cash_transactions WHERE tour_id IS NOT NULL AND is_cancelled = 0
      UNION SELECT h.tour_id, c.id, amount_kurus FROM hotel_reservations h
      JOIN cash_transactions c ON c.hotel_reservation_id = h.id WHERE h.tour_id IS NOT NULL AND is_cancelled = 0
    ) GROUP BY tour_id
  ) totals ON totals.tour_id = t.id ORDER BY t.id DESC`
const ONE_TOUR = `
  SELECT * FROM cash_transactions
  WHERE tour_id = 7 OR hotel_reservation_id IN (SELECT id FROM hotel_reservations WHERE tour_id = 7)`
const A_YEAR_OF_STAYS = `${ALL_RESERVATIONS} WHERE check_in_date BETWEEN @date_from AND @date_to`

export default {
  fill(rows) {
    fillTravelOffice(rows)
    fillAirlineRows(rows)
    // Starts at 2 because the travel rows never use account 1.
    for (let id = 2; id <= COMPANY.accounts; id++) recalculateSettlements(id)
  },

  async measure(bench) {
    await bench.reading('all tours with their totals', ['turizm.tours.list', {}], ALL_TOURS)
    await bench.reading('the names of all tours', ['turizm.tours.names'], 'SELECT id, name FROM tours')
    // The 7 must match the tour_id written into ONE_TOUR; likewise the reservation's 7 below and
    // its WHERE.
    await bench.reading("one tour's summary", ['turizm.tours.summary', 7], ONE_TOUR)
    await bench.reading('all reservations', ['turizm.hotel.list', {}], ALL_RESERVATIONS)
    await bench.reading("one reservation's summary", ['turizm.hotel.summary', 7], `${ALL_RESERVATIONS} WHERE h.id = 7`)
    await bench.reading(
      'all airline entries',
      ['turizm.airlineEntries'],
      "SELECT * FROM cash_transactions WHERE category = 'airline_revenue'",
    )
    await bench.reading("report: a year's tours", ['turizm.reports.tourReport', A_YEAR], ALL_TOURS)
    await bench.reading("report: a year's stays", ['turizm.reports.hotelReport', A_YEAR], A_YEAR_OF_STAYS, A_YEAR)
    await bench.reading('workbook: all stays', ['rapor.exportExcel', 'hotelReport', {}], ALL_RESERVATIONS)
    await measureScreens(bench)
    await measureWriting(bench)
  },
} satisfies BenchArea

async function measureScreens(bench: Stopwatch): Promise<void> {
  const { ui, sql } = bench
  const button = (name: string) => ui.getByRole('button', { name, exact: true }).first()
  // clickAndWait throws if its content is there before the click, and rows of the tab that was
  // open would match ROWS. Going to Transfers first clears them, as long as that tab shows no
  // filled cells.
  const openTab = async (name: string) => {
    await ui.getByRole('tab', { name: 'Transfers' }).click()
    return ui.getByRole('tab', { name }).evaluate(clickAndWait, ROWS)
  }
  // Only the opening is timed. Waiting for the rows after leaving makes sure that the next round
  // finds its button again.
  const openAndLeave = async (open: string, content: string, leave: string) => {
    const ms = await button(open).evaluate(clickAndWait, content)
    await button(leave).click()
    await ui.locator(ROWS).first().waitFor()
    return ms
  }

  await bench.page('menu.tourism', ROWS, ALL_TOURS)
  await bench.measure("open a tour's detail", () => openAndLeave('Detail', '.bar.record', 'Back to List'))
  await bench.measure('open the airline tab', () => openTab('Airline Revenue'))
  await bench.measure(
    'open the hotel tab',
    () => openTab('Hotel Reservations'),
    () => sql.prepare(ALL_RESERVATIONS).all(),
  )
  // The same button name as for a tour: it opens a reservation only because the hotel tab is still
  // open.
  await bench.measure("open a reservation's detail", () => openAndLeave('Detail', '.bar.record', 'Back to List'))
  await bench.page('menu.income_expense', ROWS, CASH_PAGE)
  await bench.measure('open the cash form', () => openAndLeave('New Entry', 'form.form', 'Cancel'))
}

async function measureWriting(bench: Stopwatch): Promise<void> {
  const tour = { name: 'Ege', start_date: TODAY, sold_pax: 5, price_per_person_kurus: PRICE_KURUS }
  const stay = { hotel_name: 'Otel', check_in_date: TODAY, check_out_date: addDays(TODAY, 1), cari_account_id: 2 }
  await bench.saving('save a tour', () => ['turizm.tours.create', tour])
  await bench.saving('save a reservation', () => [
    'turizm.hotel.create',
    { ...stay, price_per_night_kurus: PRICE_KURUS },
  ])
  const guest = { hotel_reservation_id: 7, full_name: 'Ayşe', price_kurus: PRICE_KURUS, cari_account_id: 2 }
  const payment = { paid_kurus: 300_00, payment_date: TODAY }
  await bench.saving('add a guest who pays a deposit', () => ['turizm.participants.create', { ...guest, payment }])
  // Read once, before the rounds. Ordered by id, so that the newest payments stand at the end.
  const payments = bench.idsOf(
    'SELECT id FROM cash_transactions WHERE hotel_reservation_id IS NOT NULL AND is_cancelled = 0 ORDER BY id',
  )
  // splice removes the ids it returns, so each round cancels another 1,000. Repeating a batch
  // would fail, since bench.cancel demands that every id is newly cancelled.
  await bench.measure('cancel 1,000 travel payments', () =>
    bench.cancel('kasa.bulkCancel', 'cash_transactions', payments.splice(-1_000)),
  )
}

/** Every customer owes the price and has paid a third of it. The first half of the reservations have guests. */
function fillTravelOffice({ into, next, anyDay }: Rows): void {
  const tour = into('tours')
  const reservation = into('hotel_reservations')
  const participant = into('travel_participants')
  const movement = into('cari_transactions')
  const cash = into('cash_transactions')
  // next(4_999) gives 0 to 4_998, so the ids run from 2 to 5_000.
  const anyAccount = () => 2 + next(COMPANY.accounts - 1)
  const post = (cari_account_id: number, transaction_type: string, amount_kurus: number, transaction_date: string) =>
    movement({ cari_account_id, transaction_type, amount_kurus, transaction_date })
  // The collection is posted first, because the cash row carries its id. The null links matter:
  // the insert statement takes its columns from the first row, here a reservation's payment, and a
  // link missing there would have no column in later rows.
  const pay = (accountId: number, day: string, category: string, links: object) =>
    cash({
      transaction_type: 'income',
      amount_kurus: PRICE_KURUS / 3,
      category,
      transaction_date: day,
      cash_account_id: 1,
      related_cari_account_id: accountId,
      related_cari_transaction_id: post(accountId, 'collection', PRICE_KURUS / 3, day),
      ...{ tour_id: null, hotel_reservation_id: null, travel_participant_id: null, ...links },
    })

  // Reservations and participants refer to tours by this loop's numbers, which are the row ids
  // only if the table starts empty.
  for (let id = 1; id <= TOURS; id++) {
    tour({ name: `Kapadokya ${id}`, start_date: anyDay(), sold_pax: 5, price_per_person_kurus: PRICE_KURUS })
  }
  for (let id = 1; id <= RESERVATIONS; id++) {
    const [accountId, day, hasGuests] = [anyAccount(), anyDay(), id <= RESERVATIONS / 2]
    // With guests, the debt lies with them and the reservation posts none of its own. Reservations
    // 10_001 to 20_000 have no guests, so they post the debt and its payment themselves. One night
    // makes the total equal to the price per night.
    reservation({
      hotel_name: `Otel ${id}`,
      cari_account_id: accountId,
      tour_id: id % 2 ? 1 + next(TOURS) : null,
      check_in_date: day,
      check_out_date: addDays(day, 1),
      price_per_night_kurus: PRICE_KURUS,
      total_kurus: PRICE_KURUS,
      payment_status: 'kismi',
      related_cari_transaction_id: hasGuests ? null : post(accountId, 'debt', PRICE_KURUS, day),
    })
    if (!hasGuests) pay(accountId, day, 'hotel', { hotel_reservation_id: id })
  }
  for (let i = 0; i < PARTICIPANTS; i++) {
    const [accountId, day, isGuest] = [anyAccount(), anyDay(), i >= PARTICIPANTS / 2]
    // The first 25_000 spread evenly, five to a tour, which agrees with sold_pax. The other 25_000
    // go round reservations 1 to 10_000: ids up to 5_000 get two guests, the rest three. Exactly
    // one of the two links is set.
    const parent = {
      tour_id: isGuest ? null : 1 + (i % TOURS),
      hotel_reservation_id: isGuest ? 1 + (i % (RESERVATIONS / 2)) : null,
    }
    const id = participant({
      ...parent,
      full_name: `Yolcu ${i}`,
      price_kurus: PRICE_KURUS,
      cari_account_id: accountId,
      debt_cari_transaction_id: post(accountId, 'debt', PRICE_KURUS, day),
    })
    pay(accountId, day, 'turizm_katilimci', { ...parent, travel_participant_id: id })
  }
}

function fillAirlineRows({ into, next, anyDay }: Rows): void {
  const cash = into('cash_transactions')
  // These rows name no account, so they need no posting in the ledger.
  for (let i = 0; i < AIRLINE_ROWS; i++) {
    cash({
      transaction_type: 'income',
      amount_kurus: 1_00 + next(500_00),
      category: 'airline_revenue',
      transaction_date: anyDay(),
      cash_account_id: 1,
      provider: i % 2 ? 'THY' : 'PGS',
      ticket_no: `235-${i}`,
      passenger_name: `Yolcu ${i}`,
    })
  }
}
