import { type Done, type DoneMany, request } from '../contract'
import type { EntitySummary } from '../kasa'
import { isNonEmptyIntArray, isNonEmptyString, isPlainObject, isPositiveInt, isRecordOrLeftOut } from '../rules'
import type { PaymentInput, PaymentResult, StoredRecord, UpfrontPayment } from '../turizm'

export const PROPERTY_TYPES = ['daire', 'arsa', 'is_yeri', 'mustakil', 'diger'] as const
export type PropertyType = (typeof PROPERTY_TYPES)[number]
/** Offered for rent or for sale. */
export type ListingType = 'kiralik' | 'satilik'
/** In the portfolio, let, sold or inactive. */
export type DealStatus = 'portfoy' | 'kiralandi' | 'satildi' | 'pasif'

/** The states in which a commission is earned. */
export const CLOSED_STATUSES: readonly DealStatus[] = ['satildi', 'kiralandi']

export interface Property extends StoredRecord {
  title: string
  property_type: PropertyType
  status: ListingType
  transaction_status: DealStatus
  /** The listed price, whatever rent or sale price was agreed. */
  price_kurus: number
  address: string | null
  google_maps_url: string | null
  listing_url: string | null
  room_count: number | null
  area_m2: number | null
  floor: number | null
  is_shared: 0 | 1
  partner_name: string | null
  partner_phone: string | null

  tenant_cari_account_id: number | null
  /** With an account, a copy of its name at the last save. */
  tenant_name: string | null
  tenant_phone: string | null
  rent_day: number | null
  rent_amount_kurus: number
  lease_start_date: string | null
  lease_end_date: string | null

  buyer_cari_account_id: number | null
  buyer_name: string | null
  buyer_phone: string | null
  /** For information: it is posted nowhere. */
  sale_price_kurus: number
  sale_date: string | null

  /** One for each property, however often it is let. */
  commission_kurus: number
  commission_cari_account_id: number | null
  commission_cari_transaction_id: number | null
}

export type PropertyName = Pick<Property, 'id' | 'title'>

export interface PropertyPhoto {
  id: number
  property_id: number
  file_path: string
  created_at: string
}

export interface PropertyRecord extends Property {
  /** The accounts' present names, also of one that was deleted since. */
  tenant_cari_name: string | null
  buyer_cari_name: string | null
  commission_cari_name: string | null
  commission_paid_kurus: number
  commission_remaining_kurus: number
  /** Something was collected for the present deal, so no other account may pay before the tenant leaves. */
  is_commission_payer_fixed: boolean
  last_commission: LastCommission | null
  photos: PropertyPhoto[]
}

/** Of the deal before the present one. */
export interface LastCommission {
  cari_account_id: number | null
  total_kurus: number
  /** What counts as collected if its payer pays for the present deal too. */
  paid_kurus: number
}

type KeptByTheBooks = Exclude<keyof StoredRecord, 'notes'> | 'commission_cari_transaction_id'

/** In an update, a field that is left out keeps its value. */
export type PropertyFields = {
  [Field in Exclude<keyof Property, KeptByTheBooks | 'is_shared'>]?: Property[Field] | null
} & {
  is_shared?: boolean | 0 | 1
  /** What is collected of the commission together with the save. */
  commission_payment?: UpfrontPayment | null
}

export interface PropertyFilters {
  search?: string | null
  property_type?: PropertyType | '' | null
  status?: ListingType | '' | null
  transaction_status?: DealStatus | '' | null
  /** Only true narrows the list. */
  shared?: boolean | null
}

export interface PastTenant {
  id: number
  property_id: number
  tenant_name: string
  tenant_phone: string | null
  rent_amount_kurus: number
  start_date: string | null
  end_date: string | null
  notes: string | null
  created_at: string
}

export interface Commission {
  totalKurus: number
  paidKurus: number
  remainingKurus: number
  cariId: number | null
  cariName: string | null
}

export interface PropertySummary extends EntitySummary {
  property: PropertyRecord
  tenantHistory: PastTenant[]
  commission: Commission
}

export const properties = {
  list: request<(filters?: PropertyFilters) => Property[]>('emlak:properties:list', isRecordOrLeftOut),
  /** For pickers: every live property, newest first. */
  names: request<() => PropertyName[]>('emlak:properties:names'),
  get: request<(id: number) => PropertyRecord | null>('emlak:properties:get', isPositiveInt),
  create: request<(data: PropertyFields) => PropertyRecord>('emlak:properties:create', isPlainObject),
  update: request<(id: number, data: PropertyFields) => PropertyRecord>(
    'emlak:properties:update',
    isPositiveInt,
    isPlainObject,
  ),
  delete: request<(id: number) => Done>('emlak:properties:delete', isPositiveInt),
  bulkDelete: request<(ids: number[]) => DoneMany>('emlak:properties:bulkDelete', isNonEmptyIntArray),
  summary: request<(id: number) => PropertySummary | null>('emlak:properties:summary', isPositiveInt),
  recordCommissionPayment: request<(id: number, data: PaymentInput) => PaymentResult>(
    'emlak:properties:recordCommissionPayment',
    isPositiveInt,
    isRecordOrLeftOut,
  ),
  openListingUrl: request<(url: string) => void>('emlak:properties:openListingUrl', isNonEmptyString),
  openMapsUrl: request<(url: string) => void>('emlak:properties:openMapsUrl', isNonEmptyString),
}
