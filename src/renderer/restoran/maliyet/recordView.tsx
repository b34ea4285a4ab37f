import { type ReactNode, useState } from 'react'
import { useT } from '../../i18n'
import { useOpener } from '../../kit/focus'
import { useAction } from '../../kit/useAction'
import { useConfirm } from '../../kit/useConfirm'
import { useLatest } from '../../kit/useLatest'

/** What the views of the costing tab share: a head, and a list with a form above it. */

interface ViewHeadProps {
  view: 'products' | 'recipes' | 'ingredients' | 'expenses'
  /** A second hint. */
  note?: string
  children: ReactNode
}

export function ViewHead({ view, note, children }: ViewHeadProps) {
  const t = useT()
  return (
    <div className="bar cost-head">
      <div>
        <h2>{t(`restoran.maliyet_${view}_title`)}</h2>
        <p className="hint">{t(`restoran.maliyet_${view}_hint`)}</p>
        {note && <p className="hint">{note}</p>}
      </div>
      <div className="push">{children}</div>
    </div>
  )
}

interface RecordViewOptions {
  kind: 'recipe' | 'ingredient' | 'expense'
  reload: () => void
  remove: (id: number) => Promise<unknown>
}

/** `Start` is what a form is opened with; its `id` says which record the form shows. */
export function useRecordView<Start extends { id?: number }>({ kind, reload, remove }: RecordViewOptions) {
  const t = useT()
  const action = useAction(reload)
  const { confirm, leave, dialog } = useConfirm()
  /** Each opening has a key of its own, so that the form starts afresh. */
  const [form, setForm] = useState<{ start: Start; key: number }>()
  const latest = useLatest(form)
  /** An answer that arrives after its form was left must not touch the one that has taken its place. */
  const isShown = () => latest.current?.key === form?.key
  const opener = useOpener()

  const show = (start: Start) => setForm(before => ({ start, key: (before?.key ?? 0) + 1 }))
  /** Before another record takes the form's place. */
  const leaveForm = (go: () => void) => {
    opener.remember()
    leave(go)
  }
  const close = () => {
    if (!isShown()) return
    opener.giveFocusBack()
    setForm(undefined)
  }

  return {
    action,
    dialog,
    form,
    show,
    leaveForm,
    close,
    open: (start: Start) =>
      leaveForm(() => {
        action.clear()
        show(start)
      }),
    /** The form stays open on the record that it has just saved. */
    keep: (start: Start) => isShown() && setForm(before => before && { ...before, start }),
    closeAndReload: () => {
      action.clear()
      close()
      reload()
    },
    askToDelete: ({ id, name }: { id: number; name: string }) =>
      confirm({
        title: t('common.delete'),
        message: t(`restoran.maliyet_delete_${kind}_msg`, { name }),
        confirmText: t('common.delete'),
        onConfirm: () =>
          action.run(async () => {
            await remove(id)
            setForm(before => (before?.start.id === id ? undefined : before))
          }, 'restoran.action_error'),
      }),
  }
}
