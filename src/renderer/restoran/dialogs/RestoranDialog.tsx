import type { ReactNode } from 'react'
import { useT } from '../../i18n'
import { Dialog } from '../../kit/Dialog'
import { MessageLine } from '../../kit/MessageLine'
import type { FormState } from '../../kit/useForm'
import { useEditor } from '../tab/editor'

interface DialogFootProps {
  form: Pick<FormState<unknown>, 'submit' | 'isBusy' | 'error'>
  confirmText: string
  /** What is typed can't be confirmed as it is. */
  isBlocked?: boolean
}

/** The frame of the editor's small forms. */
export function RestoranDialog({ title, children, ...foot }: DialogFootProps & { title: string; children: ReactNode }) {
  const { closeDialog } = useEditor()
  return (
    <Dialog title={title} onClose={closeDialog}>
      <form className="form" noValidate onSubmit={foot.form.submit}>
        {children}
        <DialogFoot {...foot} />
      </form>
    </Dialog>
  )
}

export function DialogFoot({ form, confirmText, isBlocked = false }: DialogFootProps) {
  const t = useT()
  const { closeDialog } = useEditor()
  return (
    <div className="foot">
      <MessageLine error={form.error} />
      <button type="button" className="btn" disabled={form.isBusy} onClick={closeDialog}>
        {t('restoran.dialog_cancel')}
      </button>
      <button type="submit" className="btn primary" disabled={form.isBusy || isBlocked} aria-busy={form.isBusy}>
        {confirmText}
      </button>
    </div>
  )
}
