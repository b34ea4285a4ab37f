import { Fragment, useState } from 'react'
import { type TextKey, useT } from '../i18n'
import { LineIcon } from '../kit/LineIcon'
import { TabBar } from '../kit/TabBar'
import { useConfirm } from '../kit/useConfirm'
import { PropertyDetail } from './detail/PropertyDetail'
import { PropertyForm } from './form/PropertyForm'
import { PropertyList } from './PropertyList'
import { RentTracking } from './rent/RentTracking'
import { RequestList } from './requests/RequestList'
import { linkTo, type RequestLink } from './requests/requestLink'
import './emlak.css'

const TABS = [
  { key: 'portfoy', label: 'emlak.tab_portfoy', icon: 'M3.5 11L12 4l8.5 7M5.5 9.5V20h13V9.5M10 20v-6h4v6' },
  {
    key: 'kira',
    label: 'emlak.tab_kira',
    icon: 'M6 5h12a2 2 0 0 1 2 2v11a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2V7a2 2 0 0 1 2-2zM4 10h16M8.5 3v4M15.5 3v4',
  },
  {
    key: 'talep',
    label: 'emlak.tab_talep',
    icon: 'M8.5 11a3 3 0 1 0 0-6 3 3 0 0 0 0 6zM3 19c0-3 2.4-5 5.5-5s5.5 2 5.5 5M16 7h5M16 11h5M17.5 15H21',
  },
] as const satisfies { key: string; label: TextKey; icon: string }[]

type Tab = (typeof TABS)[number]['key']

/** A tab's own view, or one of the two that the portfolio has besides its list. */
type View =
  | { name: Tab }
  | { name: 'form'; propertyId: number | null; link?: RequestLink }
  | { name: 'detail'; propertyId: number }

/** The estate office's page. Every move draws its view afresh, so that it loads its data again. */
export function Emlak() {
  const t = useT()
  const [{ view, visit }, setShown] = useState<{ view: View; visit: number }>({ view: { name: 'portfoy' }, visit: 0 })
  const { leave, dialog } = useConfirm()
  const goTo = (view: View) => setShown(now => ({ view, visit: now.visit + 1 }))
  /** For the view itself: an answer that arrives after it was left leads nowhere. */
  const show = (view: View) => setShown(now => (now.visit === visit ? { view, visit: visit + 1 } : now))
  const showList = () => show({ name: 'portfoy' })
  const showDetail = (propertyId: number) => show({ name: 'detail', propertyId })
  const showForm = (propertyId: number | null) => show({ name: 'form', propertyId })

  return (
    <>
      <TabBar
        look="title"
        tabs={TABS.map(({ key, label, icon }) => ({ key, label: t(label), icon: <LineIcon path={icon} /> }))}
        activeKey={'propertyId' in view ? 'portfoy' : view.name}
        onChange={name => leave(() => goTo({ name }))}
        ariaLabel={t('emlak.page_title')}
      />
      <Fragment key={visit}>
        {view.name === 'portfoy' && (
          <PropertyList onAdd={() => showForm(null)} onSelect={showDetail} onEdit={showForm} />
        )}
        {view.name === 'form' && (
          <PropertyForm
            propertyId={view.propertyId}
            onSaved={view.propertyId ? showDetail : showList}
            link={view.link}
            onCancel={view.link ? () => show({ name: 'talep' }) : showList}
          />
        )}
        {view.name === 'detail' && (
          <PropertyDetail propertyId={view.propertyId} onBack={showList} onEdit={showForm} onDeleted={showList} />
        )}
        {view.name === 'kira' && <RentTracking onSelectProperty={showDetail} />}
        {view.name === 'talep' && (
          <RequestList
            onLinkProperty={(request, propertyId) => show({ name: 'form', propertyId, link: linkTo(request) })}
            onOpenProperty={showDetail}
          />
        )}
      </Fragment>
      {dialog}
    </>
  )
}
