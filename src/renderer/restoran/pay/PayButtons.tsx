import type { ComponentType } from 'react'
import { useT } from '../../i18n'
import { useLostFocus } from '../../kit/focus'
import { useLatest } from '../../kit/useLatest'
import { fetchTab, unpaidLines, useEditor } from '../tab/editor'
import { EqualSplitDialog } from './EqualSplitDialog'
import { PartialPaymentDialog } from './PartialPaymentDialog'
import { CloseDialog, PayItemsDialog } from './saleDialogs'
import type { PayDialogProps } from './usePayment'

/** The four ways to take money. */
export function PayButtons() {
  const t = useT()
  const { tab, change, dropTypedQuantities, dialog, openDialog } = useEditor()
  const shown = useLatest(tab)

  // A waiter may have added something since the last poll, so every dialog starts from the tab as it is now.
  // The guest need not wait for the printer, which may still be at work on the bill.
  const open = (PayDialog: ComponentType<PayDialogProps>) => () =>
    change(async () => {
      const fresh = await fetchTab(tab.id)
      openDialog(<PayDialog seenKurus={shown.current.remaining_kurus} />)
      dropTypedQuantities()
      return fresh
    }, 'restoran.load_error')

  const hasUnpaid = unpaidLines(tab).length > 0
  const hasDeposits = tab.deposit_kurus > 0
  const isOwing = hasUnpaid && tab.remaining_kurus > 0

  // A payment of all that remained disables the button to which its dialog would give the focus back.
  const closeButton = useLostFocus(!dialog && !isOwing)

  return (
    <div className="bar">
      <button
        type="button"
        className="btn"
        disabled={!hasUnpaid || hasDeposits}
        title={hasDeposits ? t('restoran.tab_payment_split_blocked') : undefined}
        onClick={open(PayItemsDialog)}
      >
        {t('restoran.split_pay')}
      </button>
      <button type="button" className="btn" disabled={!isOwing} onClick={open(PartialPaymentDialog)}>
        {t('restoran.pay_by_amount')}
      </button>
      <button type="button" className="btn" disabled={!isOwing} onClick={open(EqualSplitDialog)}>
        {t('restoran.equal_split')}
      </button>
      {/* Also with paid lines only, or the table would stay occupied for ever. */}
      <button
        ref={closeButton}
        type="button"
        className="btn primary"
        disabled={tab.items.length === 0}
        onClick={open(CloseDialog)}
      >
        {t('restoran.close_tab')}
      </button>
    </div>
  )
}
