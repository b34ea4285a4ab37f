import { useRecordViews } from '../kit/useRecordViews'
import { StokDetail } from './StokDetail'
import { StokForm } from './StokForm'
import { StokList } from './StokList'
import './stok.css'

/** The stock page: the products, one product with its movements, or the form. */
export function Stok() {
  const [view, { showList, showForm, showDetail }] = useRecordViews()

  if (view.name === 'detail') return <StokDetail productId={view.id} onBack={showList} onEdit={showForm} />
  if (view.name === 'form') {
    const onSaved = view.id === undefined ? showList : showDetail
    return <StokForm productId={view.id} onSaved={onSaved} onCancel={showList} onGoToDetail={showDetail} />
  }
  return <StokList onAdd={() => showForm()} onSelect={showDetail} onEdit={showForm} />
}
