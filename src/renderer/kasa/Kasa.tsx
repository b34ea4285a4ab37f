import { useState } from 'react'
import type { CashListRow } from '../../shared/api/kasa'
import { KasaAddForm } from './KasaAddForm'
import { KasaEditForm } from './KasaEditForm'
import { KasaList } from './KasaList'
import { RecurringTemplates } from './recurring/RecurringTemplates'

type View = { name: 'list' | 'form' | 'templates' } | { name: 'edit'; transaction: CashListRow }

/** The cash book page: the list, an entry form, or the recurring templates. */
export function Kasa() {
  const [view, setView] = useState<View>({ name: 'list' })
  const showList = () => setView({ name: 'list' })

  if (view.name === 'templates') return <RecurringTemplates onBack={showList} />
  if (view.name === 'form') return <KasaAddForm onSaved={showList} onCancel={showList} />
  if (view.name === 'edit') {
    return <KasaEditForm transaction={view.transaction} onSaved={showList} onCancel={showList} />
  }
  return (
    <KasaList
      onAdd={() => setView({ name: 'form' })}
      onEdit={transaction => setView({ name: 'edit', transaction })}
      onTemplates={() => setView({ name: 'templates' })}
    />
  )
}
