import type { Property, PropertyFilters, PropertyName } from '../../../shared/api/emlak'
import { statement } from '../../database/db'
import { filterList, readList, searchIn } from '../../database/lists'
import { t } from '../../i18n'

export const PROPERTIES = 'real_estate_properties'
export const BRINGS_RENT = `is_deleted = 0 AND transaction_status = 'kiralandi' AND rent_amount_kurus > 0`
const NEWEST_FIRST = 'ORDER BY created_at DESC, id DESC'

export function listProperties(filters: PropertyFilters = {}): Property[] {
  const { conditions, values } = filterList({
    ...searchIn(['title', 'address'], filters.search),
    type: [filters.property_type, 'property_type = @type'],
    listing: [filters.status, 'status = @listing'],
    deal: [filters.transaction_status, 'transaction_status = @deal'],
    shared: [filters.shared === true ? 1 : null, 'is_shared = @shared'],
  })
  return readList<Property>(`SELECT * FROM ${PROPERTIES} WHERE is_deleted = 0${conditions} ${NEWEST_FIRST}`, values)
}

export function listPropertyNames(): PropertyName[] {
  return statement<PropertyName>(`SELECT id, title FROM ${PROPERTIES} WHERE is_deleted = 0 ${NEWEST_FIRST}`).all()
}

export function findProperty(id: number): Property | null {
  return statement<Property>(`SELECT * FROM ${PROPERTIES} WHERE id = ? AND is_deleted = 0`).get(id) ?? null
}

export function requireProperty(id: number): Property {
  const property = findProperty(id)
  if (!property) throw new Error(t('errTravel.realEstate_not_found'))
  return property
}
