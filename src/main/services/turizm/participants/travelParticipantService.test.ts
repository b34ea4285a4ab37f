/*
 * Runs participants through the page's own calls and checks the answers against the cash rows and
 * account movements they leave behind. The tests cover paying, changing, removing, repeated
 * requests, refused input and what reaches the log. Each starts with one tour, and expected row
 * ids follow from the order in which a test writes.
 */
import fs from 'node:fs'
import path from 'node:path'
import { beforeEach, expect, it } from 'vitest'
import { logFolder } from '../../../../desktop/paths'
import type { NewParticipant } from '../../../../shared/api/turizm'
import type { TextKey } from '../../../i18n'
import { expectRefusal } from '../../../testing/checks'
import {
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

useTravelBooks()
// CAN names tour 1, so this must be the first tour in the books.
beforeEach(() => page.turizm.tours.create({ name: 'Ege' }))

const { participants } = page.turizm
/**
 * The spaces around the name are there to be trimmed. Amounts are in kuruş, with the last
 * underscore before the two decimal digits: 5_000_00 is 5,000 lira.
 */
const CAN = { tour_id: 1, full_name: ' Can ', price_kurus: 5_000_00, cari_account_id: AYSE }

it('owes and pays for themselves, in rows that name both them and their record', async () => {
  const payment = { paid_kurus: 2_000_00, payment_date: '2026-03-01', cash_account_id: BANK }
  const { id, ...created } = await participants.create({ ...CAN, payment })
  expect(created).toMatchObject({
    full_name: 'Can',
    cari_name: 'Ayşe',
    paid_kurus: 2_000_00,
    remaining_kurus: 3_000_00,
  })
  // 5_000_00 less 2_000_00 leaves 3_000_00, so this is one kuruş too much. The exact rest is
  // accepted further down.
  await expectRefusal(
    participants.addPayment(id, { amount_kurus: 3_000_01 }),
    'errTravel.participant_payment_exceeds_remaining',
  )
  await expectRefusal(participants.addPayment(id, { amount_kurus: 0 }), 'errTravel.participant_payment_amount_invalid')
  expect(await participants.addPayment(id, { amount_kurus: 3_000_00 })).toMatchObject({
    remaining_kurus: 0,
    payments: [{ cash_account_id: BANK }, { transaction_date: TODAY }],
  })
  expect(cashRows('category, amount_kurus, tour_id, travel_participant_id')).toEqual([
    ['turizm_katilimci', 2_000_00, 1, id],
    ['turizm_katilimci', 3_000_00, 1, id],
  ])
  // The debt carries the day of the payment made at creation, not today, while the later payment
  // without a date gets today's.
  expect(movements('transaction_type, amount_kurus, description, transaction_date')).toEqual([
    ['debt', 5_000_00, 'Participant fee — Can', '2026-03-01'],
    ['collection', 2_000_00, 'Participant payment — Can', '2026-03-01'],
    ['collection', 3_000_00, 'Participant payment — Can', TODAY],
  ])
})

it('holds price, account and the participant themselves to what was paid', async () => {
  const { id } = await participants.create({ ...CAN, payment: { paid_kurus: 2_000_00 } })
  // One kuruş below the 2_000_00 already paid.
  await expectRefusal(participants.update(id, { price_kurus: 1_999_99 }), 'errTravel.participant_price_below_paid')
  await expectRefusal(
    participants.update(id, { cari_account_id: KEMAL }),
    'errTravel.participant_cari_change_has_payments',
  )
  // Cash row 1 is the participant's payment. The cash book refuses to edit it, but may cancel it,
  // as happens below.
  await expectRefusal(editCashRow(1, { amount_kurus: 1 }), 'errCore.kasa_participant_edit')
  await expectRefusal(participants.delete(id), 'errTravel.participant_has_payments', { count: 1 })
  await page.kasa.cancel(1)
  // With the payment cancelled the whole price is open again, so the account is now held by the
  // debt and no longer by payments.
  await expectRefusal(participants.update(id, { cari_account_id: null }), 'errTravel.participant_cari_required')
  await participants.delete(id)
  // Debt and collection have both left the movements, and the summary of a deleted participant is
  // null instead of an error.
  expect([movements(), await participants.summary(id)]).toEqual([[], null])
})

it('renames a debt in place, with the allocations chosen by hand, and replaces it on its own day', async () => {
  // A payment with a day and no amount books no collection and only dates the debt. The two
  // participants thus get debts 1 and 2.
  await participants.create({ ...CAN, payment: { payment_date: '2026-03-01' } })
  const { id } = await participants.create({ ...CAN, payment: { payment_date: '2026-03-02' } })
  // The collection becomes movement 3. It is allocated to debt 2 although debt 1 is older, so the
  // settled amount below shows that renaming left the choice alone.
  await page.cari.createTransaction({
    cari_account_id: AYSE,
    transaction_type: 'collection',
    amount_kurus: 100_00,
    allocations: [{ transaction_id: 2, amount_kurus: 100_00 }],
  })
  await participants.update(id, { full_name: 'Ece' })
  expect(movements('id, description, settled_amount_kurus')[1]).toEqual([2, 'Participant fee — Ece', 100_00])
  await participants.update(id, { price_kurus: 6_000_00 })
  // The new price cancels debt 2 and writes movement 4. With 1 and 3 still live, it is third in
  // the list, and it keeps the day of the debt it replaces.
  expect(movements('id, amount_kurus, transaction_date')[2]).toEqual([4, 6_000_00, '2026-03-02'])
})

it('writes once for a request that comes twice, and again after a refusal', async () => {
  const request_id = 'double click'
  // The refusal must not use up the request id, since the next call sends the same one and has to
  // succeed.
  await expectRefusal(participants.create({ ...CAN, full_name: '', request_id }), 'errTravel.participant_name_required')
  const created = await participants.create({ ...CAN, request_id })
  expect(await participants.create({ ...CAN, request_id })).toEqual(created)
  // The id is the one the creation used. Answers are kept by scope and id, so the payment does not
  // get the creation's answer back.
  const pay = () => participants.addPayment(created.id, { amount_kurus: 100_00, request_id })
  expect(await pay()).toEqual(await pay())
  // Four successful calls leave two movements, one debt and one collection.
  expect(movements()).toEqual([
    [AYSE, 'debt', 5_000_00],
    [AYSE, 'collection', 100_00],
  ])
})

// Each change is laid over CAN, which is valid by itself. That is why insurance_id alone is
// refused: CAN already names a tour. The number is the limit quoted in the message, and 0 stands
// in where a row gives none.
it.each<[object, TextKey, number?]>([
  [{ tour_id: null }, 'errTravel.participant_parent_required'],
  [{ insurance_id: 1 }, 'errTravel.participant_parent_required'],
  [{ tour_id: 2 }, 'errTravel.participant_parent_not_found'],
  [{ full_name: 'a'.repeat(121) }, 'errTravel.participant_name_too_long', 120],
  [{ national_id: '1'.repeat(201) }, 'errTravel.participant_field_too_long', 200],
  [{ birth_date: '1990-02-30' }, 'errTravel.participant_birth_date_invalid'],
  [{ price_kurus: 100_000_000_001 }, 'errTravel.participant_price_invalid'],
  [{ cari_account_id: 99 }, 'errTravel.participant_cari_not_found'],
  [{ payment: [] }, 'errTravel.participant_paid_invalid'],
  [{ payment: { payment_type: 'cek' } }, 'errTravel.participant_payment_check_unsupported'],
  [{ payment: { payment_type: 'CASH' } }, 'errTravel.participant_payment_type_invalid'],
  [{ payment: { cash_account_id: 99 } }, 'errTravel.participant_cash_account_not_found'],
  [{ payment: { cash_account_id: BANK, payment_date: '' } }, 'errTravel.participant_cash_account_inactive'],
  [{ payment: { payment_date: '' } }, 'errTravel.participant_payment_date_invalid'],
  [{ payment: { paid_kurus: 5_000_01 } }, 'errTravel.participant_paid_exceeds_price'],
  [{ payment: { paid_kurus: 4_999_99 }, cari_account_id: null }, 'errTravel.participant_cari_required'],
])('refuses a participant with %j', async (change, refusal, max = 0) => {
  // This applies to every row, but matters only to the one that names BANK. That row has an empty
  // date as well, which pins down that the account is checked before the date.
  await page.kasa.accounts.deactivate(BANK)
  await expectRefusal(participants.create({ ...CAN, ...change }), refusal, { max })
})

it('lets no request of the cash book name a participant', async () => {
  const { id } = await participants.create(CAN)
  // The inner spread gets a field past the type check that the input type does not offer. The
  // entry itself succeeds, and the paid sum of 0 shows that the link was dropped.
  await enterCash({ amount_kurus: 100_00, ...{ travel_participant_id: id } })
  expect(await participants.list({ tour_id: 1 })).toMatchObject([{ paid_kurus: 0 }])
})

it('keeps identity numbers out of the log, also when a request breaks its rules', async () => {
  const person = { ...CAN, national_id: '10000000146' }
  // An array has the wrong shape for a request, and the cast lets it compile. The '[IPC]' in the
  // error shows that the call was turned down before the participant checks gave a message of
  // their own.
  await expect(participants.create([person] as NewParticipant)).rejects.toThrow('[IPC]')
  await expect(participants.update(1, [person] as NewParticipant)).rejects.toThrow('[IPC]')
  await expectRefusal(participants.create({ ...person, full_name: '' }), 'errTravel.participant_name_required')
  const log = fs.readdirSync(logFolder()).map(name => fs.readFileSync(path.join(logFolder(), name), 'utf8'))
  // This proves that the broken request was logged at all. Without it, the next line would also
  // pass on an empty log.
  expect(log.join()).toContain('turizm:participants:update')
  expect(log.join()).not.toContain(person.national_id)
})
