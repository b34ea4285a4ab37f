/*
 * Reads tours and works out what their agencies owe; nothing here writes. The list and the single
 * tour share `AGENCY_PAID_KURUS` and `agencyFinance`, so both arrive at the same agency figures.
 * Amounts due are derived from the price, seats and commission on each read, while the paid part
 * is summed from the cash book.
 */
import type {
  AgencyFinance,
  Tour,
  TourFilters,
  TourListRow,
  TourName,
  TourSummary,
} from '../../../../shared/api/turizm'
import { agencyShare } from '../../../../shared/travelAmounts'
import { statement } from '../../../database/db'
import { filterList, readList, searchIn } from '../../../database/lists'
import { t } from '../../../i18n'
import { endOf } from '../../../utils/dateUtils'
import { buildEntitySummary } from '../../recordMoney/entitySummaryHelper'
import { IS_LIVE_INCOME } from '../money/paid'
import { AGENCY_CATEGORY } from '../money/serviceRefs'
import { tourCashTotalsSql } from '../money/tourCash'

/**
 * Both subqueries refer to the outer row as `tour`, so a query that uses them must give `tours`
 * that alias.
 */
const HOTEL_PAX = '(SELECT COALESCE(SUM(pax), 0) FROM hotel_reservations WHERE tour_id = tour.id AND is_deleted = 0)'
const AGENCY_PAID_KURUS = `(
  SELECT COALESCE(SUM(cash.amount_kurus), 0) FROM cash_transactions cash
  WHERE cash.tour_id = tour.id AND cash.category = '${AGENCY_CATEGORY}' AND ${IS_LIVE_INCOME})`

/** Every matching tour, newest first. */
export function listTours(filters: TourFilters = {}): TourListRow[] {
  const { search, type, types, date_from, date_to } = filters
  // A single `type` wins over `types`. The dates ask for tours that lie wholly within the range,
  // so one that started the day before `date_from` is left out even if it is still running. A tour
  // without a date passes that side. An empty start needs `NULLIF` for this, as '' sorts before
  // any day; an empty end passes `<` by itself.
  const { conditions, values } = filterList({
    type: [type, 'tour.type = @type'],
    types: [
      !type && types?.length ? JSON.stringify(types) : null,
      'tour.type IN (SELECT value FROM json_each(@types))',
    ],
    ...searchIn(['tour.name'], search),
    agency: [filters.agency_cari_account_id || null, 'tour.agency_cari_account_id = @agency'],
    from: [date_from?.slice(0, 10), `COALESCE(NULLIF(tour.start_date, '') >= @from, TRUE)`],
    to: [date_to && endOf(date_to.slice(0, 10)), 'COALESCE(tour.end_date < @to, TRUE)'],
  })
  const sql = toursSql(
    `${HOTEL_PAX} AS hotel_pax`,
    `IIF(tour.agency_cari_account_id, ${AGENCY_PAID_KURUS}, NULL) AS agency_paid_kurus`,
  )
  return readList<TourListRow>(`${sql}${conditions} ORDER BY tour.id DESC`, values).map(withAgencyFigures)
}

export function listTourNames(): TourName[] {
  return statement<TourName>('SELECT id, name FROM tours WHERE is_deleted = 0 ORDER BY id DESC').all()
}

export function getTourById(id: number): Tour | null {
  // Deleted tours count as not found, also for `requireTour` and the summary.
  return statement<Tour>('SELECT * FROM tours WHERE id = ? AND is_deleted = 0').get(id) ?? null
}

export function requireTour(id: number): Tour {
  const tour = getTourById(id)
  if (!tour) throw new Error(t('errTravel.tour_not_found'))
  return tour
}

export function getTourSummary(id: number): TourSummary | null {
  const tour = getTourById(id)
  if (!tour) return null
  // A tour without an agency binds null here, which matches no row, so both agency fields of the
  // summary become null.
  const agency = statement<{ id: number; name: string }>('SELECT id, name FROM cari_accounts WHERE id = ?').get(
    tour.agency_cari_account_id,
  )
  const cash = buildEntitySummary('tour_id', id)
  return {
    tour,
    agency: agency ?? null,
    agencyFinance: agency ? getAgencyFinance(tour) : null,
    ...cash,
    profitKurus: cash.incomeKurus - cash.expenseKurus,
  }
}

export function getAgencyFinance(tour: Tour): AgencyFinance {
  // The payments are read afresh while the terms come from `tour`. A caller can therefore ask
  // again with the same object after writing a payment and get the new rest.
  const paid = statement<{ kurus: number }>(`SELECT ${AGENCY_PAID_KURUS} AS kurus FROM tours tour WHERE id = ?`)
  return agencyFinance(tour, paid.get(tour.id)!.kurus)
}

/** The live tours as `tour`, with their agency's name, their cash totals and `more`. */
export function toursSql(...more: string[]): string {
  // At least one column must be passed as `more`, because a comma precedes it. The text ends
  // inside its WHERE clause so that conditions can be appended. A tour without cash has no
  // `totals` row, hence the zeros.
  return `
    SELECT tour.*, agency.name AS agency_name,
      COALESCE(totals.income_kurus, 0) AS income_kurus, COALESCE(totals.expense_kurus, 0) AS expense_kurus,
      COALESCE(totals.income_kurus - totals.expense_kurus, 0) AS profit_kurus, ${more.join(', ')}
    FROM tours tour
    LEFT JOIN cari_accounts agency ON agency.id = tour.agency_cari_account_id
    LEFT JOIN ${tourCashTotalsSql()} totals ON totals.tid = tour.id
    WHERE tour.is_deleted = 0`
}

function agencyFinance(tour: Tour, paidKurus: number): AgencyFinance {
  // 20 seats at 50_00 are 1_000_00 gross. A commission of 1_250 basis points takes 125_00 and
  // leaves 875_00 net; after 700_00 paid, 175_00 remains. An overpaid tour shows a rest of 0, not
  // a negative one.
  const grossKurus = tour.price_per_person_kurus * tour.sold_pax
  const commissionBp = tour.agency_commission_bp
  const { commissionKurus, netKurus } = agencyShare(grossKurus, commissionBp)
  const remainingKurus = Math.max(0, netKurus - paidKurus)
  return { grossKurus, commissionKurus, netKurus, commissionBp, paidKurus, remainingKurus }
}

function withAgencyFigures({ agency_paid_kurus = 0, ...row }: TourListRow): TourListRow {
  // The paid column is already taken out of `row`, so a tour without an agency is listed without
  // that key, not with a null.
  if (!row.agency_cari_account_id) return row
  const finance = agencyFinance(row, agency_paid_kurus)
  return {
    ...row,
    agency_gross_kurus: finance.grossKurus,
    agency_commission_kurus: finance.commissionKurus,
    agency_net_kurus: finance.netKurus,
    agency_paid_kurus,
    agency_remaining_kurus: finance.remainingKurus,
  }
}
