import type { TourFilters, TourListRow, TourType } from '../../../shared/api/turizm'
import { api } from '../../api'
import type { TextKey } from '../../i18n'
import { useRecordViews } from '../../kit/useRecordViews'
import { RecordList } from '../records/RecordList'
import { TourDetail } from './TourDetail'
import { TourForm } from './TourForm'
import { TOUR_COLUMNS } from './tourColumns'

interface TourTabProps {
  /** A new tour starts as the first. */
  types: readonly [TourType, ...TourType[]]
  addLabel: TextKey
}

export function TourTab({ types, addLabel }: TourTabProps) {
  const [view, views] = useRecordViews()
  if (view.name === 'detail') return <TourDetail tourId={view.id} views={views} />
  if (view.name === 'form') {
    const onSaved = view.id ? views.showDetail : views.showList
    return <TourForm tourId={view.id} defaultType={types[0]} onSaved={onSaved} onCancel={views.showList} />
  }
  return (
    <RecordList<TourListRow, TourFilters>
      prefix="tur"
      addLabel={addLabel}
      loadError="turizm.tur_list_load_error"
      requests={api.turizm.tours}
      filters={{ types }}
      columns={TOUR_COLUMNS}
      nameOf={tour => tour.name}
      views={views}
    />
  )
}
