import { api } from '../api'
import { useT } from '../i18n'
import { Form } from '../kit/Form'
import { useForm } from '../kit/useForm'
import { useRequest } from '../kit/useRequest'
import { isMatchingCashAccountMissing, missingCashAccountNotice } from '../utils/cashAccountSuggest'
import { KasaEntryFields } from './KasaEntryFields'
import { cashAccountOf, checkNewEntry, emptyKasaForm, toNewEntry } from './kasaFormState'

interface KasaAddFormProps {
  onSaved: () => void
  onCancel: () => void
}

export function KasaAddForm({ onSaved, onCancel }: KasaAddFormProps) {
  const t = useT()
  const cashAccounts = useRequest(api.kasa.accounts.list, [], 'common.save_error').data
  const form = useForm({
    initial: emptyKasaForm(),
    check: checkNewEntry,
    save: async values => {
      const entry = toNewEntry(values, cashAccountOf(values, cashAccounts ?? []))
      await (entry.cari_account_id ? api.kasa.createLinked(entry) : api.kasa.create(entry))
    },
    onSaved,
  })
  const { payment_type, transaction_type, cash_account_id } = form.values
  const isAccountMissing =
    cashAccounts !== undefined &&
    cash_account_id === null &&
    isMatchingCashAccountMissing(cashAccounts, payment_type, transaction_type)

  return (
    <Form form={form} title={t('kasa.add_title')} onCancel={onCancel}>
      <KasaEntryFields
        field={form.field}
        values={form.values}
        cashAccounts={cashAccounts ?? []}
        notice={isAccountMissing ? missingCashAccountNotice(payment_type) : ''}
      />
    </Form>
  )
}
