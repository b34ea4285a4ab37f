import type {
  ServiceReport,
  ServiceReportFigures,
  ServiceReportRow,
  TourReport,
  TourReportRow,
  TurizmReportData,
  TurizmReportFilters,
  TurizmReportType,
} from '../../../shared/api/turizm'
import { PAYMENT_STATUS_KEYS } from '../../../shared/labels'
import { api } from '../../api'
import { type TextKey, t } from '../../i18n'
import type { Column } from '../../kit/DataTable'
import type { Figure } from '../../kit/Figures'
import {
  type Option,
  optionList,
  PAYMENT_STATUS_LABELS,
  TOUR_TYPE_LABELS,
  VISA_STATUS_LABELS,
  VISA_STATUS_OPTIONS,
} from '../../utils/labels'
import { formatCurrency } from '../../utils/money'
import { columnsOf, over } from '../columns'
import { moneyFigure } from '../figures'

export interface ReportConfig<Report extends TurizmReportData<unknown, unknown>> {
  title: TextKey
  type: TurizmReportType
  request: (filters: TurizmReportFilters) => Promise<Report>
  filter?: { field: 'payment_status' | 'status'; all: TextKey; options: readonly Option[] }
  figures: (report: Report) => Figure[]
  columns: readonly Column<Report['rows'][number]>[]
}

const { reports } = api.turizm

const PAYMENT_STATUS_FILTER = {
  field: 'payment_status',
  all: 'raporlar.all_payment_statuses',
  options: optionList(Object.entries(PAYMENT_STATUS_KEYS)),
} as const
const VISA_STATUS_FILTER = { field: 'status', all: 'raporlar.all_statuses', options: VISA_STATUS_OPTIONS } as const

type PeopleFigures = Pick<ServiceReportFigures, 'has_participants' | 'participant_count' | 'remaining_kurus'>

const peopleCount: Column<PeopleFigures> = {
  key: 'people',
  header: 'raporlar.col_participants',
  cell: row => (row.has_participants ? row.participant_count : null),
  kind: 'number',
}
const peopleMoney = <Row extends PeopleFigures>(paidOf: (row: Row) => number | null) => {
  const column = (header: TextKey, kurusOf: (row: Row) => number | null): Column<Row> => ({
    key: header,
    header,
    cell: row => (row.has_participants ? formatCurrency(kurusOf(row)) : null),
    kind: 'number',
  })
  return over(
    column('raporlar.col_participant_paid', paidOf),
    column('raporlar.col_participant_remaining', row => row.remaining_kurus),
  )
}

const service = columnsOf<ServiceReportFigures>()
const account = service.text('cari_name', 'raporlar.col_cari', 'grow')
const links = over(service.text('tour_name', 'raporlar.col_related_tour', 'grow'), account)
const servicePeopleMoney = peopleMoney<ServiceReportFigures>(row => row.paid_kurus)
const payment: Column<ServiceReportFigures> = {
  key: 'payment',
  header: 'raporlar.col_payment',
  cell: ({ payment_status: status }) => status && (PAYMENT_STATUS_LABELS[status] ?? status),
}

const tour = columnsOf<TourReportRow>()
export const TOUR_REPORT: ReportConfig<TourReport> = {
  title: 'raporlar.tur_report_title',
  type: 'tourReport',
  request: reports.tourReport,
  figures: ({ totals, count }) => [
    moneyFigure('raporlar.total_income', totals.income_kurus),
    moneyFigure('raporlar.total_expense', totals.expense_kurus),
    { ...moneyFigure('raporlar.total_profit_loss', totals.profit_kurus), tone: lossTone(totals) },
    countFigure('raporlar.record_count_label', count),
    ...participantSummaryCards({ ...totals, paid_kurus: totals.collected_kurus }),
  ],
  columns: [
    { key: 'type', header: 'raporlar.col_tour_type', cell: row => TOUR_TYPE_LABELS[row.type || 'tur'] ?? row.type },
    over(tour.text('name', 'raporlar.col_name', 'grow'), tour.text('agency_name', 'raporlar.col_agency', 'grow')),
    over(tour.date('start_date', 'raporlar.col_start'), tour.date('end_date', 'raporlar.col_end')),
    over(tour.money('income_kurus', 'raporlar.col_income'), tour.money('expense_kurus', 'raporlar.col_expense')),
    { ...tour.money('profit_kurus', 'raporlar.col_profit_loss', 'amount'), tone: lossTone },
    peopleCount,
    peopleMoney<TourReportRow>(row => row.collected_kurus),
  ],
}

const hotel = columnsOf<ServiceReportRow<'hotel'>>()
export const HOTEL_REPORT: ReportConfig<ServiceReport<'hotel'>> = {
  title: 'raporlar.otel_report_title',
  type: 'hotelReport',
  request: reports.hotelReport,
  filter: PAYMENT_STATUS_FILTER,
  figures: ({ totals, count }) => [
    moneyFigure('raporlar.total_amount', totals.total_kurus),
    countFigure('raporlar.total_pax', totals.pax),
    countFigure('raporlar.reservation_count', count),
    ...participantSummaryCards(totals),
  ],
  columns: [
    over(
      hotel.text('hotel_name', 'raporlar.col_otel_name', 'grow'),
      hotel.text('room_type', 'raporlar.col_room_type', 'grow'),
    ),
    over(hotel.date('check_in_date', 'raporlar.col_check_in'), hotel.date('check_out_date', 'raporlar.col_check_out')),
    over(
      { key: 'pax', header: 'raporlar.col_pax', cell: row => row.pax, kind: 'number' },
      { key: 'rooms', header: 'raporlar.col_room', cell: row => row.room_count },
    ),
    over(
      starred(hotel.money('total_kurus', 'common.total')),
      hotel.money('price_per_night_kurus', 'raporlar.col_per_night'),
    ),
    links,
    over<ServiceReportFigures>(payment, peopleCount),
    servicePeopleMoney,
  ],
}

const vehicle = columnsOf<ServiceReportRow<'vehicle'>>()
export const VEHICLE_REPORT: ReportConfig<ServiceReport<'vehicle'>> = {
  title: 'raporlar.arac_report_title',
  type: 'vehicleRentalReport',
  request: reports.vehicleRentalReport,
  filter: PAYMENT_STATUS_FILTER,
  figures: ({ totals, count }) => [
    moneyFigure('raporlar.total_amount', totals.total_kurus),
    countFigure('raporlar.rental_count', count),
    ...participantSummaryCards(totals),
  ],
  columns: [
    over(
      vehicle.text('vehicle_desc', 'raporlar.col_vehicle_desc', 'grow'),
      vehicle.text('rental_company', 'raporlar.col_rental_company', 'grow'),
    ),
    vehicle.text('plate', 'raporlar.col_plate', 'cut'),
    over(vehicle.date('start_date', 'raporlar.col_start'), vehicle.date('end_date', 'raporlar.col_end')),
    over(
      starred(vehicle.money('total_kurus', 'common.total')),
      vehicle.money('daily_rate_kurus', 'raporlar.col_daily_rate'),
    ),
    links,
    over<ServiceReportFigures>(payment, peopleCount),
    servicePeopleMoney,
  ],
}

const visa = columnsOf<ServiceReportRow<'visa'>>()
export const VISA_REPORT: ReportConfig<ServiceReport<'visa'>> = {
  title: 'raporlar.vize_report_title',
  type: 'visaReport',
  request: reports.visaReport,
  filter: VISA_STATUS_FILTER,
  figures: ({ totals, count }) => [
    moneyFigure('raporlar.total_fee', totals.fee_kurus),
    countFigure('raporlar.application_count', count),
    ...participantSummaryCards(totals),
  ],
  columns: [
    over(visa.text('applicant_name', 'raporlar.col_applicant', 'grow'), account),
    over(
      visa.text('country', 'raporlar.col_country', 'grow'),
      visa.text('visa_type', 'raporlar.col_visa_type', 'grow'),
    ),
    over(
      visa.date('application_date', 'raporlar.col_application_date'),
      visa.date('appointment_date', 'raporlar.col_appointment'),
    ),
    over(visa.date('result_date', 'raporlar.col_result_date'), {
      key: 'status',
      header: 'common.status',
      cell: row => VISA_STATUS_LABELS[row.status] ?? row.status,
    }),
    over(starred(visa.money('fee_kurus', 'common.amount')), peopleCount),
    servicePeopleMoney,
  ],
}

const insurance = columnsOf<ServiceReportRow<'insurance'>>()
export const INSURANCE_REPORT: ReportConfig<ServiceReport<'insurance'>> = {
  title: 'raporlar.sigorta_report_title',
  type: 'insuranceReport',
  request: reports.insuranceReport,
  filter: PAYMENT_STATUS_FILTER,
  figures: ({ totals, count }) => [
    moneyFigure('raporlar.total_premium', totals.premium_kurus),
    moneyFigure('raporlar.total_commission', totals.commission_kurus),
    countFigure('raporlar.policy_count', count),
    ...participantSummaryCards(totals),
  ],
  columns: [
    over(
      insurance.text('insured_name', 'raporlar.col_insured', 'grow'),
      insurance.text('insurance_company', 'raporlar.col_insurance_company', 'grow'),
    ),
    insurance.text('policy_no', 'raporlar.col_policy_no', 'cut'),
    over(insurance.date('start_date', 'raporlar.col_start'), insurance.date('end_date', 'raporlar.col_end')),
    over(
      starred(insurance.money('premium_kurus', 'raporlar.col_premium')),
      insurance.money('commission_kurus', 'raporlar.col_commission'),
    ),
    links,
    over<ServiceReportFigures>(payment, peopleCount),
    servicePeopleMoney,
  ],
}

/** The star says that the amount is the sum of the people's prices. */
function starred<Row extends PeopleFigures>(column: Column<Row>): Column<Row> {
  return { ...column, kind: 'amount', cell: row => `${column.cell(row)}${row.has_participants ? ' *' : ''}` }
}

function participantSummaryCards(totals: Record<'participant_count' | 'paid_kurus' | 'remaining_kurus', number>) {
  return [
    countFigure('raporlar.total_participants', totals.participant_count),
    moneyFigure('raporlar.total_participant_paid', totals.paid_kurus),
    moneyFigure('raporlar.total_participant_remaining', totals.remaining_kurus),
  ]
}

function countFigure(label: TextKey, count: number): Figure {
  return { label: t(label), value: count }
}

function lossTone({ profit_kurus }: { profit_kurus: number }) {
  return profit_kurus < 0 ? 'out' : undefined
}
