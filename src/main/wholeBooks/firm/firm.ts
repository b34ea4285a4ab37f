import { page } from '../page'
import { day } from './calendar'
import { letFlats } from './flats'
import { runRestaurant } from './restaurant'
import { runShop } from './shop'
import { runTravelDesk } from './travelDesk'

/**
 * A firm with a shop, a restaurant, a travel desk and flats to let, and one customer, Ayşe Demir, who uses all four.
 * Everything is entered as the page would enter it, into the open data folder, on which the built program can then be
 * started. Dates count from today and every trade books today, so no report of the day, month or year is empty.
 */
export async function enterFirm() {
  const office = await openOffice()
  const shop = await runShop(office)
  const restaurant = await runRestaurant(office, shop.lemonade)
  const travelDesk = await runTravelDesk(office)
  const flats = await letFlats(office)
  await payTheBills(office)
  return { ...office, shop, restaurant, travelDesk, flats }
}

export type Firm = Awaited<ReturnType<typeof enterFirm>>
export type Office = Awaited<ReturnType<typeof openOffice>>

async function openOffice() {
  const { app, cari, kasa } = page
  await app.setup.setCompleted(true)
  await app.currency.set({ symbol: '₺', code: 'TRY' })
  await app.company.set({ name: 'Liman Ticaret', address: 'İskele Caddesi 12, Ayvalık', phone: '0266 555 01 00' })
  await app.vat.setEnabled(true)
  await kasa.accounts.create({ name: 'Kart Terminali', account_type: 'pos' })
  return {
    bank: await kasa.accounts.create({ name: 'Banka', account_type: 'banka', opening_balance_kurus: 150_000_00 }),
    ayse: await cari.create({ name: 'Ayşe Demir', phone: '0532 555 01 01', tax_number: '11111111110' }),
    kemal: await cari.create({ name: 'Kemal Aydın', phone: '0532 555 01 02' }),
    supplier: await cari.create({ name: 'Körfez Gıda Toptan', account_type: 'supplier', phone: '0266 555 01 03' }),
    agency: await cari.create({ name: 'Mavi Yol Turizm', account_type: 'agency', phone: '0232 555 01 04' }),
  }
}

async function payTheBills({ bank, kemal, supplier }: Office): Promise<void> {
  const { cari, cek, kasa } = page
  const expense = { transaction_type: 'expense', payment_type: 'transfer', cash_account_id: bank.id } as const
  for (const [days, amount_kurus] of [
    [-140, 4_200_00],
    [-110, 3_900_00],
    [-80, 4_650_00],
    [-50, 4_100_00],
    [-20, 4_800_00],
  ] as const) {
    await kasa.create({
      ...expense,
      amount_kurus,
      category: 'expense',
      description: 'Elektrik ve su',
      transaction_date: day(days),
    })
  }
  await kasa.createLinked({
    ...expense,
    amount_kurus: 12_000_00,
    cari_account_id: supplier.id,
    category: 'purchase',
    transaction_date: day(0),
  })
  const mistake = await kasa.create({
    ...expense,
    amount_kurus: 990_00,
    description: 'Yanlış kayıt',
    transaction_date: day(0),
  })
  await kasa.cancel(mistake.id)

  const rent = await kasa.recurring.create({
    ...expense,
    name: 'Dükkân kirası',
    category: 'rent',
    amount_kurus: 9_000_00,
    day_of_month: 1,
  })
  await kasa.recurring.generate([rent.id])

  await cek.create({
    check_type: 'issued',
    amount_kurus: 8_000_00,
    check_no: 'B-2041',
    cari_account_id: supplier.id,
    issue_date: day(-10),
    due_date: day(5),
  })
  for (const days of [-6, 12, 45]) {
    await cari.createTransaction({
      cari_account_id: kemal.id,
      transaction_type: 'debt',
      amount_kurus: 1_500_00,
      description: 'Taksit',
      transaction_date: day(-30),
      due_date: day(days),
    })
  }
}
