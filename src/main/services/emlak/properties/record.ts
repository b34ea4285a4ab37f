import type { PastTenant, PropertyRecord, PropertySummary } from '../../../../shared/api/emlak'
import { statement } from '../../../database/db'
import { getCariName } from '../../cari/cariService'
import { buildEntitySummary } from '../../recordMoney/entitySummaryHelper'
import { listPhotos } from '../photos/propertyPhotoService'
import { findProperty } from '../propertyRows'
import { isPayerFixed } from './commission'
import { findLastCommission, sumCommissionPaid } from './endedDeals'

export function getPropertyById(id: number): PropertyRecord | null {
  const property = findProperty(id)
  if (!property) return null
  const paidKurus = sumCommissionPaid(property)
  return {
    ...property,
    tenant_cari_name: getCariName(property.tenant_cari_account_id),
    buyer_cari_name: getCariName(property.buyer_cari_account_id),
    commission_cari_name: getCariName(property.commission_cari_account_id),
    commission_paid_kurus: paidKurus,
    commission_remaining_kurus: Math.max(0, property.commission_kurus - paidKurus),
    is_commission_payer_fixed: isPayerFixed(property),
    last_commission: findLastCommission(id),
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
