import { useRecordViews } from '../kit/useRecordViews'
import { CariDetail } from './CariDetail'
import { CariForm } from './CariForm'
import { CariList } from './CariList'
import { useCariFilters } from './useCariFilters'

/** The accounts page: the list, one account with its movements, or the form. */
export function Cari() {
  const [view, { showList, showForm, showDetail }] = useRecordViews()
  // Whoever comes back from an account finds the list as it was.
  const filterState = useCariFilters()

  if (view.name === 'detail') {
    return <CariDetail accountId={view.id} onBack={showList} onEdit={showForm} />
  }
  if (view.name === 'form') {
    const onSaved = (savedId: number) => {
      if (view.id !== undefined) return showDetail(savedId)
      // The new account must not be hidden by an earlier search.
      filterState.reset()
      showList()
    }
    return <CariForm accountId={view.id} onSaved={onSaved} onCancel={showList} />
  }
  return <CariList filterState={filterState} onAdd={() => showForm()} onSelect={showDetail} onEdit={showForm} />
}
