import type { OpenTabDetail, TabItem } from '../../../shared/api/restoran'
import { lineHasDiscount } from '../../../shared/tabLineMoney'
import { api } from '../../api'
import { type TextKey, useT } from '../../i18n'
import { CompDialog, DiscountDialog } from '../dialogs/discountDialogs'
import { ItemNoteDialog, ReasonDialog } from '../dialogs/noteDialogs'
import { useEditor } from './editor'

/** The buttons of an unpaid line. */
export function LineActions({ line, quickNotes }: { line: TabItem; quickNotes: readonly string[] }) {
  const t = useT()
  const { action, show, changeOnce, openDialog } = useEditor()
  const { lines, discounts } = api.restoran
  const name = line.product_name

  const button = (label: TextKey, onClick: () => void, look = '', disabled = false) => (
    <button
      type="button"
      className={`btn ${look}`}
      aria-label={`${t(label)} ${name}`}
      disabled={disabled}
      onClick={onClick}
    >
      {t(label)}
    </button>
  )
  const requestButton = (label: TextKey, request: () => Promise<OpenTabDetail>, look?: string) =>
    button(label, () => changeOnce(request), look, action.isBusy)

  const discount = () =>
    openDialog(
      <DiscountDialog
        title={t('restoran.discount_title', { name })}
        maxKurus={line.gross_kurus}
        onConfirm={input => discounts.setOnLine(line.id, input).then(show)}
      />,
    )
  const remove = () =>
    openDialog(
      <ReasonDialog
        title={t('restoran.void_item_title')}
        message={t('restoran.void_item_confirm', { name })}
        confirmText={t('restoran.void_confirm')}
        onConfirm={reason => lines.remove(line.id, reason).then(show)}
      />,
    )

  return (
    <>
      {line.cancel_request_status === 'pending' && (
        <>
          {requestButton(
            'restoran.cancel_request_approve',
            () => lines.resolveCancelRequest(line.id, true),
            'answer danger',
          )}
          {requestButton('restoran.cancel_request_reject', () => lines.resolveCancelRequest(line.id, false), 'answer')}
        </>
      )}
      {!line.is_comp && button('restoran.comp_action', () => openDialog(<CompDialog line={line} />))}
      {lineHasDiscount(line) && requestButton('restoran.discount_remove', () => discounts.clearLine(line.id))}
      {!lineHasDiscount(line) && button('restoran.discount_action', discount)}
      {button('restoran.note_action', () => openDialog(<ItemNoteDialog line={line} quickNotes={quickNotes} />))}
      {button('restoran.remove_item', remove, 'danger')}
    </>
  )
}
