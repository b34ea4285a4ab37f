import type { Deposit, PaymentInput, ServiceFields, ServiceRecordView } from '../../../../shared/api/turizm'
import { calcNights, rentalDays } from '../../../../shared/travelAmounts'
import { type TextKey, t } from '../../../i18n'
import { isValidCalendarDate, todayLocal } from '../../../utils/dateUtils'
import { amountKurus, idOrNull, requiredText, wholeNumber } from '../../../utils/fields'
import { resolvePaidDate } from '../money/paymentStatus'
import { SERVICE_REFS } from '../money/serviceRefs'
import { assertCariChangeAllowed, assertTotalCoversPayments } from './editGuards'
import type { ServiceDescription } from './serviceDescription'

/** The three kinds that are booked for a period, store a payment status and can be marked as paid. */

type Booking = 'hotel' | 'vehicle' | 'insurance'
type Period<Day> = { start_date?: Day; end_date?: Day }

const STATUS_FILTER = { payment_status: 'record.payment_status = @payment_status' }

export const HOTEL: ServiceDescription<'hotel'> = {
  ...SERVICE_REFS.hotel,
  date: 'check_in_date',
  searched: ['hotel_name'],
  filters: {
    ...STATUS_FILTER,
    date_from: 'record.check_in_date >= substr(@date_from, 1, 10)',
    date_to: 'substr(record.check_out_date, 1, 10) <= substr(@date_to, 1, 10)',
  },
  summed: ['total_kurus', 'pax'],
  headCount: 'pax',
  paymentCategory: 'hotel',
  texts: {
    notFound: 'errTravel.hotel_not_found',
    label: 'errTravel.label_reservation',
    debt: 'errTravel.desc_hotel',
    payment: 'errTravel.desc_hotel_payment',
  },
  names: ({ hotel_name }) => ({ name: hotel_name }),
  columns(data, stored) {
    const given = { ...stored, ...data }
    const hotel_name = requiredText(data.hotel_name ?? stored?.hotel_name, 'errTravel.hotel_name_required')
    const checkIn = day(data.check_in_date, stored?.check_in_date, 'errTravel.hotel_check_in_required')
    const checkOut = day(data.check_out_date, stored?.check_out_date, 'errTravel.hotel_check_out_required')
    if (checkOut <= checkIn) throw new Error(t('errTravel.hotel_check_out_after_check_in'))
    const rooms = count(data.room_count, stored?.room_count)
    const rateKurus = amountKurus(given.price_per_night_kurus)
    return {
      hotel_name,
      room_type: given.room_type || null,
      check_in_date: checkIn,
      check_out_date: checkOut,
      pax: stored?.participant_count || count(data.pax, stored?.pax),
      room_count: rooms,
      price_per_night_kurus: rateKurus,
      total_kurus: totalKurus(rateKurus * rooms, calcNights(checkIn, checkOut)),
      ...sharedColumns(given),
    }
  },
  upfrontPayment: deposit,
  assertEditAllowed: (stored, edited) => assertPaymentsFit('hotel', stored, edited.cari_account_id, edited.total_kurus),
}

export const VEHICLE: ServiceDescription<'vehicle'> = {
  ...SERVICE_REFS.vehicle,
  date: 'start_date',
  searched: ['vehicle_desc', 'plate', 'rental_company'],
  filters: STATUS_FILTER,
  summed: ['total_kurus'],
  paymentCategory: 'vehicle_rental',
  texts: {
    notFound: 'errTravel.vehicleRental_not_found',
    label: 'errTravel.label_rental',
    debt: 'errTravel.desc_vehicle_rental',
    payment: 'errTravel.desc_vehicle_payment',
  },
  names: ({ vehicle_desc }) => ({ name: vehicle_desc }),
  columns(data, stored) {
    const given = { ...stored, ...data }
    const vehicle = requiredText(data.vehicle_desc ?? stored?.vehicle_desc, 'errTravel.vehicleRental_vehicle_required')
    const dates = period('vehicleRental', data, stored)
    const rateKurus = amountKurus(given.daily_rate_kurus)
    return {
      vehicle_desc: vehicle,
      plate: given.plate || null,
      rental_company: given.rental_company || null,
      ...dates,
      daily_rate_kurus: rateKurus,
      total_kurus: totalKurus(rateKurus, rentalDays(dates.start_date, dates.end_date)),
      ...sharedColumns(given),
    }
  },
  upfrontPayment: deposit,
  assertEditAllowed: (stored, edited) =>
    assertPaymentsFit('vehicle', stored, edited.cari_account_id, edited.total_kurus),
}

export const INSURANCE: ServiceDescription<'insurance'> = {
  ...SERVICE_REFS.insurance,
  date: 'start_date',
  searched: ['insured_name', 'insurance_company', 'policy_no'],
  filters: STATUS_FILTER,
  summed: ['premium_kurus', 'commission_kurus'],
  paymentCategory: 'insurance',
  texts: {
    notFound: 'errTravel.insurance_not_found',
    label: 'errTravel.label_policy',
    debt: 'errTravel.desc_insurance',
    payment: 'errTravel.desc_insurance_payment',
  },
  names: ({ insured_name }) => ({ name: insured_name }),
  columns(data, stored) {
    const given = { ...stored, ...data }
    return {
      insured_name: requiredText(
        data.insured_name ?? stored?.insured_name,
        'errTravel.insurance_insured_name_required',
      ),
      insurance_company: requiredText(
        data.insurance_company ?? stored?.insurance_company,
        'errTravel.insurance_company_required',
      ),
      policy_no: given.policy_no || null,
      ...period('insurance', data, stored),
      premium_kurus: amountKurus(given.premium_kurus),
      commission_kurus: amountKurus(given.commission_kurus),
      ...sharedColumns(given),
    }
  },
  upfrontPayment: deposit,
  assertEditAllowed: (stored, edited) =>
    assertPaymentsFit('insurance', stored, edited.cari_account_id, edited.premium_kurus),
}

function sharedColumns(given: ServiceFields<Booking>) {
  const status = given.payment_status || 'odenmedi'
  return {
    cari_account_id: idOrNull(given.cari_account_id),
    tour_id: idOrNull(given.tour_id),
    notes: given.notes || null,
    payment_status: status,
    paid_date: resolvePaidDate(status, given.paid_date),
  }
}

function deposit(data: Deposit, record: { paid_date: string | null }): PaymentInput | null {
  const { paid_kurus, payment_type, cash_account_id } = data
  if (!paid_kurus || paid_kurus < 0) return null
  return { amount_kurus: paid_kurus, transaction_date: record.paid_date || todayLocal(), payment_type, cash_account_id }
}

function assertPaymentsFit(kind: Booking, stored: ServiceRecordView, cariId: number | null, priceKurus: number): void {
  assertCariChangeAllowed(SERVICE_REFS[kind], stored, cariId)
  assertTotalCoversPayments(SERVICE_REFS[kind], stored, priceKurus)
}

function period(texts: 'vehicleRental' | 'insurance', data: Period<string | null>, stored: Period<string> = {}) {
  const start_date = day(data.start_date, stored.start_date, `errTravel.${texts}_dates_required`)
  const end_date = day(data.end_date, stored.end_date, `errTravel.${texts}_dates_required`)
  if (end_date < start_date) throw new Error(t(`errTravel.${texts}_end_before_start`))
  return { start_date, end_date }
}

/** A stored date is left unchecked, so that an older record can still be edited in its other fields. */
function day(given: string | null | undefined, stored: string | undefined, whenMissing: TextKey): string {
  const date = given ?? stored
  if (!date) throw new Error(t(whenMissing))
  if (date !== stored && !isValidCalendarDate(date)) throw new Error(t('common.date_invalid'))
  return date
}

/** A new record has one of them unless it says more; an edit may also say none. */
function count(given: number | null | undefined, stored: number | undefined): number {
  if (stored === undefined) return wholeNumber(Number(given) || 1, 'common.quantity_invalid')
  return given === undefined ? stored : wholeNumber(given, 'common.quantity_invalid')
}

function totalKurus(perDayKurus: number, days: number): number {
  if (Number.isNaN(days)) throw new Error(t('common.date_invalid'))
  return amountKurus(perDayKurus * days)
}
