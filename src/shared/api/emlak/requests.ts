import { type Done, request } from '../contract'
import { isPlainObject, isPositiveInt, isRecordOrLeftOut } from '../rules'
import type { StoredRecord } from '../turizm'
import type { ListingType, PropertyType } from './properties'

export const REQUEST_TYPES: readonly ListingType[] = ['kiralik', 'satilik']
/** Open, fulfilled by a property, or dropped. */
export type RequestStatus = 'aktif' | 'karsilandi' | 'vazgecti'

/** What a customer looks for. */
export interface RequestWishes {
  customer_name: string
  customer_phone: string | null
  request_type: ListingType
  /** Null for any. */
  property_type: PropertyType | null
  /** 0 leaves that end open. */
  budget_min_kurus: number
  budget_max_kurus: number
  region: string | null
  room_count: number | null
  /** At least. */
  area_m2: number | null
  notes: string | null
}

/** Only for following up: it posts nothing. */
export interface CustomerRequest extends StoredRecord, RequestWishes {
  status: RequestStatus
  matched_property_id: number | null
  matched_property_title: string | null
  give_up_note: string | null
}

/** In an update, a field that is left out keeps its value. */
export type RequestFields = Partial<RequestWishes & Pick<CustomerRequest, 'status' | 'give_up_note'>>

export interface RequestFilters {
  search?: string
  request_type?: string
  status?: string
}

export const requests = {
  list: request<(filters?: RequestFilters) => CustomerRequest[]>('emlak:requests:list', isRecordOrLeftOut),
  get: request<(id: number) => CustomerRequest | null>('emlak:requests:get', isPositiveInt),
  create: request<(data: RequestFields) => CustomerRequest>('emlak:requests:create', isPlainObject),
  update: request<(id: number, data: RequestFields) => CustomerRequest>(
    'emlak:requests:update',
    isPositiveInt,
    isPlainObject,
  ),
  delete: request<(id: number) => Done>('emlak:requests:delete', isPositiveInt),
  linkToProperty: request<(id: number, propertyId: number) => CustomerRequest>(
    'emlak:requests:linkToProperty',
    isPositiveInt,
    isPositiveInt,
  ),
}
