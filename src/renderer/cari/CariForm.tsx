import type { CariAccount } from '../../shared/api/cari'
import { api } from '../api'
import { useT } from '../i18n'
import { Form } from '../kit/Form'
import { MoneyField, SelectField, TextField } from '../kit/fields'
import { Loading } from '../kit/Loading'
import { useForm } from '../kit/useForm'
import { useRecord } from '../kit/useRecord'
import { ACCOUNT_TYPE_OPTIONS, optionList } from '../utils/labels'
import { getCurrencySymbol } from '../utils/money'
import { checkCariForm, EMPTY_CARI_FORM, toAccountInput, toCariFormValues } from './cariFormState'

const OPENING_TYPE_OPTIONS = optionList([
  ['none', 'cari.opening_none'],
  ['debt', 'cari.opening_they_owe'],
  ['credit', 'cari.opening_we_owe'],
])

interface CariFormProps {
  /** Absent for a new account. */
  accountId?: number
  onSaved: (accountId: number) => void
  onCancel: () => void
}

export function CariForm(props: CariFormProps) {
  const t = useT()
  const account = useRecord(api.cari.get, props.accountId, 'cari.form_load_error')
  if (account.isLoading) return <Loading />
  return <AccountFields {...props} stored={account.data} loadError={account.error && t('cari.form_load_error')} />
}

interface AccountFieldsProps extends CariFormProps {
  stored: CariAccount | undefined
  loadError: string
}

function AccountFields({ accountId, onSaved, onCancel, stored, loadError }: AccountFieldsProps) {
  const t = useT()
  const form = useForm({
    initial: stored ? toCariFormValues(stored) : EMPTY_CARI_FORM,
    check: checkCariForm,
    save: values => {
      const input = toAccountInput(values)
      return accountId === undefined ? api.cari.create(input) : api.cari.update(accountId, input)
    },
    onSaved: account => onSaved(account.id),
  })
  return (
    <Form
      form={form}
      title={t(accountId === undefined ? 'cari.add_title' : 'cari.edit_title')}
      loadError={loadError}
      onCancel={onCancel}
    >
      <TextField {...form.field('name')} label={t('cari.name_label')} required />
      <SelectField
        {...form.field('account_type')}
        label={t('cari.type_label')}
        options={ACCOUNT_TYPE_OPTIONS}
        required
      />
      <TextField {...form.field('phone')} label={t('common.phone')} type="tel" />
      <TextField {...form.field('email')} label={t('common.email')} />
      <TextField {...form.field('tax_office')} label={t('cari.tax_office')} />
      <TextField {...form.field('tax_number')} label={t('cari.tax_no')} />
      <TextField {...form.field('address')} label={t('common.address')} isWide />
      <TextField {...form.field('notes')} label={t('common.notes')} isWide />
      <MoneyField
        {...form.field('opening_balance')}
        label={t('cari.opening_balance', { symbol: getCurrencySymbol() })}
      />
      <SelectField
        {...form.field('opening_balance_type')}
        label={t('cari.opening_balance_status')}
        options={OPENING_TYPE_OPTIONS}
      />
    </Form>
  )
}
