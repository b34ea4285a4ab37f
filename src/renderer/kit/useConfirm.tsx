import { type ReactNode, useCallback, useState } from 'react'
import { ConfirmDialog } from './ConfirmDialog'

export interface ConfirmRequest {
  title?: string
  message: string
  confirmText?: string
  warning?: string
  checkboxLabel?: string
  /** Gets the check box's state when the request has one. */
  onConfirm: (checked?: boolean) => void
}

export interface Confirm {
  confirm: (request: ConfirmRequest) => void
  /** Takes an open question back, as if the user had cancelled it. */
  close: () => void
  /** Must stand somewhere in what the screen draws. */
  dialog: ReactNode
}

/** Asks before an action: `confirm({ title, message, confirmText, onConfirm })`. */
export function useConfirm(): Confirm {
  const [request, setRequest] = useState<ConfirmRequest | null>(null)
  const [checked, setChecked] = useState(false)

  const confirm = useCallback((next: ConfirmRequest) => {
    setChecked(false)
    setRequest(next)
  }, [])
  const close = () => setRequest(null)

  const dialog = request && (
    <ConfirmDialog
      {...request}
      open
      checked={checked}
      onCheckedChange={setChecked}
      onCancel={close}
      onConfirm={() => {
        // Closed first, so that the action may ask a further question.
        close()
        if (request.checkboxLabel) request.onConfirm(checked)
        else request.onConfirm()
      }}
    />
  )
  return { confirm, close, dialog }
}
