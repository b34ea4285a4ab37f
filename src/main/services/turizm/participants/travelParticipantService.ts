import type { Done } from '../../../../shared/api/contract'
import type {
  NewParticipant,
  ParentRef,
  ParticipantFields,
  ParticipantPaymentInput,
  ParticipantSummary,
  ParticipantView,
} from '../../../../shared/api/turizm'
import { inTransaction, statement } from '../../../database/db'
import { insertRow, updateRow } from '../../../database/rows'
import { t } from '../../../i18n'
import { todayLocal } from '../../../utils/dateUtils'
import { nestedPayment } from '../../../utils/fields'
import { writeIncome } from '../../recordMoney/incomes'
import { findLiveDebt, keepDebt } from '../../recordMoney/keepDebt'
import type { CheckedPayment } from '../../recordMoney/paymentChecks'
import { PARTICIPANT_CATEGORY } from '../money/serviceRefs'
import { syncParticipantOwner } from '../records/serviceMoney'
import { syncTourParticipants } from '../tours/tourMoney'
import {
  assertParentAcceptsParticipants,
  assertRestIsOwed,
  type Parent,
  participantKurus,
  resolveCariId,
  resolveParent,
  validatePaymentFields,
  validateProfile,
} from './participantChecks'
import { getParticipantSummary, listParticipantsOf, removeParticipant, requireParticipant } from './participantRows'
import { onceFor } from './replay'

/** The people under a tour or a record. Each owes a price on an account of their own and pays for themselves. */

export { getParticipantSummary }

export function listParticipants(ref: ParentRef): ParticipantView[] {
  const { column, id } = resolveParent(ref)
  return listParticipantsOf(column, id)
}

export function createParticipant(data: NewParticipant): ParticipantView {
  return onceFor('create', data.request_id, () => {
    const parent = resolveParent(data)
    assertParentAcceptsParticipants(parent)
    const profile = validateProfile(data, parent)
    const cariId = resolveCariId(data.cari_account_id)
    const upfront = nestedPayment(data.payment, 'errTravel.participant_paid_invalid')
    const paidKurus = participantKurus(upfront.paid_kurus, 'errTravel.participant_paid_invalid')
    const payment = { amount_kurus: paidKurus, ...validatePaymentFields(upfront, upfront.payment_date) }
    if (paidKurus > profile.price_kurus) throw new Error(t('errTravel.participant_paid_exceeds_price'))
    assertRestIsOwed(profile.price_kurus - paidKurus, cariId)

    return inTransaction(() => {
      const id = insertRow('travel_participants', { ...profile, cari_account_id: cariId, [parent.column]: parent.id })
      const participant = requireParticipant(id)
      syncParticipantDebt(participant, payment.transaction_date)
      if (paidKurus > 0) writePayment(participant, payment)
      syncParentOwner(parent)
      return requireParticipant(id)
    })
  })
}

export function updateParticipant(id: number, data: ParticipantFields): ParticipantView {
  const stored = requireParticipant(id)
  const parent = resolveParent(stored)
  const profile = validateProfile({ ...stored, ...data }, parent)
  const cariId = data.cari_account_id === undefined ? stored.cari_account_id : resolveCariId(data.cari_account_id)
  if (profile.price_kurus < stored.paid_kurus) throw new Error(t('errTravel.participant_price_below_paid'))
  if (stored.paid_kurus > 0 && cariId !== stored.cari_account_id) {
    throw new Error(t('errTravel.participant_cari_change_has_payments'))
  }
  assertRestIsOwed(profile.price_kurus - stored.paid_kurus, cariId)

  return inTransaction(() => {
    updateRow('travel_participants', stored.id, { ...profile, cari_account_id: cariId })
    const debtDate = findLiveDebt(stored.debt_cari_transaction_id)?.transaction_date ?? todayLocal()
    syncParticipantDebt(requireParticipant(id), debtDate)
    syncParentStatus(parent)
    return requireParticipant(id)
  })
}

export function addParticipantPayment(id: number, data: ParticipantPaymentInput): ParticipantSummary {
  return onceFor('payment', data.request_id, () =>
    inTransaction(() => {
      const participant = requireParticipant(id)
      const amountKurus = participantKurus(data.amount_kurus, 'errTravel.participant_payment_amount_invalid')
      if (amountKurus === 0) throw new Error(t('errTravel.participant_payment_amount_invalid'))
      const payment = { amount_kurus: amountKurus, ...validatePaymentFields(data, data.date) }
      if (amountKurus > participant.remaining_kurus) {
        throw new Error(t('errTravel.participant_payment_exceeds_remaining'))
      }
      writePayment(participant, payment)
      syncParentStatus(resolveParent(participant))
      return getParticipantSummary(id)!
    }),
  )
}

export function deleteParticipant(id: number): Done {
  const participant = requireParticipant(id)
  return inTransaction(() => {
    removeParticipant(participant)
    syncParentOwner(resolveParent(participant))
    return { success: true }
  })
}

function syncParticipantDebt(participant: ParticipantView, date: string): void {
  const debtId = keepDebt(
    participant.debt_cari_transaction_id,
    {
      cariId: participant.cari_account_id,
      amountKurus: participant.price_kurus,
      description: t('errTravel.participant_desc_debt', { name: participant.full_name }),
      date,
    },
    { followsDates: false },
  )
  statement('UPDATE travel_participants SET debt_cari_transaction_id = ? WHERE id = ?').run(debtId, participant.id)
}

function writePayment(participant: ParticipantView, payment: CheckedPayment): void {
  const parent = resolveParent(participant)
  writeIncome(
    {
      ...payment,
      [parent.column]: parent.id,
      category: PARTICIPANT_CATEGORY,
      description: t('errTravel.participant_desc_payment', { name: participant.full_name }),
      cari_account_id: participant.cari_account_id,
    },
    { participantId: participant.id },
  )
}

function syncParentOwner({ kind, id }: Parent): void {
  if (kind === 'tour') syncTourParticipants(id)
  else syncParticipantOwner(kind, id)
}

/** A tour has no status; it follows only how many they are. */
function syncParentStatus(parent: Parent): void {
  if (parent.kind !== 'tour') syncParentOwner(parent)
}
