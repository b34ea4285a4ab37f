import { useState } from 'react'
import type { RecurringTemplate } from '../../../shared/api/kasa'
import { RecurringTemplateForm } from './RecurringTemplateForm'
import { RecurringTemplateList } from './RecurringTemplateList'

type View = { name: 'list' } | { name: 'form'; template: RecurringTemplate | null }

/** What repeats every month, as a part of the cash book page: the templates and their form. */
export function RecurringTemplates({ onBack }: { onBack: () => void }) {
  const [view, setView] = useState<View>({ name: 'list' })
  const showList = () => setView({ name: 'list' })
  const showForm = (template: RecurringTemplate | null) => setView({ name: 'form', template })

  if (view.name === 'form') {
    return <RecurringTemplateForm template={view.template} onSaved={showList} onCancel={showList} />
  }
  return <RecurringTemplateList onAdd={() => showForm(null)} onEdit={showForm} onBack={onBack} />
}
