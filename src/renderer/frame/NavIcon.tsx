import { LineIcon } from '../kit/LineIcon'
import type { PageKey } from './pages'

/** Strokes on a 24-unit grid. */
const NAV_ICONS = {
  dashboard: 'M4 4h6.5v6.5H4zM13.5 4H20v6.5h-6.5zM4 13.5h6.5V20H4zM13.5 13.5H20V20h-6.5z',
  kasa: 'M5 5.5h14a2 2 0 0 1 2 2v9a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2v-9a2 2 0 0 1 2-2zM3 10h18M6.5 14.5h4',
  cari: 'M9 11.5a3.5 3.5 0 1 0 0-7 3.5 3.5 0 0 0 0 7zM2.5 19.5c0-3 2.9-5 6.5-5s6.5 2 6.5 5M15.5 4.8a3.5 3.5 0 0 1 0 6.4M18 14.9c2.1.7 3.5 2.3 3.5 4.6',
  cek: 'M14 3H7a2 2 0 0 0-2 2v14a2 2 0 0 0 2 2h10a2 2 0 0 0 2-2V8zM14 3v5h5M8.5 13h7M8.5 16.5h4.5',
  stok: 'M12 3l8 4.5v9L12 21l-8-4.5v-9zM4 7.5l8 4.5 8-4.5M12 12v9',
  satis: 'M3 17l6-6 4 4 8-8M15.5 7H21v5.5',
  alis: 'M21 7l-6 6-4-4-8 8M8.5 17H3v-5.5',
  turizm: 'M21 3L10.5 13.5M21 3l-6.5 18-4-7.5L3 9.5z',
  emlak: 'M3.5 11L12 4l8.5 7M5.5 9.5V20h13V9.5M10 20v-6h4v6',
  restoran: 'M7 3v18M4 3v5a3 3 0 0 0 6 0V3M17 21v-7M17 14h-2.5V8c0-2.8 1-4.5 2.5-5z',
  raporlar: 'M4 4v16h16M9 16v-5M14.5 16V7',
  ayarlar:
    'M12 15a3 3 0 1 0 0-6 3 3 0 0 0 0 6zM12 3v2.5M12 18.5V21M3 12h2.5M18.5 12H21M5.64 5.64l1.76 1.76M16.6 16.6l1.76 1.76M5.64 18.36l1.76-1.76M16.6 7.4l1.76-1.76',
  yardim: 'M12 21a9 9 0 1 0 0-18 9 9 0 0 0 0 18zM9.5 9.5a2.5 2.5 0 1 1 3.7 2.2c-.8.45-1.2 1-1.2 1.8M12 16.5v.1',
  lock: 'M6.5 11h11a1.5 1.5 0 0 1 1.5 1.5v7a1.5 1.5 0 0 1-1.5 1.5h-11A1.5 1.5 0 0 1 5 19.5v-7A1.5 1.5 0 0 1 6.5 11zM8 11V7.5a4 4 0 0 1 8 0V11',
}

export function NavIcon({ name }: { name: PageKey | 'lock' }) {
  return <LineIcon path={NAV_ICONS[name]} />
}
