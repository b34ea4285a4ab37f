import { type FormEvent, useState } from 'react'
import type { MenuCategory } from '../../../shared/api/restoran'
import { MAX_MENU_NAME_LENGTH } from '../../../shared/api/restoran/menu'
import { api } from '../../api'
import { useT } from '../../i18n'
import { useLostFocus } from '../../kit/focus'
import { TextInput } from '../../kit/inputs'
import type { ActionState } from '../../kit/useAction'
import { useConfirm } from '../../kit/useConfirm'
import { useUnsavedChanges } from '../../kit/useUnsavedChanges'
import { CategoryChips } from '../CategoryChips'
import type { CategoryFilter } from '../categories'

interface CategoryBarProps {
  categories: readonly MenuCategory[]
  filter: CategoryFilter
  onFilter: (filter: CategoryFilter) => void
  action: ActionState
}

/** The categories as the list's filter, and their upkeep. */
export function CategoryBar({ categories, filter, onFilter, action }: CategoryBarProps) {
  const t = useT()
  const { confirm, dialog } = useConfirm()
  const [form, setForm] = useState<{ stored?: MenuCategory; name: string }>()
  useUnsavedChanges(form !== undefined && form.name !== (form.stored?.name ?? ''))
  const requests = api.restoran.menu.categories
  const chosen = categories.find(category => String(category.id) === filter)
  // A deleted category takes its own buttons along.
  const addChip = useLostFocus(!chosen)

  const closeForm = () => {
    setForm(undefined)
    addChip.current?.focus()
  }
  const save = async (event: FormEvent) => {
    event.preventDefault()
    const { stored, name } = form!
    const request = () => (stored ? requests.update(stored.id, { name }) : requests.create({ name }))
    if (await action.run(request, 'restoran.action_error')) closeForm()
  }
  const remove = ({ id, name }: MenuCategory) =>
    confirm({
      title: t('restoran.menu_delete_category'),
      message: t('restoran.menu_delete_category_msg', { name }),
      confirmText: t('common.delete'),
      onConfirm: () => {
        onFilter('all')
        void action.run(() => requests.delete(id), 'restoran.action_error')
      },
    })

  return (
    <>
      <CategoryChips categories={categories} offersUncategorized value={filter} onChange={onFilter}>
        <button ref={addChip} type="button" className="chip" onClick={() => setForm({ name: '' })}>
          + {t('restoran.menu_add_category')}
        </button>
        {chosen && !form && (
          <>
            <button
              type="button"
              className="btn small quiet"
              onClick={() => setForm({ stored: chosen, name: chosen.name })}
            >
              {t('restoran.menu_rename_category')}
            </button>
            <button type="button" className="btn small quiet danger" onClick={() => remove(chosen)}>
              {t('restoran.menu_delete_category')}
            </button>
          </>
        )}
      </CategoryChips>
      {form && (
        <form className="bar" onSubmit={save}>
          <TextInput
            autoFocus
            aria-label={t('restoran.menu_category_name')}
            placeholder={t('restoran.menu_category_name')}
            maxLength={MAX_MENU_NAME_LENGTH}
            value={form.name}
            onChange={name => setForm({ ...form, name })}
          />
          <button type="submit" className="btn" disabled={action.isBusy || !form.name.trim()}>
            {t('common.save')}
          </button>
          <button type="button" className="btn quiet" onClick={closeForm}>
            {t('common.cancel')}
          </button>
        </form>
      )}
      {dialog}
    </>
  )
}
