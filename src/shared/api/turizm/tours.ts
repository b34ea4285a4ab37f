import { type Done, type DoneMany, request } from '../contract'
import type { ExportResult } from '../files'
import type { EntitySummary } from '../kasa'
import { isNonEmptyIntArray, isPlainObject, isPositiveInt, isRecordOrLeftOut } from '../rules'
import type { PaymentInput, PaymentResult, StoredRecord } from './payments'

export type TourType = 'tur' | 'transfer' | 'ozel_gezi' | 'diger'

export interface Tour extends StoredRecord {
  name: string
  type: TourType
  details: string | null
  start_date: string | null
  end_date: string | null
  capacity: number | null
  /** Without an agency, the number of participants while there are any. */
  sold_pax: number
  /** The typed count, parked while participants stand in its place. */
  manual_sold_pax: number | null
  price_per_person_kurus: number
  /** The agency that sells the tour and owes its net amount; null when the office sells it itself. */
  agency_cari_account_id: number | null
  /** In hundredths of a percent. */
  agency_commission_bp: number
  /** The agency's live debt. */
  related_cari_transaction_id: number | null
}

export type TourName = Pick<Tour, 'id' | 'name'>

/** In an update, a field that is left out keeps its value. */
export interface TourFields {
  name?: string | null
  type?: TourType | '' | null
  details?: string | null
  start_date?: string | null
  end_date?: string | null
  capacity?: number | null
  sold_pax?: number | '' | null
  price_per_person_kurus?: number | null
  agency_cari_account_id?: number | null
  agency_commission_bp?: number | '' | null
  notes?: string | null
}

export interface TourFilters {
  search?: string | null
  type?: TourType | '' | null
  /** Counts only without `type`. */
  types?: readonly TourType[] | null
  agency_cari_account_id?: number | '' | null
  /** A tour without the date passes. */
  date_from?: string | null
  date_to?: string | null
}

/** Of the tour's own cash rows and those of its reservations, rentals, insurances and visas. */
export interface TourTotals {
  income_kurus: number
  expense_kurus: number
  profit_kurus: number
}

export interface TourListRow extends Tour, TourTotals {
  agency_name: string | null
  hotel_pax: number
  /** These five stand only on a tour with an agency. */
  agency_gross_kurus?: number
  agency_commission_kurus?: number
  agency_net_kurus?: number
  agency_paid_kurus?: number
  agency_remaining_kurus?: number
}

export interface AgencyFinance {
  grossKurus: number
  commissionKurus: number
  netKurus: number
  commissionBp: number
  paidKurus: number
  remainingKurus: number
}

export interface TourSummary extends EntitySummary {
  tour: Tour
  agency: { id: number; name: string } | null
  agencyFinance: AgencyFinance | null
  profitKurus: number
}

export type AgencyPaymentResult = PaymentResult

export const tours = {
  list: request<(filters: TourFilters) => TourListRow[]>('turizm:tours:list', isPlainObject),
  /** For pickers: every live tour, newest first, without the sums that make the list slow. */
  names: request<() => TourName[]>('turizm:tours:names'),
  get: request<(id: number) => Tour | null>('turizm:tours:get', isPositiveInt),
  create: request<(data: TourFields) => Tour>('turizm:tours:create', isPlainObject),
  update: request<(id: number, data: TourFields) => Tour>('turizm:tours:update', isPositiveInt, isPlainObject),
  delete: request<(id: number) => Done>('turizm:tours:delete', isPositiveInt),
  bulkDelete: request<(ids: number[]) => DoneMany>('turizm:tours:bulkDelete', isNonEmptyIntArray),
  summary: request<(id: number) => TourSummary | null>('turizm:tours:summary', isPositiveInt),
  exportVoucher: request<(id: number) => ExportResult>('turizm:tours:exportVoucher', isPositiveInt),
  recordAgencyPayment: request<(id: number, data: PaymentInput) => AgencyPaymentResult>(
    'turizm:tours:recordAgencyPayment',
    isPositiveInt,
    isRecordOrLeftOut,
  ),
}
