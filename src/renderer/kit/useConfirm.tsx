import { type ReactNode, useCallback, useRef, useState } from 'react'
import { t } from '../i18n'
import { hasUnsavedForms } from '../windowEvents'
import { ConfirmDialog } from './ConfirmDialog'
import type { Removes } from './RemovalWarning'

interface ConfirmRequest {
  title?: string
  message: string
  confirmText?: string
  warning?: string
  /** The records that go with a yes; the warning then begins with their money. */
  removes?: Removes
  checkboxLabel?: string
  /** Gets the check box's state when the request has one. */
  onConfirm: (checked?: boolean) => void
}

export interface Confirm {
  confirm: (request: ConfirmRequest) => void
  /** The same question as a step of something longer: `if (await ask({ message })) …`. */
  ask: (request: Omit<ConfirmRequest, 'onConfirm'>) => Promise<boolean>
  /** Goes on at once, or after a question while typed input would be lost with what is left. */
  leave: (go: () => void, isUnsaved?: boolean) => void
  /** Takes an open question back, as if the user had cancelled it. */
  close: () => void
  /** Must stand somewhere in what the screen draws. */
  dialog: ReactNode
}

/** Asks before an action: `confirm({ title, message, confirmText, onConfirm })`. */
export function useConfirm(): Confirm {
  const [request, setRequest] = useState<ConfirmRequest | null>(null)
  const [checked, setChecked] = useState(false)
  /** Tells whoever waits for the open question that it went without a yes. */
  const decline = useRef<() => void>(null)

  const confirm = useCallback((next: ConfirmRequest) => {
    decline.current?.()
    setChecked(false)
    setRequest(next)
  }, [])
  const ask: Confirm['ask'] = question =>
    new Promise(resolve => {
      confirm({ ...question, onConfirm: () => resolve(true) })
      decline.current = () => resolve(false)
    })
  const close = () => {
    decline.current?.()
    setRequest(null)
  }
  const leave = (go: () => void, isUnsaved = hasUnsavedForms()) => {
    if (!isUnsaved) return go()
    confirm({
      title: t('common.unsaved_title'),
      message: t('common.unsaved_message'),
      confirmText: t('common.unsaved_confirm'),
      onConfirm: go,
    })
  }

  const dialog = request && (
    <ConfirmDialog
      {...request}
      open
      checked={checked}
      onCheckedChange={setChecked}
      onCancel={close}
      onConfirm={() => {
        // Closed first, so that the action may ask a further question.
        setRequest(null)
        decline.current = null
        if (request.checkboxLabel) request.onConfirm(checked)
        else request.onConfirm()
      }}
    />
  )
  return { confirm, ask, leave, close, dialog }
}
