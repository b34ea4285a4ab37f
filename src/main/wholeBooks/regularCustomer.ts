import { dayIn, shown } from './choices'
import { page } from './page'

/** Owes the shop, the restaurant, the travel desk and the landlord. As the newest account, it is picked most often. */
export async function prepareRegularCustomer(): Promise<void> {
  const { id } = await page.cari.create({ name: 'Regular', account_type: 'both' })
  const onAccount = { payment_type: 'cari', cari_account_id: id } as const

  const flour = { product_id: shown('products', "name = 'Flour'")[0]!, quantity_milliunit: 1_500 }
  await page.satis.create({ ...onAccount, sale_date: dayIn(0), items: [{ ...flour, unit_price_kurus: 33_35 }] })

  const tab = await page.restoran.tabs.open({ table_no: '2' })
  await page.restoran.lines.add(tab.id, { menu_item_id: shown('menu_items')[0]!, quantity_milliunit: 1_000 })
  await page.restoran.payments.closeTab(tab.id, onAccount)

  await page.turizm.hotel.create({
    hotel_name: 'Deniz',
    check_in_date: dayIn(0),
    check_out_date: dayIn(1),
    price_per_night_kurus: 100_00,
    cari_account_id: id,
  })

  const flat = await page.emlak.properties.create({
    title: 'Flat of the regular',
    transaction_status: 'kiralandi',
    tenant_cari_account_id: id,
    rent_amount_kurus: 100_00,
    lease_start_date: dayIn(-40),
  })
  await page.emlak.rents.recordPayment(flat.id, { pay_kurus: 40_00 })
}
