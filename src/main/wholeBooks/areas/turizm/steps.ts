/*
 * Plays what users do with tours, services, participants and the cash rows tied to them. A step is
 * drawn as plain values; only when it is taken do the helpers at the end turn its indexes into ids
 * of records that exist by then, its day counts into dates and its shares into amounts, which go
 * out through `page`. So the steps need no fixed order: one that has to pick a record and finds
 * none is refused by `chosen`. In edits, undefined leaves a field untouched, while null means
 * none.
 */
import assert from 'node:assert/strict'
import fc from 'fast-check'
import type { CashEntryInput } from '../../../../shared/api/kasa'
import type { NewService, ParentRef, ServiceFields, ServiceKind, TourFields } from '../../../../shared/api/turizm'
import { SERVICE_KINDS, SERVICE_REFS } from '../../../services/turizm/money/serviceRefs'
import { type Area, step } from '../../area'
import { amount, chosen, chosenOrNone, dayIn, daysFromToday, optionalPick, pick, picks, shown } from '../../choices'
import { page } from '../../page'
import { saveAgain } from '../../saveAgain'
import { accountOrNone } from '../cari'
import { cashAccountOrNone } from '../kasa'

/**
 * Serves as a condition: it is null, and so not true, for a row with none of the five links.
 */
export const IS_TRAVEL_ROW = `COALESCE(tour_id, hotel_reservation_id, vehicle_rental_id, insurance_id, visa_application_id)`

const kind = fc.constantFrom(...SERVICE_KINDS)
/**
 * Tours are listed twice, so they come up more often than any single kind of service.
 */
const parent = fc.constantFrom<ServiceKind | 'tour'>('tour', 'tour', ...SERVICE_KINDS)
/**
 * One price in six is zero, so that free sales are booked too.
 */
const price = fc.oneof({ weight: 5, arbitrary: amount }, { weight: 1, arbitrary: fc.constant(0) })
/** Of what is open: nothing, a half or all of it. */
const share = fc.constantFrom(0, 0, 0.5, 1)
/** Half of the time the field is left as it is. */
const maybe = <Value>(value: fc.Arbitrary<Value>) => fc.option(value, { freq: 2, nil: undefined })
const name = fc.constantFrom('Deniz', 'Kaya')
const status = maybe(fc.constantFrom('odendi', 'odendi', 'odenmedi'))
/**
 * The share is of what remains when the step is taken; 1.5 tries to pay more than is owed.
 */
const payment = { share: fc.constantFrom(0.5, 1, 1, 1.5), days: daysFromToday, cashAccount: optionalPick }
/**
 * `editTour` reuses these one by one. A null agency or null day is a choice of its own, a tour
 * without one, and differs from a field left alone.
 */
const tour = {
  name,
  price_per_person_kurus: price,
  sold_pax: fc.nat({ max: 4 }),
  agency: fc.option(pick, { freq: 2 }),
  agency_commission_bp: fc.constantFrom(0, 1_250, 3_333, 10_000),
  days: fc.option(daysFromToday),
}

export const steps: Area['steps'] = {
  sellService: step(
    { kind, name, price, days: daysFromToday, account: optionalPick, tour: optionalPick, status, share },
    ({ kind, share, ...values }) => {
      // Rounding up keeps whole kurus: half of 101 is 51. With shares up to 1 the result can't
      // exceed the price.
      const paid_kurus = Math.ceil(values.price * share)
      return requestsOf(kind).create({ ...serviceFields(values), paid_kurus, payment: { paid_kurus } })
    },
    { weight: 3 },
  ),
  editService: step(
    {
      kind,
      record: pick,
      name: maybe(name),
      price: maybe(price),
      days: maybe(daysFromToday),
      account: maybe(optionalPick),
      tour: maybe(optionalPick),
      status,
    },
    ({ kind, record, ...values }) => requestsOf(kind).update(recordAt(kind, record), serviceFields(values)),
    { weight: 3 },
  ),
  payService: step(
    { kind, record: pick, ...payment },
    async ({ kind, record, ...values }) => {
      // The figures are read before paying, because both the amount and the check below start from
      // them.
      const { id, paid_kurus, remaining_kurus } = (await page.turizm[kind].get(recordAt(kind, record)))!
      const input = paymentOf(remaining_kurus, values)
      const result = await page.turizm[kind].confirmPayment(id, input)
      // An accepted payment must raise the paid sum by exactly its amount, even beyond the price:
      // with 50_00 paid and 50_00 remaining, a share of 1.5 has to end at 125_00.
      assert.equal(result.paid_kurus, paid_kurus + input.amount_kurus)
    },
    { weight: 2 },
  ),
  ...Object.fromEntries(
    SERVICE_KINDS.map(kind => [
      `${kind}SaveAgain`,
      saveAgain(async record => {
        // The record goes back just as it was read, so the update receives all that `get` returns
        // and not only the fields of `serviceFields`.
        const stored = (await page.turizm[kind].get(recordAt(kind, record)))!
        await requestsOf(kind).update(stored.id, stored as AnyService)
      }),
    ]),
  ),
  deleteServices: step({ kind, records: picks }, ({ kind, records }) =>
    page.turizm[kind].bulkDelete(records.slice(0, 2).map(record => recordAt(kind, record))),
  ),

  sellTour: step(tour, values => page.turizm.tours.create(tourFields(values)), { weight: 2 }),
  editTour: step(
    {
      tour: pick,
      name: maybe(tour.name),
      price_per_person_kurus: maybe(price),
      sold_pax: maybe(tour.sold_pax),
      agency: maybe(tour.agency),
      agency_commission_bp: maybe(tour.agency_commission_bp),
      days: maybe(tour.days),
    },
    ({ tour, ...values }) => page.turizm.tours.update(recordAt('tour', tour), tourFields(values)),
    { weight: 2 },
  ),
  collectFromAgency: step({ tour: pick, ...payment }, async ({ tour, ...values }) => {
    // The column itself is the condition: null leaves out tours without an agency, which have no
    // agency finance to read on the next line.
    const id = chosen(shown('tours', 'agency_cari_account_id'), tour)
    const { remainingKurus } = (await page.turizm.tours.summary(id))!.agencyFinance!
    await page.turizm.tours.recordAgencyPayment(id, paymentOf(remainingKurus, values))
  }),
  /** An undated tour's debt moves to the day of each save. */
  saveTourAgain: saveAgain(async tour => {
    // SQLite reads text in a condition as a number from its leading digits, so a date that begins
    // with its year passes and null doesn't. This keeps undated tours out.
    const stored = (await page.turizm.tours.get(chosen(shown('tours', 'start_date'), tour)))!
    await page.turizm.tours.update(stored.id, stored)
  }),
  deleteTour: step({ tour: pick }, ({ tour }) => page.turizm.tours.delete(recordAt('tour', tour))),

  addParticipant: step(
    { parent, record: pick, full_name: name, price_kurus: price, account: optionalPick, share },
    ({ parent, record, account, share, ...profile }) =>
      page.turizm.participants.create({
        ...linkTo(parent, record),
        ...profile,
        cari_account_id: accountOrNone(account),
        payment: { paid_kurus: Math.ceil(profile.price_kurus * share) },
      }),
    { weight: 3 },
  ),
  editParticipant: step(
    { person: pick, full_name: maybe(name), price_kurus: maybe(price), account: maybe(optionalPick) },
    ({ person, account, ...profile }) =>
      page.turizm.participants.update(participantAt(person), {
        ...profile,
        cari_account_id: ifGiven(account, accountOrNone),
      }),
  ),
  saveParticipantAgain: saveAgain(async person => {
    const { participant } = (await page.turizm.participants.summary(participantAt(person)))!
    await page.turizm.participants.update(participant.id, participant)
  }),
  payParticipant: step({ person: pick, ...payment }, async ({ person, ...values }) => {
    const id = participantAt(person)
    // `addPayment` takes the day under the name `date`, so it is split off here and renamed below.
    const { transaction_date, ...input } = paymentOf(
      (await page.turizm.participants.summary(id))!.remaining_kurus,
      values,
    )
    await page.turizm.participants.addPayment(id, { ...input, date: transaction_date })
  }),
  removeParticipant: step({ person: pick }, ({ person }) => page.turizm.participants.delete(participantAt(person)), {
    weight: 2,
  }),

  linkCashRow: step(
    {
      parent,
      record: pick,
      tour: fc.option(pick, { freq: 2 }),
      transaction_type: fc.constantFrom('income', 'expense'),
      category: fc.constantFrom(null, 'commission', 'turizm_tur'),
      amount_kurus: amount,
    },
    ({ parent, record, tour, ...entry }) =>
      page.kasa.create({ ...entry, tour_id: tourOrNone(tour), ...linkTo(parent, record), transaction_date: dayIn(0) }),
  ),
  editTravelRow: step(
    {
      row: pick,
      days: daysFromToday,
      cashAccount: optionalPick,
      change: fc.constantFrom<Partial<CashEntryInput>>(
        {},
        { payment_type: 'cek' },
        { amount_kurus: 1_00 },
        { category: 'tour' },
        { category: 'turizm_tur' },
        { transaction_type: 'expense' },
        { cari_account_id: null },
        { tour_id: null },
      ),
    },
    async ({ row, days, cashAccount, change }) => {
      const stored = (await page.kasa.get(travelRowAt(row)))!
      // The order matters. The stored row comes first, its account is handed back under the name
      // that the input uses, and `change` comes last so that it wins: `{ cari_account_id: null }`
      // has to override the account set just above it.
      await page.kasa.update(stored.id, {
        ...stored,
        cari_account_id: stored.related_cari_account_id,
        transaction_date: dayIn(days),
        cash_account_id: cashAccountOrNone(cashAccount),
        ...change,
      })
    },
    { weight: 2 },
  ),
  cancelTravelRow: step({ row: pick }, ({ row }) => page.kasa.cancel(travelRowAt(row)), { weight: 2 }),
}

/**
 * One object with the fields of every kind, so that a step can treat the kinds alike.
 */
type AnyService = NewService<'hotel'> & NewService<'vehicle'> & NewService<'insurance'> & NewService<'visa'>

/**
 * Without the cast, `kind` would give a union of requests that can't be called with one common
 * type. It checks nothing at run time.
 */
function requestsOf(kind: ServiceKind) {
  return page.turizm[kind] as Record<'create', (data: AnyService) => Promise<unknown>> &
    Record<'update', (id: number, data: AnyService) => Promise<unknown>>
}

/** The fields of all four forms; each kind takes its own. Stays and rentals last one day. */
function serviceFields(values: {
  /**
   * Left out means untouched; for `account` and `tour`, null means none.
   */
  name?: string
  price?: number
  days?: number
  account?: number | null
  tour?: number | null
  status?: ServiceFields<'hotel'>['payment_status']
}): AnyService {
  const { name, price, days } = values
  // Both dates come from one number, so the end can't precede the start: -1 gives yesterday and
  // today. Without `days` both stay undefined.
  const [start, end] = [ifGiven(days, dayIn), ifGiven(days, day => dayIn(day + 1))]
  // One value is repeated under the name that each form has for it. The company and the country
  // are constant and are sent with edits too.
  return {
    ...{ hotel_name: name, vehicle_desc: name, insured_name: name, applicant_name: name },
    ...{ price_per_night_kurus: price, daily_rate_kurus: price, premium_kurus: price, fee_kurus: price },
    ...{ check_in_date: start, check_out_date: end, start_date: start, end_date: end, application_date: start },
    ...{ insurance_company: 'Güven', country: 'Almanya' },
    cari_account_id: ifGiven(values.account, accountOrNone),
    tour_id: ifGiven(values.tour, tourOrNone),
    payment_status: values.status,
  }
}

/**
 * `agency` and `days` are taken out of the rest, so the request carries only the fields made from
 * them. A null day clears the start date.
 */
function tourFields({ agency, days, ...fields }: TourFields & { agency?: number | null; days?: number | null }) {
  return {
    ...fields,
    agency_cari_account_id: ifGiven(agency, accountOrNone),
    start_date: ifGiven(days, day => (day === null ? null : dayIn(day))),
  }
}

function paymentOf(remainingKurus: number, values: { share: number; days: number; cashAccount: number | null }) {
  // A payment is never zero: if nothing remains, `|| 1` still tries to pay one kuruş. Half of 101
  // becomes 51.
  return {
    amount_kurus: Math.ceil(remainingKurus * values.share) || 1,
    transaction_date: dayIn(values.days),
    cash_account_id: cashAccountOrNone(values.cashAccount),
  }
}

function ifGiven<Value, Result>(value: Value | undefined, convert: (value: Value) => Result): Result | undefined {
  // Compares with undefined rather than testing for truth, because 0 is a real value here, today
  // or the newest record, and null has to reach `convert`.
  return value === undefined ? undefined : convert(value)
}

/**
 * The index counts from the newest record and wraps around: with three records, 7 picks the second
 * newest. An empty table refuses the step.
 */
function recordAt(kind: ServiceKind | 'tour', index: number): number {
  return chosen(shown(kind === 'tour' ? 'tours' : SERVICE_REFS[kind].table), index)
}

/**
 * Where `linkCashRow` spreads this after its own `tour_id`, a parent tour replaces the tour drawn
 * separately; any other parent leaves both links in place.
 */
function linkTo(kind: ServiceKind | 'tour', index: number): ParentRef {
  return { [kind === 'tour' ? 'tour_id' : SERVICE_REFS[kind].column]: recordAt(kind, index) }
}

/**
 * Unlike `recordAt`, this gives null when there are no tours, so the step goes on without one.
 */
function tourOrNone(index: number | null): number | null {
  return chosenOrNone(shown('tours'), index)
}

function participantAt(index: number): number {
  return chosen(shown('travel_participants'), index)
}

/**
 * Cancelled rows are left out, so editing and cancelling meet only rows that still count.
 */
function travelRowAt(index: number): number {
  return chosen(shown('cash_transactions', `is_cancelled = 0 AND ${IS_TRAVEL_ROW}`), index)
}
