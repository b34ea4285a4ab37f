import { Dialog } from './Dialog'
import { Form, type FormProps } from './Form'
import { useConfirm } from './useConfirm'

interface FormDialogProps extends FormProps {
  title: string
  onCancel: () => void
  size?: 'large'
}

/** A form in a modal window. It stays while it saves, and Escape asks about unsaved input as Cancel does. */
export function FormDialog({ title, size, ...props }: FormDialogProps) {
  const { form, onCancel } = props
  const { leave, dialog } = useConfirm()
  return (
    <Dialog title={title} size={size} isBusy={form.isBusy} onClose={() => leave(onCancel, form.isDirty)}>
      <Form {...props} />
      {dialog}
    </Dialog>
  )
}
