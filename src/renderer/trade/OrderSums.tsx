import { useT } from '../i18n'
import { formatCurrency } from '../utils/money'
import type { OrderKind } from './kinds'

interface OrderSumsProps {
  kind: OrderKind
  /** The lines above the total. */
  parts: [label: string, kurus: number][]
  totalKurus: number
}

export function OrderSums({ kind, parts, totalKurus }: OrderSumsProps) {
  const t = useT()
  return (
    <div className="sums">
      {parts.map(([label, kurus]) => (
        <p key={label}>
          {label} <b>{formatCurrency(kurus)}</b>
        </p>
      ))}
      <p className="due">
        {t(`${kind.name}.grand_total`)} <b className="total">{formatCurrency(totalKurus)}</b>
      </p>
    </div>
  )
}
