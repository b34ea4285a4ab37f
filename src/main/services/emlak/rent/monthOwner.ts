import type { Property } from '../../../../shared/api/emlak'
import { isTenantChange } from '../../../../shared/tenantChange'
import { statement } from '../../../database/db'
import type { RentMonth } from './monthStatus'
import { leaseCovers, monthOf } from './months'

/** Whether a collection for the month would take its debt off another account, or put it on the wrong one. */
export function isOwedByAnother(property: Property, { ym, debt, figures }: RentMonth): boolean {
  const { tenant_cari_account_id: cariId, tenant_name: name, lease_start_date: start } = property
  if (debt) return debt.cariId !== cariId && (figures.paid_kurus > 0 || !leaseCovers(property, ym))
  if (!cariId || !start || monthOf(start) <= ym) return false
  const former = findFormerTenant(property, ym)
  return former !== undefined && isTenantChange({ stored: { cariId: null, ...former }, saved: { cariId, name } })
}

/**
 * For a month before the lease: the last who lived there then, else who moved out next. The lease may reach back over
 * him, as when a tenant known by name was given an account under a fuller one.
 */
function findFormerTenant({ id, lease_start_date: start }: Property, ym: string): { name: string } | undefined {
  return statement<{ name: string }>(`
    SELECT tenant_name AS name FROM property_tenant_history
    WHERE property_id = @id AND substr(end_date, 1, 7) >= @ym AND COALESCE(start_date, '') < @start
    ORDER BY IIF(substr(start_date, 1, 7) > @ym, id, -id) LIMIT 1`).get({ id, ym, start })
}
