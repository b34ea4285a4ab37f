import { request } from '../contract'
import { isPlainObject } from '../rules'
import type { PaymentStatus } from './payments'
import type { ServiceColumnsOf, ServiceKind, VisaStatus } from './services'
import type { Tour, TourTotals, TourType } from './tours'

export interface TurizmReportFilters {
  date_from?: string | null
  date_to?: string | null
  /** Counts only without the two dates. */
  year?: number | string | null
  /** Tours only. */
  type?: TourType | '' | null
  agency_cari_account_id?: number | '' | null
  /** Hotel reservations, vehicle rentals and insurances only. */
  payment_status?: PaymentStatus | '' | null
  /** Visa applications only. */
  status?: VisaStatus | '' | null
  country?: string | null
}

export interface TurizmReportData<Row, Totals> {
  filters: TurizmReportFilters
  rows: Row[]
  totals: Totals
  count: number
}

export interface TourReportTotals extends TourTotals {
  participant_count: number
  participant_price_kurus: number
  collected_kurus: number
  remaining_kurus: number
}

export interface TourReportRow extends Tour, TourReportTotals {
  agency_name: string | null
  has_participants: boolean
}

export type TourReport = TurizmReportData<TourReportRow, TourReportTotals>

/** With participants, the record's amount is the sum of their prices, and `own_…` holds its own. */
export interface ServiceReportFigures {
  cari_name: string | null
  tour_name: string | null
  has_participants: boolean
  participant_count: number
  /** The participants'; null without any. */
  paid_kurus: number | null
  remaining_kurus: number | null
  /** A visa application has one only with participants. */
  payment_status?: PaymentStatus
  own_total_kurus?: number
  own_premium_kurus?: number
  own_fee_kurus?: number
}

export type ServiceReportRow<Kind extends ServiceKind> = ServiceColumnsOf[Kind] & ServiceReportFigures

/** The records' own columns that a report adds up. */
export interface SummedColumns {
  hotel: 'total_kurus' | 'pax'
  vehicle: 'total_kurus'
  insurance: 'premium_kurus' | 'commission_kurus'
  visa: 'fee_kurus'
}

export type ServiceReport<Kind extends ServiceKind> = TurizmReportData<
  ServiceReportRow<Kind>,
  Record<SummedColumns[Kind] | 'participant_count' | 'paid_kurus' | 'remaining_kurus', number>
>

const report = <Data>(type: string) =>
  request<(filters: TurizmReportFilters) => Data>(`turizm:reports:${type}`, isPlainObject)

/** Each is named as its workbook is in the report export, which takes the same filters. */
export const reports = {
  tourReport: report<TourReport>('tourReport'),
  hotelReport: report<ServiceReport<'hotel'>>('hotelReport'),
  vehicleRentalReport: report<ServiceReport<'vehicle'>>('vehicleRentalReport'),
  visaReport: report<ServiceReport<'visa'>>('visaReport'),
  insuranceReport: report<ServiceReport<'insurance'>>('insuranceReport'),
}

export type TurizmReportType = keyof typeof reports
