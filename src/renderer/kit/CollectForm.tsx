import type { ReactNode } from 'react'
import type { CashPaymentType } from '../../shared/api/kasa'
import { type TextKey, useT } from '../i18n'
import { todayStr } from '../utils/dates'
import { formatKurus, parseAmountToKurusOrZero } from '../utils/money'
import { positiveAmountError, requiredError } from './checks'
import { Form } from './Form'
import { FormDialog } from './FormDialog'
import { MoneyField } from './fields'
import { bindPaymentMethod, PaymentMethodFields } from './PaymentMethodFields'
import { useForm } from './useForm'

export interface Collection {
  amount_kurus: number
  transaction_date: string
  payment_type: CashPaymentType | null
  /** Absent unless one is chosen. */
  cash_account_id?: number
}

interface CollectFormProps {
  /** The most that can be collected, and what the fill button writes. */
  remainingKurus: number
  texts: Record<'amount' | 'fillRemaining' | 'exceeds' | 'failure', TextKey>
  /** What is asked besides the amount: nothing; payment type and date; those and the cash account. */
  asks: 'amount' | 'method' | 'account'
  /** For a request that takes today in place of an empty date. */
  isDateOptional?: boolean
  /** Shows the form in a dialog of this title. */
  dialogTitle?: string
  /** "Confirm" when absent. */
  submitLabel?: string
  /** A refusal stays in the form. */
  collect: (collection: Collection) => Promise<unknown>
  onCollected: () => void
  onCancel: () => void
  /** Stands over the fields. */
  children?: ReactNode
}

/** Takes all or a part of what is still owed. */
export function CollectForm(props: CollectFormProps) {
  const { remainingKurus, texts, asks, isDateOptional, dialogTitle, collect, onCollected, onCancel, children } = props
  const t = useT()
  const form = useForm({
    initial: { amount: '', payment_type: '', cash_account_id: '', date: todayStr() },
    check: ({ amount, date }) => ({
      amount: parseAmountToKurusOrZero(amount) > remainingKurus ? t(texts.exceeds) : positiveAmountError(amount),
      date: isDateOptional ? undefined : requiredError(date, t('turizm.katilimci_date_required')),
    }),
    save: values =>
      collect({
        amount_kurus: parseAmountToKurusOrZero(values.amount),
        transaction_date: values.date,
        payment_type: (values.payment_type as CashPaymentType) || null,
        ...(values.cash_account_id && { cash_account_id: Number(values.cash_account_id) }),
      }),
    onSaved: onCollected,
    failureText: texts.failure,
    asksBeforeLeaving: false,
  })
  const remaining = formatKurus(remainingKurus)

  const frame = {
    // One amount is typed again faster than a question about it is answered.
    form: { ...form, isDirty: false },
    onCancel,
    submitLabel: props.submitLabel ?? t('common.confirm'),
    buttons: (
      <button type="button" className="btn" disabled={form.isBusy} onClick={() => form.change({ amount: remaining })}>
        {t(texts.fillRemaining)}
      </button>
    ),
    children: (
      <>
        {children}
        <MoneyField {...form.field('amount')} label={t(texts.amount)} placeholder={remaining} required />
        {asks !== 'amount' && (
          <PaymentMethodFields
            {...bindPaymentMethod(form)}
            withoutAccount={asks === 'method'}
            isDateRequired={!isDateOptional}
          />
        )}
      </>
    ),
  }
  return dialogTitle ? <FormDialog {...frame} title={dialogTitle} size="large" /> : <Form {...frame} isInline />
}
