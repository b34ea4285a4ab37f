/*
 * Gives the shop four products, the purchases that stock them and about five months of sales up to
 * today. Purchases come first and are dated no later than the sales that draw on them. The helpers
 * bought and sold turn a product and a quantity into a line, with the purchase or the sale price.
 */
import type { ProductRecord } from '../../../shared/api/stok'
import { page } from '../page'
import { day } from './calendar'
import type { Office } from './firm'

/** Ayşe owes the shop 990,00: two bottles of oil and their VAT. */
export async function runShop({ ayse, kemal, supplier }: Office) {
  const { alis, satis, stok } = page
  const card = (name: string, unit: string, sku: string, purchase_price_kurus: number, sale_price_kurus: number) =>
    stok.products.create({
      name,
      unit,
      sku,
      purchase_price_kurus,
      sale_price_kurus,
      category: 'Gıda',
      vat_rate: 10,
      critical_stock_milliunit: 10_000,
    })
  const oil = await card('Zeytinyağı 1 L', 'adet', 'ZY-1', 300_00, 450_00)
  const cheese = await card('Tulum Peyniri', 'kg', 'TP-1', 380_00, 560_00)
  const honey = await card('Çam Balı 850 g', 'adet', 'CB-1', 280_00, 420_00)
  const lemonade = await card('Limonata', 'adet', 'LM-1', 20_00, 45_00)

  // 155 days back, ahead of the first weekly sale 147 days ago. The 120 bottles of oil cover the
  // 87 sold below.
  const purchase = await alis.create({
    purchase_date: day(-155),
    payment_type: 'cari',
    cari_account_id: supplier.id,
    items: [bought(oil, 120), bought(cheese, 60), bought(honey, 8)],
  })
  await alis.create({ purchase_date: day(0), payment_type: 'cash', items: [bought(lemonade, 48)] })
  await stok.movements.create({
    product_id: cheese.id,
    movement_type: 'fire',
    quantity_milliunit: 750,
    movement_date: day(-3),
  })

  // Oldest first, with week 0 being today. Week 21 sells 3 bottles and 1.5 kg by card. With the
  // cheque sale these 22 make Ayşe's sale the 24th, hence SAT-000024 on her statement.
  for (let week = 21; week >= 0; week--) {
    await satis.create({
      sale_date: day(-7 * week),
      payment_type: week % 3 === 0 ? 'card' : 'cash',
      items: [sold(oil, 2 + (week % 5)), sold(cheese, 1 + (week % 4) / 2)],
    })
  }
  await satis.create({
    sale_date: day(-2),
    payment_type: 'cek',
    cari_account_id: kemal.id,
    check_no: 'A-1187',
    check_drawer: kemal.name,
    check_due_date: day(4),
    items: [sold(honey, 4)],
  })
  // Two bottles at 450,00 plus 10 % VAT.
  const aysesSale = await satis.create({
    sale_date: day(0),
    payment_type: 'cari',
    cari_account_id: ayse.id,
    items: [sold(oil, 2)],
  })
  return { oil, lemonade, purchase, aysesSale }
}

function bought(product: ProductRecord, quantity: number) {
  // The price stands after the spread, so it replaces the sale price.
  return { ...sold(product, quantity), unit_price_kurus: product.purchase_price_kurus! }
}

function sold({ id, sale_price_kurus, vat_rate }: ProductRecord, quantity: number) {
  return { product_id: id, quantity_milliunit: quantity * 1000, unit_price_kurus: sale_price_kurus!, vat_rate }
}
