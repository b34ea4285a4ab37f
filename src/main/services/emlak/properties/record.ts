import type { PastTenant, PropertyRecord, PropertySummary } from '../../../../shared/api/emlak'
import { statement } from '../../../database/db'
import { buildEntitySummary } from '../../recordMoney/entitySummaryHelper'
import { listPhotos } from '../photos/propertyPhotoService'
import { findProperty } from '../propertyRows'
import { sumCommissionPaid } from './commission'

export function getPropertyById(id: number): PropertyRecord | null {
  const property = findProperty(id)
  if (!property) return null
  const paidKurus = sumCommissionPaid(id)
  return {
    ...property,
    tenant_cari_name: accountName(property.tenant_cari_account_id),
    buyer_cari_name: accountName(property.buyer_cari_account_id),
    commission_cari_name: accountName(property.commission_cari_account_id),
    commission_paid_kurus: paidKurus,
    commission_remaining_kurus: Math.max(0, property.commission_kurus - paidKurus),
    photos: listPhotos(id),
  }
}

export function getPropertySummary(id: number): PropertySummary | null {
  const property = getPropertyById(id)
  if (!property) return null
  return {
    property,
    ...buildEntitySummary('property_id', id),
    tenantHistory: statement<PastTenant>(`
      SELECT * FROM property_tenant_history WHERE property_id = ? ORDER BY id DESC`).all(id),
    commission: {
      totalKurus: property.commission_kurus,
      paidKurus: property.commission_paid_kurus,
      remainingKurus: property.commission_remaining_kurus,
      cariId: property.commission_cari_account_id,
      cariName: property.commission_cari_name,
    },
  }
}

/** Also of a deleted account, so that the form can show which one must be replaced. */
function accountName(id: number | null): string | null {
  return statement<{ name: string }>('SELECT name FROM cari_accounts WHERE id = ?').get(id)?.name ?? null
}
