import { type Done, request, secretRequest } from '../contract'
import type { CashTransaction } from '../kasa'
import { isPlainObject, isPositiveInt } from '../rules'
import type { PaymentMethod, StoredRecord, UpfrontPayment } from './payments'

/** The columns that link a participant, and a cash row, to a record. */
export const PARENT_COLUMNS = [
  'tour_id',
  'hotel_reservation_id',
  'vehicle_rental_id',
  'insurance_id',
  'visa_application_id',
] as const
export type ParentColumn = (typeof PARENT_COLUMNS)[number]

/** Exactly one of them is set. */
export type ParentRef = { [Column in ParentColumn]?: number | null }

export interface Participant extends StoredRecord, Record<ParentColumn, number | null> {
  /** The account that owes the participant's price. */
  cari_account_id: number | null
  full_name: string
  birth_date: string | null
  phone: string | null
  email: string | null
  /** Identity or passport number. */
  national_id: string | null
  price_kurus: number
  debt_cari_transaction_id: number | null
}

export interface ParticipantView extends Participant {
  cari_name: string | null
  paid_kurus: number
  remaining_kurus: number
}

/** In an update, a field that is left out keeps its value. */
export type ParticipantFields = {
  [Field in
    | 'full_name'
    | 'birth_date'
    | 'phone'
    | 'email'
    | 'national_id'
    | 'price_kurus'
    | 'notes'
    | 'cari_account_id']?: Participant[Field] | null
}

interface Repeatable {
  /** A request that comes again under the same id writes nothing and gets the first answer. */
  request_id?: string | null
}

export interface NewParticipant extends ParentRef, ParticipantFields, Repeatable {
  payment?: UpfrontPayment | null
}

export interface ParticipantPaymentInput extends PaymentMethod, Repeatable {
  amount_kurus: number
  /** Today when left out. */
  date?: string | null
}

export type ParticipantPayment = Pick<
  CashTransaction,
  | 'id'
  | 'amount_kurus'
  | 'transaction_date'
  | 'payment_type'
  | 'cash_account_id'
  | 'description'
  | 'related_cari_account_id'
>

export interface ParticipantSummary {
  participant: Participant & { cari_name: string | null }
  price_kurus: number
  paid_kurus: number
  remaining_kurus: number
  /** The live ones, oldest first. */
  payments: ParticipantPayment[]
}

/** What carries an identity number is secret, so that no refusal quotes it into the log. */
export const participants = {
  list: request<(ref: ParentRef) => ParticipantView[]>('turizm:participants:list', isPlainObject),
  create: secretRequest<(data: NewParticipant) => ParticipantView>('turizm:participants:create', isPlainObject),
  update: secretRequest<(id: number, data: ParticipantFields) => ParticipantView>(
    'turizm:participants:update',
    isPositiveInt,
    isPlainObject,
  ),
  delete: request<(id: number) => Done>('turizm:participants:delete', isPositiveInt),
  summary: request<(id: number) => ParticipantSummary | null>('turizm:participants:summary', isPositiveInt),
  addPayment: request<(id: number, data: ParticipantPaymentInput) => ParticipantSummary>(
    'turizm:participants:addPayment',
    isPositiveInt,
    isPlainObject,
  ),
}
