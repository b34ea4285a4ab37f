import { PROPERTY_TYPES, type Property, type PropertyFields } from '../../../../shared/api/emlak'
import { singleSpaced } from '../../../../shared/textFold'
import { t } from '../../../i18n'
import { isValidCalendarDate } from '../../../utils/dateUtils'
import { numberOrNull, requiredText, wholeNumber } from '../../../utils/fields'
import { getCariAccountById } from '../../cari/cariService'
import { normalizeListingUrl } from '../listingUrl'

export type PropertyColumns = ReturnType<typeof propertyColumns>

/** Checks what a form gave, over the stored property unless it is new. */
export function propertyColumns(data: PropertyFields, stored?: Property) {
  const given = { ...stored, ...data }
  const title = singleSpaced(requiredText(data.title ?? stored?.title, 'errTravel.realEstate_title_required'))
  const type = given.property_type || stored?.property_type || 'daire'
  if (!PROPERTY_TYPES.includes(type)) throw new Error(t('errTravel.realEstate_invalid_type'))
  const lease = checkLease(given.lease_start_date || null, given.lease_end_date || null)
  const tenant = linkedAccount(given.tenant_cari_account_id)
  const commissionKurus = wholeNumber(given.commission_kurus, 'errTravel.realEstate_commission_invalid')
  const commissionPayer = linkedAccount(given.commission_cari_account_id)
  const buyer = linkedAccount(given.buyer_cari_account_id)
  const partner = given.is_shared ? given : {}
  return {
    title,
    property_type: type,
    status: given.status || stored?.status || 'kiralik',
    transaction_status: given.transaction_status || stored?.transaction_status || 'portfoy',
    sale_price_kurus: wholeNumber(given.sale_price_kurus, 'errTravel.realEstate_sale_price_invalid'),
    price_kurus: wholeNumber(given.price_kurus, 'errTravel.realEstate_price_invalid'),
    listing_url: 'listing_url' in data ? normalizeListingUrl(data.listing_url) : (stored?.listing_url ?? null),
    rent_amount_kurus: wholeNumber(given.rent_amount_kurus, 'errTravel.realEstate_rent_amount_invalid'),
    address: given.address || null,
    google_maps_url: given.google_maps_url || null,
    room_count: numberOrNull(given.room_count),
    area_m2: numberOrNull(given.area_m2),
    floor: numberOrNull(given.floor),
    is_shared: given.is_shared ? 1 : 0,
    partner_name: partner.partner_name?.trim() || null,
    partner_phone: partner.partner_phone?.trim() || null,
    tenant_cari_account_id: tenant?.id ?? null,
    tenant_name: tenant?.name ?? (given.tenant_name || null),
    tenant_phone: given.tenant_phone || null,
    rent_day: numberOrNull(given.rent_day),
    ...lease,
    buyer_cari_account_id: buyer?.id ?? null,
    buyer_name: buyer?.name ?? (given.buyer_name || null),
    buyer_phone: given.buyer_phone || null,
    sale_date: given.sale_date || null,
    commission_kurus: commissionKurus,
    commission_cari_account_id: commissionPayer?.id ?? null,
    notes: given.notes || null,
  } satisfies Record<Exclude<keyof PropertyFields, 'commission_payment'>, unknown>
}

function checkLease(start: string | null, end: string | null) {
  if ([start, end].some(date => date && !isValidCalendarDate(date))) {
    throw new Error(t('errTravel.realEstate_contract_date_invalid'))
  }
  if (start && end && end < start) throw new Error(t('errTravel.realEstate_contract_end_before_start'))
  return { lease_start_date: start, lease_end_date: end }
}

function linkedAccount(id: unknown): { id: number; name: string } | null {
  if (!id) return null
  const account = getCariAccountById(Number(id))
  if (!account) throw new Error(t('errTravel.realEstate_cari_not_found'))
  return account
}
