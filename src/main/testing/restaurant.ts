import { beforeEach } from 'vitest'
import type { MenuItemInput, OpenTabDetail } from '../../shared/api/restoran'
import { setLanguage } from '../i18n'
import { page } from '../wholeBooks/page'
import { useTestDatabase } from './testDatabase'

/** The restaurant as the desk reaches it. Every refusal that passes `page` is checked to have written nothing. */

export { page }
export const { tables, menu, tabs, lines, quickNotes, discounts, payments } = page.restoran

export function useRestaurant(): void {
  useTestDatabase()
  beforeEach(() => setLanguage('en'))
}

export type Order = Partial<MenuItemInput> & { price_kurus: number; units?: number }

/** A tab with one line for each order, each of a menu item of its own. A number is the price of one unit. */
export async function tabWith(table_no: string, ...orders: (Order | number)[]): Promise<OpenTabDetail> {
  let tab = await tabs.open({ table_no })
  for (const order of orders) {
    const { units = 1, ...dish }: Order = typeof order === 'number' ? { price_kurus: order } : order
    const item = await menu.items.create({ name: 'Dish', ...dish })
    tab = await lines.add(tab.id, { menu_item_id: item.id, quantity_milliunit: units * 1000 })
  }
  return tab
}

export async function deposit(tabId: number, amount_kurus: number, more: object = {}) {
  const expected_remaining_kurus = (await tabs.get(tabId))!.remaining_kurus
  return payments.addDeposit(tabId, { amount_kurus, payment_type: 'cash', expected_remaining_kurus, ...more })
}

export function payUnits(tabId: number, item_id: number, units: number, options?: object) {
  return payments.payItems(tabId, [{ item_id, quantity_milliunit: units * 1000 }], options)
}
