import { useState } from 'react'
import { CekForm } from './CekForm'
import { CekList } from './CekList'

type View = { name: 'list' } | { name: 'form'; checkId?: number }

/** The cheques page: the list, or the form for one cheque. */
export function Cek() {
  const [view, setView] = useState<View>({ name: 'list' })
  const showList = () => setView({ name: 'list' })

  if (view.name === 'form') return <CekForm checkId={view.checkId} onSaved={showList} onCancel={showList} />
  return <CekList onAdd={() => setView({ name: 'form' })} onEdit={checkId => setView({ name: 'form', checkId })} />
}
