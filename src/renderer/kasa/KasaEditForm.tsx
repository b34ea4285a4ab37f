import type { CashListRow } from '../../shared/api/kasa'
import { api } from '../api'
import { useT } from '../i18n'
import { Form } from '../kit/Form'
import { MessageLine } from '../kit/MessageLine'
import { useConfirm } from '../kit/useConfirm'
import { type FormState, useForm } from '../kit/useForm'
import { useRequest } from '../kit/useRequest'
import { KasaEntryFields } from './KasaEntryFields'
import { cashAccountOf, checkAmount, type KasaFormValues, toEntry, toKasaFormValues } from './kasaFormState'

interface KasaEditFormProps {
  transaction: CashListRow
  onSaved: () => void
  onCancel: () => void
}

export function KasaEditForm({ transaction, onSaved, onCancel }: KasaEditFormProps) {
  const t = useT()
  const { ask, dialog } = useConfirm()
  const cashAccounts = useRequest(api.kasa.accounts.listAll, [], 'common.update_error').data ?? []
  const form = useForm({
    initial: toKasaFormValues(transaction),
    check: checkAmount,
    beforeSave: () => ask({ message: t('kasa.update_confirm'), confirmText: t('kasa.update_confirm_btn') }),
    save: values => {
      const cashAccountId = cashAccountOf(
        values,
        cashAccounts.filter(account => account.is_active),
        transaction,
      )
      return api.kasa.update(transaction.id, toEntry(values, cashAccountId))
    },
    onSaved,
    failureText: 'common.update_error',
    asksBeforeLeaving: false,
  })

  // A cheque's money follows the cheque; only the words on it are free.
  const isLocked = transaction.check_sourced === 1
  const field: FormState<KasaFormValues>['field'] = name => {
    const binding = form.field(name)
    return { ...binding, disabled: binding.disabled || (isLocked && name !== 'description') }
  }

  return (
    <>
      <Form form={form} title={t('kasa.edit_title')} submitLabel={t('common.update')} onCancel={onCancel}>
        <MessageLine info={isLocked ? t('kasa.check_sourced_locked') : ''} />
        <KasaEntryFields field={field} values={form.values} cashAccounts={cashAccounts} stored={transaction} />
      </Form>
      {dialog}
    </>
  )
}
