import {
  type DepositInput,
  type EqualSplit,
  MAX_EQUAL_SPLIT_PEOPLE,
  MIN_EQUAL_SPLIT_PEOPLE,
  type TabAfterDeposit,
} from '../../../../shared/api/restoran/tabMoney'
import { type OpenTabDetail, TAB_PAYMENT_TYPES, type TabPayment } from '../../../../shared/api/restoran/tabRecords'
import { isPositiveAmount, isPositiveInt } from '../../../../shared/api/rules'
import { statement } from '../../../database/db'
import { markCancelled } from '../../../database/rows'
import { type TextKey, t, tableCaption } from '../../../i18n'
import { todayLocal } from '../../../utils/dateUtils'
import { getCashAccountById } from '../../kasa/cashAccountService'
import { cancelCashTransaction, createCashTransaction } from '../../kasa/cashService'
import { insertRow } from '../rows'
import { ITEM_NOTE, optionalText } from '../texts'
import { assertExpectedKurus, changeTab, freshDetail } from './change'
import { getTabRow, remainingKurusOf, requireOpenTab } from './tabRows'

/** Partial payments by amount. Their money is in the cash book at once; the closing sale posts only the rest. */

const TAB_PAYMENT_CATEGORY = 'sale'

export function addTabPayment(tabId: number, data: DepositInput): TabAfterDeposit {
  return changeTab(tabId, tab => {
    assertDepositComplete(data)
    const { amount_kurus, payment_type, cash_account_id } = data
    const note = optionalText(data.note, ITEM_NOTE)
    assertUsableCashAccount(cash_account_id, 'restoran.err_payment_cash_account_invalid')
    const remainingKurus = remainingKurusOf(tabId)
    assertExpectedKurus(data.expected_remaining_kurus, remainingKurus)
    if (amount_kurus > remainingKurus) throw new Error(t('restoran.err_payment_exceeds_remaining'))

    const income = createCashTransaction({
      transaction_type: 'income',
      transaction_date: todayLocal(),
      category: TAB_PAYMENT_CATEGORY,
      description: tableCaption('restoran.tab_payment_description', tab.table_no),
      amount_kurus,
      payment_type,
      cash_account_id,
    })
    const links = { open_tab_id: tabId, cash_transaction_id: income.id, cash_account_id: income.cash_account_id }
    return { payment_id: insertRow('open_tab_payments', { ...links, amount_kurus, payment_type, note }) }
  })
}

export function cancelTabPayment(paymentId: number): OpenTabDetail {
  const deposit = statement<TabPayment>('SELECT * FROM open_tab_payments WHERE id = ?').get(paymentId)
  if (!deposit) throw new Error(t('restoran.err_payment_not_found'))
  if (deposit.is_cancelled) return freshDetail(deposit.open_tab_id)
  if (deposit.sale_id !== null || getTabRow(deposit.open_tab_id)?.status !== 'open') {
    throw new Error(t('restoran.err_payment_tab_closed'))
  }
  return changeTab(deposit.open_tab_id, () => {
    if (deposit.cash_transaction_id) cancelCashTransaction(deposit.cash_transaction_id)
    markCancelled('open_tab_payments', paymentId)
  })
}

/** A proposal only: each slice is taken as a deposit of its own. */
export function equalSplitForTab(tabId: number, people: number): EqualSplit {
  requireOpenTab(tabId)
  const remainingKurus = remainingKurusOf(tabId)
  return { remaining_kurus: remainingKurus, people, slices: computeEqualSplit(remainingKurus, people) }
}

/** Without an account the cash book chooses one by the payment type. */
export function assertUsableCashAccount(id: number | null | undefined, refusalKey: TextKey): void {
  if (id === undefined || id === null) return
  if (!isPositiveInt(id) || !getCashAccountById(id)?.is_active) throw new Error(t(refusalKey))
}

function computeEqualSplit(remainingKurus: number, people: number): number[] {
  if (people < MIN_EQUAL_SPLIT_PEOPLE || people > MAX_EQUAL_SPLIT_PEOPLE || remainingKurus < people) {
    throw new Error(t('restoran.err_split_people_invalid'))
  }
  const leftOverKurus = remainingKurus % people
  const sliceKurus = (remainingKurus - leftOverKurus) / people
  return Array.from({ length: people }, (_, person) => (person < leftOverKurus ? sliceKurus + 1 : sliceKurus))
}

function assertDepositComplete({ amount_kurus, payment_type, expected_remaining_kurus }: DepositInput): void {
  if (!isPositiveAmount(amount_kurus)) throw new Error(t('restoran.err_payment_amount_invalid'))
  if (['cari', 'cek'].includes(payment_type)) throw new Error(t('restoran.err_payment_type_not_allowed'))
  if (!TAB_PAYMENT_TYPES.includes(payment_type)) throw new Error(t('restoran.err_payment_type_invalid'))
  if (expected_remaining_kurus === undefined || expected_remaining_kurus === null) {
    throw new Error(t('restoran.err_payment_expected_required'))
  }
}
