/*
 * Plays an evening in the restaurant: menu and costing first, then tabs that are closed on
 * account, by card and in cash, one that is cancelled and two that stay open. Each tab goes
 * through seat, which opens it, enters the order and sends it to the kitchen. The shop has to run
 * first, because the lemonade on the menu is tied to the bottles it stocks. The tabs returned as
 * party and garden show the state right after seating.
 */
import type { MenuItemRow } from '../../../shared/api/restoran'
import type { Product } from '../../../shared/api/stok'
import { page } from '../page'
import type { Office } from './firm'

const { discounts, lines, maliyet, menu, payments, quickNotes, tables, tabs } = page.restoran

/** Ayşe has put a dinner of 880,00 on her account. Two tabs are still open, one of them with a deposit. */
export async function runRestaurant({ ayse }: Office, bottledLemonade: Product) {
  await tables.import(['1', '2', '3', '4', '5', '6', 'Bahçe 1', 'Bahçe 2'])
  await quickNotes.set(['Acısız', 'Az pişmiş', 'Soğansız'])
  const food = await menu.categories.create({ name: 'Yemekler' })
  const drinks = await menu.categories.create({ name: 'İçecekler' })
  const dish = (name: string, price_kurus: number) =>
    menu.items.create({ name, price_kurus, category_id: food.id, vat_rate: 10 })
  const soup = await dish('Mercimek Çorbası', 120_00)
  const meatballs = await dish('Izgara Köfte', 380_00)
  const fish = await dish('Levrek', 520_00)
  const salad = await dish('Çoban Salata', 140_00)
  const tea = await menu.items.create({ name: 'Çay', price_kurus: 25_00, category_id: drinks.id })
  const lemonade = await menu.items.create({
    name: 'Limonata',
    price_kurus: 60_00,
    category_id: drinks.id,
    stock_product_id: bottledLemonade.id,
  })
  await costMeatballs(meatballs)

  // Two meatballs at 380,00 and two lemonades at 60,00 make the 880,00.
  const dinner = await seat('1', [meatballs, 2], [lemonade, 2])
  const aysesTab = await payments.closeTab(dinner.id, { payment_type: 'cari', cari_account_id: ayse.id })

  // The changes below pick lines by their place in this order: 1 is the fish, 2 the tea, 3 the
  // salad.
  const lunch = await seat('2', [soup, 3], [fish, 2], [tea, 3], [salad, 1])
  await discounts.setOnLine(lunch.items[1]!.id, { type: 'percent', value: 10_00 })
  await discounts.compLine(lunch.items[2]!.id, { note: 'Müdavim' })
  await lines.remove(lunch.items[3]!.id, 'Müşteri vazgeçti')
  await payments.closeTab(lunch.id, { payment_type: 'card' })
  await payments.closeTab((await seat('3', [soup, 1], [tea, 1])).id, { payment_type: 'cash' })
  await tabs.cancel((await seat('5', [tea, 2])).id, 'Yanlış masa')

  const party = await seat('4', [fish, 2], [meatballs, 2], [salad, 1], [lemonade, 4])
  // The order comes to 2.180,00, which is the remainder expected before the deposit; 1.680,00 are
  // left after it.
  await payments.addDeposit(party.id, {
    amount_kurus: 500_00,
    payment_type: 'cash',
    expected_remaining_kurus: party.remaining_kurus,
  })
  const garden = await seat('Bahçe 1', [soup, 2])
  // Added after seat has sent the order, so this line has not gone to the kitchen with the soup.
  await lines.add(garden.id, { menu_item_id: meatballs.id, quantity_milliunit: 1000, item_note: 'Acısız' })
  return { aysesTab, party, garden }
}

/** Opens a tab and sends its order to the kitchen. */
async function seat(table_no: string, ...order: [item: MenuItemRow, portions: number][]) {
  const { id } = await tabs.open({ table_no })
  // As many guests as the largest number of portions of one dish: four for the party with its four
  // lemonades.
  await tabs.setInfo(id, { guest_count: Math.max(...order.map(([, portions]) => portions)) })
  for (const [item, portions] of order)
    await lines.add(id, { menu_item_id: item.id, quantity_milliunit: portions * 1000 })
  await lines.sendToKitchen(id)
  // Read again, since the tab as opened had neither lines nor a sum.
  return (await tabs.get(id))!
}

async function costMeatballs(meatballs: MenuItemRow): Promise<void> {
  const mince = await maliyet.ingredients.create({ name: 'Kıyma', unit: 'kg', price_kurus: 620_00, waste_bp: 5_00 })
  const onion = await maliyet.ingredients.create({ name: 'Soğan', unit: 'kg', price_kurus: 24_00, waste_bp: 10_00 })
  // The price rises before the recipe is saved, so the mince has had two prices.
  await maliyet.ingredients.update(mince.id, { price_kurus: 680_00 })
  // 6.000,00 shared among 1500 make 4,00 each.
  await maliyet.expenses.create({ name: 'Doğal gaz', amount_kurus: 6_000_00, divisor: 1500 })
  // Quantities are thousandths of the unit: 200 g of mince at 680,00 a kilo cost 136,00 before
  // waste.
  await maliyet.recipes.save({
    menu_item_id: meatballs.id,
    lines: [
      { ingredient_id: mince.id, quantity_milli: 200_000, unit: 'g' },
      { ingredient_id: onion.id, quantity_milli: 50_000, unit: 'g' },
    ],
  })
}
