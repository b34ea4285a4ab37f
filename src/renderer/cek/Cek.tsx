import { useRecordViews } from '../kit/useRecordViews'
import { CekForm } from './CekForm'
import { CekList } from './CekList'

/** The cheques page: the list, or the form for one cheque. */
export function Cek() {
  const [view, { showList, showForm }] = useRecordViews()

  if (view.name === 'form') return <CekForm checkId={view.id} onSaved={showList} onCancel={showList} />
  return <CekList onAdd={() => showForm()} onEdit={showForm} />
}
