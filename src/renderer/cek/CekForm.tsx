import type { Check, CheckType } from '../../shared/api/cek'
import { api } from '../api'
import { useT } from '../i18n'
import { CariField } from '../kit/CariField'
import { Form } from '../kit/Form'
import { DateField, MoneyField, SelectField, TextField } from '../kit/fields'
import { Loading } from '../kit/Loading'
import { useForm } from '../kit/useForm'
import { useRecord } from '../kit/useRecord'
import { shortlyBefore } from '../utils/dates'
import { optionList } from '../utils/labels'
import { getCurrencySymbol } from '../utils/money'
import { cariLockNote, checkCekForm, emptyCheckForm, toCekFormValues, toCheckFields } from './cekFormState'

const TYPE_OPTIONS = optionList<CheckType>([
  ['received', 'cek.received'],
  ['issued', 'cek.given'],
])

interface CekFormProps {
  /** Absent for a new cheque. */
  checkId?: number
  onSaved: () => void
  onCancel: () => void
}

export function CekForm(props: CekFormProps) {
  const t = useT()
  const check = useRecord(api.cek.get, props.checkId, 'cek.form_load_error')
  if (check.isLoading) return <Loading />
  return <CheckFields {...props} stored={check.data} loadError={check.error && t('cek.form_load_error')} />
}

interface CheckFieldsProps extends CekFormProps {
  stored: Check | undefined
  loadError: string
}

function CheckFields({ checkId, stored, loadError, onSaved, onCancel }: CheckFieldsProps) {
  const t = useT()
  const form = useForm({
    initial: stored ? toCekFormValues(stored) : emptyCheckForm(),
    check: checkCekForm,
    save: values => {
      const fields = toCheckFields(values)
      return checkId === undefined ? api.cek.create(fields) : api.cek.update(checkId, fields)
    },
    onSaved,
  })
  const cari = form.field('cari_account_id')
  const cariLock = stored ? cariLockNote(stored) : undefined
  return (
    <Form
      form={form}
      title={t(checkId === undefined ? 'cek.add_title' : 'cek.edit_title')}
      loadError={loadError}
      onCancel={onCancel}
    >
      <SelectField {...form.field('check_type')} label={t('cek.check_type')} options={TYPE_OPTIONS} required />
      <MoneyField
        {...form.field('amount')}
        label={t('common.amount_currency', { symbol: getCurrencySymbol() })}
        required
      />
      <DateField {...form.field('issue_date')} label={t('cek.issue_date')} required />
      <DateField
        {...form.field('due_date')}
        since={shortlyBefore(form.values.issue_date)}
        label={t('common.due_date')}
        required
      />
      <TextField {...form.field('check_no')} label={t('cek.check_no')} />
      <TextField {...form.field('bank_name')} label={t('cek.bank')} placeholder={t('common.bank_placeholder')} />
      <TextField {...form.field('drawer')} label={t('common.drawer_label')} />
      <CariField
        {...cari}
        label={t('cek.cari_optional')}
        stored={stored ? { id: stored.cari_account_id, name: stored.cari_account_name } : undefined}
        disabled={cari.disabled || cariLock !== undefined}
        title={cariLock}
        hint={cariLock}
      />
      <TextField {...form.field('notes')} label={t('common.notes')} isWide />
    </Form>
  )
}
