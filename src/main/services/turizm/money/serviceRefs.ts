import type { ServiceKind } from '../../../../shared/api/turizm'

/**
 * Where the records of a travel office keep their money, and the categories that tell their cash rows apart.
 * Tables and columns stand in SQL texts, so they come from here and never from a request.
 */

export const TOUR_CATEGORY = 'turizm_tur'
export const AGENCY_CATEGORY = 'turizm_acenta'
export const PARTICIPANT_CATEGORY = 'turizm_katilimci'
/** Incomes that don't pay the customer's price: a supplier's commission, and payments that belong to a participant. */
export const NON_PAYMENT_CATEGORIES = ['commission', PARTICIPANT_CATEGORY]

export interface ServiceRef {
  table: 'hotel_reservations' | 'vehicle_rentals' | 'travel_insurances' | 'visa_applications'
  /** Links cash rows and participants to the record. */
  column: 'hotel_reservation_id' | 'vehicle_rental_id' | 'insurance_id' | 'visa_application_id'
  price: 'total_kurus' | 'premium_kurus' | 'fee_kurus'
  /** Of the income that settles a record marked as paid. A kind without one stores no payment status either. */
  autoCategory: string | null
}

/** In this order: on a cash row, the first link that is set names the record. */
export const SERVICE_REFS: Readonly<Record<ServiceKind, ServiceRef>> = {
  hotel: {
    table: 'hotel_reservations',
    column: 'hotel_reservation_id',
    price: 'total_kurus',
    autoCategory: 'turizm_otel',
  },
  vehicle: { table: 'vehicle_rentals', column: 'vehicle_rental_id', price: 'total_kurus', autoCategory: 'turizm_arac' },
  insurance: {
    table: 'travel_insurances',
    column: 'insurance_id',
    price: 'premium_kurus',
    autoCategory: 'turizm_sigorta',
  },
  visa: { table: 'visa_applications', column: 'visa_application_id', price: 'fee_kurus', autoCategory: null },
}

export const SERVICE_KINDS = Object.keys(SERVICE_REFS) as ServiceKind[]
