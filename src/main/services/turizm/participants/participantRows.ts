/*
 * Reads participants together with what they have paid and still owe, and removes them along with
 * their debt. Lists and single lookups share one view, and both the paid sum in it and the list of
 * payments use the same condition on cash rows, so they agree on which rows count. Removal asks
 * that same condition first and refuses while a payment is live.
 */
import type {
  ParentColumn,
  ParticipantPayment,
  ParticipantSummary,
  ParticipantView,
} from '../../../../shared/api/turizm'
import { statement } from '../../../database/db'
import { markDeleted } from '../../../database/rows'
import { t } from '../../../i18n'
import { cancelDebt } from '../../recordMoney/keepDebt'
import { IS_LIVE_INCOME } from '../money/paid'

/** Reading and removing participants: what their records need of them, without needing the records in turn. */

const VIEWS = `
  SELECT *, price_kurus - paid_kurus AS remaining_kurus FROM (
    SELECT person.*, cari.name AS cari_name,
      (SELECT COALESCE(SUM(cash.amount_kurus), 0) FROM ${paymentsOf('person.id')}) AS paid_kurus
    FROM travel_participants person LEFT JOIN cari_accounts cari ON cari.id = person.cari_account_id
  ) WHERE is_deleted = 0`

export function listParticipantsOf(column: ParentColumn, parentId: number): ParticipantView[] {
  // VIEWS ends inside a WHERE, so each reader adds its own condition with AND.
  return statement<ParticipantView>(`${VIEWS} AND ${column} = ? ORDER BY id`).all(parentId)
}

export function requireParticipant(id: number): ParticipantView {
  const participant = getParticipant(id)
  if (!participant) throw new Error(t('errTravel.participant_not_found'))
  return participant
}

export function getParticipantSummary(id: number): ParticipantSummary | null {
  const view = getParticipant(id)
  if (!view) return null
  // The sums are taken out of the participant and returned beside it, while the price stays in
  // both places.
  const { paid_kurus, remaining_kurus, ...participant } = view
  return { participant, price_kurus: view.price_kurus, paid_kurus, remaining_kurus, payments: listPayments(view.id) }
}

/** For a record that is being deleted, inside its transaction. */
export function removeParentParticipants(column: ParentColumn, parentId: number): void {
  // One participant with payments throws when others may already be removed. The caller's
  // transaction is what brings those back.
  for (const participant of listParticipantsOf(column, parentId)) removeParticipant(participant)
}

export function removeParticipant({ id, debt_cari_transaction_id }: ParticipantView): void {
  // Cancelled payments are not counted, so cancelling them clears the way. The check comes before
  // the debt is touched, so a refusal changes nothing.
  const count = listPayments(id).length
  if (count > 0) throw new Error(t('errTravel.participant_has_payments', { count }))
  cancelDebt(debt_cari_transaction_id)
  // The link goes too, so that the deleted row does not keep pointing at a cancelled debt.
  markDeleted('travel_participants', id, { debt_cari_transaction_id: null })
}

function getParticipant(id: number): ParticipantView | undefined {
  return statement<ParticipantView>(`${VIEWS} AND id = ?`).get(Number(id))
}

function listPayments(id: number): ParticipantPayment[] {
  return statement<ParticipantPayment>(`
    SELECT id, amount_kurus, transaction_date, payment_type, cash_account_id, description, related_cari_account_id
    FROM ${paymentsOf('?')} ORDER BY transaction_date, id`).all(id)
}

/**
 * This has to stay a function declaration: VIEWS calls it while the module loads, before a const
 * down here would have its value.
 */
function paymentsOf(id: string): string {
  return `cash_transactions cash WHERE cash.travel_participant_id = ${id} AND ${IS_LIVE_INCOME}`
}
