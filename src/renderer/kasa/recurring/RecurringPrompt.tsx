import { useState } from 'react'
import { MAX_CATCHUP_MONTHS, type PendingTemplate, type RecurringGenerateResult } from '../../../shared/api/kasa'
import { api } from '../../api'
import { useT } from '../../i18n'
import { Dialog } from '../../kit/Dialog'
import { MessageLine } from '../../kit/MessageLine'
import { useAction } from '../../kit/useAction'
import { useSelection } from '../../kit/useSelection'
import { formatDate } from '../../utils/dates'
import { formatCurrency } from '../../utils/money'
import { type Due, loadDue, NOTHING_DUE, useNewlyDue } from './useNewlyDue'

interface RecurringPromptProps {
  /** Some entries were written. */
  onGenerated: (result: RecurringGenerateResult) => void
}

/** Asks which of the due templates to post; nothing is posted without it. Silent when none is due. */
export function RecurringPrompt({ onGenerated }: RecurringPromptProps) {
  const t = useT()
  const [isOpen, setIsOpen] = useState(false)
  const [{ today, templates }, setDue] = useState(NOTHING_DUE)
  const [failures, setFailures] = useState<readonly string[]>([])
  const { isBusy, run, error, clear } = useAction()
  const selection = useSelection()

  const show = (due: Due, selectedIds: readonly number[]) => {
    setDue(due)
    selection.clear()
    selection.toggleAll(selectedIds)
  }
  useNewlyDue(due => {
    clear()
    setFailures([])
    show(due, due.templates.map(idOf))
    setIsOpen(true)
  })

  const generate = () =>
    run(async () => {
      setFailures([])
      const result = await api.kasa.recurring.generate([...selection.selected], today)
      if (result.created > 0) onGenerated(result)
      if (result.errors.length === 0) return setIsOpen(false)
      // What failed stays ticked for another try; what was posted has left the list.
      const failedIds = new Set(result.errors.map(failure => failure.template_id))
      const due = await loadDue()
      show(
        due,
        due.templates.map(idOf).filter(id => failedIds.has(id)),
      )
      setFailures(result.errors.map(failure => failure.message))
    }, 'recurring.action_error')

  if (!isOpen || templates.length === 0) return null
  const messages = error ? [error] : failures
  return (
    <Dialog title={t('recurring.prompt_title')} onClose={() => setIsOpen(false)} isBusy={isBusy} staysOnOutsideClick>
      <p>{t('recurring.prompt_intro')}</p>
      <label className="check">
        <input
          type="checkbox"
          checked={selection.isAllSelected(templates.map(idOf))}
          disabled={isBusy}
          onChange={() => selection.toggleAll(templates.map(idOf))}
        />
        {t('recurring.prompt_select_all')}
      </label>
      <div className="table low">
        <table aria-label={t('recurring.prompt_title')}>
          <tbody>
            {templates.map(template => (
              <PendingRow
                key={template.id}
                template={template}
                isSelected={selection.isSelected(template.id)}
                isDisabled={isBusy}
                onToggle={() => selection.toggle(template.id)}
              />
            ))}
          </tbody>
        </table>
      </div>
      <MessageLine
        warning={
          templates.some(template => template.truncated)
            ? t('recurring.prompt_truncated', { max: MAX_CATCHUP_MONTHS })
            : ''
        }
      />
      {messages.length > 0 && (
        <div className="msg error" role="alert">
          <h3>{t('recurring.prompt_errors_title')}</h3>
          {messages.map(message => (
            <p key={message}>{message}</p>
          ))}
        </div>
      )}
      <div className="foot">
        <button type="button" className="btn" data-autofocus disabled={isBusy} onClick={() => setIsOpen(false)}>
          {t('recurring.prompt_later')}
        </button>
        <button
          type="button"
          className="btn primary"
          disabled={isBusy || selection.count === 0}
          aria-busy={isBusy}
          onClick={generate}
        >
          {t('recurring.prompt_generate', { count: selection.count })}
        </button>
      </div>
    </Dialog>
  )
}

interface PendingRowProps {
  template: PendingTemplate
  isSelected: boolean
  isDisabled: boolean
  onToggle: () => void
}

function PendingRow({ template, isSelected, isDisabled, onToggle }: PendingRowProps) {
  const t = useT()
  const { id, name, due_months, cari_account_name, transaction_type, amount_kurus } = template
  const dates = due_months.map(({ date }) => formatDate(date)).join(', ')
  const count = due_months.length > 1 ? ` (${t('recurring.prompt_months', { count: due_months.length })})` : ''
  const account = cari_account_name ? ` · ${cari_account_name}` : ''
  const isIncome = transaction_type === 'income'
  const inputId = `due-template-${id}`
  return (
    <tr>
      <td>
        <input id={inputId} type="checkbox" checked={isSelected} disabled={isDisabled} onChange={onToggle} />
      </td>
      <td className="wrap">
        <label htmlFor={inputId}>{name}</label>
        <p className="hint">{dates + count + account}</p>
      </td>
      <td className={isIncome ? 'sum in' : 'sum out'}>{(isIncome ? '+' : '-') + formatCurrency(amount_kurus)}</td>
    </tr>
  )
}

function idOf({ id }: PendingTemplate): number {
  return id
}
