import { describe, expect, it } from 'vitest'
import type { Api } from '../../../../shared/api'
import { type ServiceKind, SUMMARY_KEYS } from '../../../../shared/api/turizm'
import { getDatabase } from '../../../database/db'
import { setLanguage, type TextKey } from '../../../i18n'
import { expectRefusal } from '../../../testing/checks'
import {
  AYSE,
  BANK,
  cashRows,
  editCashRow,
  enterCash,
  KEMAL,
  movements,
  TILL,
  TODAY,
  useTravelBooks,
} from '../../../testing/travelBooks'
import { page } from '../../../wholeBooks/page'

useTravelBooks()

/** Each costs 900.00 and begins on 10 July; `priced(n)` makes that n times 300.00. */
const KINDS = [
  {
    kind: 'hotel',
    fields: { hotel_name: ' İnci ', check_in_date: '2026-07-10', check_out_date: '2026-07-13', room_count: 2 },
    priced: (thirds: number) => ({ price_per_night_kurus: thirds * 50_00 }),
    name: 'hotel_name',
    link: 'hotel_reservation_id',
    texts: ['Hotel — İnci', 'Hotel payment — İnci', 'reservation'],
    categories: ['hotel', 'turizm_otel'],
    notFound: 'errTravel.hotel_not_found',
  },
  {
    kind: 'vehicle',
    fields: { vehicle_desc: 'İnci', start_date: '2026-07-10', end_date: '2026-07-12' },
    priced: (thirds: number) => ({ daily_rate_kurus: thirds * 150_00 }),
    name: 'vehicle_desc',
    link: 'vehicle_rental_id',
    texts: ['Vehicle rental — İnci', 'Vehicle rental payment — İnci', 'rental'],
    categories: ['vehicle_rental', 'turizm_arac'],
    notFound: 'errTravel.vehicleRental_not_found',
  },
  {
    kind: 'insurance',
    fields: {
      insured_name: 'İnci',
      insurance_company: 'Güven',
      start_date: '2026-07-10',
      end_date: '2026-07-10',
      commission_kurus: 400_00,
    },
    priced: (thirds: number) => ({ premium_kurus: thirds * 300_00 }),
    name: 'insured_name',
    link: 'insurance_id',
    texts: ['Insurance — İnci', 'Insurance payment — İnci', 'policy'],
    categories: ['insurance', 'turizm_sigorta'],
    notFound: 'errTravel.insurance_not_found',
  },
  {
    kind: 'visa',
    fields: { applicant_name: 'İnci', country: 'Almanya', application_date: '2026-07-10' },
    priced: (thirds: number) => ({ fee_kurus: thirds * 300_00 }),
    name: 'applicant_name',
    link: 'visa_application_id',
    texts: ['Visa application — Almanya (İnci)', 'Visa payment — Almanya (İnci)', 'visa'],
    categories: ['visa'],
    notFound: 'errTravel.visa_not_found',
  },
] as const

/** One kind's requests, taking the fields of any. */
function office(kind: ServiceKind) {
  const { fields, priced } = KINDS.find(candidate => candidate.kind === kind)!
  const requests = page.turizm[kind] as Api['turizm']['hotel']
  return {
    ...requests,
    update: (id: number, data: object) => requests.update(id, data),
    sell: (data: object = {}, paid_kurus = 0, cash_account_id = TILL) => {
      const deposit = { paid_kurus, cash_account_id }
      return requests.create({
        ...fields,
        ...priced(3),
        cari_account_id: AYSE,
        ...(kind === 'visa' ? { payment: deposit } : deposit),
        ...data,
      } as object)
    },
    pay: (id: number, amount_kurus: number, data: object = {}) =>
      requests.confirmPayment(id, { amount_kurus, transaction_date: '2026-03-05', ...data }),
  }
}

describe.each(KINDS)('$kind', ({ kind, priced, name, link, texts, categories, notFound }) => {
  const { sell, pay, update, get, list, summary, delete: remove, bulkDelete } = office(kind)
  const [debtText, paymentText, label] = texts
  const [category] = categories

  it('owes its price once and collects it in parts', async () => {
    const { id, ...record } = await sell({}, 300_00, BANK)
    expect(record).toMatchObject({ paid_kurus: 300_00, remaining_kurus: 600_00, cari_name: 'Ayşe' })
    await expectRefusal(pay(id, 600_01), 'errTravel.payment_exceeds_remaining')
    expect(await pay(id, 600_00, { payment_type: 'transfer' })).toMatchObject({
      payment_status: kind === 'visa' ? null : 'odendi',
      paid_kurus: 900_00,
      remaining_kurus: 0,
    })
    await expectRefusal(pay(id, 1), 'errTravel.payment_nothing_due')

    expect(cashRows(`${link}, category, amount_kurus, description, transaction_date, cash_account_id`)).toEqual([
      [id, category, 300_00, paymentText, TODAY, BANK],
      [id, category, 600_00, paymentText, '2026-03-05', BANK],
    ])
    const debt = ['debt', 900_00, 900_00, debtText, '2026-07-10']
    const deposit = ['collection', 300_00, 0, paymentText, TODAY]
    expect(movements('transaction_type, amount_kurus, settled_amount_kurus, description, transaction_date')).toEqual([
      ...(kind === 'visa' ? [debt, deposit] : [deposit, debt]),
      ['collection', 600_00, 0, paymentText, '2026-03-05'],
    ])
  })

  it('refuses a payment that the books could not count', async () => {
    const { id } = await sell()
    await page.kasa.accounts.deactivate(BANK)
    await expectRefusal(pay(id, 0), 'errTravel.payment_amount_invalid')
    await expectRefusal(pay(id, 1, { transaction_date: '2026-02-30' }), 'errTravel.payment_date_invalid')
    await expectRefusal(pay(id, 1, { payment_type: 'cek' }), 'errTravel.payment_cheque_unsupported')
    await expectRefusal(pay(id, 1, { payment_type: 'cari' }), 'errTravel.payment_type_invalid')
    await expectRefusal(pay(id, 1, { cash_account_id: BANK }), 'errTravel.payment_cash_account_invalid')
    await expectRefusal(
      sell({}, 900_01),
      `errTravel.${kind === 'visa' ? 'visa_paid_exceeds_fee' : 'payment_exceeds_remaining'}`,
    )
  })

  it('keeps its debt until price or account changes, and never goes below what was paid', async () => {
    const { id, related_cari_transaction_id } = await sell()
    expect(await update(id, { notes: 'late' })).toMatchObject({ related_cari_transaction_id, notes: 'late' })
    await update(id, { ...priced(4), cari_account_id: KEMAL })
    expect(movements()).toEqual([[KEMAL, 'debt', 1_200_00]])

    await pay(id, 600_00)
    await enterCash({ [link]: id, category: 'commission', amount_kurus: 50_00 })
    await expectRefusal(update(id, priced(1)), 'errTravel.service_total_below_paid')
    await expectRefusal(update(id, { cari_account_id: AYSE }), 'errTravel.service_cari_change_blocked')
    expect(await update(id, { ...priced(2), [name]: 'Mercan' })).toMatchObject({ remaining_kurus: 0, notes: 'late' })
    expect(movements('amount_kurus, description')).toEqual([
      [600_00, paymentText],
      [600_00, debtText.replace('İnci', 'Mercan')],
    ])
  })

  it('stays paid through a new name and a new language, and an older debt stays open', async () => {
    const { id } = await sell({ payment_status: 'odendi' }, kind === 'visa' ? 900_00 : 0)
    await page.cari.createTransaction({ cari_account_id: AYSE, transaction_type: 'debt', amount_kurus: 500_00 })
    const settled = () => movements('id, amount_kurus, settled_amount_kurus')
    const before = settled()
    setLanguage('tr')
    await update(id, { [name]: 'Mercan' })
    expect(settled()).toEqual(before)
    const underOldName = movements('description').filter(([text]) => String(text).includes('İnci'))
    // A payment of its own keeps its words.
    expect(underOldName).toHaveLength(kind === 'visa' ? 1 : 0)
  })

  it('posts earlier payments to a late account, where an edit of the cash row leaves them', async () => {
    const { id } = await sell({ cari_account_id: null }, 900_00)
    expect(movements()).toEqual([])
    await update(id, { ...priced(4), cari_account_id: AYSE })
    await editCashRow(1, { description: 'in cash' })
    expect(movements()).toEqual([
      [AYSE, 'debt', 1_200_00],
      [AYSE, 'collection', 900_00],
    ])
  })

  it('hands its money to its participants and takes it back from the last', async () => {
    const { id } = await sell({ pax: 5 })
    const guest = { [link]: id, full_name: 'Can', cari_account_id: KEMAL }
    const first = await page.turizm.participants.create(guest)
    expect(movements()).toEqual([])
    const second = await page.turizm.participants.create({
      ...guest,
      price_kurus: 500_00,
      payment: { paid_kurus: 200_00 },
    })
    expect(await update(id, { pax: 9 })).toMatchObject({
      participant_count: 2,
      paid_kurus: 200_00,
      remaining_kurus: 300_00,
      ...(kind !== 'visa' && { payment_status: 'kismi' }),
      ...(kind === 'hotel' && { pax: 2 }),
    })
    await expectRefusal(pay(id, 1), 'errTravel.payment_use_participants')
    await expectRefusal(remove(id), 'errTravel.participant_has_payments', { count: 1 })

    await page.kasa.cancel(1)
    for (const participant of [first, second]) await page.turizm.participants.delete(participant.id)
    expect(movements()).toEqual([[AYSE, 'debt', 900_00]])
    await pay(id, 1)
    await expectRefusal(page.turizm.participants.create(guest), 'errTravel.participant_parent_has_own_payments', {
      count: 1,
    })
  })

  it('is deleted only without cash rows, and several all or none', async () => {
    const [first, { id }] = [await sell(), await sell({}, 300_00)]
    await enterCash({ [link]: id, transaction_type: 'expense', amount_kurus: 700_00 })
    await enterCash({ [link]: id, category: 'commission', amount_kurus: 50_00 })
    await expectRefusal(bulkDelete([first.id, id]), 'errTravel.turizmAutoCash_has_manual_cash', { label, count: 3 })
    await page.kasa.cancel(2)
    expect(await summary(id)).toMatchObject({
      [SUMMARY_KEYS[kind]]: { id, paid_kurus: 300_00 },
      transactions: [{ id: 3 }, { id: 2, is_cancelled: 1 }, { id: 1, cari_account_name: 'Ayşe' }],
      incomeKurus: 350_00,
      expenseKurus: 0,
    })

    await page.kasa.bulkCancel([1, 3])
    await expectRefusal(bulkDelete([id, id]), notFound)
    expect(await bulkDelete([first.id, id])).toEqual({ success: true, count: 2 })
    expect([movements(), await list({}), await get(id), await summary(id)]).toEqual([[], [], null, null])
    await expectRefusal(update(id, {}), notFound)
  })

  it('is found by its name in any case, its account and its tour', async () => {
    const tour = await page.turizm.tours.create({ name: 'Ege' })
    const first = await sell({ tour_id: tour.id })
    const second = await sell({ [name]: '50% off', cari_account_id: KEMAL })
    const found = async (filters: object) => (await list(filters)).map(record => record.id)
    expect(await found({ tour_id: 0, search: '' })).toEqual([second.id, first.id])
    expect(await found({ search: 'INC' })).toEqual([first.id])
    expect(await found({ search: '%' })).toEqual([second.id])
    expect(await found({ cari_account_id: KEMAL })).toEqual([second.id])
    expect(await list({ tour_id: tour.id })).toEqual([first])
  })
})

describe.each(KINDS.filter(({ kind }) => kind !== 'visa'))(
  '$kind marked as paid',
  ({ kind, priced, link, categories }) => {
    const { sell, pay, update, get, list, delete: remove } = office(kind)
    const [category, automatic] = categories

    it('books the open rest as one income, which follows the price', async () => {
      const { id, ...record } = await sell({ payment_status: 'odendi', paid_date: '2026-03-01' }, 300_00)
      expect(record).toMatchObject({ payment_status: 'odendi', paid_date: '2026-03-01', remaining_kurus: 0 })
      await update(id, priced(4))
      expect(cashRows('category, amount_kurus, transaction_date')).toEqual([
        [category, 300_00, '2026-03-01'],
        [automatic, 900_00, '2026-03-01'],
      ])
      expect((await page.cari.list({})).find(({ id }) => id === AYSE)?.balance.netKurus).toBe(0)
      expect(await update(id, { payment_status: 'odenmedi' })).toMatchObject({
        payment_status: 'kismi',
        paid_date: null,
      })
      expect(cashRows()).toEqual([[category, 300_00]])
    })

    it('leaves the money where the user has moved it, and takes it along when deleted', async () => {
      const { id } = await sell({ payment_status: 'odendi' })
      await editCashRow(1, { cash_account_id: BANK, payment_type: 'card', transaction_date: '2026-03-05' })
      await update(id, {})
      expect(cashRows('id')).toEqual([[1]])
      setLanguage('tr')
      await update(id, { cari_account_id: KEMAL })
      expect(cashRows('id, cash_account_id, payment_type, related_cari_account_id')).toEqual([[2, BANK, 'card', KEMAL]])
      await remove(id)
      expect([cashRows(), movements()]).toEqual([[], []])
    })

    it('keeps the income when a deposit beside it was cancelled', async () => {
      const { id } = await sell({ payment_status: 'odendi' }, 300_00)
      await page.kasa.cancel(1)
      expect(await update(id, {})).toMatchObject({ payment_status: 'kismi', paid_kurus: 600_00 })
    })

    it('gives the income up for its first participant, whose price and payments then decide', async () => {
      const { id } = await sell({ payment_status: 'odendi' })
      const { participants } = page.turizm
      const guest = await participants.create({
        [link]: id,
        full_name: 'Can',
        price_kurus: 500_00,
        cari_account_id: KEMAL,
      })
      const status = async () => (await get(id))?.payment_status
      expect([cashRows(), await status()]).toEqual([[], 'odenmedi'])
      await participants.addPayment(guest.id, { amount_kurus: 200_00 })
      expect(await status()).toBe('kismi')
      await participants.update(guest.id, { price_kurus: 200_00 })
      expect(await status()).toBe('odendi')
      await page.kasa.cancel(2)
      expect(await status()).toBe('odenmedi')
      await participants.delete(guest.id)
      expect([cashRows(), movements()]).toEqual([[], [[AYSE, 'debt', 900_00]]])
    })

    it('books nothing by itself when its payments made it paid, or the income was cancelled', async () => {
      const paid = await sell()
      await pay(paid.id, 900_00)
      expect(await get(paid.id)).toMatchObject({ payment_status: 'odendi', paid_date: '2026-03-05' })
      expect(await update(paid.id, priced(4))).toMatchObject({ payment_status: 'kismi', remaining_kurus: 300_00 })
      const settled = await sell({ payment_status: 'odendi' })
      await page.kasa.cancel(2)
      await update(settled.id, {})
      expect(await list({ payment_status: 'odenmedi' })).toMatchObject([{ id: settled.id }])
      expect(cashRows()).toEqual([[category, 900_00]])
    })
  },
)

it.each<[ServiceKind, object, TextKey]>([
  ['hotel', { hotel_name: ' ' }, 'errTravel.hotel_name_required'],
  ['hotel', { check_in_date: '' }, 'errTravel.hotel_check_in_required'],
  ['hotel', { check_out_date: '2026-07-10' }, 'errTravel.hotel_check_out_after_check_in'],
  ['hotel', { check_out_date: '2026-09-31' }, 'common.date_invalid'],
  ['hotel', { room_count: 1.5 }, 'common.quantity_invalid'],
  ['hotel', { pax: -1 }, 'common.quantity_invalid'],
  ['hotel', { price_per_night_kurus: 2 ** 51 }, 'errCore.kasa_amount_number'],
  ['hotel', { payment_status: 'odendi', paid_date: '2026-02-30' }, 'errTravel.turizmAutoCash_paid_date_invalid'],
  ['vehicle', { end_date: '2026-07-09' }, 'errTravel.vehicleRental_end_before_start'],
  ['vehicle', { start_date: '' }, 'errTravel.vehicleRental_dates_required'],
  ['vehicle', { daily_rate_kurus: 2 ** 52, cari_account_id: null }, 'errCore.kasa_amount_number'],
  ['insurance', { insurance_company: ' ' }, 'errTravel.insurance_company_required'],
  ['insurance', { end_date: '2026-07-09' }, 'errTravel.insurance_end_before_start'],
  ['insurance', { start_date: '10.07.2026' }, 'common.date_invalid'],
  ['visa', { country: ' ' }, 'errTravel.visa_country_required'],
  ['visa', { application_date: '' }, 'errTravel.visa_application_date_required'],
  ['visa', { cari_account_id: null }, 'errTravel.visa_cari_required'],
  ['visa', { tour_id: 99 }, 'errTravel.tour_not_found'],
])('refuses a %s with %o, new or edited', async (kind, change, refusal) => {
  const { sell, update } = office(kind)
  await expectRefusal(sell(change), refusal)
  await expectRefusal(update((await sell()).id, change), refusal)
})

it('gives a new stay one room at least, lets an edit say none, and lists a stay only inside the whole range', async () => {
  const { sell, update, list } = office('hotel')
  const { id, ...stay } = await sell({ room_count: 0 })
  expect(stay).toMatchObject({ room_count: 1, pax: 1, total_kurus: 450_00 })
  expect(await update(id, { room_count: 0 })).toMatchObject({ total_kurus: 0, related_cari_transaction_id: null })
  expect(await list({ date_from: '2026-07-10', date_to: '2026-07-13T00:00' })).toHaveLength(1)
  expect(await list({ date_to: '2026-07-12' })).toEqual([])
  expect(await list({ date_from: '2026-07-11' })).toEqual([])
})

it('edits the other fields of a visa whose rest nobody owes and whose tour is gone', async () => {
  const { sell, update, list } = office('visa')
  const tour = await page.turizm.tours.create({ name: 'Ege' })
  const { id } = await sell({ cari_account_id: null, tour_id: tour.id }, 900_00)
  await page.kasa.cancel(1)
  getDatabase().exec('UPDATE tours SET is_deleted = 1')
  await update(id, { status: 'onaylandi', fee_kurus: 900_00, tour_id: tour.id })
  expect(await list({ status: 'onaylandi', country: 'Almanya' })).toMatchObject([{ tour_name: 'Ege' }])
  expect(await list({ country: 'almanya' })).toEqual([])
  await expectRefusal(update(id, { fee_kurus: 800_00 }), 'errTravel.visa_cari_required')
})
