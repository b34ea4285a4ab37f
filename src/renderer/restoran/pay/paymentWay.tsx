import { useState } from 'react'
import type { TabPaymentType } from '../../../shared/api/restoran'
import { api } from '../../api'
import { useT } from '../../i18n'
import { SelectField } from '../../kit/fields'
import { useRequest } from '../../kit/useRequest'
import { optionList, recordOption } from '../../utils/labels'

export const DEPOSIT_TYPE_OPTIONS = optionList<TabPaymentType>([
  ['cash', 'payment_type.cash'],
  ['card', 'payment_type.card'],
  ['transfer', 'payment_type.transfer'],
  ['other', 'payment_type.other'],
])

/** Only a sale can be put on an account. */
export const SALE_TYPE_OPTIONS = [...DEPOSIT_TYPE_OPTIONS, ...optionList([['cari', 'payment_type.cari']])]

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
