import type { Check, CheckStatus } from '../../../shared/api/cek'
import type { Done } from '../../../shared/api/contract'
import { inTransaction, statement } from '../../database/db'
import { timeStamp, updateRow } from '../../database/rows'
import { t } from '../../i18n'
import { todayLocal } from '../../utils/dateUtils'
import {
  cancelCariTransaction,
  createCariTransaction,
  getCariTransaction,
  settleAccountsOnce,
} from '../cari/cariService'
import { getCashAccountById, getDefaultCashAccountId } from '../kasa/cashAccountService'
import { cancelCashTransaction, createCashTransaction, linkToCariTransaction } from '../kasa/cashService'
import { requireCheck } from './register'

const VALID_STATUSES: readonly CheckStatus[] = ['pending', 'cleared', 'cancelled', 'bounced']

/** Moves a pending cheque, once and for good, and posts what that means for the cash book and the account. */
export function updateCheckStatus(id: number, status: CheckStatus): Check {
  if (!VALID_STATUSES.includes(status)) throw new Error(t('errCore.cek_status_invalid'))
  const check = requireCheck(id)
  if (check.status === status) return check
  if (check.status !== 'pending') {
    throw new Error(t('errCore.cek_already_status', { from: statusLabel(check.status), to: statusLabel(status) }))
  }
  return inTransaction(() => {
    updateRow('checks', id, { status, cleared_at: status === 'cleared' ? timeStamp() : null })
    if (status === 'cleared') postClearing(check)
    else if (status === 'cancelled') cancelLiveMovement(check.cari_transaction_id)
    else if (status === 'bounced') postBounce(check)
    return requireCheck(id)
  })
}

/** Takes a cheque out of the register together with everything it posted. */
export function softDeleteCheck(id: number): Done {
  const check = statement<Check>('SELECT * FROM checks WHERE id = ?').get(id)
  if (!check) return { success: true }
  return settleAccountsOnce(() => {
    if (check.cash_transaction_id) cancelCashTransaction(check.cash_transaction_id)
    // The collection and the bounce debt of old cheques offset each other; with only one of them known, both stay.
    const isOldBounce =
      check.status === 'bounced' && check.check_type === 'received' && !check.bounce_cari_transaction_id
    if (!isOldBounce) {
      cancelLiveMovement(check.bounce_cari_transaction_id)
      cancelLiveMovement(check.cari_transaction_id)
    }
    updateRow('checks', id, { is_deleted: 1 })
    return { success: true }
  })
}

function postClearing(check: Check): void {
  const isReceived = check.check_type === 'received'
  const description = t(isReceived ? 'errCore.desc_check_collection' : 'errCore.desc_check_payment', {
    label: checkLabel(check),
  })
  const date = todayLocal()
  // Cheques of other roads have told the account already, or never will.
  const accountToPost = check.source_type === 'manual' && !check.cari_transaction_id ? check.cari_account_id : null
  const cashRow = createCashTransaction(
    {
      transaction_type: isReceived ? 'income' : 'expense',
      amount_kurus: check.amount_kurus,
      description,
      category: check.category || (isReceived ? 'collection' : 'expense'),
      transaction_date: date,
      payment_type: 'cek',
      cash_account_id: usableCashAccountId(check.cash_account_id),
      related_cari_account_id: accountToPost,
    },
    { fromCheck: true },
  )
  statement('UPDATE checks SET cash_transaction_id = ? WHERE id = ?').run(cashRow.id, check.id)
  if (!accountToPost) return
  const movement = createCariTransaction({
    cari_account_id: accountToPost,
    transaction_type: isReceived ? 'collection' : 'payment',
    amount_kurus: check.amount_kurus,
    description,
    transaction_date: date,
  })
  statement('UPDATE checks SET cari_transaction_id = ? WHERE id = ?').run(movement.id, check.id)
  linkToCariTransaction(cashRow.id, movement.id)
}

function postBounce(check: Check): void {
  if (check.check_type === 'issued') {
    // No money left, so the payment written with the cheque falls and the supplier is owed again.
    cancelLiveMovement(check.cari_transaction_id)
  } else if (check.cari_account_id) {
    const movement = createCariTransaction({
      cari_account_id: check.cari_account_id,
      transaction_type: 'debt',
      amount_kurus: check.amount_kurus,
      description: t('errCore.desc_check_bounced', { label: checkLabel(check) }),
      transaction_date: todayLocal(),
    })
    statement('UPDATE checks SET bounce_cari_transaction_id = ? WHERE id = ?').run(movement.id, check.id)
  }
}

function cancelLiveMovement(cariTransactionId: number | null): void {
  if (cariTransactionId && getCariTransaction(cariTransactionId)) cancelCariTransaction(cariTransactionId)
}

/** An account closed since the cheque was written must not stop the cheque from clearing. */
function usableCashAccountId(chosenId: number | null): number | null {
  return chosenId && getCashAccountById(chosenId)?.is_active ? chosenId : getDefaultCashAccountId()
}

function checkLabel(check: Check): string {
  return check.check_no || `#${check.id}`
}

function statusLabel(status: CheckStatus): string {
  return t(`errCore.cek_status_${status}`)
}
