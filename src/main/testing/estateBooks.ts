import { vi } from 'vitest'
import type { PropertyFields } from '../../shared/api/emlak'
import { page } from '../wholeBooks/page'

/** For the books of `useTravelBooks`, whose day is 7 March 2026. */

export const { properties, rents } = page.emlak

/** Let since December to a tenant without an account; three past months are open. */
export async function letFlat(data: PropertyFields = {}): Promise<number> {
  const lease = { tenant_name: 'Ayşe', rent_amount_kurus: 900, rent_day: 5, lease_start_date: '2025-12-01' }
  return (await properties.create({ title: 'Flat', transaction_status: 'kiralandi', ...lease, ...data })).id
}

export function moveToDay(day: string): void {
  vi.setSystemTime(new Date(`${day}T12:00`))
}

export async function balanceOf(cariId: number): Promise<number> {
  return (await page.cari.list({})).find(account => account.id === cariId)!.balance.netKurus
}
