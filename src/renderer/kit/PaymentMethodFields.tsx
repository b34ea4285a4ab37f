import { useEffect, useState } from 'react'
import type { CashAccount } from '../../shared/api/kasa'
import { api } from '../api'
import { useT } from '../i18n'
import { PAYMENT_TYPE_OPTIONS } from '../utils/labels'
import { DateField, SelectField } from './fields'
import { useLatest } from './useLatest'

export interface PaymentMethodValues {
  payment_type: string
  cash_account_id: string
  /** YYYY-MM-DD */
  date: string
}

interface PaymentMethodFieldsProps {
  values: PaymentMethodValues
  onChange: (field: keyof PaymentMethodValues, value: string) => void
  disabled?: boolean
  fieldErrors?: { date?: string }
  /** Out of sight, yet the default cash account is still filled in. */
  hidden?: boolean
  hideType?: boolean
}

const OPTIONS = PAYMENT_TYPE_OPTIONS.filter(option => option.value !== 'cek')

/** How, into which cash account and when a payment was made. */
export function PaymentMethodFields(props: PaymentMethodFieldsProps) {
  const { values, onChange, disabled, fieldErrors, hidden, hideType } = props
  const t = useT()
  const [accounts, setAccounts] = useState<CashAccount[]>([])
  const latest = useLatest({ values, onChange })

  useEffect(() => {
    let isGone = false
    api.kasa.accounts.list().then(
      found => {
        if (isGone) return
        setAccounts(found)
        const standard = found.find(account => account.is_default)
        // Only an empty field gets the default: an account that the user chose must stay.
        if (standard && !latest.current.values.cash_account_id) {
          latest.current.onChange('cash_account_id', String(standard.id))
        }
      },
      () => {}, // Without the list there is nothing to choose; the core then takes the default account.
    )
    return () => {
      isGone = true
    }
  }, [latest])

  if (hidden) return null
  return (
    <>
      {!hideType && (
        <SelectField
          label={t('components.payment_method')}
          options={OPTIONS}
          value={values.payment_type}
          onChange={value => onChange('payment_type', value)}
          disabled={disabled}
        />
      )}
      {accounts.length > 1 && (
        <SelectField
          label={t('kasa.account')}
          emptyLabel={t('common.select')}
          options={accounts.map(({ id, name }) => ({ value: String(id), label: name }))}
          value={values.cash_account_id}
          onChange={value => onChange('cash_account_id', value)}
          disabled={disabled}
        />
      )}
      <DateField
        label={t('common.date')}
        value={values.date}
        onChange={value => onChange('date', value)}
        error={fieldErrors?.date}
        disabled={disabled}
      />
    </>
  )
}
