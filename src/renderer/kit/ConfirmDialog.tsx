import { useT } from '../i18n'
import { Dialog } from './Dialog'
import { RemovalWarning, type Removes } from './RemovalWarning'

interface ConfirmDialogProps {
  open: boolean
  title?: string
  message: string
  /** Shown in a box of its own: what can't be undone. */
  warning?: string
  /** The records that go with a yes; the warning then begins with their money. */
  removes?: Removes
  checkboxLabel?: string
  checked?: boolean
  onCheckedChange?: (checked: boolean) => void
  confirmText?: string
  cancelText?: string
  onConfirm: () => void
  onCancel: () => void
}

/** Asks before something happens. Most screens use it through `useConfirm`. */
export function ConfirmDialog(props: ConfirmDialogProps) {
  const t = useT()
  if (!props.open) return null
  const { title, message, warning, checkboxLabel, checked = false, confirmText = t('common.confirm') } = props
  // In a question about cancelling a record, "Cancel" would read like doing it.
  const isAmbiguous = (message + confirmText).includes(t('common.cancel'))
  return (
    <Dialog title={title} label={message} onClose={props.onCancel}>
      <p>{message}</p>
      {props.removes ? (
        <RemovalWarning {...props.removes} note={warning} />
      ) : (
        warning && <p className="msg warning">{warning}</p>
      )}
      {checkboxLabel && (
        <label className="check">
          <input type="checkbox" checked={checked} onChange={event => props.onCheckedChange?.(event.target.checked)} />
          {checkboxLabel}
        </label>
      )}
      <div className="foot">
        <button type="button" className="btn" data-autofocus onClick={props.onCancel}>
          {props.cancelText ?? t(isAmbiguous ? 'common.back' : 'common.cancel')}
        </button>
        <button type="button" className="btn primary" onClick={props.onConfirm}>
          {confirmText}
        </button>
      </div>
    </Dialog>
  )
}
