import type { AccountType, BalanceType, CariAccount, CariAccountInput } from '../../shared/api/cari'
import { t } from '../i18n'
import { requiredError } from '../kit/checks'
import type { FieldErrors } from '../kit/useForm'
import { formatKurusOrBlank, parseAmountToKurusOrZero } from '../utils/money'

interface CariFormValues {
  name: string
  account_type: AccountType
  phone: string
  email: string
  tax_office: string
  tax_number: string
  address: string
  notes: string
  /** The amount as typed, always without a sign: the type says who owes whom. */
  opening_balance: string
  opening_balance_type: BalanceType
}

export const EMPTY_CARI_FORM: CariFormValues = {
  name: '',
  account_type: 'customer',
  phone: '',
  email: '',
  tax_office: '',
  tax_number: '',
  address: '',
  notes: '',
  opening_balance: '',
  opening_balance_type: 'none',
}

export function toCariFormValues(account: CariAccount): CariFormValues {
  return {
    name: account.name,
    account_type: account.account_type,
    phone: account.phone ?? '',
    email: account.email ?? '',
    tax_office: account.tax_office ?? '',
    tax_number: account.tax_number ?? '',
    address: account.address ?? '',
    notes: account.notes ?? '',
    opening_balance: formatKurusOrBlank(account.opening_balance_kurus),
    opening_balance_type: account.opening_balance_type,
  }
}

export function checkCariForm(values: CariFormValues): FieldErrors<CariFormValues> {
  return { name: requiredError(values.name, t('cari.name_required')), ...checkOpeningBalance(values) }
}

export function toAccountInput(values: CariFormValues): Required<Omit<CariAccountInput, 'is_active'>> {
  return {
    name: values.name.trim(),
    account_type: values.account_type,
    phone: values.phone.trim() || null,
    email: values.email.trim() || null,
    tax_number: values.tax_number.trim() || null,
    tax_office: values.tax_office.trim() || null,
    address: values.address.trim() || null,
    notes: values.notes.trim() || null,
    opening_balance_kurus: parseAmountToKurusOrZero(values.opening_balance),
    opening_balance_type: values.opening_balance_type,
  }
}

function checkOpeningBalance(values: CariFormValues): FieldErrors<CariFormValues> {
  const text = values.opening_balance.trim()
  const kurus = parseAmountToKurusOrZero(text)
  if (kurus < 0) return { opening_balance: t('cari.opening_negative') }
  if (kurus === 0 && text !== '' && text !== '0') return { opening_balance: t('cari.opening_invalid') }
  if (kurus > 0 && values.opening_balance_type === 'none') {
    return { opening_balance_type: t('cari.opening_type_required') }
  }
  return {}
}
