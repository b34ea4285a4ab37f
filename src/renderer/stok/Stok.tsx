import { useState } from 'react'
import { StokDetail } from './StokDetail'
import { StokForm } from './StokForm'
import { StokList } from './StokList'
import './stok.css'

type View = { name: 'list' } | { name: 'form'; productId?: number } | { name: 'detail'; productId: number }

/** The stock page: the products, one product with its movements, or the form. */
export function Stok() {
  const [view, setView] = useState<View>({ name: 'list' })
  const showList = () => setView({ name: 'list' })
  const showDetail = (productId: number) => setView({ name: 'detail', productId })
  const showForm = (productId?: number) => setView({ name: 'form', productId })

  if (view.name === 'detail') return <StokDetail productId={view.productId} onBack={showList} onEdit={showForm} />
  if (view.name === 'form') {
    const onSaved = view.productId === undefined ? showList : showDetail
    return <StokForm productId={view.productId} onSaved={onSaved} onCancel={showList} onGoToDetail={showDetail} />
  }
  return <StokList onAdd={() => showForm()} onSelect={showDetail} onEdit={showForm} />
}
