import { Fragment, type ReactNode, useState } from 'react'
import { type TextKey, useT } from '../i18n'
import { LineIcon } from '../kit/LineIcon'
import { TabBar } from '../kit/TabBar'
import { AgencyList } from './agencies/AgencyList'
import { AirlineRevenuePanel } from './airline/AirlineRevenuePanel'
import { HOTEL } from './services/hotel'
import { INSURANCE } from './services/insurance'
import { ServiceTab } from './services/ServiceTab'
import { VEHICLE } from './services/vehicle'
import { VISA } from './services/visa'
import { TURIZM_TAB_ICONS } from './tabIcons'
import { TourTab } from './tours/TourTab'

interface TurizmTab {
  key: keyof typeof TURIZM_TAB_ICONS
  group: 'tur' | 'acenta' | 'hizmet' | 'havayolu'
  label: TextKey
  content: ReactNode
}

const TURIZM_TABS: TurizmTab[] = [
  {
    key: 'turlar',
    group: 'tur',
    label: 'turizm.tab_turlar',
    content: <TourTab types={['tur']} addLabel="turizm.add_tur" />,
  },
  {
    key: 'transferler',
    group: 'tur',
    label: 'turizm.tab_transfer',
    content: <TourTab types={['transfer']} addLabel="turizm.add_transfer" />,
  },
  {
    key: 'diger',
    group: 'tur',
    label: 'turizm.tab_diger',
    content: <TourTab types={['ozel_gezi', 'diger']} addLabel="turizm.add_diger" />,
  },
  { key: 'acentalar', group: 'acenta', label: 'turizm.tab_acentalar', content: <AgencyList /> },
  { key: 'otel', group: 'hizmet', label: 'turizm.tab_otel', content: <ServiceTab service={HOTEL} /> },
  { key: 'arac', group: 'hizmet', label: 'turizm.tab_arac', content: <ServiceTab service={VEHICLE} /> },
  { key: 'vize', group: 'hizmet', label: 'turizm.tab_vize', content: <ServiceTab service={VISA} /> },
  { key: 'sigorta', group: 'hizmet', label: 'turizm.tab_sigorta', content: <ServiceTab service={INSURANCE} /> },
  { key: 'havayolu', group: 'havayolu', label: 'turizm.tab_havayolu', content: <AirlineRevenuePanel /> },
]

/** The travel office's page. Every choice of a tab, the open one too, starts afresh at that tab's list. */
export function Turizm() {
  const t = useT()
  const [{ activeKey, visit }, setChoice] = useState({ activeKey: TURIZM_TABS[0]!.key, visit: 0 })
  return (
    <>
      <TabBar
        look="many"
        tabs={TURIZM_TABS.map(({ key, group, label }) => ({
          key,
          group,
          label: t(label),
          icon: <LineIcon path={TURIZM_TAB_ICONS[key]} />,
        }))}
        activeKey={activeKey}
        onChange={key => setChoice({ activeKey: key, visit: visit + 1 })}
        ariaLabel={t('turizm.page_title')}
      />
      <Fragment key={visit}>{TURIZM_TABS.find(tab => tab.key === activeKey)!.content}</Fragment>
    </>
  )
}
