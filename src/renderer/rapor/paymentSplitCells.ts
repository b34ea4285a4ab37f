import type { PaymentSplit } from '../../shared/api/rapor/trade'
import type { DocumentKindName } from '../../shared/api/trade'
import { PAYMENT_TYPE_KEYS } from '../../shared/labels'
import { t } from '../i18n'
import type { Figure } from '../kit/Figures'
import { formatCurrency } from '../utils/money'

const CELLS = ['cash', 'card', 'transfer', 'other', 'cek_cleared', 'cek'] as const

const LABELS = {
  satis: { ...PAYMENT_TYPE_KEYS, cek_cleared: 'raporlar.cleared_check', cek: 'raporlar.pending_check' },
  alis: { ...PAYMENT_TYPE_KEYS, cek_cleared: 'raporlar.paid_check', cek: 'raporlar.unpaid_check' },
} as const

/** For a row of `Figures`: cash, and every other way in which something was paid. What is on account is not paid. */
export function paymentSplitCells(kind: DocumentKindName, { byPaymentType }: PaymentSplit): Figure[] {
  return CELLS.filter(key => key === 'cash' || byPaymentType[key] > 0).map(key => ({
    label: t(LABELS[kind][key]),
    value: formatCurrency(byPaymentType[key]),
  }))
}
