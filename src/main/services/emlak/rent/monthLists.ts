import type {
  EmlakDashboardSummary,
  Property,
  RentFigures,
  RentMonthReport,
  RentReportRow,
  UnpaidRent,
} from '../../../../shared/api/emlak'
import { sumOf } from '../../../../shared/arithmetic'
import { statement } from '../../../database/db'
import { daysInMonth } from '../../../utils/dateUtils'
import { BRINGS_RENT, PROPERTIES } from '../propertyRows'
import { isRecorded, readRentMonths } from './monthStatus'
import { currentYm, type Lease, leaseCovers, normalizeYm } from './months'

const BY_RENT_DAY = 'ORDER BY rent_day, title'

type Candidate = Lease &
  Pick<Property, 'id' | 'title' | 'tenant_name' | 'rent_day' | 'rent_amount_kurus'> & { bringsRent: 0 | 1 }

export function listUnpaidRents(month: unknown): UnpaidRent[] {
  const ym = normalizeYm(month)
  const properties = statement<Property>(`SELECT * FROM ${PROPERTIES} WHERE ${BRINGS_RENT} ${BY_RENT_DAY}`)
    .all()
    .filter(property => leaseCovers(property, ym))
  const statusOf = readRentMonths(properties, { from: ym, to: ym })
  return properties.flatMap(property => {
    const { figures } = statusOf(property, ym)
    return figures.remaining_kurus > 0 ? [{ ...property, ...figures }] : []
  })
}

export function getRentMonthReport(month: unknown): RentMonthReport {
  const ym = normalizeYm(month)
  const rows = listRentedForMonth(ym)
  const total = (figure: keyof RentFigures) => sumOf(rows, row => row[figure])
  return {
    month: ym,
    rows,
    propertyCount: rows.length,
    unpaidCount: rows.filter(row => row.remaining_kurus > 0).length,
    totalKurus: total('period_total_kurus'),
    paidKurus: total('paid_kurus'),
    remainingKurus: total('remaining_kurus'),
  }
}

export function getEmlakDashboardSummary(): EmlakDashboardSummary {
  const counts = statement<Omit<EmlakDashboardSummary, 'unpaidThisMonth'>>(`
    SELECT COUNT(*) AS total,
      COUNT(*) FILTER (WHERE transaction_status = 'portfoy') AS portfoyCount,
      COUNT(*) FILTER (WHERE transaction_status = 'kiralandi') AS kiraliCount,
      COUNT(*) FILTER (WHERE transaction_status = 'satildi') AS satildiCount,
      COALESCE(SUM(rent_amount_kurus) FILTER (WHERE transaction_status = 'kiralandi'), 0) AS monthlyRentKurus
    FROM ${PROPERTIES} WHERE is_deleted = 0`).get()!
  const [today, lastDay] = [new Date().getDate(), lastDayOfThisMonth()]
  const due = listUnpaidRents(currentYm()).filter(rent => Math.min(rent.rent_day || 1, lastDay) <= today)
  return { ...counts, unpaidThisMonth: due.length }
}

/** Rent days that a short month lacks fall on its last day. */
export function listDueRents(day = new Date().getDate()): Property[] {
  return statement<Property>(`
    SELECT * FROM ${PROPERTIES}
    WHERE ${BRINGS_RENT} AND (rent_day = @day OR (@day = @lastDay AND rent_day > @day))
    ORDER BY title`).all({ day, lastDay: lastDayOfThisMonth() })
}

/** Also a property whose tenant has left since, as long as the books hold something of the month. */
function listRentedForMonth(ym: string): RentReportRow[] {
  const candidates = statement<Candidate>(`
    SELECT id, title, tenant_name, rent_day, rent_amount_kurus, lease_start_date, lease_end_date,
      (${BRINGS_RENT}) AS bringsRent
    FROM ${PROPERTIES} AS property
    WHERE is_deleted = 0 AND (
      bringsRent
      OR EXISTS (SELECT 1 FROM real_estate_rent_periods WHERE property_id = property.id)
      OR EXISTS (SELECT 1 FROM cash_transactions WHERE property_id = property.id))
    ${BY_RENT_DAY}`).all()
  const statusOf = readRentMonths(candidates, { from: ym, to: ym })
  const historyTenantFor = readPastTenants(ym)

  return candidates.flatMap(property => {
    const month = statusOf(property, ym)
    const isInLease = leaseCovers(property, ym)
    if (!(property.bringsRent && isInLease) && !isRecorded(month)) return []
    const [present, past] = [property.tenant_name, historyTenantFor.get(property.id)]
    return {
      property_id: property.id,
      title: property.title,
      tenant_name: (isInLease ? present || past : past || present) || null,
      rent_day: property.rent_day,
      lease_start_date: property.lease_start_date,
      lease_end_date: property.lease_end_date,
      ...month.figures,
    }
  })
}

/** By property; of two who shared the month, the later one. */
function readPastTenants(ym: string): Map<number, string> {
  const tenants = statement<{ property_id: number; tenant_name: string }>(`
    SELECT property_id, tenant_name FROM property_tenant_history
    WHERE COALESCE(substr(start_date, 1, 7), '') <= @ym AND COALESCE(NULLIF(substr(end_date, 1, 7), ''), @ym) >= @ym
    ORDER BY id`).all({ ym })
  return new Map(tenants.map(tenant => [tenant.property_id, tenant.tenant_name]))
}

function lastDayOfThisMonth(): number {
  const today = new Date()
  return daysInMonth(today.getFullYear(), today.getMonth() + 1)
}
