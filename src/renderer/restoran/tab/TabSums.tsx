import type { OpenTabDetail } from '../../../shared/api/restoran'
import { type TextKey, useT } from '../../i18n'
import { formatCurrency } from '../../utils/money'

export function TabSums({ tab }: { tab: OpenTabDetail }) {
  const t = useT()
  const sum = (label: TextKey, kurus: number, sign = '') => (
    <p>
      {t(label)}: <b>{sign + formatCurrency(kurus)}</b>
    </p>
  )
  const discountKurus = tab.discount_total_kurus - tab.comp_total_kurus
  return (
    <div className="sums">
      <div>
        {tab.discount_total_kurus > 0 && sum('restoran.discount_subtotal', tab.gross_kurus)}
        {discountKurus > 0 && sum('restoran.discount_total_label', discountKurus, '−')}
        {tab.comp_total_kurus > 0 && sum('restoran.comp_total_label', tab.comp_total_kurus, '−')}
      </div>
      <div>
        {sum('restoran.tab_total', tab.total_kurus)}
        {tab.vat_total_kurus > 0 && sum('restoran.vat_included_total', tab.vat_total_kurus)}
        {tab.paid_kurus > 0 && sum('restoran.paid_total', tab.paid_kurus)}
      </div>
      {tab.status === 'open' && <AmountDue label={t('restoran.tab_remaining')} kurus={tab.remaining_kurus} />}
    </div>
  )
}

/** The one amount that counts; it stands in a `.sums`. */
export function AmountDue({ label, kurus }: { label: string; kurus: number }) {
  return (
    <p className="due">
      {label}: <b className="total">{formatCurrency(kurus)}</b>
    </p>
  )
}
