import type { TabPaymentType } from '../../../shared/api/restoran'
import { t, useT } from '../../i18n'
import { Dialog } from '../../kit/Dialog'
import { FormField } from '../../kit/FormField'
import { SelectField } from '../../kit/fields'
import { MoneyInput } from '../../kit/inputs'
import { MessageLine } from '../../kit/MessageLine'
import { DIRECT_PAYMENT_OPTIONS } from '../../utils/labels'
import { formatCurrency, formatKurus, parseAmountToKurusOrZero } from '../../utils/money'
import { DialogFoot } from '../dialogs/RestoranDialog'
import { useDialogForm } from '../dialogs/useDialogForm'
import { useEditor } from '../tab/editor'
import { AmountDue } from '../tab/TabSums'
import { CashAccountSelect, useCashAccounts } from './paymentWay'
import { isTenderedEnough, TenderedField } from './TenderedField'
import { type PayDialogProps, usePayment } from './usePayment'

/** Takes one deposit: money in the cash book now, the sale when the tab is closed. */
export function PartialPaymentDialog({ seenKurus }: PayDialogProps) {
  const t = useT()
  const { tab, closeDialog } = useEditor()
  const payment = usePayment(seenKurus)
  const cashAccount = useCashAccounts()
  const form = useDialogForm({
    initial: { amount: '', type: 'cash' as TabPaymentType, tendered: '' },
    save: ({ amount, type }) =>
      payment.deposit({
        amount_kurus: parseAmountToKurusOrZero(amount),
        payment_type: type,
        cash_account_id: cashAccount.id ?? undefined,
      }),
  })

  const { amount, type, tendered } = form.values
  const amountKurus = parseAmountToKurusOrZero(amount)
  const amountError = depositError(amountKurus, tab.remaining_kurus)
  const { warning, error } = payment.messages(form.error)
  return (
    <Dialog title={t('restoran.pay_by_amount_title', { table: tab.table_no })} onClose={closeDialog} isHigh>
      <form className="tender" noValidate onSubmit={form.submit}>
        <MessageLine error={cashAccount.error} warning={warning} />
        <div className="sums">
          <AmountDue label={t('restoran.payments_remaining')} kurus={tab.remaining_kurus} />
        </div>
        <p className="hint">{t('restoran.pay_by_amount_hint')}</p>
        <div className="bar labels">
          <FormField label={t('restoran.pay_amount_label')} error={amount.trim() && amountError}>
            <MoneyInput value={amount} onChange={amount => form.change({ amount })} disabled={form.isBusy} />
          </FormField>
          <button
            type="button"
            className="btn"
            onClick={() => form.change({ amount: formatKurus(tab.remaining_kurus) })}
          >
            {t('restoran.tab_payment_remaining_full')}
          </button>
        </div>
        <div className="columns">
          <SelectField {...form.field('type')} label={t('restoran.payment_type')} options={DIRECT_PAYMENT_OPTIONS} />
          <CashAccountSelect choice={cashAccount} />
        </div>
        {type === 'cash' && (
          <TenderedField {...form.field('tendered')} dueKurus={amountKurus > 0 ? amountKurus : null} />
        )}
        <DialogFoot
          form={{ ...form, error }}
          confirmText={t('restoran.confirm_pay')}
          isBlocked={amountError !== undefined || (type === 'cash' && !isTenderedEnough(tendered, amountKurus))}
        />
      </form>
    </Dialog>
  )
}

function depositError(amountKurus: number, remainingKurus: number): string | undefined {
  if (amountKurus <= 0) return t('restoran.tab_payment_amount_invalid')
  if (amountKurus <= remainingKurus) return undefined
  return t('restoran.tab_payment_amount_exceeds', { remaining: formatCurrency(remainingKurus) })
}
