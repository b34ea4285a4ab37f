import { useState } from 'react'
import type { KitchenSlipTicket } from '../../../shared/api/restoran'
import { api } from '../../api'
import { useT } from '../../i18n'
import { KitchenDialog, PrintOrderButton } from '../print/KitchenDialog'
import { printKitchenSlip, usePendingSlips } from '../print/kitchenSlips'
import { failureText, useEditor } from './editor'

export function SendToKitchen() {
  const t = useT()
  const { tab, action, reload } = useEditor()
  const [shown, setShown] = useState<KitchenSlipTicket>()
  const unprinted = usePendingSlips().find(slip => slip.failure && slip.order.tab_id === tab.id)?.ticket

  // It keeps nothing waiting: the desk goes on while a printer takes its time.
  const print = (ticket: KitchenSlipTicket) => {
    action.clear()
    printKitchenSlip(ticket).then(
      () => action.setMessage(t('restoran.print_ok')),
      failure => action.setError(failureText(failure)),
    )
  }

  const send = () =>
    action.run(async () => {
      const ticket = await api.restoran.lines.sendToKitchen(tab.id)
      if (ticket.items.length === 0) return t('restoran.kitchen_none')
      reload()
      const printer = await api.restoran.printing.kitchenPrinter.get().catch(() => undefined)
      if (printer?.auto_print) print(ticket)
      setShown(ticket)
    }, 'restoran.action_error')

  return (
    <>
      {unprinted && !shown && <PrintOrderButton ticket={unprinted} onPrint={() => print(unprinted)} />}
      {/* Not disabled while busy: the dialog could not give it the focus back. */}
      <button type="button" className="btn" aria-disabled={action.isBusy} onClick={send}>
        {t('restoran.send_kitchen')}
        {tab.unsent_count > 0 && ` (${tab.unsent_count})`}
      </button>
      {shown && (
        <KitchenDialog ticket={shown} error={action.error} message={action.message} onClose={() => setShown(undefined)}>
          <PrintOrderButton ticket={shown} onPrint={() => print(shown)} />
        </KitchenDialog>
      )}
    </>
  )
}
