import type {
  PaymentInput,
  ServiceKind,
  ServicePaymentResult,
  ServiceRecordView,
  StoredStatus,
} from '../../../../shared/api/turizm'
import { inTransaction, statement } from '../../../database/db'
import { updateRow } from '../../../database/rows'
import { t } from '../../../i18n'
import { todayLocal } from '../../../utils/dateUtils'
import { linkIncomesToAccount, writeIncome } from '../../recordMoney/incomes'
import { keepDebt } from '../../recordMoney/keepDebt'
import { assertWithinRemaining, checkPayment } from '../../recordMoney/paymentChecks'
import { listManualPayments, sumManualIncome } from '../money/paid'
import { refreshPaymentStatus } from '../money/paymentStatus'
import { syncAutoIncome } from '../money/turizmAutoCash'
import { getRecord, priceOf, requireRecord, SERVICES } from './recordLists'

/**
 * Where a record meets the two ledgers. Its price is one debt on its account, which no payment touches; each payment
 * is an income with a collection of its own. While it has participants, the money is theirs and it has none.
 */

/** Has the ledgers follow the record as it is stored. Up to `settledKurus` of its open rest is automatic income. */
export function syncRecordMoney<Kind extends ServiceKind>(
  kind: Kind,
  id: number,
  { settledKurus = 0, paidDate = null }: { settledKurus?: number; paidDate?: string | null } = {},
): void {
  const service = SERVICES[kind]
  const record = requireRecord(kind, id)
  const cariId = record.cari_account_id
  syncAutoIncome(
    { ...service, id },
    {
      amountKurus: Math.min(settledKurus, priceOf(kind, record) - sumManualIncome(service, id)),
      description: t(service.texts.debt, service.names(record)),
      cariId,
      paidDate,
    },
  )
  syncServiceDebt(kind, record)
  if (cariId && record.participant_count === 0) linkIncomesToAccount(listManualPayments(service, id), cariId)
  refreshPaymentStatus(service, id)
}

/** After any change among a record's participants. Nothing is checked, so that no older record blocks them. */
export function syncParticipantOwner<Kind extends ServiceKind>(kind: Kind, id: number): void {
  const { table, headCount } = SERVICES[kind]
  const record = getRecord(kind, id)
  if (!record) return
  const count = record.participant_count
  if (headCount && count > 0 && record[headCount] !== count) updateRow(table, id, { [headCount]: count })
  syncRecordMoney(kind, id)
}

export function recordServicePayment<Kind extends ServiceKind>(
  kind: Kind,
  id: number,
  data: PaymentInput,
): ServicePaymentResult {
  const service = SERVICES[kind]
  return inTransaction(() => {
    const record = requireRecord(kind, id)
    if (record.participant_count > 0) throw new Error(t('errTravel.payment_use_participants'))
    const payment = checkPayment(data)
    assertWithinRemaining({ amountKurus: payment.amount_kurus, remainingKurus: record.remaining_kurus })
    const cash = writeIncome({
      ...payment,
      [service.column]: id,
      category: service.paymentCategory,
      description: data.description || t(service.texts.payment, service.names(record)),
      cari_account_id: record.cari_account_id,
    })
    refreshPaymentStatus(service, id)
    const paid = requireRecord(kind, id)
    const { paid_kurus, remaining_kurus } = paid
    return { cash, payment_status: statusOf(paid).payment_status ?? null, paid_kurus, remaining_kurus }
  })
}

export function syncServiceDebt<Kind extends ServiceKind>(kind: Kind, record: ServiceRecordView<Kind>): void {
  const service = SERVICES[kind]
  const debtId = keepDebt(record.related_cari_transaction_id, {
    cariId: record.cari_account_id,
    amountKurus: record.participant_count > 0 ? 0 : priceOf(kind, record),
    description: t(service.texts.debt, service.names(record)),
    date: String(record[service.date] || todayLocal()),
  })
  if (debtId === record.related_cari_transaction_id) return
  statement(`UPDATE ${service.table} SET related_cari_transaction_id = ? WHERE id = ?`).run(debtId, record.id)
}

/** Empty for a visa application. */
export function statusOf(record: object): Partial<StoredStatus> {
  return record
}
