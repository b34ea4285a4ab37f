import { type ComponentType, lazy, startTransition, useState } from 'react'
import { api } from '../api'
import { type TextKey, useT } from '../i18n'
import { TabBar } from '../kit/TabBar'

interface ReportTab {
  key: string
  label: TextKey
  /** Loads its own data; what it held is dropped when another tab opens. */
  Report: ComponentType
}

const REPORT_TABS: ReportTab[] = [
  {
    key: 'kasa',
    label: 'raporlar.tab_gelir_gider',
    Report: lazy(async () => ({ default: (await import('../kasa/rapor/KasaRaporu')).KasaRaporu })),
  },
  {
    key: 'cari',
    label: 'raporlar.tab_cari',
    Report: lazy(async () => ({ default: (await import('../cari/CariRaporu')).CariRaporu })),
  },
  {
    key: 'vadeTakibi',
    label: 'raporlar.tab_vade',
    Report: lazy(async () => ({ default: (await import('../cari/VadeTakibi')).VadeTakibi })),
  },
  {
    key: 'yilSonu',
    label: 'raporlar.tab_yil_sonu',
    Report: lazy(async () => ({ default: (await import('./YilSonuRaporu')).YilSonuRaporu })),
  },
  {
    key: 'stok',
    label: 'raporlar.tab_stok',
    Report: lazy(async () => ({ default: (await import('../stok/StokRaporu')).StokRaporu })),
  },
  {
    key: 'alis',
    label: 'raporlar.tab_alis',
    Report: lazy(async () => ({ default: (await import('../trade/rapor/AlisRaporu')).AlisRaporu })),
  },
  {
    key: 'satis',
    label: 'raporlar.tab_satis',
    Report: lazy(async () => ({ default: (await import('../trade/rapor/SatisRaporu')).SatisRaporu })),
  },
  {
    key: 'turizm',
    label: 'raporlar.tab_turizm',
    Report: lazy(async () => ({ default: (await import('../turizm/rapor/TurizmRaporu')).TurizmRaporu })),
  },
  {
    key: 'restoran',
    label: 'restoran_rapor.tab',
    Report: lazy(async () => ({ default: (await import('../restoran/rapor/RestoranRaporu')).RestoranRaporu })),
  },
]

export function Raporlar() {
  const t = useT()
  const [activeKey, setActiveKey] = useState(REPORT_TABS[0]!.key)
  const { Report } = REPORT_TABS.find(tab => tab.key === activeKey)!
  return (
    <>
      <div className="bar title">
        <button
          type="button"
          className="btn quiet"
          title={t('raporlar.export_folder_title')}
          onClick={() => api.rapor.openExportFolder().catch(error => console.error('[raporlar]', error))}
        >
          <span className="sign folder" aria-hidden="true">
            📁
          </span>
          {t('raporlar.export_folder_btn')}
        </button>
      </div>
      <TabBar
        tabs={REPORT_TABS.map(({ key, label }) => ({ key, label: t(label) }))}
        activeKey={activeKey}
        onChange={key => startTransition(() => setActiveKey(key))}
        ariaLabel={t('menu.reports')}
      />
      <Report />
    </>
  )
}
