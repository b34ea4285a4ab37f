import type { ExitUnpaidRents, Property, RentDue } from '../../../../shared/api/emlak'
import { sumOf } from '../../../../shared/arithmetic'
import { statement } from '../../../database/db'
import { getCariAccountById } from '../../cari/cariService'
import { BRINGS_RENT, findProperty, PROPERTIES } from '../propertyRows'
import { type RentMonth, readRentMonths } from './monthStatus'
import { dueDateOf, leaseMonths, type MonthRange, monthsToDate, pastMonths } from './months'

export interface RentDueItem extends RentDue, Pick<Property, 'title' | 'tenant_name' | 'tenant_cari_account_id'> {
  property_id: number
  tenant_cari_name: string | null
  due_date: string
}

type LetProperty = Property & { tenant_cari_name: string | null }

/** The unpaid months of these properties, or of all, that due tracking doesn't already find on an account. */
export function listRentDues(propertyIds: readonly number[] | null = null): RentDueItem[] {
  const properties = statement<LetProperty>(`
    SELECT *, (SELECT name FROM cari_accounts WHERE id = tenant_cari_account_id) AS tenant_cari_name
    FROM ${PROPERTIES} WHERE ${BRINGS_RENT} AND (@ids IS NULL OR id IN (SELECT value FROM json_each(@ids)))
    ORDER BY id`).all({ ids: propertyIds && JSON.stringify(propertyIds) })
  const duesOf = readDues(properties, monthsToDate())
  return properties.flatMap(property =>
    duesOf(property).map(({ ym, figures }) => ({
      property_id: property.id,
      title: property.title,
      tenant_name: property.tenant_name,
      tenant_cari_account_id: property.tenant_cari_account_id,
      tenant_cari_name: property.tenant_cari_name,
      rent_period: ym,
      due_date: dueDateOf(property, ym),
      ...figures,
    })),
  )
}

export function getTenantExitUnpaidRents(propertyId: number): ExitUnpaidRents {
  const property = findProperty(propertyId)
  if (property?.transaction_status !== 'kiralandi') return { count: 0, total_kurus: 0, months: [], has_cari: false }
  const dues = listPastDues(property)
  return {
    count: dues.length,
    total_kurus: sumOf(dues, month => month.figures.remaining_kurus),
    months: dues.map(month => month.ym),
    has_cari: hasTenantAccount(property),
  }
}

/** What the tenant of a let property would leave unpaid. */
export function listPastDues(property: Property): RentMonth[] {
  return property.rent_amount_kurus > 0 ? readDues([property], pastMonths())(property) : []
}

/** An account without movements can be deleted while it is the tenant; then it can take no debts. */
export function hasTenantAccount({ tenant_cari_account_id: id }: Property): boolean {
  return id !== null && getCariAccountById(id) !== null
}

function readDues(properties: readonly Property[], range: MonthRange): (property: Property) => RentMonth[] {
  const statusOf = readRentMonths(properties, range)
  return property =>
    leaseMonths(property, range)
      .map(ym => statusOf(property, ym))
      .filter(month => month.figures.remaining_kurus > 0 && !month.debt?.dueDate)
}
