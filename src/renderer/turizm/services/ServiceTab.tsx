import { useState } from 'react'
import type { ServiceFilters, ServiceKind, ServiceRecordView, VisaStatus } from '../../../shared/api/turizm'
import { useT } from '../../i18n'
import { Select } from '../../kit/inputs'
import { type RecordViews, useRecordViews } from '../../kit/useRecordViews'
import { RecordList } from '../records/RecordList'
import type { ServiceProps } from './description'
import { ServiceDetail } from './ServiceDetail'
import { ServiceForm } from './ServiceForm'

export function ServiceTab<Kind extends ServiceKind, Values>({ service }: ServiceProps<Kind, Values>) {
  const [view, views] = useRecordViews()
  if (view.name === 'detail') return <ServiceDetail service={service} id={view.id} views={views} />
  if (view.name === 'form') return <ServiceForm service={service} id={view.id} onClose={views.showList} />
  return <ServiceList service={service} views={views} />
}

function ServiceList<Kind extends ServiceKind, Values>(props: ServiceProps<Kind, Values> & { views: RecordViews }) {
  const { prefix, requests, columns, nameOf, statusFilter } = props.service
  const t = useT()
  const [status, setStatus] = useState<VisaStatus | ''>('')
  return (
    <RecordList<ServiceRecordView<Kind>, ServiceFilters>
      isWhole
      prefix={prefix}
      addLabel={`turizm.${prefix}_add_btn`}
      loadError={`turizm.${prefix}_load_error`}
      requests={requests}
      filters={{ status: status || undefined }}
      columns={columns}
      nameOf={nameOf}
      views={props.views}
    >
      {statusFilter && (
        <Select
          aria-label={t('common.status')}
          options={statusFilter.options}
          emptyLabel={t(statusFilter.all)}
          value={status}
          onChange={(status: VisaStatus | '') => setStatus(status)}
        />
      )}
    </RecordList>
  )
}
