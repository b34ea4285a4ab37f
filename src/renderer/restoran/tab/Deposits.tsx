import { useLayoutEffect, useRef } from 'react'
import type { TabPayment } from '../../../shared/api/restoran'
import { sumOf } from '../../../shared/arithmetic'
import { api } from '../../api'
import { useT } from '../../i18n'
import { Dialog } from '../../kit/Dialog'
import { useFocusInRows, useScrollingByKeyboard } from '../../kit/rowFocus'
import { StatusBadge } from '../../kit/StatusBadge'
import { formatTimestamp } from '../../utils/dates'
import { paymentTypeLabel } from '../../utils/labels'
import { formatCurrency } from '../../utils/money'
import { useEditor } from './editor'

/** The partial payments by amount, undone ones too. */
export function Deposits() {
  const t = useT()
  const { tab, action, openDialog } = useEditor()
  // The tab's own sum drops to 0 once a closing sale has taken the deposits over.
  const takenKurus = sumOf(tab.payments, deposit => (deposit.is_cancelled ? 0 : deposit.amount_kurus))
  const box = useRef<HTMLDivElement>(null)
  const onRowFocus = useFocusInRows(box)
  useScrollingByKeyboard(box)
  useLayoutEffect(() => {
    box.current!.scrollTop = box.current!.scrollHeight
  }, [tab.payments.length])

  return (
    <section className="deposits">
      <h3>{t('restoran.payments_title')}</h3>
      <div ref={box} className="table">
        <table aria-label={t('restoran.payments_title')}>
          <tbody onFocus={onRowFocus}>
            {tab.payments.map(deposit => (
              <tr key={deposit.id} className={deposit.is_cancelled ? 'cancelled' : undefined}>
                <td>{formatTimestamp(deposit.created_at)}</td>
                <td>{paymentTypeLabel(deposit.payment_type)}</td>
                <td className="sum">{formatCurrency(deposit.amount_kurus)}</td>
                <td className="num">
                  {deposit.is_cancelled === 1 && (
                    <StatusBadge tone="danger">{t('restoran.payment_cancelled_badge')}</StatusBadge>
                  )}
                  {deposit.is_cancelled === 0 && tab.status === 'open' && (
                    <button
                      type="button"
                      className="btn danger"
                      aria-label={`${t('restoran.payment_undo')} ${formatCurrency(deposit.amount_kurus)}`}
                      disabled={action.isBusy}
                      onClick={() => openDialog(<UndoDialog deposit={deposit} />)}
                    >
                      {t('restoran.payment_undo')}
                    </button>
                  )}
                </td>
              </tr>
            ))}
          </tbody>
        </table>
      </div>
      <p>
        {t('restoran.payments_total')} <b>{formatCurrency(takenKurus)}</b>
      </p>
    </section>
  )
}

function UndoDialog({ deposit }: { deposit: TabPayment }) {
  const t = useT()
  const { action, change, closeDialog } = useEditor()
  const undo = async () => {
    closeDialog()
    if (await change(() => api.restoran.payments.cancelDeposit(deposit.id)))
      action.setMessage(t('restoran.payment_undone'))
  }
  return (
    <Dialog title={t('restoran.payment_undo')} onClose={closeDialog}>
      <p>{t('restoran.payment_undo_confirm')}</p>
      <b>{formatCurrency(deposit.amount_kurus)}</b>
      <div className="foot">
        <button type="button" className="btn" onClick={closeDialog}>
          {t('restoran.dialog_cancel')}
        </button>
        <button type="button" className="btn primary" onClick={undo}>
          {t('restoran.payment_undo')}
        </button>
      </div>
    </Dialog>
  )
}
