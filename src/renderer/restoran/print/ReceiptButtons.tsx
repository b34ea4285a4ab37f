import { useId, useState } from 'react'
import { api } from '../../api'
import { useT } from '../../i18n'
import { Dialog } from '../../kit/Dialog'
import { MessageLine } from '../../kit/MessageLine'
import { failureText, useEditor } from '../tab/editor'
import { SlipText } from './SlipText'

/** The bill on paper or on the screen, also of a tab that is closed. */
export function ReceiptButtons() {
  const t = useT()
  const { tab, action } = useEditor()
  const [preview, setPreview] = useState<string>()
  const [isPrinting, setIsPrinting] = useState(false)
  const titleId = useId()

  const print = () =>
    action.run(async () => {
      setIsPrinting(true)
      await api.restoran.printing.printReceipt(tab.id).finally(() => setIsPrinting(false))
      return t('restoran.print_ok')
    }, 'restoran.action_error')

  const showPreview = () => {
    if (action.isBusy) return
    action.clear()
    api.restoran.printing.previewReceipt(tab.id).then(
      ({ text }) => setPreview(text),
      failure => action.setError(failureText(failure)),
    )
  }
  const closePreview = () => setPreview(undefined)

  // Not disabled while busy: the dialog could not give them the focus back.
  const button = { className: 'btn', disabled: tab.items.length === 0, 'aria-disabled': action.isBusy }
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring a legend and a form's layout
    <div role="group" aria-labelledby={titleId}>
      <span className="hint" id={titleId}>
        {t('restoran.side_group_receipt')}
      </span>
      <div className="seg">
        <button type="button" {...button} data-once aria-busy={isPrinting} onClick={print}>
          {t('restoran.print_receipt')}
        </button>
        <button type="button" {...button} onClick={showPreview}>
          {t('restoran.print_preview')}
        </button>
      </div>
      {preview !== undefined && (
        <Dialog title={t('restoran.print_preview')} onClose={closePreview}>
          <SlipText text={preview} label={t('restoran.side_group_receipt')} />
          <MessageLine error={action.error} message={action.message} />
          <div className="foot">
            <button type="button" className="btn" data-autofocus onClick={closePreview}>
              {t('restoran.kitchen_close')}
            </button>
            <button
              type="button"
              className="btn primary"
              data-once
              disabled={action.isBusy}
              aria-busy={action.isBusy}
              onClick={print}
            >
              {t('restoran.print_receipt')}
            </button>
          </div>
        </Dialog>
      )}
    </div>
  )
}
