import type { Done } from '../../../shared/api/contract'
import {
  type CustomerRequest,
  PROPERTY_TYPES,
  REQUEST_TYPES,
  type RequestFields,
  type RequestFilters,
  type RequestWishes,
} from '../../../shared/api/emlak'
import { statement } from '../../database/db'
import { filterList, readList, searchIn } from '../../database/lists'
import { insertRow, markDeleted, updateRow } from '../../database/rows'
import { t } from '../../i18n'
import { isEmpty, requiredText, textOrNull, wholeNumber } from '../../utils/fields'
import { FULFILS } from './properties/linkedRequests'
import { PROPERTIES, requireProperty } from './propertyRows'

/** What customers look for. A property that no longer fulfils a request reopens it: `properties/linkedRequests`. */

const REQUESTS = 'real_estate_requests'
const LIVE_REQUESTS = `
  SELECT request.*, property.title AS matched_property_title
  FROM ${REQUESTS} AS request LEFT JOIN ${PROPERTIES} AS property ON property.id = request.matched_property_id
  WHERE request.is_deleted = 0`

export function listRequests(filters: RequestFilters = {}): CustomerRequest[] {
  const { conditions, values } = filterList({
    ...searchIn(['request.customer_name', 'request.customer_phone', 'request.region'], filters.search?.trim()),
    type: [filters.request_type, 'request.request_type = @type'],
    status: [filters.status, 'request.status = @status'],
  })
  return readList(`${LIVE_REQUESTS}${conditions} ORDER BY request.created_at DESC, request.id DESC`, values)
}

export function getRequestById(id: number): CustomerRequest | null {
  return statement<CustomerRequest>(`${LIVE_REQUESTS} AND request.id = ?`).get(id) ?? null
}

export function createRequest(data: RequestFields): CustomerRequest {
  const wishes = checkWishes({ ...data, request_type: data.request_type || 'kiralik' })
  return requireRequest(insertRow(REQUESTS, { ...wishes, status: 'aktif' }))
}

export function updateRequest(id: number, data: RequestFields): CustomerRequest {
  const stored = requireRequest(id)
  const given = { ...stored, ...data }
  updateRow(REQUESTS, id, { ...checkWishes(given, stored), ...checkStatus(given, stored) })
  return requireRequest(id)
}

export function deleteRequest(id: number): Done {
  requireRequest(id)
  markDeleted(REQUESTS, id)
  return { success: true }
}

/** Only the deal must fit: the customer may well have settled for another size or price. */
export function linkRequestToProperty(id: number, propertyId: number): CustomerRequest {
  const { status, request_type: type } = requireRequest(id)
  if (status !== 'aktif') throw new Error(t('errTravel.realEstateRequest_link_not_active'))
  const property = requireProperty(propertyId)
  if (property.status !== type) throw new Error(t('errTravel.realEstateRequest_link_type_mismatch'))
  if (FULFILS[property.transaction_status] !== type) throw new Error(t('errTravel.realEstateRequest_link_not_closed'))
  updateRow(REQUESTS, id, { status: 'karsilandi', matched_property_id: propertyId, give_up_note: null })
  return requireRequest(id)
}

function requireRequest(id: number): CustomerRequest {
  const request = getRequestById(id)
  if (!request) throw new Error(t('errTravel.realEstateRequest_not_found'))
  return request
}

function checkWishes(given: RequestFields, stored?: CustomerRequest): RequestWishes {
  const name = requiredText(given.customer_name, 'errTravel.realEstateRequest_name_required')
  const type = REQUEST_TYPES.find(known => known === given.request_type)
  if (!type) throw new Error(t('errTravel.realEstateRequest_type_invalid'))
  if (stored?.status === 'karsilandi' && type !== stored.request_type) {
    throw new Error(t('errTravel.realEstateRequest_link_type_mismatch'))
  }
  const propertyType = given.property_type || null
  if (propertyType && !PROPERTY_TYPES.includes(propertyType)) throw new Error(t('errTravel.realEstate_invalid_type'))
  const minKurus = wholeNumber(given.budget_min_kurus, 'errTravel.realEstateRequest_budget_invalid')
  const maxKurus = wholeNumber(given.budget_max_kurus, 'errTravel.realEstateRequest_budget_invalid')
  if (maxKurus > 0 && minKurus > maxKurus) throw new Error(t('errTravel.realEstateRequest_budget_range'))
  return {
    customer_name: name,
    customer_phone: textOrNull(given.customer_phone),
    request_type: type,
    property_type: propertyType,
    budget_min_kurus: minKurus,
    budget_max_kurus: maxKurus,
    region: textOrNull(given.region),
    room_count: countOrNull(given.room_count),
    area_m2: countOrNull(given.area_m2),
    notes: textOrNull(given.notes),
  }
}

/** Only a link fulfils a request, and every other change of its status takes the link away. */
function checkStatus({ status, give_up_note: note }: CustomerRequest, stored: CustomerRequest) {
  if (status === stored.status) return { give_up_note: textOrNull(note) }
  if (status !== 'aktif' && status !== 'vazgecti') throw new Error(t('errTravel.realEstateRequest_status_invalid'))
  return { status, matched_property_id: null, give_up_note: status === 'aktif' ? null : textOrNull(note) }
}

function countOrNull(value: unknown): number | null {
  return isEmpty(value) ? null : wholeNumber(value, 'errTravel.realEstateRequest_number_invalid')
}
