import { useState } from 'react'
import { CariDetail } from './CariDetail'
import { CariForm } from './CariForm'
import { CariList } from './CariList'
import { useCariFilters } from './useCariFilters'

type View = { name: 'list' } | { name: 'form'; accountId?: number } | { name: 'detail'; accountId: number }

/** The accounts page: the list, one account with its movements, or the form. */
export function Cari() {
  const [view, setView] = useState<View>({ name: 'list' })
  // Whoever comes back from an account finds the list as it was.
  const filterState = useCariFilters()
  const showList = () => setView({ name: 'list' })
  const showDetail = (accountId: number) => setView({ name: 'detail', accountId })
  const showForm = (accountId?: number) => setView({ name: 'form', accountId })

  if (view.name === 'detail') {
    return <CariDetail accountId={view.accountId} onBack={showList} onEdit={showForm} />
  }
  if (view.name === 'form') {
    const onSaved = (savedId: number) => {
      if (view.accountId !== undefined) return showDetail(savedId)
      // The new account must not be hidden by an earlier search.
      filterState.reset()
      showList()
    }
    return <CariForm accountId={view.accountId} onSaved={onSaved} onCancel={showList} />
  }
  return <CariList filterState={filterState} onAdd={() => showForm()} onSelect={showDetail} onEdit={showForm} />
}
