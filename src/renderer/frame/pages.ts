import { type ComponentType, lazy } from 'react'
import type { TextKey } from '../i18n'
import { Dashboard } from '../rapor/dashboard/Dashboard'

interface Page {
  group: 'home' | 'finance' | 'trade' | 'sector' | 'reports' | 'system'
  label: TextKey
  title: TextKey
  /** Mounted afresh at every navigation; it takes no inputs and loads its own data. */
  screen: ComponentType
}

/** The sidebar's pages in their order. The home page comes with the frame, the others when they are first shown. */
export const PAGES = {
  dashboard: {
    group: 'home',
    label: 'menu.dashboard',
    title: 'components.header_titles.dashboard',
    screen: Dashboard,
  },
  kasa: {
    group: 'finance',
    label: 'menu.income_expense',
    title: 'components.header_titles.kasa',
    screen: lazy(async () => ({ default: (await import('../kasa/Kasa')).Kasa })),
  },
  cari: {
    group: 'finance',
    label: 'menu.accounts',
    title: 'components.header_titles.cari',
    screen: lazy(async () => ({ default: (await import('../cari/Cari')).Cari })),
  },
  cek: {
    group: 'finance',
    label: 'menu.checks',
    title: 'components.header_titles.cek',
    screen: lazy(async () => ({ default: (await import('../cek/Cek')).Cek })),
  },
  stok: {
    group: 'trade',
    label: 'menu.inventory',
    title: 'components.header_titles.stok',
    screen: lazy(async () => ({ default: (await import('../stok/Stok')).Stok })),
  },
  satis: {
    group: 'trade',
    label: 'menu.sales',
    title: 'components.header_titles.satis',
    screen: lazy(async () => ({ default: (await import('../trade/Trade')).Satis })),
  },
  alis: {
    group: 'trade',
    label: 'menu.purchases',
    title: 'components.header_titles.alis',
    screen: lazy(async () => ({ default: (await import('../trade/Trade')).Alis })),
  },
  turizm: {
    group: 'sector',
    label: 'menu.tourism',
    title: 'components.header_titles.turizm',
    screen: lazy(async () => ({ default: (await import('../turizm/Turizm')).Turizm })),
  },
  emlak: {
    group: 'sector',
    label: 'menu.real_estate',
    title: 'components.header_titles.emlak',
    screen: lazy(async () => ({ default: (await import('../emlak/Emlak')).Emlak })),
  },
  restoran: {
    group: 'sector',
    label: 'restoran.menu_title',
    title: 'components.header_titles.restoran',
    screen: lazy(async () => ({ default: (await import('../restoran/Restoran')).Restoran })),
  },
  raporlar: {
    group: 'reports',
    label: 'menu.reports',
    title: 'components.header_titles.raporlar',
    screen: lazy(async () => ({ default: (await import('../rapor/Raporlar')).Raporlar })),
  },
  ayarlar: {
    group: 'system',
    label: 'menu.settings',
    title: 'components.header_titles.ayarlar',
    screen: lazy(async () => ({ default: (await import('../settings/Ayarlar')).Ayarlar })),
  },
  yardim: {
    group: 'system',
    label: 'menu.help',
    title: 'components.header_titles.yardim',
    screen: lazy(async () => ({ default: (await import('../yardim/Yardim')).Yardim })),
  },
} satisfies Record<string, Page>

export type PageKey = keyof typeof PAGES
export const PAGE_KEYS = Object.keys(PAGES) as PageKey[]

/** The pages group by group, in the order in which the groups first come up. */
export function groupNavPages(keys: PageKey[]): PageKey[][] {
  const groups = new Map<string, PageKey[]>()
  for (const key of keys) {
    const { group } = PAGES[key]
    groups.set(group, [...(groups.get(group) ?? []), key])
  }
  return [...groups.values()]
}
