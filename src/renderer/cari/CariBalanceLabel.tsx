import type { CariBalance } from '../../shared/api/cari'
import { useT } from '../i18n'
import { formatCurrency } from '../utils/money'

/** The word says who owes whom, so the amount has no sign. */
export function CariBalanceLabel({ balance }: { balance: CariBalance }) {
  const t = useT()
  if (balance.type === 'none') return <span className="muted">{t('cari.no_balance')}</span>
  const isReceivable = balance.type === 'debt'
  return (
    <span className={isReceivable ? 'in' : 'out'}>
      {t(isReceivable ? 'cari.we_receivable' : 'cari.we_payable')} <b>{formatCurrency(balance.amountKurus)}</b>
    </span>
  )
}
