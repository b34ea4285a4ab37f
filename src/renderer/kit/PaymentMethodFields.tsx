import { useEffect } from 'react'
import { api } from '../api'
import { useT } from '../i18n'
import { PAYMENT_OPTIONS_WITHOUT_CHEQUE, recordOption } from '../utils/labels'
import { DateField, SelectField } from './fields'
import type { FormPart } from './useForm'
import { useLatest } from './useLatest'
import { useRequest } from './useRequest'

export interface PaymentMethodValues {
  payment_type: string
  cash_account_id: string
  /** YYYY-MM-DD */
  date: string
}

interface PaymentMethodFieldsProps {
  values: PaymentMethodValues
  onChange: (field: keyof PaymentMethodValues, value: string) => void
  /** Takes the default cash account, which is no change of the user's; `onChange` when absent. */
  onDefault?: (field: 'cash_account_id', value: string) => void
  disabled?: boolean
  fieldErrors?: { date?: string }
  /** Out of sight, yet the default cash account is still filled in. */
  hidden?: boolean
  hideType?: boolean
  /** No cash account is offered or filled in; the cash book chooses one by the payment type. */
  withoutAccount?: boolean
  isDateRequired?: boolean
}

/** For a form that holds the three values under their own names: `<PaymentMethodFields {...bindPaymentMethod(form)} />`. */
export function bindPaymentMethod(form: FormPart<PaymentMethodValues>): PaymentMethodFieldsProps {
  return {
    values: form.values,
    onChange: (field, value) => form.change({ [field]: value }),
    onDefault: (field, value) => form.fill({ [field]: value }),
    disabled: form.isBusy,
    fieldErrors: { date: form.field('date').error },
  }
}

/** How, into which cash account and when a payment was made. */
export function PaymentMethodFields(props: PaymentMethodFieldsProps) {
  const { values, onChange, onDefault = onChange, disabled, fieldErrors, hidden, hideType, withoutAccount } = props
  const t = useT()
  // Without the list there is nothing to choose; the core then takes the default account.
  const { data: accounts = [] } = useRequest(api.kasa.accounts.list, withoutAccount ? null : [], 'common.save_error')
  const defaultId = accounts.find(account => account.is_default)?.id
  const latest = useLatest({ values, onDefault })

  useEffect(() => {
    // An account that the user chose must stay.
    if (defaultId && !latest.current.values.cash_account_id) {
      latest.current.onDefault('cash_account_id', String(defaultId))
    }
  }, [defaultId, latest])

  if (hidden) return null
  return (
    <>
      {!hideType && (
        <SelectField
          label={t('components.payment_method')}
          options={PAYMENT_OPTIONS_WITHOUT_CHEQUE}
          value={values.payment_type}
          onChange={value => onChange('payment_type', value)}
          disabled={disabled}
        />
      )}
      {accounts.length > 1 && (
        <SelectField
          label={t('kasa.account')}
          emptyLabel={t('common.select')}
          options={accounts.map(recordOption)}
          value={values.cash_account_id}
          onChange={value => onChange('cash_account_id', value)}
          disabled={disabled}
        />
      )}
      <DateField
        name="date"
        label={t('common.date')}
        value={values.date}
        onChange={value => onChange('date', value)}
        error={fieldErrors?.date}
        required={props.isDateRequired}
        disabled={disabled}
      />
    </>
  )
}
