import type { RecurringTemplate } from '../../../shared/api/kasa'
import { api } from '../../api'
import { useT } from '../../i18n'
import { CariField } from '../../kit/CariField'
import { Form } from '../../kit/Form'
import { CheckField, MoneyField, SelectField, TextField, WholeNumberField } from '../../kit/fields'
import { type FieldBinding, useForm } from '../../kit/useForm'
import { useRequest } from '../../kit/useRequest'
import {
  cashCategoryChoices,
  optionList,
  PAYMENT_OPTIONS_WITHOUT_CHEQUE,
  recordOption,
  withStoredOption,
} from '../../utils/labels'
import { getCurrencySymbol } from '../../utils/money'
import { checkTemplateForm, toTemplateFormValues, toTemplateInput } from './templateFormState'

const TYPE_OPTIONS = optionList([
  ['income', 'recurring.type_income'],
  ['expense', 'recurring.type_expense'],
])

interface RecurringTemplateFormProps {
  /** Null for a new one. */
  template: RecurringTemplate | null
  onSaved: () => void
  onCancel: () => void
}

export function RecurringTemplateForm({ template, onSaved, onCancel }: RecurringTemplateFormProps) {
  const t = useT()
  const form = useForm({
    initial: toTemplateFormValues(template),
    check: checkTemplateForm,
    save: values => {
      const input = toTemplateInput(values)
      return template
        ? api.kasa.recurring.update(template.id, input)
        : api.kasa.recurring.create({ ...input, is_active: values.is_active })
    },
    onSaved,
    failureText: 'recurring.save_error',
    asksBeforeLeaving: false,
  })
  return (
    <Form
      // A template is quickly typed again, so Cancel leaves without asking.
      form={{ ...form, isDirty: false }}
      title={t(template ? 'recurring.form_title_edit' : 'recurring.form_title_new')}
      onCancel={onCancel}
    >
      <TextField
        {...form.field('name')}
        label={t('recurring.field_name')}
        placeholder={t('recurring.field_name_placeholder')}
        required
      />
      <SelectField
        {...form.field('transaction_type')}
        label={t('recurring.field_type')}
        options={TYPE_OPTIONS}
        required
      />
      <MoneyField
        {...form.field('amount')}
        label={t('recurring.field_amount', { symbol: getCurrencySymbol() })}
        required
      />
      <WholeNumberField
        {...form.field('day_of_month')}
        label={t('recurring.field_day')}
        hint={t('recurring.field_day_hint')}
        required
      />
      <SelectField
        {...form.field('category')}
        label={t('recurring.field_category')}
        options={cashCategoryChoices(template?.category)}
        emptyLabel={t('recurring.select')}
      />
      <SelectField
        {...form.field('payment_type')}
        label={t('recurring.field_payment_type')}
        options={PAYMENT_OPTIONS_WITHOUT_CHEQUE}
      />
      <CashAccountField field={form.field('cash_account_id')} template={template} />
      <CariField
        {...form.field('cari_account_id')}
        label={t('recurring.field_cari')}
        emptyLabel={t('recurring.no_cari')}
        stored={template ? { id: template.cari_account_id, name: template.cari_account_name } : undefined}
      />
      <TextField {...form.field('description')} label={t('recurring.field_description')} isWide />
      {!template && <CheckField {...form.field('is_active')} label={t('recurring.field_active')} />}
    </Form>
  )
}

interface CashAccountFieldProps {
  field: FieldBinding<string>
  template: RecurringTemplate | null
}

/** Left out while there is nothing to choose. */
function CashAccountField({ field, template }: CashAccountFieldProps) {
  const t = useT()
  const accounts = useRequest(api.kasa.accounts.list, [], 'recurring.load_error').data ?? []
  const active = accounts.map(recordOption)
  const options = withStoredOption(
    active,
    template?.cash_account_id
      ? recordOption({ id: template.cash_account_id, name: template.cash_account_name ?? '' })
      : undefined,
  )
  if (options.length < 2) return null
  return (
    <SelectField
      {...field}
      label={t('recurring.field_cash_account')}
      options={options}
      emptyLabel={t('recurring.default_cash_account')}
    />
  )
}
