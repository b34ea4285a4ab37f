import type { BalanceType, CariBalance } from '../../shared/api/cari'
import { type TextKey, useT } from '../i18n'
import { formatCurrency } from '../utils/money'

type BalanceTexts = Record<BalanceType, TextKey>

const TEXTS: BalanceTexts = { none: 'cari.no_balance', debt: 'cari.we_receivable', credit: 'cari.we_payable' }

/** The word says who owes whom, so the amount has no sign. */
export function CariBalanceLabel({ balance, texts = TEXTS }: { balance: CariBalance; texts?: BalanceTexts }) {
  const t = useT()
  if (balance.type === 'none') return <span className="muted">{t(texts.none)}</span>
  return (
    <span className={balance.type === 'debt' ? 'in' : 'out'}>
      {t(texts[balance.type])} <b>{formatCurrency(balance.amountKurus)}</b>
    </span>
  )
}
