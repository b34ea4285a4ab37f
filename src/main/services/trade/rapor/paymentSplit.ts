import type { PaymentSplit } from '../../../../shared/api/rapor/trade'
import { PAYMENT_TYPES } from '../../../../shared/api/trade'

export function newPaymentSplit(): PaymentSplit {
  return {
    cashKurus: 0,
    cariKurus: 0,
    checkKurus: 0,
    byPaymentType: { cash: 0, card: 0, transfer: 0, other: 0, cek: 0, cek_cleared: 0, cari: 0 },
  }
}

/** A cheque is money only once it is cleared. What is no payment type counts as `other`. */
export function addToPaymentSplit(
  split: PaymentSplit,
  paymentType: string | null | undefined,
  amountKurus: number,
  checkStatus?: string | null,
): void {
  const type = PAYMENT_TYPES.find(known => known === paymentType) ?? 'other'
  const key = type === 'cek' && checkStatus === 'cleared' ? 'cek_cleared' : type
  split.byPaymentType[key] += amountKurus
  if (key === 'cek') split.checkKurus += amountKurus
  else if (key === 'cari') split.cariKurus += amountKurus
  else split.cashKurus += amountKurus
}
