import type { ReactNode } from 'react'
import type { TabAfterSale, TabPaymentType, TabSaleOptions } from '../../../shared/api/restoran'
import { useT } from '../../i18n'
import { CariField } from '../../kit/CariField'
import { Dialog } from '../../kit/Dialog'
import { SelectField } from '../../kit/fields'
import { MessageLine } from '../../kit/MessageLine'
import { DialogFoot } from '../dialogs/RestoranDialog'
import { useDialogForm } from '../dialogs/useDialogForm'
import { useEditor } from '../tab/editor'
import { AmountDue } from '../tab/TabSums'
import { CashAccountSelect, SALE_TYPE_OPTIONS, useCashAccounts } from './paymentWay'
import { isTenderedEnough, TenderedField } from './TenderedField'
import { type PayDialogProps, usePayment } from './usePayment'

interface PaymentDialogProps extends PayDialogProps {
  title: string
  /** Where the cashier chooses what is paid; it stands beside the form. */
  choice?: ReactNode
  dueKurus: number
  /** Says why there is nothing to pay, and stands in place of the fields. */
  nothingDueText?: string
  /** Why the sale can't be made yet; it is shown when the cashier confirms. */
  refusal?: string
  confirmText: string
  onConfirm: (options: TabSaleOptions) => Promise<TabAfterSale>
}

/** How a sale is paid, whether of the whole tab or of some lines. */
export function PaymentDialog(props: PaymentDialogProps) {
  const { title, choice, seenKurus, dueKurus, nothingDueText, refusal, confirmText, onConfirm } = props
  const t = useT()
  const { closeDialog } = useEditor()
  const payment = usePayment(seenKurus)
  const cashAccount = useCashAccounts()
  const form = useDialogForm({
    initial: { type: 'cash' as TabPaymentType | 'cari', account: '', tendered: '' },
    check: ({ type, account }) => ({
      account: type === 'cari' && !account && !nothingDueText ? t('restoran.cari_required') : undefined,
    }),
    save: async values => {
      if (refusal) throw new Error(refusal)
      const type = nothingDueText ? 'cash' : values.type
      await payment.sell(() =>
        onConfirm({
          payment_type: type,
          cari_account_id: type === 'cari' ? Number(values.account) : null,
          cash_account_id: type === 'cari' ? null : cashAccount.id,
        }),
      )
    },
  })

  const { type, tendered } = form.values
  const { warning, error } = payment.messages(form.error)
  return (
    <Dialog title={title} size={choice ? 'pay' : undefined} isHigh={!choice} onClose={closeDialog}>
      {choice}
      <form className="tender" noValidate onSubmit={form.submit}>
        <MessageLine error={cashAccount.error} warning={warning} />
        <div className="sums">
          <AmountDue label={t('restoran.pay_amount')} kurus={dueKurus} />
        </div>
        {nothingDueText ? (
          <MessageLine info={nothingDueText} />
        ) : (
          <>
            <div className="columns">
              <SelectField {...form.field('type')} label={t('restoran.payment_type')} options={SALE_TYPE_OPTIONS} />
              {type !== 'cari' && <CashAccountSelect choice={cashAccount} />}
            </div>
            {type === 'cari' && (
              <CariField
                {...form.field('account')}
                label={t('restoran.cari_account')}
                addLabel={t('restoran.new_cari')}
              />
            )}
            {type === 'cash' && <TenderedField {...form.field('tendered')} dueKurus={dueKurus} hasQuickAmounts />}
          </>
        )}
        <DialogFoot
          form={{ ...form, error }}
          confirmText={confirmText}
          isBlocked={!nothingDueText && type === 'cash' && !isTenderedEnough(tendered, dueKurus)}
        />
      </form>
    </Dialog>
  )
}
