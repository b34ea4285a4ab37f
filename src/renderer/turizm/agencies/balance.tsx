import type { CariBalance } from '../../../shared/api/cari'
import { CariBalanceLabel } from '../../cari/CariBalanceLabel'

const TEXTS = { none: 'turizm.balance_zero', debt: 'turizm.they_owe', credit: 'turizm.we_owe' } as const

export function renderCariBalance(balance: CariBalance) {
  return <CariBalanceLabel balance={balance} texts={TEXTS} />
}
