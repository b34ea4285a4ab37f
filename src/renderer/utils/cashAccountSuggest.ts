import { t } from '../i18n'

interface CashAccountChoice {
  id: number
  account_type: string
  is_default: number | boolean
}

type Direction = 'income' | 'expense'

/** The id, as text, of the cash account to preselect; empty when none fits. */
export function suggestCashAccountId(
  accounts: readonly CashAccountChoice[] | null | undefined,
  paymentType: string,
  direction: Direction = 'income',
): string {
  const wanted = wantedAccountType(paymentType, direction)
  const account =
    accounts?.find(each => each.account_type === wanted) ?? accounts?.find(each => Boolean(each.is_default))
  return account ? String(account.id) : ''
}

/** Card money without a POS account, or a transfer without a bank account: the screens then show a hint. */
export function isMatchingCashAccountMissing(
  accounts: readonly CashAccountChoice[] | null | undefined,
  paymentType: string,
  direction: Direction = 'income',
): boolean {
  const wanted = wantedAccountType(paymentType, direction)
  return wanted !== null && !accounts?.some(account => account.account_type === wanted)
}

/** The hint for a payment type whose account is missing. */
export function missingCashAccountNotice(paymentType: string): string {
  return t(paymentType === 'card' ? 'satis.no_pos_account_notice' : 'satis.no_bank_account_notice')
}

function wantedAccountType(paymentType: string, direction: Direction): 'pos' | 'banka' | null {
  if (direction !== 'income') return null
  if (paymentType === 'card') return 'pos'
  return paymentType === 'transfer' ? 'banka' : null
}
