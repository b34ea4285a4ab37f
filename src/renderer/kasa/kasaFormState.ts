import type {
  CashAccount,
  CashEntryInput,
  CashListRow,
  CashPaymentType,
  CashTransactionType,
} from '../../shared/api/kasa'
import { t } from '../i18n'
import { positiveAmountError } from '../kit/checks'
import type { FieldErrors } from '../kit/useForm'
import { suggestCashAccountId } from '../utils/cashAccountSuggest'
import { todayStr } from '../utils/dates'
import { AIRLINE_PROVIDERS } from '../utils/labels'
import { formatKurus, parseAmountToKurusOrZero } from '../utils/money'

export interface KasaFormValues {
  transaction_type: CashTransactionType
  /** As typed. */
  amount: string
  transaction_date: string
  category: string
  payment_type: CashPaymentType | ''
  description: string
  /** Null until the user picks one by hand; see `cashAccountOf`. */
  cash_account_id: string | null
  cari_account_id: string
  tour_id: string
  property_id: string
  provider: string
  provider_custom: string
  ticket_no: string
  passenger_name: string
  card_holder: string
  card_no: string
  bank_name: string
  iban: string
  check_no: string
  check_drawer: string
  check_bank: string
  check_due_date: string
}

export function emptyKasaForm(): KasaFormValues {
  return {
    transaction_type: 'income',
    amount: '',
    transaction_date: todayStr(),
    category: '',
    payment_type: '',
    description: '',
    cash_account_id: null,
    cari_account_id: '',
    tour_id: '',
    property_id: '',
    provider: '',
    provider_custom: '',
    ticket_no: '',
    passenger_name: '',
    card_holder: '',
    card_no: '',
    bank_name: '',
    iban: '',
    check_no: '',
    check_drawer: '',
    check_bank: '',
    check_due_date: '',
  }
}

export function toKasaFormValues(row: CashListRow): KasaFormValues {
  const isListed = AIRLINE_PROVIDERS.some(({ value }) => value === row.provider)
  return {
    ...emptyKasaForm(),
    transaction_type: row.transaction_type,
    amount: formatKurus(row.amount_kurus),
    transaction_date: row.transaction_date.slice(0, 10),
    category: row.category ?? '',
    payment_type: row.payment_type ?? '',
    description: row.description ?? '',
    cari_account_id: String(row.related_cari_account_id ?? ''),
    tour_id: String(row.tour_id ?? ''),
    property_id: String(row.property_id ?? ''),
    provider: row.provider && !isListed ? 'other' : (row.provider ?? ''),
    provider_custom: isListed ? '' : (row.provider ?? ''),
    ticket_no: row.ticket_no ?? '',
    passenger_name: row.passenger_name ?? '',
    card_holder: row.card_holder ?? '',
    card_no: row.card_no ?? '',
    bank_name: row.bank_name ?? '',
    iban: row.iban ?? '',
  }
}

/**
 * The cash account that the form shows and saves: the one picked by hand, else the one that suits the payment. A stored
 * entry moves to another account only where the user can see it: with a changed payment and a choice of accounts.
 */
export function cashAccountOf(
  values: KasaFormValues,
  activeAccounts: readonly CashAccount[],
  stored?: CashListRow,
): string {
  const { cash_account_id, payment_type, transaction_type } = values
  if (cash_account_id !== null) return cash_account_id
  const storedId = String(stored?.cash_account_id ?? '')
  const isPaidAsStored = payment_type === (stored?.payment_type ?? '') && transaction_type === stored?.transaction_type
  if (stored && (isPaidAsStored || activeAccounts.length < 2)) return storedId
  return suggestCashAccountId(activeAccounts, payment_type, transaction_type) || storedId
}

export function checkAmount({ amount }: KasaFormValues): FieldErrors<KasaFormValues> {
  return { amount: positiveAmountError(amount) }
}

/** A new entry paid by cheque becomes a cheque, which needs more than an entry does. */
export function checkNewEntry(values: KasaFormValues): FieldErrors<KasaFormValues> {
  const isCheck = values.payment_type === 'cek'
  return {
    ...checkAmount(values),
    check_drawer: isCheck && !values.check_drawer.trim() ? t('kasa.check_drawer_required') : undefined,
    check_due_date: isCheck && !values.check_due_date ? t('kasa.check_due_required') : undefined,
  }
}

export function toNewEntry(values: KasaFormValues, cashAccountId: string): CashEntryInput {
  const isCheck = values.payment_type === 'cek'
  return {
    ...toEntry(values, cashAccountId),
    check_no: (isCheck && values.check_no.trim()) || null,
    check_drawer: (isCheck && values.check_drawer.trim()) || null,
    check_bank: (isCheck && values.check_bank.trim()) || null,
    check_due_date: isCheck ? values.check_due_date : null,
  }
}

/** Details of another kind of payment or income may still be typed, but are no part of the entry. */
export function toEntry(values: KasaFormValues, cashAccountId: string): CashEntryInput {
  const isAirline = values.category === 'airline_revenue'
  const isCard = values.payment_type === 'card'
  const isTransfer = values.payment_type === 'transfer'
  return {
    ...toPlainEntry(values),
    cash_account_id: Number(cashAccountId) || null,
    cari_account_id: Number(values.cari_account_id) || null,
    tour_id: Number(values.tour_id) || null,
    property_id: (values.payment_type !== 'cek' && Number(values.property_id)) || null,
    ...(isAirline ? ticketOf(values) : NO_TICKET),
    card_holder: (isCard && values.card_holder.trim()) || null,
    card_no: (isCard && values.card_no.trim()) || null,
    bank_name: (isTransfer && values.bank_name.trim()) || null,
    iban: (isTransfer && values.iban.trim()) || null,
  }
}

/** What every form for a cash entry asks, wherever it stands. */
export type PlainEntryValues = Pick<
  KasaFormValues,
  'transaction_type' | 'amount' | 'transaction_date' | 'category' | 'payment_type' | 'description'
>

export function toPlainEntry(values: PlainEntryValues): CashEntryInput {
  return {
    transaction_type: values.transaction_type,
    amount_kurus: parseAmountToKurusOrZero(values.amount),
    transaction_date: values.transaction_date,
    category: values.category || null,
    payment_type: values.payment_type || null,
    description: values.description.trim() || null,
  }
}

export type TicketValues = Pick<KasaFormValues, 'provider' | 'provider_custom' | 'ticket_no' | 'passenger_name'>

const NO_TICKET = { provider: null, ticket_no: null, passenger_name: null }

export function ticketOf({ provider, provider_custom, ticket_no, passenger_name }: TicketValues) {
  return {
    provider: (provider === 'other' && provider_custom.trim()) || provider || null,
    ticket_no: ticket_no.trim() || null,
    passenger_name: passenger_name.trim() || null,
  }
}
