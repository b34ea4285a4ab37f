import { expect, it } from 'vitest'
import type { Removal } from '../../../shared/api/removal'
import { letFlat } from '../../testing/estateBooks'
import { AGENCY, AYSE, cashRows, enterCash, KEMAL, movements, TODAY, useTravelBooks } from '../../testing/travelBooks'
import { page } from '../../wholeBooks/page'

useTravelBooks()

const { cek, removal, turizm } = page

async function enterCheck(cari_account_id: number | null, status?: 'cleared') {
  const dates = { issue_date: TODAY, due_date: TODAY }
  const { id } = await cek.create({ check_type: 'received', amount_kurus: 500, cari_account_id, ...dates })
  if (status) await cek.updateStatus(id, status)
  return id
}

async function enterTour(agencyId: number | null) {
  const seats = { price_per_person_kurus: 100, sold_pax: 3, agency_cari_account_id: agencyId }
  return (await turizm.tours.create({ name: 'Ege', ...seats })).id
}

async function enterStay(cari_account_id: number | null, isPaid: boolean) {
  const stay = { hotel_name: 'Ada', check_in_date: TODAY, check_out_date: '2026-03-09', price_per_night_kurus: 400 }
  const status = isPaid ? ('odendi' as const) : ('odenmedi' as const)
  return (await turizm.hotel.create({ ...stay, room_count: 1, pax: 1, cari_account_id, payment_status: status })).id
}

it.each<[string, Removal, () => Promise<number[]>, [cash: number, due: number, reopened: number]]>([
  ['a collected cheque', 'check', async () => [await enterCheck(null, 'cleared')], [500, 0, 0]],
  ['and that of an account', 'check', async () => [await enterCheck(AYSE, 'cleared')], [500, 0, 500]],
  ['a cheque that bounces', 'checkBounced', async () => [await enterCheck(AYSE)], [0, 0, 500]],
  ['a cheque that nobody has heard of', 'checkCancelled', async () => [await enterCheck(AYSE)], [0, 0, 0]],
  ['tours, one sold directly', 'tour', async () => [await enterTour(null), await enterTour(AGENCY)], [300, 300, 0]],
  ['stays', 'hotel', async () => [await enterStay(KEMAL, true), await enterStay(AYSE, false)], [800, 800, 0]],
  ['a flat with three months and a commission open', 'property', openFlat(null), [0, 4600, 0]],
  ['a flat whose commission is on an account', 'property', openFlat(KEMAL), [0, 4600, 0]],
])('the money behind %s is told, and nothing moves', async (_, kind, enter, [cashKurus, dueKurus, reopenedKurus]) => {
  const ids = await enter()
  const books = [cashRows(), movements()]
  expect(await removal.money(kind, ids)).toEqual({ cashKurus, dueKurus, reopenedKurus })
  expect([cashRows(), movements()]).toEqual(books)
})

it('a debt that outlives its property is told', async () => {
  const id = await letFlat({ commission_kurus: 1000, commission_cari_account_id: KEMAL })
  await page.kasa.createLinked({
    transaction_type: 'income',
    amount_kurus: 1000,
    transaction_date: TODAY,
    cari_account_id: KEMAL,
  })
  expect(await removal.money('property', [id])).toMatchObject({ dueKurus: 3600, keptKurus: 1000 })
})

it('a removal that will be refused says so', async () => {
  const tour_id = await enterTour(null)
  await enterCash({ amount_kurus: 100, tour_id })
  expect((await removal.money('tour', [tour_id])).refusal).toMatch(/^This tour cannot be deleted/)
})

function openFlat(commission_cari_account_id: number | null) {
  return async () => [await letFlat({ commission_kurus: 1000, commission_cari_account_id })]
}
