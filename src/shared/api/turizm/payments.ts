import type { CashPaymentType, CashTransaction } from '../kasa'

export type PaymentStatus = 'odenmedi' | 'kismi' | 'odendi'

/** How and where money was received. Without a cash account, the cash book chooses one by the payment type. */
export interface PaymentMethod {
  /** A cheque is refused: it would wait in the cheque register and not count as paid. */
  payment_type?: CashPaymentType | '' | null
  cash_account_id?: number | null
}

/** A payment on a record or from an agency. */
export interface PaymentInput extends PaymentMethod {
  amount_kurus: number
  transaction_date: string
  description?: string | null
}

/** What is paid together with a new visa application or participant; without a date, today. */
export interface UpfrontPayment extends PaymentMethod {
  paid_kurus?: number | null
  payment_date?: string | null
}

export interface PaymentResult {
  cash: CashTransaction
  paid_kurus: number
  remaining_kurus: number
}

export interface ServicePaymentResult extends PaymentResult {
  /** Null for a visa application, which stores none. */
  payment_status: PaymentStatus | null
}

/** The columns that every record of the travel office has. */
export interface StoredRecord {
  id: number
  notes: string | null
  is_deleted: 0 | 1
  deleted_at: string | null
  created_at: string
  updated_at: string
}
