import type { CariTransactionInput, CariTransactionType } from '../../../shared/api/cari'
import type { Check } from '../../../shared/api/cek'
import type { Done, DoneMany } from '../../../shared/api/contract'
import type { CashEntryInput, CashTransaction, LinkedCheck } from '../../../shared/api/kasa'
import { inTransaction, statement } from '../../database/db'
import { insertRow, markCancelled, updateRow } from '../../database/rows'
import { t } from '../../i18n'
import {
  cancelCariTransaction,
  createCariTransaction,
  moveCariTransactions,
  renameCariTransaction,
  settleAccountsOnce,
} from '../cari/cariService'
import { reopenMonthOfReceipt } from '../emlak/rent/reopening'
import { refreshServiceStatusForRow } from '../turizm/money/cashBookHooks'
import { getAccountIdForPayment, getDefaultCashAccountId } from './cashAccountService'
import { createCheckFromCashData } from './checkRouting'
import {
  assertAccrualAllowed,
  assertEntryComplete,
  assertNewEntryAllowed,
  assertPropertyUsable,
  editedProperty,
  KASA_CEK_VALUE,
  requireCariAccountId,
} from './entryChecks'
import { assertCheckSourcedUnchanged, assertEditAllowed, assertNotSourced } from './guards'
import { getCashTransactionById } from './lists'
import { findCheckSources, listActiveAccrualCariTransactionIds } from './owners'

/** The one writer of cash rows: every module's money enters, changes and leaves the cash book here. */

interface ActorOption {
  /**
   * The user acts on the cash book itself: rows that other records count on are protected, and what depends on the row
   * is refreshed. Services omit it and see to both themselves.
   */
  byUser?: boolean
}

interface NewRowOptions extends ActorOption {
  /** The travel participant whose payment this is. An option, so that no request can name one. */
  participantId?: number | null
}

interface CreateOptions extends NewRowOptions {
  /** The money of a cleared cheque, which must not become another cheque. */
  fromCheck?: boolean
}

/** Writes an entry that posts nothing to an account. Paid by cheque, it waits in the cheque register instead. */
export function createCashTransaction(
  data: CashEntryInput,
  { byUser = false, fromCheck = false, participantId = null }: CreateOptions = {},
): CashTransaction | Check {
  if (byUser) assertNewEntryAllowed(data)
  assertEntryComplete(data)
  if (data.payment_type === KASA_CEK_VALUE && !fromCheck) return createCheckFromCashData(data)

  assertPropertyUsable(data.property_id, data.payment_type)
  return inTransaction(() => {
    const row = insertCashTransaction(data, participantId)
    if (byUser) refreshServiceStatusForRow(row)
    return row
  })
}

/** Writes an entry together with the collection or payment of its account. */
export function createCariLinkedCashTransaction(
  data: CashEntryInput,
  { byUser = false, participantId = null }: NewRowOptions = {},
): CashTransaction | LinkedCheck {
  if (byUser) assertNewEntryAllowed(data)
  assertEntryComplete(data)
  const cariAccountId = requireCariAccountId(data.cari_account_id)
  const accruesPayable = data.accrue_payable === true
  if (accruesPayable) assertAccrualAllowed(data, cariAccountId)

  if (data.payment_type === KASA_CEK_VALUE) {
    return inTransaction(() => {
      const movementId = postToAccount(data, cariAccountId)
      return {
        ...createCheckFromCashData(data, { cariAccountId, movementId }),
        related_cari_transaction_id: movementId,
      }
    })
  }

  assertPropertyUsable(data.property_id, data.payment_type)
  return inTransaction(() => {
    const { id } = insertCashTransaction({ ...data, related_cari_account_id: cariAccountId }, participantId)
    // Owed before it is paid, so that the payment closes it and the account's balance stays as it was.
    if (accruesPayable) postAccrual(data, cariAccountId, id)
    linkToCariTransaction(id, postToAccount(data, cariAccountId))
    const row = requireRow(id)
    if (byUser) refreshServiceStatusForRow(row)
    return row
  })
}

/** An entry's movement is not edited but replaced, so that it always matches the entry and the account shows both. */
export function updateCashTransaction(
  id: number,
  data: CashEntryInput,
  { byUser = false }: ActorOption = {},
): CashTransaction {
  const row = requireRow(id)
  if (row.is_cancelled) throw new Error(t('errCore.kasa_movement_cancelled_edit'))
  if (byUser) {
    assertEditAllowed(row, data)
    if (findCheckSources([id]).has(id)) {
      assertCheckSourcedUnchanged(row, data)
      return updateColumns(id, { description: data.description || null })
    }
  }
  assertEntryComplete(data)
  const cariAccountId = data.cari_account_id ? requireCariAccountId(data.cari_account_id) : null
  const property = editedProperty(row, data)

  return inTransaction(() => {
    if (row.related_cari_transaction_id) cancelCariTransaction(row.related_cari_transaction_id)
    const movementId = cariAccountId && postToAccount(data, cariAccountId)
    if (cariAccountId) {
      // An agency credit and its payment must fall into the same period of the account's statement.
      moveCariTransactions(cariAccountId, listActiveAccrualCariTransactionIds([id]), {
        date: data.transaction_date,
        description: data.description || null,
      })
    }
    const edited = updateColumns(id, {
      ...enteredColumns(data),
      ...property,
      related_cari_account_id: cariAccountId,
      related_cari_transaction_id: movementId,
      cash_account_id: data.cash_account_id || row.cash_account_id || getDefaultCashAccountId(),
    })
    if (byUser) refreshServiceStatusForRow(row)
    return edited
  })
}

/** Settles nothing anew: the row's movement is renamed with it and stays what it has paid. */
export function renameCashTransaction(id: number, description: string): void {
  const { related_cari_transaction_id: movementId } = updateColumns(id, { description })
  if (movementId) renameCariTransaction(movementId, description)
}

/** Names the movement of a row that was written before it, and its account: an edit keeps only what both name. */
export function linkToCariTransaction(id: number, cariTransactionId: number): void {
  statement(`
    UPDATE cash_transactions SET related_cari_transaction_id = @cariTransactionId,
      related_cari_account_id = (SELECT cari_account_id FROM cari_transactions WHERE id = @cariTransactionId)
    WHERE id = @id`).run({ id, cariTransactionId })
}

export function cancelCashTransaction(id: number, options: ActorOption = {}): Done {
  cancelRows([id], options)
  return { success: true }
}

/** All or none. */
export function bulkCancelCashTransactions(
  ids: readonly number[] | null | undefined,
  options: ActorOption = {},
): DoneMany {
  if (ids?.length) cancelRows(ids, options)
  return { success: true, count: ids?.length ?? 0 }
}

/** Takes the rows back together with the movements and agency credits that were written with them. */
function cancelRows(ids: readonly number[], { byUser = false }: ActorOption): void {
  const rows = [...new Set(ids)].map(requireRow).filter(row => !row.is_cancelled)
  const liveIds = rows.map(row => row.id)
  if (byUser) assertNotSourced(liveIds, 'cancel')

  settleAccountsOnce(() => {
    for (const row of rows) {
      markCancelled('cash_transactions', row.id)
      if (row.related_cari_transaction_id) cancelCariTransaction(row.related_cari_transaction_id)
    }
    for (const accrualId of listActiveAccrualCariTransactionIds(liveIds)) cancelCariTransaction(accrualId)
    if (byUser) {
      for (const row of rows) {
        refreshServiceStatusForRow(row)
        reopenMonthOfReceipt(row)
      }
    }
  })
}

function requireRow(id: number): CashTransaction {
  const row = getCashTransactionById(id)
  if (!row) throw new Error(t('errCore.kasa_movement_not_found'))
  return row
}

/** The account's side of an entry: what came in was collected from it, what went out was paid to it. */
function postToAccount(data: CashEntryInput, cariAccountId: number): number {
  const type = data.transaction_type === 'income' ? 'collection' : 'payment'
  return createCariTransaction(movementOf(data, cariAccountId, type)).id
}

/** What an agency is owed from the moment it is paid; taken back with the payment. */
function postAccrual(data: CashEntryInput, cariAccountId: number, cashTransactionId: number): void {
  createCariTransaction(movementOf(data, cariAccountId, 'credit'), { cashTransactionId })
}

function movementOf(data: CashEntryInput, cariAccountId: number, type: CariTransactionType): CariTransactionInput {
  return {
    cari_account_id: cariAccountId,
    transaction_type: type,
    amount_kurus: data.amount_kurus,
    description: data.description,
    transaction_date: data.transaction_date,
  }
}

function insertCashTransaction(data: CashEntryInput, participantId: number | null): CashTransaction {
  const id = insertRow('cash_transactions', {
    ...enteredColumns(data),
    hotel_reservation_id: data.hotel_reservation_id || null,
    vehicle_rental_id: data.vehicle_rental_id || null,
    visa_application_id: data.visa_application_id || null,
    insurance_id: data.insurance_id || null,
    travel_participant_id: participantId,
    property_id: data.property_id || null,
    rent_period: data.rent_period || null,
    related_cari_account_id: data.related_cari_account_id || null,
    cash_account_id:
      data.cash_account_id ||
      getAccountIdForPayment(data.payment_type, data.transaction_type) ||
      getDefaultCashAccountId(),
  })
  return requireRow(id)
}

function updateColumns(id: number, columns: Partial<CashTransaction>): CashTransaction {
  updateRow('cash_transactions', id, columns)
  return requireRow(id)
}

/** What a new and an edited entry take from the form alike; empty values are stored as NULL. */
function enteredColumns(data: CashEntryInput) {
  return {
    transaction_type: data.transaction_type,
    amount_kurus: Number(data.amount_kurus),
    transaction_date: data.transaction_date,
    description: data.description || null,
    category: data.category || null,
    payment_type: data.payment_type || null,
    tour_id: data.tour_id || null,
    provider: data.provider || null,
    ticket_no: data.ticket_no || null,
    passenger_name: data.passenger_name || null,
    card_holder: data.card_holder || null,
    card_no: normalizeCardNo(data.card_no),
    bank_name: data.bank_name || null,
    iban: data.iban || null,
  }
}

/** Only the last four digits are ever stored, whatever a caller sends. */
function normalizeCardNo(cardNo: unknown): string | null {
  return (
    String(cardNo ?? '')
      .replace(/\D/g, '')
      .slice(-4) || null
  )
}
