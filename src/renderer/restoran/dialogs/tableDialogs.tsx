import type { OpenTabSummary } from '../../../shared/api/restoran'
import { api } from '../../api'
import { useT } from '../../i18n'
import { SelectField, TextField } from '../../kit/fields'
import { useEditor } from '../tab/editor'
import { RestoranDialog } from './RestoranDialog'
import { useDialogForm } from './useDialogForm'

/** The name need not be a table's: a takeaway order goes by its customer. */
export function MoveDialog() {
  const t = useT()
  const { tab, show } = useEditor()
  const form = useDialogForm({
    initial: { table: '' },
    save: ({ table }) => api.restoran.tabs.move(tab.id, table.trim()).then(show),
  })
  return (
    <RestoranDialog
      title={t('restoran.move_table')}
      form={form}
      confirmText={t('restoran.move_confirm')}
      isBlocked={!form.values.table.trim()}
    >
      <TextField {...form.field('table')} label={t('restoran.move_prompt')} isWide />
    </RestoranDialog>
  )
}

export function MergeDialog({ targets }: { targets: readonly OpenTabSummary[] }) {
  const t = useT()
  const { tab, leave } = useEditor()
  const options = targets.map(target => ({ value: String(target.id), label: target.table_no }))
  const form = useDialogForm({
    initial: { target: options[0]?.value ?? '' },
    save: ({ target }) => api.restoran.tabs.merge(tab.id, Number(target)).then(leave),
  })
  return (
    <RestoranDialog
      title={t('restoran.merge_tabs')}
      form={form}
      confirmText={t('restoran.merge_confirm')}
      isBlocked={options.length === 0}
    >
      {options.length === 0 ? (
        <p className="wide">{t('restoran.merge_no_targets')}</p>
      ) : (
        <SelectField {...form.field('target')} label={t('restoran.merge_prompt')} options={options} isWide />
      )}
    </RestoranDialog>
  )
}
