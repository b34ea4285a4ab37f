import type { ReactNode } from 'react'
import type { KitchenSlipTicket } from '../../../shared/api/restoran'
import { useT } from '../../i18n'
import { Dialog } from '../../kit/Dialog'
import { MessageLine } from '../../kit/MessageLine'
import { formatQuantityWithUnit } from '../../utils/formatQuantity'
import { usePendingSlips } from './kitchenSlips'

interface KitchenDialogProps {
  ticket: KitchenSlipTicket
  error?: string
  message?: string
  onClose: () => void
  /** The buttons before OK. */
  children: ReactNode
}

/** What one sending has ordered. */
export function KitchenDialog({ ticket, error, message, onClose, children }: KitchenDialogProps) {
  const t = useT()
  return (
    <Dialog title={t('restoran.kitchen_title', { table: ticket.table_no })} onClose={onClose} isHigh>
      <p>{t('restoran.kitchen_sent', { count: ticket.items.length })}</p>
      <ul className="slip">
        {ticket.items.map(item => (
          <li key={item.id}>
            {formatQuantityWithUnit(item.quantity_milliunit, item.unit)} {item.product_name}
            {item.item_note && <i>{item.item_note}</i>}
          </li>
        ))}
      </ul>
      <div className="foot">
        {children}
        <button type="button" className="btn primary" data-autofocus onClick={onClose}>
          {t('restoran.kitchen_close')}
        </button>
      </div>
      {/* The printer's late answer moves no button under the hand. */}
      <MessageLine error={error} message={message} />
    </Dialog>
  )
}

/** It waits while the slip is on its way, whoever started it: the cook must not get an order twice. */
export function PrintOrderButton({ ticket, onPrint }: { ticket: KitchenSlipTicket; onPrint: () => void }) {
  const t = useT()
  const isPrinting = usePendingSlips().some(slip => slip.ticket === ticket && slip.isPrinting)
  return (
    <button
      type="button"
      className="btn"
      data-once
      aria-disabled={isPrinting}
      aria-busy={isPrinting}
      onClick={isPrinting ? undefined : onPrint}
    >
      {t('restoran.print_kitchen')}
    </button>
  )
}
