import type { DocumentHeader, DocumentInput } from '../../../shared/api/trade'
import {
  cancelCariTransaction,
  createCariTransaction,
  getCariTransaction,
  renameCariTransaction,
} from '../cari/cariService'
import { createCheck, softDeleteCheck } from '../cek/checkService'
import { cancelCashTransaction, createCashTransaction, getCashTransactionById } from '../kasa/cashService'
import type { DocumentKind } from './kinds'

/** A document's one money record: a cash row, a pending cheque or a movement of its account. */

type MoneyLinks = Pick<
  DocumentHeader,
  'related_cash_transaction_id' | 'related_cari_transaction_id' | 'related_check_id'
>

export const NO_MONEY: MoneyLinks = {
  related_cash_transaction_id: null,
  related_cari_transaction_id: null,
  related_check_id: null,
}

interface Payment {
  documentId: number
  /** Stands in the books where the document has no description. */
  text: string
  date: string
  amountKurus: number
}

export function postMoney(kind: DocumentKind, input: DocumentInput, payment: Payment): MoneyLinks {
  const { documentId, text, date, amountKurus } = payment
  // Where nothing is given away, the ledgers themselves refuse an amount of zero.
  if (amountKurus === 0 && kind.givesAway) return NO_MONEY

  if (input.payment_type === 'cek') {
    const check = createCheck({
      ...kind.check,
      [kind.checkLink]: documentId,
      amount_kurus: amountKurus,
      check_no: input.check_no,
      bank_name: input.check_bank,
      drawer: input.check_drawer,
      issue_date: date,
      due_date: input.check_due_date || date,
      cari_account_id: input.cari_account_id,
      notes: input.description,
    })
    return { ...NO_MONEY, related_check_id: check.id }
  }

  const entry = { amount_kurus: amountKurus, description: input.description || text, transaction_date: date }
  if (input.payment_type === 'cari') {
    const movement = createCariTransaction({
      ...entry,
      transaction_type: kind.cariType,
      cari_account_id: input.cari_account_id!,
    })
    return { ...NO_MONEY, related_cari_transaction_id: movement.id }
  }

  const { payment_type, cash_account_id } = input
  const row = createCashTransaction({ ...entry, ...kind.cash, payment_type, cash_account_id })
  return { ...NO_MONEY, related_cash_transaction_id: row.id }
}

/** An account's movement stays while its figures do: written anew, it would lose what is paid of it. */
export function replaceMoney(
  kind: DocumentKind,
  stored: MoneyLinks,
  input: DocumentInput,
  payment: Payment,
): MoneyLinks {
  const { related_cari_transaction_id: movementId } = stored
  const movement = movementId && input.payment_type === 'cari' && getCariTransaction(movementId)
  const hasSameFigures =
    movement &&
    !movement.is_cancelled &&
    movement.cari_account_id === input.cari_account_id &&
    movement.amount_kurus === payment.amountKurus &&
    movement.transaction_date === payment.date
  if (hasSameFigures) {
    renameCariTransaction(movement.id, input.description || payment.text)
    return { ...NO_MONEY, related_cari_transaction_id: movement.id }
  }
  reverseMoney(stored)
  return postMoney(kind, input, payment)
}

/** A cheque goes whatever its status, and takes with it what its clearing or bouncing posted. */
export function reverseMoney(links: MoneyLinks): void {
  if (links.related_cash_transaction_id) cancelCashTransaction(links.related_cash_transaction_id)
  if (links.related_cari_transaction_id) cancelCariTransaction(links.related_cari_transaction_id)
  if (links.related_check_id) softDeleteCheck(links.related_check_id)
}

/** An edit that names no cash account leaves the money where it is; null lets the cash book choose. */
export function cashAccountOfEdit(kind: DocumentKind, stored: DocumentHeader, input: DocumentInput): number | null {
  if (input.cash_account_id) return input.cash_account_id
  const isRoutedAnew = kind.routesCashByPaymentType && input.payment_type !== stored.payment_type
  if (isRoutedAnew || !stored.related_cash_transaction_id) return null
  return getCashTransactionById(stored.related_cash_transaction_id)?.cash_account_id ?? null
}
