/*
 * Leads the user through a warning and a confirmation before all data is deleted. The parent owns
 * the step and the action; this panel only asks for another step, for closing, or reports that the
 * reset is done. The deletion starts from the second step alone, and its outcome shows in a
 * message line outside both steps, so it can still be read after they close.
 */
import { type ReactNode, useEffect, useRef } from 'react'
import { api } from '../api'
import { useT } from '../i18n'
import { MessageLine } from '../kit/MessageLine'
import type { ActionState } from '../kit/useAction'
import { unlessDeclined } from './unlessDeclined'

export type ResetStep = 'warn' | 'confirm'

interface ResetDataPanelProps {
  /**
   * Null shows neither step, but the message line stays.
   */
  step: ResetStep | null
  onStep: (step: ResetStep) => void
  onClose: () => void
  onDone: () => void
  action: ActionState
  isDisabled: boolean
}

/** Two steps between the button and the loss of all records. */
export function ResetDataPanel({ step, onStep, onClose, onDone, action, isDisabled }: ResetDataPanelProps) {
  const t = useT()

  const resetAllData = () =>
    action.run(async () => {
      const answer = await unlessDeclined(api.backup.resetAllData(), 'errSystem.backup_reset_cancelled')
      // Without an answer the reset was declined: the confirmation stays open and no message
      // appears.
      if (!answer) return
      // Closes for success and failure alike, since either way the question has been answered. A
      // rejected call never gets here, so the step then stays open beside the error.
      onClose()
      // Returns before `onDone`, so the parent doesn't take a failed reset for a finished one.
      if (!answer.success) return action.setError(answer.message || t('ayarlar.reset_error'))
      onDone()
      return t('ayarlar.reset_success')
    }, 'ayarlar.reset_error')

  return (
    <>
      {step === 'warn' && (
        <Step key="warn" sign="warn" character="⚠" title={t('ayarlar.reset_warn_title')}>
          <p>{withBold(t('ayarlar.reset_warn_text'))}</p>
          <p>{withBold(t('ayarlar.reset_warn_backup'))}</p>
          <p>{t('ayarlar.reset_warn_continue')}</p>
          <div className="bar">
            <button type="button" className="btn" disabled={isDisabled} onClick={onClose}>
              {t('ayarlar.btn_go_back')}
            </button>
            <button type="button" className="btn danger" disabled={isDisabled} onClick={() => onStep('confirm')}>
              {t('ayarlar.btn_continue')}
            </button>
          </div>
        </Step>
      )}
      {step === 'confirm' && (
        <Step key="confirm" sign="trash" character="🗑" title={t('ayarlar.reset_confirm_title')}>
          <p>{withBold(t('ayarlar.reset_confirm_text'))}</p>
          <p>{t('ayarlar.reset_confirm_backup')}</p>
          <div className="bar">
            <button type="button" className="btn" disabled={isDisabled} onClick={() => onStep('warn')}>
              {t('ayarlar.btn_go_back')}
            </button>
            <button
              type="button"
              className="btn danger primary"
              disabled={isDisabled}
              aria-busy={action.isBusy}
              onClick={resetAllData}
            >
              {t(action.isBusy ? 'ayarlar.deleting' : 'ayarlar.btn_delete_all')}
            </button>
          </div>
        </Step>
      )}
      <MessageLine error={action.error} message={action.message} />
    </>
  )
}

interface StepProps {
  /**
   * Becomes a class name next to "sign", so a new value needs a style of its own.
   */
  sign: 'warn' | 'trash'
  character: string
  title: string
  children: ReactNode
}

/** Takes the focus when it appears, so that the keyboard is never left on a button that is gone. */
function Step({ sign, character, title, children }: StepProps) {
  // A heading can't normally be focused; its `tabIndex` of -1 allows it from code without adding a
  // stop for the Tab key.
  const heading = useRef<HTMLHeadingElement>(null)
  // Runs on mounting only. That is enough because the two steps are separate elements with their
  // own keys, so going from one to the other mounts a new heading.
  useEffect(() => heading.current?.focus(), [])
  return (
    <div className="box danger">
      <h3 ref={heading} tabIndex={-1}>
        <span className={`sign ${sign}`} aria-hidden="true">
          {character}
        </span>{' '}
        {title}
      </h3>
      {children}
    </div>
  )
}

/** The catalog marks what matters most in these texts; the marks become bold type, never markup. */
function withBold(text: string): ReactNode[] {
  // The parts between the marks are the odd ones.
  return text.split(/<\/?strong>/).map((part, index) => (index % 2 === 1 ? <strong key={part}>{part}</strong> : part))
}
