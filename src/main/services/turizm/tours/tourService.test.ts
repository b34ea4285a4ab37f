/*
 * Plays tours through the same `page` calls for tours, participants, hotel stays and the cash
 * book, then compares the cash rows and account movements left behind. The cases follow the three
 * ways in which seats become money: the office's own income, participants, or an agency's debt.
 * The last ones cover refused input, older data, deletion, totals and list filters.
 */
import { describe, expect, it, vi } from 'vitest'
import type { CashEntryInput } from '../../../../shared/api/kasa'
import type { TourFields, TourFilters } from '../../../../shared/api/turizm'
import { closeDatabase, getDatabase } from '../../../database/db'
import { setLanguage, type TextKey } from '../../../i18n'
import { expectRefusal } from '../../../testing/checks'
import {
  AGENCY,
  AYSE,
  BANK,
  cashRows,
  editCashRow,
  enterCash,
  KEMAL,
  movements,
  TODAY,
  useTravelBooks,
} from '../../../testing/travelBooks'
import { page } from '../../../wholeBooks/page'

// The tests address cash rows by fixed ids such as 1 and 2, so each has to begin with an empty
// cash book that numbers from 1.
useTravelBooks()

const { tours, participants, hotel } = page.turizm
/**
 * Unless overridden, 20 seats at 50_00 make an income of 1_000_00.
 */
const sell = (data: TourFields = {}) =>
  tours.create({ name: 'Ege', price_per_person_kurus: 50_00, sold_pax: 20, ...data })
/**
 * 12.5 % commission, so the default tour nets 875_00.
 */
const THROUGH_AGENCY = { agency_cari_account_id: AGENCY, agency_commission_bp: 1_250 }
const STAY = {
  hotel_name: 'İnci',
  check_in_date: '2026-07-10',
  check_out_date: '2026-07-11',
  price_per_night_kurus: 90_00,
}

describe('a tour that the office sells itself', () => {
  it('has one income, which keeps its day and its place through a new name and a new language', async () => {
    const { id } = await sell({ start_date: '2026-07-10' })
    await editCashRow(1, { cash_account_id: BANK, payment_type: 'transfer' })
    vi.setSystemTime(new Date('2026-04-01T12:00'))
    // The empty seat count leaves the stored 20 in place, as the unchanged 1_000_00 below shows.
    // The clock has moved on, yet the income keeps its first day.
    await tours.update(id, { notes: 'early', sold_pax: '' })
    const income = () => cashRows('id, amount_kurus, description, transaction_date, cash_account_id, payment_type')
    expect(income()).toEqual([[1, 1_000_00, 'Tour — Ege', TODAY, BANK, 'transfer']])
    setLanguage('tr')
    await tours.update(id, { name: 'Efes', sold_pax: 21 })
    // The new amount and name bring a new row, with id 2, which takes over the day, account and
    // payment type of row 1.
    expect(income()).toEqual([[2, 1_050_00, 'Tur — Efes', TODAY, BANK, 'transfer']])

    // Once the user has cancelled the income there is no row to take a day from, so the next save
    // writes it anew with the current day.
    await page.kasa.cancel(2)
    await tours.update(id, {})
    expect(cashRows('amount_kurus, transaction_date')).toEqual([[1_050_00, '2026-04-01']])
  })

  it.each<Partial<CashEntryInput>>([
    { category: 'tour' },
    { amount_kurus: 999_00 },
    { transaction_type: 'expense' },
    { cari_account_id: AYSE },
    { tour_id: null },
  ])('keeps the cash book from giving its income %o', async change => {
    // The sale writes the income as cash row 1, the row that each change then tries to alter.
    await sell()
    await expectRefusal(editCashRow(1, change), 'errTravel.tour_income_locked')
  })

  it('keeps other rows from becoming its income, which the next save would cancel', async () => {
    const { id } = await sell()
    await expectRefusal(
      enterCash({ amount_kurus: 1, tour_id: id, category: 'turizm_tur' }),
      'errTravel.tour_income_locked',
    )
    // The category alone is accepted while the row names no tour. Linking it afterwards would make
    // it look like the tour's income, so that step is refused.
    const imported = await enterCash({ amount_kurus: 1, category: 'turizm_tur' })
    await expectRefusal(editCashRow(imported.id, { tour_id: id }), 'errTravel.tour_income_locked')
  })

  it('parks its seats and its income while it has participants', async () => {
    const { id } = await sell()
    const person = await participants.create({ tour_id: id, full_name: 'Can' })
    // The typed 7 is dropped: the count follows the one participant, and the 20 from before stays
    // parked.
    expect(await tours.update(id, { sold_pax: 7 })).toMatchObject({ sold_pax: 1, manual_sold_pax: 20 })
    expect(cashRows()).toEqual([])
    await participants.delete(person.id)
    // Removing the last participant brings back the parked 20, and with them the income of
    // 1_000_00.
    expect(await tours.get(id)).toMatchObject({ sold_pax: 20, manual_sold_pax: null })
    expect(cashRows()).toEqual([['turizm_tur', 1_000_00]])
  })
})

describe('a tour that an agency sells', () => {
  const collect = (id: number, amount_kurus: number) =>
    tours.recordAgencyPayment(id, { amount_kurus, transaction_date: TODAY })

  it('owes the net amount by its last day and brings cash only as it is collected', async () => {
    const { id } = await sell({ ...THROUGH_AGENCY, start_date: '2026-07-10', end_date: '2026-07-14' })
    expect(await collect(id, 700_00)).toMatchObject({ paid_kurus: 700_00, remaining_kurus: 175_00 })
    // One kuruş more than the open 175_00.
    await expectRefusal(collect(id, 175_01), 'errTravel.payment_exceeds_remaining')
    // 15 seats gross 750_00 and net 656_25, which is less than the 700_00 already collected.
    await expectRefusal(tours.update(id, { sold_pax: 15 }), 'errTravel.tour_agency_net_below_paid')
    // Neither dropping the agency nor swapping it is possible while its payment stands.
    for (const agency_cari_account_id of [null, KEMAL]) {
      await expectRefusal(tours.update(id, { agency_cari_account_id }), 'errTravel.tour_agency_change_blocked')
    }
    await expectRefusal(editCashRow(1, { amount_kurus: 1 }), 'errTravel.agency_payment_edit_locked')
    await tours.update(id, { end_date: '2026-07-15' })
    expect(cashRows('category, amount_kurus, tour_id')).toEqual([['turizm_acenta', 700_00, id]])
    // The collection stands beside the debt and doesn't reduce it: the debt stays at the full
    // 875_00. The save above has moved its due date only.
    expect(movements('cari_account_id, amount_kurus, description, transaction_date, due_date')).toEqual([
      [AGENCY, 700_00, 'Agency collection — Ege', TODAY, null],
      [AGENCY, 875_00, 'Agency receivable — Ege', '2026-07-10', '2026-07-15'],
    ])
    expect(await tours.list({})).toMatchObject([
      {
        agency_name: 'Ege Tur',
        agency_gross_kurus: 1_000_00,
        agency_commission_kurus: 125_00,
        agency_net_kurus: 875_00,
        agency_paid_kurus: 700_00,
        agency_remaining_kurus: 175_00,
      },
    ])
    expect(await page.turizm.agencyCash(AGENCY)).toMatchObject({ incomeKurus: 700_00, transactions: [{ id: 1 }] })

    // With the payment cancelled the agency can go. Its debt disappears and the tour gets its own
    // income of the gross 1_000_00.
    await page.kasa.cancel(1)
    await tours.update(id, { agency_cari_account_id: null })
    expect([movements(), cashRows()]).toEqual([[], [['turizm_tur', 1_000_00]]])
    // The key itself must be gone, not merely null.
    expect((await tours.list({}))[0]).not.toHaveProperty('agency_paid_kurus')
    await expectRefusal(collect(id, 1), 'errTravel.tour_agency_not_set')
  })

  it('has paid the same tour after a seat is added to it', async () => {
    const october = await sell({ ...THROUGH_AGENCY, start_date: '2025-10-01' })
    await sell({ ...THROUGH_AGENCY, start_date: '2026-05-01' })
    await collect(october.id, 875_00)
    // 21 seats net 918_75. With 875_00 paid, October is left with 43_75, while the May tour of the
    // same agency still owes its full 875_00.
    await tours.update(october.id, { sold_pax: 21 })
    const { overdue, future } = await page.rapor.vadeTakibi()
    expect([...overdue, ...future].map(item => item.amount_kurus)).toEqual([43_75, 875_00])
  })

  it('takes over from participants only when they have no prices, with the parked seats', async () => {
    const { id } = await sell()
    const person = await participants.create({ tour_id: id, full_name: 'Can', price_kurus: 1, cari_account_id: AYSE })
    // Even a price of 1 kuruş blocks the agency, since the seats would then be owed twice, by the
    // participant and by the agency.
    await expectRefusal(tours.update(id, THROUGH_AGENCY), 'errTravel.tour_agency_priced_participants')
    await participants.update(person.id, { price_kurus: 0 })
    // One participant had set the count to 1. The agency takes over the parked 20, and nothing
    // stays parked.
    expect(await tours.update(id, THROUGH_AGENCY)).toMatchObject({ sold_pax: 20, manual_sold_pax: null })
    await expectRefusal(participants.update(person.id, { price_kurus: 1 }), 'errTravel.participant_agency_tour_price')
    // A further passenger changes neither the agency's seats nor its debt.
    await participants.create({ tour_id: id, full_name: 'Ece' })
    expect(movements()).toEqual([[AGENCY, 'debt', 875_00]])
    // Without the agency the count follows the participants again, here Can and Ece.
    expect(await tours.update(id, { agency_cari_account_id: null })).toMatchObject({ sold_pax: 2 })
  })

  it.each([
    ['a restart', closeDatabase],
    ['an older release has parked a 0', () => getDatabase().exec('UPDATE tours SET manual_sold_pax = 0')],
  ])('keeps its seats and its debt when a passenger is added after %s', async (_, meanwhile) => {
    const { id } = await sell(THROUGH_AGENCY)
    await participants.create({ tour_id: id, full_name: 'Can' })
    // For the second case this puts a 0 where a typed count would be parked. `seatsWith` has to
    // read it as nothing parked; taken as a count, it would bring the seats and the debt of 875_00
    // down to 0.
    meanwhile()
    await participants.create({ tour_id: id, full_name: 'Ece' })
    expect(await tours.get(id)).toMatchObject({ sold_pax: 20 })
    expect(movements()).toEqual([[AGENCY, 'debt', 875_00]])
  })

  it('leaves no seats to book once the agency and then its passengers are gone', async () => {
    const { id } = await sell(THROUGH_AGENCY)
    const can = await participants.create({ tour_id: id, full_name: 'Can' })
    const ece = await participants.create({ tour_id: id, full_name: 'Ece' })
    await tours.update(id, { agency_cari_account_id: null })
    for (const person of [can, ece]) await participants.delete(person.id)
    // The 20 seats were the agency's sale, so they don't come back as seats of the office, and no
    // income appears for them.
    expect(await tours.get(id)).toMatchObject({ sold_pax: 0 })
    expect([movements(), cashRows()]).toEqual([[], []])
  })
})

// In the last case 20 seats at 2 ** 50 gross more than 2 ** 53, beyond which whole numbers are no
// longer exact. The commission of 99.99 % would bring the net far below that, so the refusal has
// to come from the gross.
it.each<[TourFields, TextKey]>([
  [{ name: ' ' }, 'errTravel.tour_name_required'],
  [{ sold_pax: 1.5 }, 'errTravel.tour_sold_pax_invalid'],
  [{ start_date: '2026-02-30' }, 'errTravel.tour_date_invalid'],
  [{ start_date: '2026-07-10', end_date: '2026-07-09' }, 'errTravel.tour_end_before_start'],
  [{ agency_cari_account_id: 99 }, 'errTravel.tour_agency_not_found'],
  [{ agency_commission_bp: 10_001 }, 'errTravel.tour_commission_invalid'],
  [{ agency_commission_bp: 12.5 }, 'errTravel.tour_commission_invalid'],
  [{ ...THROUGH_AGENCY, agency_commission_bp: 9_999, price_per_person_kurus: 2 ** 50 }, 'errCore.kasa_amount_number'],
])('refuses a tour with %o, new or edited', async (change, refusal) => {
  await expectRefusal(sell(change), refusal)
  // The tour is first sold with valid values, so that the edit alone is what gets refused.
  await expectRefusal(tours.update((await sell()).id, change), refusal)
})

it('saves the other fields of an older tour whose date is malformed', async () => {
  const { id } = await sell()
  // Written straight to the database, because a save refuses a malformed date. Sending the stored
  // value back unchanged must still pass, or no other field of the tour could be edited.
  getDatabase().exec("UPDATE tours SET start_date = 'July'")
  expect(await tours.update(id, { start_date: 'July', notes: 'old' })).toMatchObject({ notes: 'old' })
})

it('deletes a tour with its income, debts and participants, but not from under other money or records', async () => {
  const [direct, full, viaAgency] = [await sell(), await sell(), await sell(THROUGH_AGENCY)]
  const ids = [direct.id, full.id, viaAgency.id]
  await participants.create({ tour_id: full.id, full_name: 'Can', price_kurus: 50_00, cari_account_id: AYSE })
  const expense = await enterCash({ transaction_type: 'expense', amount_kurus: 10_00, tour_id: viaAgency.id })
  const stay = await hotel.create({ ...STAY, tour_id: viaAgency.id })
  // The agency's tour has both an expense and a hotel stay, and the cash is reported first. One
  // blocked tour refuses the whole batch; the stay is named only after the expense is cancelled.
  await expectRefusal(tours.bulkDelete(ids), 'errTravel.tour_has_cash_movements')
  await page.kasa.cancel(expense.id)
  await expectRefusal(tours.bulkDelete(ids), 'errTravel.tour_has_linked_services', { count: 1 })
  await hotel.delete(stay.id)
  await tours.bulkDelete(ids)
  const left = [cashRows(), movements(), await tours.names(), await participants.list({ tour_id: full.id })]
  expect(left).toEqual([[], [], [], []])
})

it('counts the cash of its records, each row once, and lets it move with them', async () => {
  // Without seats the tours have no income of their own, so the figures come from the entered rows
  // alone.
  const [first, second] = [await sell({ sold_pax: 0 }), await sell({ sold_pax: 0 })]
  const stay = await hotel.create({ ...STAY, tour_id: first.id, pax: 3, paid_kurus: 90_00 })
  const cost = { transaction_type: 'expense', hotel_reservation_id: stay.id } as const
  await enterCash({ ...cost, amount_kurus: 40_00, tour_id: first.id })
  // This expense belongs to a stay of the first tour but names the second, so it reaches both.
  await enterCash({ ...cost, amount_kurus: 5_00, tour_id: second.id })
  const figures = async () =>
    (await tours.list({})).map(tour => [tour.income_kurus, tour.expense_kurus, tour.profit_kurus, tour.hotel_pax])
  // The newest tour comes first. The first tour has 40_00 and 5_00 through its stay, and the 40_00
  // counts once although it also names the tour directly.
  expect(await figures()).toEqual([
    [0, 5_00, -5_00, 0],
    [90_00, 45_00, 45_00, 3],
  ])
  expect(await tours.summary(first.id)).toMatchObject({ profitKurus: 45_00, agency: null, agencyFinance: null })
  await hotel.update(stay.id, { tour_id: second.id })
  // The stay takes its income, both expenses and its 3 guests along. The 5_00 now reaches the
  // second tour in two ways and still counts once; the 40_00 stays with the first tour too, which
  // it names itself.
  expect(await figures()).toEqual([
    [90_00, 45_00, 45_00, 3],
    [0, 40_00, -40_00, 0],
  ])
})

it.each<[TourFilters, string[]]>([
  [{ search: 'IZM' }, ['İzmir']],
  [{ types: ['transfer', 'diger'] }, ['Havalimanı']],
  [{ type: 'tur', types: ['transfer'] }, ['İzmir']],
  [{ agency_cari_account_id: AGENCY }, ['İzmir']],
  [{ date_from: '2026-07-10', date_to: '2026-07-14' }, ['Havalimanı', 'İzmir']],
  [{ date_from: '2026-07-11' }, ['Havalimanı']],
  [{ date_to: '2026-07-13' }, ['Havalimanı']],
])('lists tours by %o', async (filters, names) => {
  // This tour fails a `date_from` of the 11th and a `date_to` of the 13th, as it must lie wholly
  // within the range.
  await sell({ name: 'İzmir', start_date: '2026-07-10', end_date: '2026-07-14', ...THROUGH_AGENCY })
  // Having no dates, it passes each date filter, and as the newer tour it is listed first.
  await sell({ name: 'Havalimanı', type: 'transfer' })
  expect((await tours.list(filters)).map(tour => tour.name)).toEqual(names)
})
