import { type Done, type DoneMany, request } from '../contract'
import type { EntitySummary } from '../kasa'
import { isNonEmptyIntArray, isPlainObject, isPositiveInt } from '../rules'
import type {
  PaymentInput,
  PaymentMethod,
  PaymentStatus,
  ServicePaymentResult,
  StoredRecord,
  UpfrontPayment,
} from './payments'

/** What a travel office sells besides tours. */
export type ServiceKind = 'hotel' | 'vehicle' | 'insurance' | 'visa'

export type VisaStatus = 'beklemede' | 'randevu_alindi' | 'onaylandi' | 'reddedildi' | 'teslim_edildi'

export interface ServiceColumns extends StoredRecord {
  /** The customer's account, which owes the price. */
  cari_account_id: number | null
  tour_id: number | null
  /** The live debt of the price. */
  related_cari_transaction_id: number | null
}

/** Both follow from the record's cash rows. */
export interface StoredStatus {
  payment_status: PaymentStatus
  paid_date: string | null
}

export interface HotelColumns extends ServiceColumns, StoredStatus {
  hotel_name: string
  room_type: string | null
  check_in_date: string
  check_out_date: string
  /** The number of participants, while there are any. */
  pax: number
  room_count: number
  price_per_night_kurus: number
  total_kurus: number
}

export interface VehicleColumns extends ServiceColumns, StoredStatus {
  vehicle_desc: string
  plate: string | null
  rental_company: string | null
  start_date: string
  end_date: string
  daily_rate_kurus: number
  total_kurus: number
}

export interface InsuranceColumns extends ServiceColumns, StoredStatus {
  insured_name: string
  insurance_company: string
  policy_no: string | null
  start_date: string
  end_date: string
  premium_kurus: number
  /** What the insurer grants; nothing follows from it. */
  commission_kurus: number
}

export interface VisaColumns extends ServiceColumns {
  applicant_name: string
  country: string
  visa_type: string | null
  application_date: string
  appointment_date: string | null
  result_date: string | null
  status: VisaStatus
  fee_kurus: number
}

export interface ServiceColumnsOf {
  hotel: HotelColumns
  vehicle: VehicleColumns
  insurance: InsuranceColumns
  visa: VisaColumns
}

export interface ServiceFigures {
  cari_name: string | null
  tour_name: string | null
  /** With participants, this and the remaining amount are theirs. */
  paid_kurus: number
  remaining_kurus: number
  participant_count: number
  participant_price_kurus: number
  participant_paid_kurus: number
}

export type ServiceRecordView<Kind extends ServiceKind = ServiceKind> = ServiceColumnsOf[Kind] & ServiceFigures
export type HotelReservation = ServiceRecordView<'hotel'>
export type VehicleRental = ServiceRecordView<'vehicle'>
export type TravelInsurance = ServiceRecordView<'insurance'>
export type VisaApplication = ServiceRecordView<'visa'>

type Derived = Exclude<keyof StoredRecord, 'notes'> | 'related_cari_transaction_id' | 'total_kurus'

/**
 * What a form may give; in an update, a field that is left out keeps its value. The status `odendi` books what is not
 * yet paid as an automatic income.
 */
export type ServiceFields<Kind extends ServiceKind> = {
  [Column in Exclude<keyof ServiceColumnsOf[Kind], Derived>]?: ServiceColumnsOf[Kind][Column] | null
}

/** Taken with a new record, on its paid date or else today. */
export interface Deposit extends PaymentMethod {
  paid_kurus?: number | null
}

interface PaidAtCreation {
  hotel: Deposit
  vehicle: Deposit
  insurance: Deposit
  visa: { payment?: UpfrontPayment | null }
}

export type NewService<Kind extends ServiceKind> = ServiceFields<Kind> & PaidAtCreation[Kind]

export interface ServiceFilters {
  search?: string | null
  cari_account_id?: number | '' | null
  tour_id?: number | '' | null
  /** Not for visa applications. */
  payment_status?: PaymentStatus | '' | null
  /** Hotel reservations only: the stay lies wholly between the two. */
  date_from?: string | null
  date_to?: string | null
  /** Visa applications only. */
  status?: VisaStatus | '' | null
  country?: string | null
}

/** The name under which a summary holds its record. */
export const SUMMARY_KEYS = {
  hotel: 'reservation',
  vehicle: 'rental',
  insurance: 'insurance',
  visa: 'application',
} as const

export type ServiceSummary<Kind extends ServiceKind> = EntitySummary &
  Record<(typeof SUMMARY_KEYS)[Kind], ServiceRecordView<Kind>>

export type ServiceRequests<Kind extends ServiceKind> = ReturnType<typeof serviceRequests<Kind>>

export function serviceRequests<Kind extends ServiceKind>(kind: Kind) {
  type View = ServiceRecordView<Kind>
  const named = (action: string) => `turizm:${kind}:${action}`
  return {
    list: request<(filters: ServiceFilters) => View[]>(named('list'), isPlainObject),
    get: request<(id: number) => View | null>(named('get'), isPositiveInt),
    create: request<(data: NewService<Kind>) => View>(named('create'), isPlainObject),
    update: request<(id: number, data: ServiceFields<Kind>) => View>(named('update'), isPositiveInt, isPlainObject),
    delete: request<(id: number) => Done>(named('delete'), isPositiveInt),
    bulkDelete: request<(ids: number[]) => DoneMany>(named('bulkDelete'), isNonEmptyIntArray),
    summary: request<(id: number) => ServiceSummary<Kind> | null>(named('summary'), isPositiveInt),
    confirmPayment: request<(id: number, data: PaymentInput) => ServicePaymentResult>(
      named('confirmPayment'),
      isPositiveInt,
      isPlainObject,
    ),
  }
}
