/*
 * Builds the export sheets for tours and for the four kinds of travel service. Column lists pair a
 * text key with a cell getter, and the table function turns such a list and the report's rows into
 * a header and cells, handing each getter a date formatter. The service reports share one builder
 * that looks up title, totals and columns by kind, while the tour report has its own columns and
 * may add a statistics sheet. The constant lists are spread into one another while the module
 * loads, so the shared ones must stand above those that use them.
 */
import type {
  ServiceKind,
  ServiceReport,
  ServiceReportRow,
  TourReport,
  TourReportRow,
  TourTotals,
  TurizmReportFilters,
} from '../../../shared/api/turizm'
import { labelOf, PAYMENT_STATUS_LABELS, TUR_TYPE_LABELS, VISA_STATUS_LABELS } from '../../constants'
import { getNumberLocale, type TextKey, t } from '../../i18n'
import { isValidCalendarDate } from '../../utils/dateUtils'
import { getServiceReport, getTourReport } from '../turizm/turizmRaporService'
import {
  buildHeaderRows,
  lira,
  periodText,
  type SheetCell,
  type SheetDef,
  sectionsSheet,
  totalsAndTableSheet,
} from '../workbook/xlsxHelpers'
import { type Report, type Reports, statistics } from './report'

/**
 * Cells get the formatter as an argument because the column lists are built once at load, while
 * the formatter depends on the number locale at the time of the export.
 */
type DateCell = (date: string | null) => string
type Column<Row> = [header: TextKey, cell: (row: Row, date: DateCell) => SheetCell]
type TotalLine = [label: TextKey, value: SheetCell]

/**
 * Kind ties the totals and the columns to the same service, so a getter that reads a field of
 * another kind doesn't compile.
 */
interface ServiceSheet<Kind extends ServiceKind> {
  title: TextKey
  totals(totals: ServiceReport<Kind>['totals']): TotalLine[]
  columns: Column<ServiceReportRow<Kind>>[]
}

const NONE = '-'

/**
 * Asks only for the one field it reads, which lets rows of different reports share the column. The
 * `||` turns an empty name into the dash as well as a null one.
 */
const CARI_COLUMN: Column<{ cari_name: string | null }> = ['export.col_cari', row => row.cari_name || NONE]
const PERIOD_COLUMNS: Column<{ start_date: string | null; end_date: string | null }>[] = [
  ['report.col_start_date', (row, date) => date(row.start_date)],
  ['report.col_end_date', (row, date) => date(row.end_date)],
]
const STATUS_AND_LINK_COLUMNS: Column<ServiceReportRow<ServiceKind>>[] = [
  ['report.col_payment_status', row => labelOf(PAYMENT_STATUS_LABELS, row.payment_status)],
  ['report.col_related_tour', row => row.tour_name || NONE],
  CARI_COLUMN,
]

/**
 * The calls to typeLabel and participantColumns work up here because function declarations are
 * hoisted; a const arrow function further down would fail at load.
 */
const TOUR_COLUMNS: Column<TourReportRow>[] = [
  ['common.type', typeLabel],
  ['report.col_name', row => row.name],
  ...PERIOD_COLUMNS,
  ['report.col_agency', row => row.agency_name || NONE],
  ['report.col_income_tl', row => lira(row.income_kurus)],
  ['report.col_expense_tl', row => lira(row.expense_kurus)],
  ['report.col_profit_loss_tl', row => lira(row.profit_kurus)],
  ...participantColumns<TourReportRow>(row => row.collected_kurus),
]

/**
 * The mapped type demands an entry for every ServiceKind, so a new kind doesn't compile until its
 * sheet is described here. The participant columns are missing from these lists because
 * buildServiceReportSheet appends them to each.
 */
const SERVICE_SHEETS: { [Kind in ServiceKind]: ServiceSheet<Kind> } = {
  hotel: {
    title: 'report.hotel_report_title',
    totals: ({ total_kurus, pax }) => [
      ['report.label_total_tl', lira(total_kurus)],
      ['report.col_total_pax', pax],
    ],
    columns: [
      ['report.col_hotel_name', row => row.hotel_name],
      ['report.col_checkin_date', (row, date) => date(row.check_in_date)],
      ['report.col_checkout_date', (row, date) => date(row.check_out_date)],
      ['report.col_room_type', row => row.room_type || NONE],
      ['report.col_pax', row => row.pax],
      ['report.col_room_count', row => row.room_count],
      ['report.col_night_price_tl', row => lira(row.price_per_night_kurus)],
      ['report.col_total_tl', row => lira(row.total_kurus)],
      ...STATUS_AND_LINK_COLUMNS,
    ],
  },
  vehicle: {
    title: 'report.vehicle_rental_title',
    totals: ({ total_kurus }) => [['report.label_total_tl', lira(total_kurus)]],
    columns: [
      ['report.col_vehicle_desc', row => row.vehicle_desc],
      ['report.col_plate', row => row.plate || NONE],
      ['report.col_rental_company', row => row.rental_company || NONE],
      ...PERIOD_COLUMNS,
      ['report.col_daily_rate_tl', row => lira(row.daily_rate_kurus)],
      ['report.col_total_tl', row => lira(row.total_kurus)],
      ...STATUS_AND_LINK_COLUMNS,
    ],
  },
  insurance: {
    title: 'report.insurance_report_title',
    totals: ({ premium_kurus, commission_kurus }) => [
      ['report.label_total_premium_tl', lira(premium_kurus)],
      ['report.label_total_commission_tl', lira(commission_kurus)],
    ],
    columns: [
      ['report.col_insured', row => row.insured_name],
      ['report.col_insurance_company', row => row.insurance_company],
      ['report.col_policy_no', row => row.policy_no || NONE],
      ...PERIOD_COLUMNS,
      ['report.col_premium_tl', row => lira(row.premium_kurus)],
      ['report.col_commission_tl', row => lira(row.commission_kurus)],
      ...STATUS_AND_LINK_COLUMNS,
    ],
  },
  visa: {
    title: 'report.visa_report_title',
    totals: ({ fee_kurus }) => [['report.col_fee_total_tl', lira(fee_kurus)]],
    columns: [
      ['report.col_applicant', row => row.applicant_name],
      ['report.col_country', row => row.country],
      ['report.col_visa_type', row => row.visa_type || NONE],
      ['report.col_apply_date', (row, date) => date(row.application_date)],
      ['report.col_appointment_date', (row, date) => date(row.appointment_date)],
      ['report.col_result_date', (row, date) => date(row.result_date)],
      ['common.status', row => labelOf(VISA_STATUS_LABELS, row.status)],
      ['report.col_fee_tl', row => lira(row.fee_kurus)],
      CARI_COLUMN,
    ],
  },
}

export const TURIZM_REPORTS: Reports<
  'tourReport' | 'hotelReport' | 'vehicleRentalReport' | 'visaReport' | 'insuranceReport'
> = {
  tourReport: {
    filePrefix: 'tur-raporu',
    subfolder: 'turizm',
    sheetName: 'export.sheet_rpt_tourReport',
    // The report is fetched once and feeds both sheets, so their figures agree. With no tours in
    // it, the statistics sheet is left out and only the main one remains.
    build: filters => {
      const report = getTourReport(filters)
      return {
        main: buildTourReportSheet(report),
        extra: report.count > 0 ? [statistics(buildTourStatsSheet(report))] : [],
      }
    },
  },
  hotelReport: serviceReport('hotel', 'otel-raporu', 'export.sheet_rpt_hotelReport'),
  vehicleRentalReport: serviceReport('vehicle', 'arac-kiralama-raporu', 'export.sheet_rpt_vehicleRentalReport'),
  visaReport: serviceReport('visa', 'vize-raporu', 'export.sheet_rpt_visaReport'),
  insuranceReport: serviceReport('insurance', 'sigorta-raporu', 'export.sheet_rpt_insuranceReport'),
}

function serviceReport(kind: ServiceKind, filePrefix: string, sheetName: TextKey): Report<TurizmReportFilters> {
  return {
    filePrefix,
    subfolder: 'turizm',
    sheetName,
    build: filters => ({ main: buildServiceReportSheet(kind, getServiceReport(kind, filters)) }),
  }
}

function buildTourReportSheet(report: TourReport): SheetDef {
  return totalsAndTableSheet({
    heading: buildHeaderRows(t('report.tour_report_title'), buildFilterDesc(report.filters)),
    totals: tourTotalRows(report),
    ...table(TOUR_COLUMNS, report.rows),
  })
}

/**
 * The generic parameter keeps the looked-up sheet and the report on the same kind. The record
 * count lies beside the totals in the report, so it is merged in before totalRows reads it. The
 * note appears as soon as a single row has participants.
 */
function buildServiceReportSheet<Kind extends ServiceKind>(kind: Kind, report: ServiceReport<Kind>): SheetDef {
  const { title, totals, columns } = SERVICE_SHEETS[kind]
  return totalsAndTableSheet({
    heading: buildHeaderRows(t(title), buildFilterDesc(report.filters)),
    totals: totalRows(totals(report.totals), { ...report.totals, count: report.count }),
    note: report.rows.some(row => row.has_participants) ? t('report.note_participant_total') : undefined,
    ...table([...columns, ...participantColumns<ServiceReportRow<Kind>>(row => row.paid_kurus)], report.rows),
  })
}

function buildTourStatsSheet(report: TourReport): SheetDef {
  // An empty description means that no filter was set; the heading of the statistics then names
  // the whole range instead of leaving a gap.
  const range = buildFilterDesc(report.filters) || t('export.filter_all')
  const headers = (...keys: TextKey[]) => keys.map(key => t(key))
  return sectionsSheet(t('report.tour_stats_header', { range }), [
    { title: 'report.section_general', rows: tourTotalRows(report) },
    {
      title: 'report.section_tour_type_breakdown',
      header: headers(
        'report.col_tour_type',
        'report.col_count',
        'report.col_income_tl',
        'report.col_expense_tl',
        'report.col_profit_loss_tl',
      ),
      rows: groupsByIncome(report.rows, typeLabel).map(group => [
        typeLabel(group.first),
        group.count,
        lira(group.income_kurus),
        lira(group.expense_kurus),
        lira(group.profit_kurus),
      ]),
    },
    {
      title: 'report.section_agency_summary',
      header: headers(
        'report.col_agency',
        'report.col_tour_count',
        'report.col_total_income_tl',
        'report.col_total_profit_loss_tl',
      ),
      // By account: two agencies of one name stay two.
      rows: groupsByIncome(report.rows, row => row.agency_cari_account_id).map(group => [
        group.first.agency_name || t('report.no_agency'),
        group.count,
        lira(group.income_kurus),
        lira(group.profit_kurus),
      ]),
    },
  ])
}

function buildFilterDesc({ year, ...range }: TurizmReportFilters): string {
  // A period wins over the year: the year is named only when periodText gives an empty string.
  // With neither, the result is empty, which buildTourStatsSheet relies on for its fallback.
  return periodText(range) || (year ? t('report.filter_year', { year }) : '')
}

function tourTotalRows({ totals, count }: TourReport): SheetCell[][] {
  // Tours call the participants' payments collected_kurus and services call them paid_kurus; the
  // value is copied to the second name so that both can share totalRows.
  return totalRows(
    [
      ['report.col_total_income_tl', lira(totals.income_kurus)],
      ['report.label_total_expense_tl', lira(totals.expense_kurus)],
      ['report.label_total_profit_loss_tl', lira(totals.profit_kurus)],
    ],
    { ...totals, paid_kurus: totals.collected_kurus, count },
  )
}

/** A report's own totals, then those that every one has. */
function totalRows(
  own: TotalLine[],
  totals: Record<'count' | 'participant_count' | 'paid_kurus' | 'remaining_kurus', number>,
): SheetCell[][] {
  const lines: TotalLine[] = [
    ...own,
    ['report.col_record_count', totals.count],
    ['report.label_participant_count', totals.participant_count],
    ['report.label_participant_paid_tl', lira(totals.paid_kurus)],
    ['report.label_participant_remaining_tl', lira(totals.remaining_kurus)],
  ]
  // Labels stay keys until this point, so they are translated at each export and not once at load.
  return lines.map(([label, value]) => [t(label), value])
}

function participantColumns<Row extends { participant_count: number; remaining_kurus: number | null }>(
  paidKurus: (row: Row) => number | null,
): Column<Row>[] {
  // Tells "nobody took part" from "nobody has paid": with 0 participants the cell is a dash, while
  // with 3 participants and a null amount it is lira(0).
  const amount = (row: Row, kurus: number | null) => (row.participant_count > 0 ? lira(kurus ?? 0) : NONE)
  return [
    ['report.col_participants', row => row.participant_count || NONE],
    ['report.col_participant_paid_tl', row => amount(row, paidKurus(row))],
    ['report.col_participant_remaining_tl', row => amount(row, row.remaining_kurus)],
  ]
}

function table<Row>(columns: Column<Row>[], rows: Row[]): { header: SheetCell[]; rows: SheetCell[][] } {
  // The format getter of Intl.DateTimeFormat returns a bound function, so it can be taken off its
  // object. One formatter serves the whole table.
  const { format } = new Intl.DateTimeFormat(getNumberLocale(), { timeZone: 'UTC' })
  // A date-only string such as "2024-03-05" is parsed as midnight UTC, so it has to be formatted
  // in UTC too; a zone behind UTC would show the 4th. Text that isn't a valid date is shown as it
  // stands, and null or empty text becomes the dash.
  const date: DateCell = text => (isValidCalendarDate(text) ? format(Date.parse(text.slice(0, 10))) : text || NONE)
  return {
    header: columns.map(([header]) => t(header)),
    rows: rows.map(row => columns.map(([, cell]) => cell(row, date))),
  }
}

function typeLabel({ type }: TourReportRow): string {
  // Used both as a cell and as a grouping key, so all types without a label fall into one group
  // under the fallback text.
  return labelOf(TUR_TYPE_LABELS, type) || t('report.tour_fallback')
}

/** The highest income first; equal ones in the order of the report. */
function groupsByIncome(tours: TourReportRow[], keyOf: (tour: TourReportRow) => unknown) {
  // A Map compares keys by identity and accepts null, so tours whose agency account is null form
  // one group of their own. It also keeps the order in which the keys first appeared.
  const groups = new Map<unknown, TourTotals & { first: TourReportRow; count: number }>()
  for (const tour of tours) {
    // The first tour of a group is kept because the sheets read the group's label from it.
    const group = groups.get(keyOf(tour)) ?? {
      first: tour,
      count: 0,
      income_kurus: 0,
      expense_kurus: 0,
      profit_kurus: 0,
    }
    group.count += 1
    group.income_kurus += tour.income_kurus
    group.expense_kurus += tour.expense_kurus
    group.profit_kurus += tour.profit_kurus
    groups.set(keyOf(tour), group)
  }
  // The sort is stable, so ties keep the Map's order: groups A, B and C with incomes of 500, 900
  // and 500 come out as B, A, C.
  return [...groups.values()].sort((a, b) => b.income_kurus - a.income_kurus)
}
