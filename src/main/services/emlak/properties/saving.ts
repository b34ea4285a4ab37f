import type { CariAccount } from '../../../../shared/api/cari'
import { CLOSED_STATUSES, type Property, type PropertyFields, type PropertyRecord } from '../../../../shared/api/emlak'
import { isTenantChange, type Tenant } from '../../../../shared/tenantChange'
import { foldText } from '../../../../shared/textFold'
import { inTransaction, statement } from '../../../database/db'
import { insertRow, timeStamp, updateRow } from '../../../database/rows'
import { todayLocal } from '../../../utils/dateUtils'
import { getCariAccountById } from '../../cari/cariService'
import { PROPERTIES, requireProperty } from '../propertyRows'
import { snapshotPastRentPeriods, writeExitRentDebts } from '../rent/closing'
import { currentYm } from '../rent/months'
import { reopenLeaseMonths, reopenRentMonth } from '../rent/reopening'
import { type PropertyColumns, propertyColumns } from './columns'
import { applyCommission } from './commission'
import { findLastCommission } from './endedDeals'
import { reopenLinkedRequests } from './linkedRequests'
import { getPropertyById } from './record'

const NO_TENANT = {
  tenant_cari_account_id: null,
  tenant_name: null,
  tenant_phone: null,
  rent_day: null,
  rent_amount_kurus: 0,
  lease_start_date: null,
  lease_end_date: null,
} satisfies PropertyFields

const NO_BUYER = {
  buyer_cari_account_id: null,
  buyer_name: null,
  buyer_phone: null,
  sale_price_kurus: 0,
  sale_date: null,
} satisfies PropertyFields

export function createProperty(data: PropertyFields): PropertyRecord {
  const columns = propertyColumns(data)
  return inTransaction(() => {
    const id = insertRow(PROPERTIES, columns)
    applyCommission(id, null, { payment: data.commission_payment })
    return getPropertyById(id)!
  })
}

export function updateProperty(id: number, data: PropertyFields): PropertyRecord {
  const stored = requireProperty(id)
  const columns = propertyColumns({ ...data, ...overruledFields(stored, data) }, stored)
  const [wasLet, isLet] = [stored, columns].map(property => property.transaction_status === 'kiralandi')
  const hasNewTenant = wasLet && isLet && isTenantChange({ stored: tenantOf(stored), saved: tenantOf(columns) })
  const hasNewRent = wasLet && isLet && columns.rent_amount_kurus !== stored.rent_amount_kurus
  const startsToday = hasNewTenant
    ? columns.lease_start_date === stored.lease_start_date
    : isLet && !wasLet && !columns.lease_start_date

  return inTransaction(() => {
    if (hasNewRent) snapshotPastRentPeriods(stored)
    if (hasNewTenant || (wasLet && !isLet)) {
      writeExitRentDebts(stored)
      insertTenantHistory(stored)
    }
    updateRow(PROPERTIES, id, startsToday ? startedToday(columns) : columns)
    if (isLet && (!wasLet || hasNewTenant)) reopenLeaseMonths(requireProperty(id))
    // Older releases left a month fixed after its receipts were cancelled.
    if (hasNewRent) reopenRentMonth(requireProperty(id), currentYm())
    reopenLinkedRequests(id, columns.transaction_status)
    applyCommission(id, stored, { payment: data.commission_payment, hasNewTenant })
    return getPropertyById(id)!
  })
}

/** What the books decide, whatever the request says of it. */
function overruledFields(stored: Property, data: PropertyFields): PropertyFields {
  const [before, after] = [stored.transaction_status, data.transaction_status || stored.transaction_status]
  const isOpen = !CLOSED_STATUSES.includes(after)
  const isCalledOff = before === 'satildi' && isOpen
  const payerId = stored.commission_cari_account_id
  const payer = payerId && getCariAccountById(payerId)
  // An open property's form has no field in which a deleted account could be taken out. And a buyer who has withdrawn
  // doesn't pay for the next sale, but an owner does.
  const hasLostPayer =
    isOpen &&
    (data.commission_cari_account_id ?? payerId) === payerId &&
    (!payer || (isCalledOff && isBuyer(payer, stored)))
  // Whoever had paid before the sale owes again what he did then.
  const last = isCalledOff ? findLastCommission(stored.id) : null
  return {
    // Without its start, a lease would run from the property's entry: over former tenants and months without one.
    ...(before === 'kiralandi' && !data.lease_start_date && { lease_start_date: stored.lease_start_date }),
    ...(before === 'kiralandi' && after !== before && NO_TENANT),
    ...(before === 'satildi' && after !== before && NO_BUYER),
    ...(last?.cari_account_id === (hasLostPayer ? null : payerId) && { commission_kurus: last.total_kurus }),
    ...(hasLostPayer && { commission_cari_account_id: null }),
  }
}

/** A buyer of whom the sale says nothing is taken for its payer. */
function isBuyer(account: CariAccount, { buyer_cari_account_id: id, buyer_name: name }: Property): boolean {
  return id ? id === account.id : !name || foldText(name.trim()) === foldText(account.name.trim())
}

function tenantOf(property: Pick<Property, 'tenant_cari_account_id' | 'tenant_name'>): Tenant {
  return { cariId: property.tenant_cari_account_id, name: property.tenant_name }
}

/** A lease that starts today can't have ended: the end is the last tenant's, or a slip. */
function startedToday(columns: PropertyColumns): PropertyColumns {
  const [today, end] = [todayLocal(), columns.lease_end_date]
  return { ...columns, lease_start_date: today, lease_end_date: end && end < today ? null : end }
}

function insertTenantHistory(property: Property): void {
  if (!property.tenant_name) return
  const [today, leaseEnd] = [todayLocal(), property.lease_end_date]
  statement(`
    INSERT INTO property_tenant_history
      (property_id, tenant_name, tenant_phone, rent_amount_kurus, start_date, end_date, created_at)
    VALUES (@id, @tenant_name, @tenant_phone, @rent_amount_kurus, @lease_start_date, @end, @now)`).run({
    ...property,
    end: leaseEnd && leaseEnd < today ? leaseEnd : today,
    now: timeStamp(),
  })
}
