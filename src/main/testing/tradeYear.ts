import type { PaymentType } from '../../shared/api/trade'
import { page } from '../wholeBooks/page'

type Line = [productId: number, units: number, priceKurus: number, vatRate: number]

/** The year 2025 of a small shop, to be added up by hand. Deposits and cheques are dated by the clock. */
export async function enterTradeYear(setToday: (day: string) => void): Promise<void> {
  await page.app.vat.setEnabled(true)
  const product = async (name: string, unit: string) =>
    (await page.stok.products.create({ name, unit, opening_stock_milliunit: 100_000 })).id
  const [tea, cup] = [await product('Tea', 'kg'), await product('Cup', 'adet')]
  const account = (await page.cari.create({ name: 'Ada', account_type: 'both' })).id
  const input = (date: string, payment_type: PaymentType, ...lines: Line[]) => ({
    sale_date: date,
    purchase_date: date,
    payment_type,
    cari_account_id: payment_type === 'cari' || payment_type === 'cek' ? account : null,
    items: lines.map(([product_id, units, unit_price_kurus, vat_rate]) => ({
      product_id,
      quantity_milliunit: units * 1000,
      unit_price_kurus,
      vat_rate,
    })),
  })
  const sell = (...entry: Parameters<typeof input>) => page.satis.create(input(...entry))
  const buy = (...entry: Parameters<typeof input>) => page.alis.create(input(...entry))

  await sell('2025-01-10', 'cash', [tea, 0.5, 100_00, 20], [tea, 0.5, 100_00, 20]) // 120.00
  await sell('2025-01-31T23:30:00', 'card', [cup, 2, 50_00, 8.5]) // 108.50
  const edited = await sell('2025-01-20', 'cash', [cup, 3, 100_00, 20])
  await page.satis.update(edited.id, input('2025-02-01', 'transfer', [tea, 0.5, 100_00, 0])) // 50.00
  await sell('2025-03-05', 'other', [cup, 1, 10_00, 20]) // 12.00
  await sell('2025-03-06', 'cari', [tea, 2, 100_00, 20]) // 240.00
  const cleared = await sell('2025-12-20', 'cek', [tea, 3, 100_00, 20]) // 360.00
  await sell('2025-12-21', 'cek', [cup, 4, 50_00, 20]) // 240.00
  const bounced = await sell('2025-12-31 18:00', 'cek', [cup, 1, 50_00, 20]) // 60.00
  await page.satis.cancel((await sell('2025-04-01', 'cash', [cup, 9, 999_00, 20])).id)
  for (const otherYear of ['2024-12-31', '2026-01-01']) await sell(otherYear, 'cash', [tea, 1, 1_00, 0])

  await buy('2025-01-05', 'cash', [tea, 10, 60_00, 1]) // 606.00
  const paid = await buy('2025-01-31', 'cek', [cup, 10, 20_00, 20]) // 240.00
  await buy('2025-07-01', 'cari', [cup, 5, 20_00, 20]) // 120.00
  await buy('2025-07-02', 'cek', [cup, 1, 20_00, 20]) // 24.00
  await page.alis.cancel((await buy('2025-07-03', 'card', [cup, 1, 999_00, 20])).id)

  setToday('2025-06-15')
  await page.cek.updateStatus(paid.related_check_id!, 'cleared')
  await sellDinner()
  setToday('2026-01-05')
  await page.cek.updateStatus(cleared.related_check_id!, 'cleared')
  await page.cek.updateStatus(bounced.related_check_id!, 'bounced')
}

/** 110.00 with 10 % VAT in it: 30.00 in cash beforehand, the rest by card. */
async function sellDinner(): Promise<void> {
  const { menu, tabs, lines, payments } = page.restoran
  const dish = await menu.items.create({ name: 'Dinner', price_kurus: 110_00, vat_rate: 10 })
  const tab = await tabs.open({ table_no: '1' })
  await lines.add(tab.id, { menu_item_id: dish.id, quantity_milliunit: 1_000 })
  await payments.addDeposit(tab.id, { amount_kurus: 20_00, payment_type: 'cash', expected_remaining_kurus: 110_00 })
  await payments.addDeposit(tab.id, { amount_kurus: 10_00, payment_type: 'cash', expected_remaining_kurus: 90_00 })
  await payments.closeTab(tab.id, { payment_type: 'card' })
}
