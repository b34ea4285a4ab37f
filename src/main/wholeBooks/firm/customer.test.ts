/*
 * Checks that what one customer does in the shop, the restaurant, at the travel desk and in her
 * flat comes together on a single account. Before each test the clock is set to 2026-05-20 and the
 * whole firm is entered anew; the tests then read it back through statement, balances, open items,
 * search and delete. The expected sums follow from the amounts entered by the four trades, so a
 * price changed there must be changed here as well.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { setLanguage, t } from '../../i18n'
import { readCariStatement } from '../../services/cari/statement'
import { useTestDatabase } from '../../testing/testDatabase'
import { page } from '../page'
import { enterFirm, type Firm } from './firm'

let firm: Firm
let ayse: number

useTestDatabase()
beforeEach(async () => {
  setLanguage('en')
  // Must come before enterFirm, which counts its dates from today: month(-2) thus becomes the
  // 2026-03 of the first rent. Timers stay real, as only Date is faked.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-05-20T12:00') })
  firm = await enterFirm()
  ayse = firm.ayse.id
})
afterEach(() => vi.useRealTimers())

it('has shop, restaurant, travel desk and flat on one statement and in one balance', async () => {
  const rows = readCariStatement(ayse)
    .html.split('<tr')
    .map(row => [...row.matchAll(/<td[^>]*>(.*?)<\/td>/g)].map(([, cell]) => cell))
  // Rows whose first cell is no date of 2026 drop out; a piece without cells has no cells[0],
  // hence the question mark.
  expect(rows.filter(cells => cells[0]?.startsWith('2026')).map(cells => cells.slice(2))).toEqual([
    ['Rent due — Sahil Apartmanı 4 (2026-03)', '12,000.00', '', '12,000.00 (We Are Owed)'],
    ['Rent — Sahil Apartmanı 4 (Ayşe Demir)', '', '12,000.00', '0.00 (We Are Owed)'],
    ['Rent due — Sahil Apartmanı 4 (2026-04)', '12,000.00', '', '12,000.00 (We Are Owed)'],
    ['Sale: SAT-000024', '990.00', '', '12,990.00 (We Are Owed)'],
    ['Table: 1', '880.00', '', '13,870.00 (We Are Owed)'],
    ['Participant fee — Ayşe Demir', '5,000.00', '', '18,870.00 (We Are Owed)'],
    ['Participant payment — Ayşe Demir', '', '2,000.00', '16,870.00 (We Are Owed)'],
    ['Visa application — İtalya (Ayşe Demir)', '1,200.00', '', '18,070.00 (We Are Owed)'],
    ['Rent — Sahil Apartmanı 4 (Ayşe Demir)', '', '8,000.00', '10,070.00 (We Are Owed)'],
  ])
  // What each trade still has open: the fee of 5.000,00 less 2.000,00, the rent of 12.000,00 less
  // 8.000,00. Together 10.070,00, the last balance on the statement.
  const netKurus = 990_00 + 880_00 + 3_000_00 + 1_200_00 + 4_000_00
  expect(await page.cari.balance(ayse)).toMatchObject({ netKurus })
  expect(await page.cari.list({ search: 'ayşe' })).toMatchObject([{ balance: { netKurus } }])
  expect(await page.rapor.cariBalance({ search: 'ayşe' })).toMatchObject([{ debtToUsKurus: netKurus }])
})

// The deposit of 2.000,00 first covers 990,00 and 880,00; the 130,00 left over bring the fee down
// to 4.870,00.
it('lists all that is open, oldest first whatever it was paid for, and as due what has a due date', async () => {
  const texts = (items: { description: string | null; remaining_kurus: number }[]) =>
    items.map(item => [item.description, item.remaining_kurus])
  // Her deposit for the tour has closed the two older debts of shop and restaurant.
  expect(texts(await page.cari.listOpenItems(ayse, 'receivable'))).toEqual([
    ['Rent due — Sahil Apartmanı 4 (2026-04)', 4_000_00],
    ['Participant fee — Ayşe Demir', 5_000_00 - (2_000_00 - 990_00 - 880_00)],
    ['Visa application — İtalya (Ayşe Demir)', 1_200_00],
  ])
  // May's rent shows up here although it is not among the open items of her account. The groups
  // are joined, as only the items and their order count.
  const { overdue, upcoming, future } = await page.rapor.vadeTakibi()
  expect(texts([...overdue, ...upcoming, ...future].filter(item => item.cari_id === ayse))).toEqual([
    ['Rent due — Sahil Apartmanı 4 (2026-04)', 4_000_00],
    ['Rent due — Sahil Apartmanı 4 (2026-05)', 12_000_00],
  ])
})

it('finds her and her record in each trade', async () => {
  const { shop, restaurant, travelDesk, flats } = firm
  const herSale = (id: number | null) => ({ type: 'sale', id, subtitle: '2026-05-20 · Ayşe Demir' })
  const found = {
    AYŞE: [
      { type: 'cari', id: ayse },
      { type: 'visa', id: travelDesk.aysesVisa.id },
    ],
    [shop.aysesSale.sale_no]: [herSale(shop.aysesSale.id)],
    'table: 1': [herSale(restaurant.aysesTab.sale_id)],
    kapadokya: [{ type: 'tour', id: travelDesk.tour.id }],
    'sahil yolu': [{ type: 'property', id: flats.aysesFlat.id }],
  }
  // Arrays must match in length too, so a surplus hit also fails. The text is passed along to name
  // the failing search.
  for (const [text, results] of Object.entries(found))
    expect(await page.rapor.search(text), text).toMatchObject(results)

  expect(await page.satis.list({ search: 'ayşe' }, { offset: 0, limit: 10, isOldestFirst: false })).toMatchObject({
    total: 2,
  })
})

it('keeps her account, also once she has paid everything', async () => {
  // A bulk delete must refuse with the same words even if another account in it is unused.
  const isKept = async (reason: string) => {
    const refusal = t('errCore.cari_delete_blocked', { name: firm.ayse.name, reason })
    await expect(page.cari.delete(ayse)).rejects.toThrow(refusal)
    await expect(page.cari.bulkDelete([(await page.cari.create({ name: 'Unused' })).id, ayse])).rejects.toThrow(refusal)
  }
  await isKept(t('errCore.cari_blocker_balance'))

  // Paying exactly the balance leaves nothing open, so the refusal now has to rest on her
  // transactions.
  const { netKurus } = await page.cari.balance(ayse)
  await page.kasa.createLinked({
    transaction_type: 'income',
    amount_kurus: netKurus,
    cari_account_id: ayse,
    transaction_date: '2026-05-20',
  })
  expect(await page.cari.listOpenItems(ayse, 'receivable')).toEqual([])
  await isKept(t('errCore.cari_blocker_transactions'))
})
