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

function wantedAccountType(paymentType: string, direction: Direction): 'pos' | 'banka' | null {
  if (direction !== 'income') return null
  if (paymentType === 'card') return 'pos'
  return paymentType === 'transfer' ? 'banka' : null
}
