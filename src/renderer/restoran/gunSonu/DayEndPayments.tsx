import type { DayEndSummary, PaymentEntry } from '../../../shared/api/restoran'
import { DAY_END_PAYMENT_KEYS, wasUsed } from '../../../shared/dayEndPayments'
import { labelMap } from '../../../shared/labels'
import { t, useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { formatCurrency } from '../../utils/money'

interface AmountRow {
  key: string | number | null
  name: string
  total_kurus: number
  sale_count: number
}

const PAYMENT_LABELS = labelMap(DAY_END_PAYMENT_KEYS, t)

export function DayEndPayments({ day }: { day: DayEndSummary }) {
  const t = useT()
  const openDeposits = { amount: formatCurrency(day.openDepositKurus), count: day.openDepositTabCount }
  const accounts = day.cariBreakdown.map(entry => ({
    ...entry,
    key: entry.cari_account_id,
    name: entry.name || t('restoran.gunsonu_unknown_cari'),
  }))
  return (
    <div className="columns" style={{ '--min': '320px' }}>
      <Block title={t('restoran.gunsonu_payments')}>
        {!day.payments.some(wasUsed) && <p className="hint">{t('restoran.gunsonu_no_sales')}</p>}
        <AmountTable hasHead rows={day.payments.map(paymentRow)} />
        <p className="hint">{t('restoran.gunsonu_payments_note')}</p>
        {day.openDepositKurus > 0 && (
          <div role="status">
            <p className="msg error">{t('restoran.gunsonu_open_deposit', openDeposits)}</p>
          </div>
        )}
      </Block>
      {day.deli.sale_count > 0 && (
        <Block title={t('restoran_rapor.deli_payments')}>
          <p className="hint">{t('restoran_rapor.deli_hint')}</p>
          <AmountTable rows={day.deli.payments.filter(wasUsed).map(paymentRow)} />
        </Block>
      )}
      {accounts.length > 0 && (
        <Block title={t('restoran.gunsonu_credit_by_cari')}>
          <AmountTable rows={accounts} />
        </Block>
      )}
    </div>
  )
}

function AmountTable({ rows, hasHead }: { rows: AmountRow[]; hasHead?: boolean }) {
  const t = useT()
  return (
    <div className="table">
      <table>
        {hasHead && (
          <thead>
            <tr>
              <th className="grow">{t('restoran.gunsonu_col_type')}</th>
              <th className="num">{t('restoran.gunsonu_col_amount')}</th>
              <th className="num">{t('restoran.gunsonu_col_count')}</th>
            </tr>
          </thead>
        )}
        <tbody>
          {rows.map(({ key, name, total_kurus, sale_count }) => (
            <tr key={key}>
              <td className="grow" title={name}>
                {name}
              </td>
              <td className="num sum">{formatCurrency(total_kurus)}</td>
              <td className="num">{sale_count}</td>
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  )
}

function paymentRow(entry: PaymentEntry): AmountRow {
  return { ...entry, key: entry.payment_type, name: PAYMENT_LABELS[entry.payment_type] ?? entry.payment_type }
}
