import type { MenuItemRow } from '../../shared/api/restoran'
import { page } from '../wholeBooks/page'

export const FRIDAY = '2026-03-06'
export const SATURDAY = '2026-03-07'

/**
 * One evening, worked out by hand. `setClock` gets local times.
 *
 * table 1, 3 guests   2 soups 170.00 in cash; 2 kebabs 680.00 less 10 % by card; 3 teas on the house; a soup voided
 * tables 2 and 3      merged: a kebab and 2 teas, 370.00 on account; a tea voided
 * table 4             a kebab, cancelled
 * table 5, 2 guests   850.00: 300.00 in cash before midnight, 550.00 by card after it
 * table 6             still open, with 50.00 paid
 */
export async function serveAnEvening(setClock: (moment: Date) => void): Promise<void> {
  const { menu, tabs, lines, discounts, payments } = page.restoran
  const at = (day: string, time: string) => setClock(new Date(`${day}T${time}`))
  const open = async (table_no: string, guest_count?: number) =>
    (await tabs.setInfo((await tabs.open({ table_no })).id, { guest_count })).id
  const order = async (tabId: number, units: number, dish: MenuItemRow) =>
    (await lines.add(tabId, { menu_item_id: dish.id, quantity_milliunit: units * 1000 })).items.at(-1)!.id

  at(FRIDAY, '19:10')
  const kitchen = await menu.categories.create({ name: 'Mutfak' })
  const soup = await menu.items.create({ name: 'Çorba', price_kurus: 85_00, category_id: kitchen.id })
  const kebab = await menu.items.create({ name: 'Şiş Kebap', price_kurus: 340_00, category_id: kitchen.id })
  const tea = await menu.items.create({ name: 'Çay', price_kurus: 15_00 })
  const customer = await page.cari.create({ name: 'Ayşe Yılmaz İnşaat ve Taahhüt Limited Şirketi' })

  const one = await open('1', 3)
  const soups = await order(one, 2, soup)
  await discounts.setOnLine(await order(one, 2, kebab), { type: 'percent', value: 1000 })
  await discounts.compLine(await order(one, 3, tea), { note: 'birthday' })
  await lines.remove(await order(one, 1, soup), 'cold')
  await payments.payItems(one, [{ item_id: soups, quantity_milliunit: 2000 }], { payment_type: 'cash' })
  at(FRIDAY, '20:00')
  await payments.closeTab(one, { payment_type: 'card' })

  at(FRIDAY, '21:00')
  const [two, three, four] = [await open('2'), await open('3'), await open('4')]
  await order(two, 1, kebab)
  await order(three, 2, tea)
  await lines.remove(await order(three, 1, tea))
  await tabs.merge(three, two)
  await payments.closeTab(two, { payment_type: 'cari', cari_account_id: customer.id })
  await order(four, 1, kebab)
  await tabs.cancel(four, 'left')

  at(FRIDAY, '23:30')
  const [five, six] = [await open('5', 2), await open('6')]
  await order(five, 2, kebab)
  await order(five, 2, soup)
  await payments.addDeposit(five, { amount_kurus: 300_00, payment_type: 'cash', expected_remaining_kurus: 850_00 })
  await order(six, 1, soup)
  await payments.addDeposit(six, { amount_kurus: 50_00, payment_type: 'card', expected_remaining_kurus: 85_00 })
  at(SATURDAY, '00:30')
  await payments.closeTab(five, { payment_type: 'card' })
}
