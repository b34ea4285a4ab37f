import { act, cleanup, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, vi } from 'vitest'
import type { MenuItemRow, OpenTabDetail, TabItem } from '../../shared/api/restoran'
import { grossKurus, lineKurus } from '../../shared/tabLineMoney'
import { api } from '../api'
import { setLanguage } from '../i18n'
import { TabEditor } from './tab/TabEditor'

/** For the tests of the restaurant's screens, which have put the fake core in the place of `api`. */

export const core = vi.mocked(api.restoran, { deep: true })

export function useFakeRestaurant(): void {
  beforeEach(() => {
    setLanguage('en')
    vi.resetAllMocks()
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
    core.menu.categories.list.mockResolvedValue([{ id: 1, name: 'Mains' }] as never)
    core.menu.items.list.mockResolvedValue([dish(1, 'Kebab', { category_id: 1 }), dish(2, 'Çay')])
    core.quickNotes.get.mockResolvedValue(['no onion'])
    core.tabs.discardEmpty.mockResolvedValue({ success: true, discarded: true })
    vi.mocked(api.kasa.accounts.list).mockResolvedValue([{ id: 3, name: 'Till', is_default: 1 }] as never)
  })
  afterEach(() => {
    cleanup()
    vi.useRealTimers()
  })
}

export function dish(id: number, name: string, changes: Partial<MenuItemRow> = {}): MenuItemRow {
  const plain = {
    category_id: null,
    price_kurus: 320_00,
    vat_rate: null,
    product_vat_rate: null,
    is_active: 1,
    stock_linked: false,
  }
  return { id, name, ...plain, ...changes } as MenuItemRow
}

export function line(
  id: number,
  product_name: string,
  unit_price_kurus: number,
  changes: Partial<TabItem> = {},
): TabItem {
  const plain = { quantity_milliunit: 1_000, discount_type: null, discount_value: null, discount_kurus: 0 }
  const priced = { id, product_name, unit_price_kurus, ...plain, ...changes } as TabItem
  return { ...priced, gross_kurus: grossKurus(priced), net_kurus: lineKurus(priced) }
}

export function tabOf(items: TabItem[], changes: Partial<OpenTabDetail> = {}): OpenTabDetail {
  const { deposit_kurus = 0 } = changes
  const unpaidKurus = items.reduce((sum, item) => sum + (item.is_paid ? 0 : item.net_kurus), 0)
  const figures = { deposit_kurus, remaining_kurus: unpaidKurus - deposit_kurus }
  return { id: 7, table_no: '4', status: 'open', items, payments: [], ...figures, ...changes } as OpenTabDetail
}

export async function showEditor(tab: OpenTabDetail): Promise<void> {
  core.tabs.get.mockResolvedValue(tab)
  render(<TabEditor tabId={tab.id} onBack={() => {}} />)
  await screen.findByText('Items on the tab')
}

/** Somebody else has changed the tab, and the next poll finds it. */
export async function pollFinds(tab: OpenTabDetail): Promise<void> {
  core.tabs.get.mockResolvedValue(tab)
  await act(() => vi.advanceTimersByTimeAsync(5_000))
}

/** Lets every answer that is ready reach the screen. */
export function settle(): Promise<void> {
  return act(async () => {})
}
