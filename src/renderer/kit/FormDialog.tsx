import { Dialog } from './Dialog'
import { Form, type FormProps } from './Form'
import { useConfirm } from './useConfirm'

interface FormDialogProps extends FormProps {
  title: string
  onCancel: () => void
  size?: 'large'
  /** For a form that grows while it is filled in. */
  isHigh?: boolean
}

/** A form in a modal window. It stays while it saves, and Escape asks about unsaved input as Cancel does. */
export function FormDialog({ title, size, isHigh, ...props }: FormDialogProps) {
  const { form, onCancel } = props
  const { leave, dialog } = useConfirm()
  return (
    <Dialog
      title={title}
      size={size}
      isHigh={isHigh}
      isBusy={form.isBusy}
      onClose={() => leave(onCancel, form.isDirty)}
    >
      <Form {...props} isInDialog />
      {dialog}
    </Dialog>
  )
}
