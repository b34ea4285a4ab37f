import { type Done, request } from '../contract'
import { isNonEmptyIntArray, isPositiveInt, isRecordOrLeftOut, unchecked } from '../rules'
import type { PaymentMethod } from '../turizm'
import type { Property } from './properties'

/** A rent month is named YYYY-MM. */

export interface RentFigures {
  period_total_kurus: number
  paid_kurus: number
  remaining_kurus: number
}

export type UnpaidRent = Property & RentFigures

export interface RentReportRow
  extends RentFigures,
    Pick<Property, 'title' | 'tenant_name' | 'rent_day' | 'lease_start_date' | 'lease_end_date'> {
  property_id: number
}

export interface RentMonthReport {
  month: string
  rows: RentReportRow[]
  propertyCount: number
  unpaidCount: number
  totalKurus: number
  paidKurus: number
  remainingKurus: number
}

export interface RentPaymentOptions extends PaymentMethod {
  /** Today when left out. */
  payment_date?: string | null
  /** The month of the payment date when left out. */
  rent_period?: string | null
  /** The month's agreed total, where it was not the present rent. */
  amount_kurus?: number | null
  /** All that remains when left out. */
  pay_kurus?: number | null
}

export type RentPaymentResult = Done & Pick<RentFigures, 'paid_kurus' | 'remaining_kurus'>

export interface RentDue extends RentFigures {
  rent_period: string
}

/** The past months that a tenant would leave unpaid. With an account they become its debts. */
export interface ExitUnpaidRents {
  count: number
  total_kurus: number
  months: string[]
  has_cari: boolean
}

export interface EmlakDashboardSummary {
  total: number
  portfoyCount: number
  kiraliCount: number
  satildiCount: number
  monthlyRentKurus: number
  /** Counts only rents whose day has come. */
  unpaidThisMonth: number
}

export const rents = {
  /** Here and in the report, what is no month means the current one. */
  listUnpaid: request<(month?: string) => UnpaidRent[]>('emlak:rents:listUnpaid', unchecked),
  monthReport: request<(month?: string) => RentMonthReport>('emlak:rents:monthReport', unchecked),
  listDue: request<(dayOfMonth: number) => Property[]>('emlak:rents:listDue', isPositiveInt),
  exitUnpaid: request<(propertyId: number) => ExitUnpaidRents>('emlak:rents:exitUnpaid', isPositiveInt),
  /** What due tracking shows for these properties besides the debts on accounts. */
  listDues: request<(propertyIds: number[]) => RentDue[]>('emlak:rents:listDues', isNonEmptyIntArray),
  dashboardSummary: request<() => EmlakDashboardSummary>('emlak:rents:dashboardSummary'),
  recordPayment: request<(propertyId: number, options?: RentPaymentOptions) => RentPaymentResult>(
    'emlak:rents:recordPayment',
    isPositiveInt,
    isRecordOrLeftOut,
  ),
}
