import type { Check, CheckType } from '../../shared/api/cek'
import { api } from '../api'
import { useT } from '../i18n'
import { CariField } from '../kit/CariField'
import { Form } from '../kit/Form'
import { DateField, MoneyField, SelectField, TextField } from '../kit/fields'
import { MessageLine } from '../kit/MessageLine'
import { useForm } from '../kit/useForm'
import { useRequest } from '../kit/useRequest'
import { optionList } from '../utils/labels'
import { getCurrencySymbol } from '../utils/money'
import { checkCekForm, emptyCheckForm, isCariLocked, toCekFormValues, toCheckFields } from './cekFormState'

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
  const { checkId } = props
  const t = useT()
  const check = useRequest(api.cek.get, checkId === undefined ? null : [checkId], 'cek.form_load_error')
  if (checkId === undefined) return <CheckFields {...props} />
  if (check.data) return <CheckFields {...props} check={check.data} />
  if (check.isLoading) return <p className="loading">{t('common.loading')}</p>
  return <CheckFields {...props} isUnread />
}

interface CheckFieldsProps extends CekFormProps {
  check?: Check
  /** The stored cheque couldn't be read; saving would write empty fields over it. */
  isUnread?: boolean
}

function CheckFields({ checkId, check, isUnread = false, onSaved, onCancel }: CheckFieldsProps) {
  const t = useT()
  const form = useForm({
    initial: check ? toCekFormValues(check) : emptyCheckForm(),
    check: checkCekForm,
    save: values => {
      const fields = toCheckFields(values)
      return checkId === undefined ? api.cek.create(fields) : api.cek.update(checkId, fields)
    },
    onSaved,
  })
  const cari = form.field('cari_account_id')
  const cariLock = check && isCariLocked(check) ? t('cek.linked_cari_locked') : undefined
  return (
    <>
      <MessageLine error={isUnread ? t('cek.form_load_error') : ''} />
      <Form
        form={form}
        title={t(checkId === undefined ? 'cek.add_title' : 'cek.edit_title')}
        canSave={!isUnread}
        onCancel={onCancel}
      >
        <SelectField {...form.field('check_type')} label={t('cek.check_type')} options={TYPE_OPTIONS} required />
        <MoneyField
          {...form.field('amount')}
          label={t('common.amount_currency', { symbol: getCurrencySymbol() })}
          required
        />
        <DateField {...form.field('issue_date')} label={t('cek.issue_date')} required />
        <DateField {...form.field('due_date')} label={t('common.due_date')} required />
        <TextField {...form.field('check_no')} label={t('cek.check_no')} />
        <TextField {...form.field('bank_name')} label={t('cek.bank')} placeholder={t('common.bank_placeholder')} />
        <TextField {...form.field('drawer')} label={t('common.drawer_label')} />
        <CariField
          {...cari}
          label={t('cek.cari_optional')}
          stored={check && { id: check.cari_account_id, name: check.cari_account_name }}
          disabled={cari.disabled || cariLock !== undefined}
          title={cariLock}
          hint={cariLock}
        />
        <TextField {...form.field('notes')} label={t('common.notes')} isWide />
      </Form>
    </>
  )
}
