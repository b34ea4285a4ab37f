import type { Done, DoneMany } from '../../../../shared/api/contract'
import type { NewService, ServiceFields, ServiceKind, ServiceRecordView } from '../../../../shared/api/turizm'
import { inTransaction } from '../../../database/db'
import { insertRow, markDeleted, updateRow } from '../../../database/rows'
import { allOrNone, settleAccountsOnce } from '../../cari/cariService'
import { cancelDebt } from '../../recordMoney/keepDebt'
import { cancelAutoCashForDelete, sumAutoIncome } from '../money/turizmAutoCash'
import { removeParentParticipants } from '../participants/participantRows'
import { requireRecord, SERVICES } from './recordLists'
import { recordServicePayment, statusOf, syncRecordMoney, syncServiceDebt } from './serviceMoney'

/** Hotel reservations, vehicle rentals, insurances and visa applications: one service over the four `SERVICES`. */

export { getRecord, getRecordSummary, listRecords } from './recordLists'
export { recordServicePayment }

export function createRecord<Kind extends ServiceKind>(kind: Kind, data: NewService<Kind>): ServiceRecordView<Kind> {
  const service = SERVICES[kind]
  const columns = service.columns(data)
  const upfront = service.upfrontPayment(data, columns)
  return inTransaction(() => {
    const id = insertRow(service.table, columns)
    // An automatic income covers only what the deposit leaves open. Where there is none to wait for, the debt leads.
    if (!service.autoCategory) syncServiceDebt(kind, requireRecord(kind, id))
    if (upfront) recordServicePayment(kind, id, upfront)
    const { payment_status, paid_date } = statusOf(columns)
    syncRecordMoney(kind, id, { settledKurus: payment_status === 'odendi' ? Infinity : 0, paidDate: paid_date })
    return requireRecord(kind, id)
  })
}

export function updateRecord<Kind extends ServiceKind>(
  kind: Kind,
  id: number,
  data: ServiceFields<Kind>,
): ServiceRecordView<Kind> {
  const service = SERVICES[kind]
  const stored = requireRecord(kind, id)
  const columns = service.columns(data, stored)
  service.assertEditAllowed(stored, columns)
  const [before, { payment_status, paid_date }] = [statusOf(stored), statusOf(columns)]
  const autoKurus = sumAutoIncome({ ...service, id })
  // A record that its payments alone made paid is not settled by a save: a higher price leaves a rest.
  const settles = payment_status === 'odendi' && (before.payment_status !== 'odendi' || autoKurus > 0)
  // One that is no longer paid, since another payment was cancelled, keeps the income that it has.
  const keptKurus = payment_status === before.payment_status ? autoKurus : 0
  return inTransaction(() => {
    updateRow(service.table, id, columns)
    syncRecordMoney(kind, id, {
      settledKurus: settles ? Infinity : keptKurus,
      // The user may have moved the income to another day.
      paidDate: paid_date === before.paid_date ? null : paid_date,
    })
    return requireRecord(kind, id)
  })
}

export function softDeleteRecord(kind: ServiceKind, id: number): Done {
  const service = SERVICES[kind]
  const record = requireRecord(kind, id)
  return settleAccountsOnce(() => {
    removeParentParticipants(service.column, id)
    cancelAutoCashForDelete({ ...service, id }, service.texts.label)
    cancelDebt(record.related_cari_transaction_id)
    markDeleted(service.table, id)
    return { success: true }
  })
}

export function bulkDeleteRecords(kind: ServiceKind, ids: readonly number[]): DoneMany {
  return allOrNone(ids, id => softDeleteRecord(kind, id))
}
