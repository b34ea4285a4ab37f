import { useState } from 'react'
import { api } from '../../api'
import { useT } from '../../i18n'
import { SelectField } from '../../kit/fields'
import { useRequest } from '../../kit/useRequest'
import { DIRECT_PAYMENT_OPTIONS, optionList, recordOption } from '../../utils/labels'

/** Only a sale can be put on an account. */
export const SALE_TYPE_OPTIONS = [...DIRECT_PAYMENT_OPTIONS, ...optionList([['cari', 'payment_type.cari']])]

/** The default account until another is chosen. `id` is null when the core is to choose by the payment type. */
export function useCashAccounts() {
  const { data: accounts = [], error } = useRequest(api.kasa.accounts.list, [], 'restoran.load_error')
  const [chosen, choose] = useState<string>()
  const value = chosen ?? String(accounts.find(account => account.is_default)?.id ?? '')
  return { accounts, value, choose, id: value ? Number(value) : null, error }
}

export function CashAccountSelect({ choice }: { choice: ReturnType<typeof useCashAccounts> }) {
  const t = useT()
  if (choice.accounts.length < 2) return null
  return (
    <SelectField
      label={t('restoran.cash_account')}
      emptyLabel={t('restoran.default_account')}
      options={choice.accounts.map(recordOption)}
      value={choice.value}
      onChange={choice.choose}
    />
  )
}
