import type { RecurringTemplate } from '../../../shared/api/kasa'
import { api } from '../../api'
import { useT } from '../../i18n'
import { AddButton } from '../../kit/AddButton'
import { DataTable } from '../../kit/DataTable'
import { MessageLine } from '../../kit/MessageLine'
import { useAction } from '../../kit/useAction'
import { useConfirm } from '../../kit/useConfirm'
import { useRequest } from '../../kit/useRequest'
import { TEMPLATE_COLUMNS } from './templateColumns'

interface RecurringTemplateListProps {
  onAdd: () => void
  onEdit: (template: RecurringTemplate) => void
  /** To the cash list. */
  onBack: () => void
}

export function RecurringTemplateList({ onAdd, onEdit, onBack }: RecurringTemplateListProps) {
  const t = useT()
  const templates = useRequest(api.kasa.recurring.list, [{}], 'recurring.load_error')
  const action = useAction(templates.reload)
  const { confirm, dialog } = useConfirm()

  const setActive = (template: RecurringTemplate, isActive: boolean) =>
    action.run(() => api.kasa.recurring.setActive(template.id, isActive), 'recurring.action_error')

  const remove = (template: RecurringTemplate) =>
    confirm({
      title: t('recurring.delete_title'),
      message: t('recurring.delete_message', { name: template.name }),
      confirmText: t('common.delete'),
      onConfirm: () => action.run(() => api.kasa.recurring.delete(template.id), 'recurring.action_error'),
    })

  return (
    <>
      <h2>{t('recurring.section_title')}</h2>
      <p className="hint">{t('recurring.section_hint')}</p>
      <div className="bar">
        <button type="button" className="btn" onClick={onBack}>
          {t('recurring.back_to_kasa')}
        </button>
        <div className="push">
          <AddButton label={t('recurring.add_button')} onClick={onAdd} />
        </div>
      </div>
      <MessageLine error={action.error || templates.error} />
      <DataTable
        height="fill"
        columns={TEMPLATE_COLUMNS}
        rows={templates.data}
        isLoading={templates.isLoading}
        rowState={template => !isActive(template) && 'cancelled'}
        emptyText={t('recurring.empty')}
        actions={[
          { label: 'common.edit', onClick: onEdit },
          {
            label: 'recurring.deactivate',
            onClick: template => setActive(template, false),
            isHidden: template => !isActive(template),
          },
          { label: 'recurring.activate', onClick: template => setActive(template, true), isHidden: isActive },
          { label: 'common.delete', onClick: remove, isDanger: true },
        ]}
      />
      {dialog}
    </>
  )
}

const isActive = (template: RecurringTemplate) => template.is_active === 1
