import type { PaymentPart } from '../../../../shared/api/rapor/trade'
import type { DocumentHeader } from '../../../../shared/api/trade'
import { sumOf } from '../../../../shared/arithmetic'
import { readList } from '../../../database/lists'
import type { LiveDocuments } from './liveDocuments'

/** What restaurant guests had paid while their tabs were open: by the id of the sale, one part for each type. */
export function loadDepositPartsBySale({ condition, values }: LiveDocuments): Map<number, PaymentPart[]> {
  const deposits = readList<PaymentPart & { sale_id: number }>(
    `SELECT deposit.sale_id, deposit.payment_type, SUM(deposit.amount_kurus) AS amount_kurus
     FROM open_tab_payments deposit JOIN sales doc ON doc.id = deposit.sale_id
     WHERE deposit.is_cancelled = 0 AND ${condition} GROUP BY 1, 2 ORDER BY 1, 2`,
    values,
  )
  const bySale = new Map<number, PaymentPart[]>()
  for (const { sale_id, ...part } of deposits) bySale.set(sale_id, [...(bySale.get(sale_id) ?? []), part])
  return bySale
}

/** The deposits in their own types, and only the rest in that of the sale. */
export function paymentPartsOf(
  { payment_type, total_kurus }: Pick<DocumentHeader, 'payment_type' | 'total_kurus'>,
  deposits?: PaymentPart[],
): PaymentPart[] {
  if (!deposits?.length) return [{ payment_type, amount_kurus: total_kurus }]
  const restKurus = total_kurus - sumOfParts(deposits)
  return restKurus > 0 ? [...deposits, { payment_type, amount_kurus: restKurus }] : deposits
}

export function sumOfParts(parts: readonly PaymentPart[] = []): number {
  return sumOf(parts, part => part.amount_kurus)
}
