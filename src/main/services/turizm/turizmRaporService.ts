import type {
  ServiceKind,
  ServiceReport,
  ServiceReportRow,
  TourReport,
  TourReportRow,
  TurizmReportData,
  TurizmReportFilters,
} from '../../../shared/api/turizm'
import { dayRange, type Filter, filterList, readList } from '../../database/lists'
import { type ParticipantStats, participantStatsSelect } from './money/paid'
import { derivePaymentStatus } from './money/paymentStatus'
import { priceOf, recordsSql, SERVICES } from './records/recordLists'
import { toursSql } from './tours/tourLists'

/** A tour without a date counts on the day it was entered, by the office's clock. */
const TOUR_DAY = `COALESCE(NULLIF(tour.start_date, ''), date(tour.created_at, 'localtime'))`

const TOUR_TOTALS = [
  'income_kurus',
  'expense_kurus',
  'profit_kurus',
  'participant_count',
  'participant_price_kurus',
  'collected_kurus',
  'remaining_kurus',
] as const

export function getTourReport(filters: TurizmReportFilters = {}): TourReport {
  const { conditions, values } = filterList({
    type: [filters.type, 'tour.type = @type'],
    agency: [filters.agency_cari_account_id || null, 'tour.agency_cari_account_id = @agency'],
    ...buildTurizmDateConditions(TOUR_DAY, filters),
  })
  const rows = readList<TourReportRow & ParticipantStats>(
    `${toursSql(participantStatsSelect('tour_id', 'tour.id'))}${conditions}
     ORDER BY tour.start_date DESC, tour.id DESC`,
    values,
  ).map(({ participant_paid_kurus, ...row }) => ({
    ...row,
    has_participants: row.participant_count > 0,
    collected_kurus: participant_paid_kurus,
    remaining_kurus: row.participant_price_kurus - participant_paid_kurus,
  }))
  return report(filters, rows, TOUR_TOTALS)
}

export function getServiceReport<Kind extends ServiceKind>(
  kind: Kind,
  filters: TurizmReportFilters = {},
): ServiceReport<Kind> {
  const { date, summed, filters: ownFilters } = SERVICES[kind]
  const { conditions, values } = filterList({
    status: [ownFilters.status && filters.status, 'record.status = @status'],
    country: [ownFilters.country && filters.country, 'record.country = @country'],
    ...buildTurizmDateConditions(`record.${date}`, filters),
  })
  // Not in the query: with participants, a row's status is theirs and may differ from the stored one.
  const wantedStatus = ownFilters.payment_status && filters.payment_status
  const rows = readList<ServiceReportRow<Kind> & ParticipantStats>(
    `${recordsSql(kind)}${conditions} ORDER BY record.${date} DESC, record.id DESC`,
    values,
  )
    .map(row => applyParticipantMode(kind, row))
    .filter(row => !wantedStatus || row.payment_status === wantedStatus)
  return report(filters, rows, [...summed, 'participant_count', 'paid_kurus', 'remaining_kurus'])
}

function buildTurizmDateConditions(
  day: string,
  { date_from, date_to, year }: TurizmReportFilters,
): Record<string, Filter> {
  const wholeYear = !date_from && !date_to && year ? String(year) : ''
  return dayRange(day, { date_from: date_from || wholeYear, date_to: date_to || wholeYear })
}

/** Where a record has participants, only their money counts, never the record's own price as well. */
function applyParticipantMode<Kind extends ServiceKind>(
  kind: Kind,
  row: ServiceReportRow<Kind> & ParticipantStats,
): ServiceReportRow<Kind> {
  const { participant_price_kurus: totalKurus, participant_paid_kurus: paidKurus } = row
  if (row.participant_count === 0) {
    return Object.assign(row, { has_participants: false, paid_kurus: null, remaining_kurus: null })
  }
  const { price } = SERVICES[kind]
  return Object.assign(row, {
    [`own_${price}`]: priceOf(kind, row),
    [price]: totalKurus,
    has_participants: true,
    paid_kurus: paidKurus,
    remaining_kurus: totalKurus - paidKurus,
    payment_status: derivePaymentStatus({ totalKurus, paidKurus }),
  })
}

function report<Row extends object, Summed extends string>(
  filters: TurizmReportFilters,
  rows: Row[],
  summed: readonly Summed[],
): TurizmReportData<Row, Record<Summed, number>> {
  const totalOf = (column: Summed) =>
    rows.reduce((sum, row) => sum + ((row as Record<Summed, number | null>)[column] ?? 0), 0)
  const totals = Object.fromEntries(summed.map(column => [column, totalOf(column)])) as Record<Summed, number>
  return { filters, rows, totals, count: rows.length }
}
