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
    Report: lazy(async () => ({ default: (await import('../kasa/report/KasaRaporu')).KasaRaporu })),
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
