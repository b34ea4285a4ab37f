import type { CashPaymentType } from '../../../shared/api/kasa'
import { isPositiveAmount } from '../../../shared/api/rules'
import { type TextKey, t } from '../../i18n'
import { isValidCalendarDate } from '../../utils/dateUtils'
import { isEmpty } from '../../utils/fields'
import { getCashAccountById } from '../kasa/cashAccountService'

/** What money received for a record must fulfil. The cash book's writer takes any type, date and cash account. */

const SERVICE_PAYMENT_TYPES: readonly CashPaymentType[] = ['cash', 'card', 'transfer', 'other']

export interface CheckedPayment {
  amount_kurus: number
  transaction_date: string
  payment_type: CashPaymentType | null
  cash_account_id: number | null
}

export type PaymentTexts = Record<'date' | 'cheque' | 'type' | 'missingAccount' | 'inactiveAccount', TextKey>

const TEXTS: PaymentTexts = {
  date: 'errTravel.payment_date_invalid',
  cheque: 'errTravel.payment_cheque_unsupported',
  type: 'errTravel.payment_type_invalid',
  missingAccount: 'errTravel.payment_cash_account_invalid',
  inactiveAccount: 'errTravel.payment_cash_account_invalid',
}

/** The fields as the cash book takes them, checked in this order. */
export function checkPayment(data: { [Field in keyof CheckedPayment]?: unknown }): CheckedPayment {
  const amountKurus = Number(data.amount_kurus)
  if (!isPositiveAmount(amountKurus)) throw new Error(t('errTravel.payment_amount_invalid'))
  return {
    amount_kurus: amountKurus,
    transaction_date: checkPaymentDate(data.transaction_date),
    payment_type: checkPaymentType(data.payment_type),
    cash_account_id: checkCashAccount(data.cash_account_id),
  }
}

export function checkPaymentDate(date: unknown, texts = TEXTS): string {
  if (!isValidCalendarDate(date)) throw new Error(t(texts.date))
  return date
}

/** A cheque would wait in the cheque register, and the record would not count it as paid. */
export function checkPaymentType(type: unknown, texts = TEXTS): CashPaymentType | null {
  if (isEmpty(type)) return null
  if (type === 'cek') throw new Error(t(texts.cheque))
  const known = SERVICE_PAYMENT_TYPES.find(candidate => candidate === type)
  if (!known) throw new Error(t(texts.type))
  return known
}

export function checkCashAccount(id: unknown, texts = TEXTS): number | null {
  if (isEmpty(id)) return null
  const account = getCashAccountById(Number(id))
  if (!account) throw new Error(t(texts.missingAccount))
  if (!account.is_active) throw new Error(t(texts.inactiveAccount))
  return account.id
}

export function assertWithinRemaining({
  amountKurus,
  remainingKurus,
}: {
  amountKurus: number
  remainingKurus: number
}) {
  if (remainingKurus <= 0) throw new Error(t('errTravel.payment_nothing_due'))
  if (amountKurus > remainingKurus) throw new Error(t('errTravel.payment_exceeds_remaining'))
}
