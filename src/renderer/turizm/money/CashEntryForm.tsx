import type { ReactNode } from 'react'
import type { CashEntryInput, CashTransactionType } from '../../../shared/api/kasa'
import { type TextKey, useT } from '../../i18n'
import { type PlainEntryValues, toPlainEntry } from '../../kasa/kasaFormState'
import { positiveAmountError } from '../../kit/checks'
import { Form } from '../../kit/Form'
import { DateField, MoneyField, SelectField, TextField } from '../../kit/fields'
import { type FieldErrors, type FormPart, type FormState, useForm } from '../../kit/useForm'
import { todayStr } from '../../utils/dates'
import {
  CASH_TYPE_OPTIONS,
  type Option,
  PAYMENT_OPTIONS_WITHOUT_CHEQUE,
  PAYMENT_TYPE_OPTIONS,
} from '../../utils/labels'
import { getCurrencySymbol } from '../../utils/money'
import type { InlineFormProps } from './MovementsBlock'

/** What sets one of the travel office's cash entries apart. `Own` are the values that only it has. */
export interface CashEntryKind<Own extends object = object> {
  title: TextKey
  hint?: TextKey
  own: Own
  /** Without it the user chooses. */
  type?: CashTransactionType
  /** Without any there is no such field. */
  categories?: (values: Own) => readonly Option[] | undefined
  offersCheque?: boolean
  firstFields?: (form: FormState<PlainEntryValues & Own>) => ReactNode
  lastFields?: (form: FormState<PlainEntryValues & Own>) => ReactNode
  asksBeforeLeaving?: boolean
  /** `entry` holds what the common fields say. */
  save: (entry: CashEntryInput, values: Own) => Promise<unknown>
}

/** An income or expense that goes into the cash book. The cash account follows from the payment type. */
export function CashEntryForm<Own extends object>(props: InlineFormProps & { kind: CashEntryKind<Own> }) {
  const { kind, onSaved, onCancel } = props
  const t = useT()
  const form = useForm<PlainEntryValues & Own, unknown>({
    initial: { ...emptyEntry(kind.type), ...kind.own },
    check: ({ amount }) => ({ amount: positiveAmountError(amount) }) as FieldErrors<PlainEntryValues & Own>,
    save: values => kind.save(toPlainEntry(values), values),
    onSaved,
    asksBeforeLeaving: kind.asksBeforeLeaving,
  })
  const { field } = form as unknown as FormPart<PlainEntryValues>
  const categories = kind.categories?.(form.values)

  return (
    <Form form={form} onCancel={onCancel} isInline>
      <div className="wide">
        <h3>{t(kind.title)}</h3>
        {kind.hint && <p className="hint">{t(kind.hint)}</p>}
      </div>
      {kind.firstFields?.(form)}
      {!kind.type && (
        <SelectField
          {...field('transaction_type')}
          label={t('turizm.hareket_field_type')}
          options={CASH_TYPE_OPTIONS}
          required
        />
      )}
      <MoneyField
        {...field('amount')}
        label={t('turizm.hareket_field_amount', { symbol: getCurrencySymbol() })}
        required
      />
      <DateField {...field('transaction_date')} label={t('common.date')} required />
      {categories && (
        <SelectField
          {...field('category')}
          label={t('turizm.hareket_field_category')}
          options={categories}
          emptyLabel={t('common.select')}
        />
      )}
      <SelectField
        {...field('payment_type')}
        label={t('turizm.hareket_field_payment')}
        options={kind.offersCheque ? PAYMENT_TYPE_OPTIONS : PAYMENT_OPTIONS_WITHOUT_CHEQUE}
      />
      {kind.lastFields?.(form)}
      <TextField {...field('description')} label={t('common.description')} isWide />
    </Form>
  )
}

function emptyEntry(type: CashTransactionType = 'income'): PlainEntryValues {
  return {
    transaction_type: type,
    amount: '',
    transaction_date: todayStr(),
    category: '',
    payment_type: '',
    description: '',
  }
}
