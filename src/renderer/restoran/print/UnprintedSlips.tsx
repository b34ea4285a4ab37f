import { type RefObject, useEffect, useState } from 'react'
import { useT } from '../../i18n'
import { takeLostFocus } from '../../kit/focus'
import { KitchenDialog, PrintOrderButton } from './KitchenDialog'
import { followOrders, forgetSlip, type PendingSlip, printKitchenSlip, usePendingSlips } from './kitchenSlips'

const FOLLOW_MS = 5_000

interface UnprintedSlipsProps {
  /** Where the keyboard goes on when the last slip has taken the notice and its dialog with it. */
  focusAfter: RefObject<HTMLElement | null>
}

/** Stands in the sidebar, in sight of every page, while the kitchen lacks a slip. It takes the focus from nobody. */
export function UnprintedSlips({ focusAfter }: UnprintedSlipsProps) {
  const failed = usePendingSlips().filter(slip => slip.failure)
  const isShown = failed.length > 0
  useEffect(() => {
    if (isShown) return () => takeLostFocus(focusAfter.current)
  }, [isShown, focusAfter])
  return isShown && <Notice failed={failed} />
}

/** Its dialog goes through the slips from the oldest on. */
function Notice({ failed }: { failed: PendingSlip[] }) {
  const t = useT()
  const [isOpen, setIsOpen] = useState(false)
  const { ticket, order, isPrinting, failure } = failed[0]!
  const tableNames = new Set(failed.map(slip => slip.order.table_no))
  const tables = t('restoran.receipt_table', { table: [...tableNames].join(', ') })
  useEffect(() => {
    const timer = setInterval(followOrders, FOLLOW_MS)
    return () => clearInterval(timer)
  }, [])
  // The slip keeps its failure, and the dialog shows that.
  const print = () => printKitchenSlip(ticket).catch(() => {})
  return (
    <>
      <div className="side-notice" role="alert">
        <button type="button" className="btn danger primary" title={tables} onClick={() => setIsOpen(true)}>
          <b>{t('restoran.kitchen_slip_unprinted')}</b> <span>{tables}</span>
        </button>
      </div>
      {isOpen && (
        <KitchenDialog
          key={`${ticket.tab_id} ${ticket.sent_at}`}
          ticket={order}
          error={failure}
          onClose={() => setIsOpen(false)}
        >
          <button type="button" className="btn quiet" disabled={isPrinting} onClick={() => forgetSlip(ticket)}>
            {t('restoran.kitchen_slip_dismiss')}
          </button>
          <PrintOrderButton ticket={ticket} onPrint={print} />
        </KitchenDialog>
      )}
    </>
  )
}
