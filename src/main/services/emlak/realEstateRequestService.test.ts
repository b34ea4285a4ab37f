import { beforeEach, expect, test } from 'vitest'
import type { RequestFields } from '../../../shared/api/emlak'
import { setLanguage } from '../../i18n'
import { useTestDatabase } from '../../testing/testDatabase'
import {
  createRequest,
  deleteRequest,
  getRequestById,
  linkRequestToProperty,
  listRequests,
  updateRequest,
} from './realEstateRequestService'
import { createProperty, softDeleteProperty, updateProperty } from './realEstateService'

useTestDatabase()
beforeEach(() => setLanguage('en'))

const ask = (fields: RequestFields = {}) => createRequest({ customer_name: 'Ayşe', ...fields }).id
const letFlat = () => createProperty({ title: 'Flat', transaction_status: 'kiralandi' }).id

test('a new request is open and for rent, and an update keeps what it leaves out', () => {
  const id = ask({ region: ' Moda ', budget_min_kurus: 500, room_count: 0, status: 'vazgecti', give_up_note: 'x' })
  expect(updateRequest(id, { customer_phone: ' ', area_m2: 90 })).toMatchObject({
    request_type: 'kiralik',
    property_type: null,
    customer_phone: null,
    region: 'Moda',
    budget_min_kurus: 500,
    budget_max_kurus: 0,
    room_count: 0,
    area_m2: 90,
    status: 'aktif',
    give_up_note: null,
  })
})

test.each<[object, string]>([
  [{ customer_name: ' ' }, 'Customer name is required.'],
  [{ request_type: null }, 'Invalid request type.'],
  [{ property_type: 'castle' }, 'Invalid property type.'],
  [{ budget_max_kurus: 2.5 }, 'Budget must be a valid number.'],
  [{ budget_max_kurus: 499 }, 'Minimum budget cannot exceed maximum budget.'],
  [{ room_count: -1 }, 'Rooms and area must be valid numbers.'],
  [{ status: 'karsilandi' }, 'Invalid request status.'],
])('an update with %o is refused', (fields, message) => {
  expect(() => updateRequest(ask({ budget_min_kurus: 500 }), fields)).toThrow(message)
})

test('only an open request is linked, and only to a closed deal of its kind', () => {
  const [id, flat] = [ask(), letFlat()]
  expect(() => linkRequestToProperty(id, 99)).toThrow('Property not found.')
  expect(() => linkRequestToProperty(ask({ request_type: 'satilik' }), flat)).toThrow('does not match')
  expect(() => linkRequestToProperty(id, createProperty({ title: 'Free' }).id)).toThrow('not been saved as Rented')
  expect(linkRequestToProperty(id, flat)).toMatchObject({ status: 'karsilandi', matched_property_title: 'Flat' })
  expect(() => linkRequestToProperty(id, flat)).toThrow('Only an Active request')
  expect(() => updateRequest(id, { request_type: 'satilik', status: 'aktif' })).toThrow('does not match')
  expect(updateRequest(id, { status: 'karsilandi', notes: 'happy' }).matched_property_id).toBe(flat)

  const dropped = updateRequest(id, { status: 'vazgecti', give_up_note: 'moved away' })
  expect(dropped).toMatchObject({ matched_property_id: null, give_up_note: 'moved away' })
  expect(updateRequest(id, { status: 'aktif', give_up_note: 'kept?' }).give_up_note).toBeNull()
})

test.each([
  ['the tenant moves out', (flat: number) => updateProperty(flat, { transaction_status: 'portfoy' })],
  ['the property is deleted', softDeleteProperty],
])('a fulfilled request is open again when %s', (_, end) => {
  const [id, flat] = [ask(), letFlat()]
  linkRequestToProperty(id, flat)
  end(flat)
  expect(getRequestById(id)).toMatchObject({ status: 'aktif', matched_property_title: null })
})

test('the search finds name, phone and region among the requests that are not deleted', () => {
  const ids = [ask({ customer_name: 'IŞIK 55' }), ask({ customer_phone: '0555' }), ask({ region: 'Işıklar' })]
  const deleted = ask({ customer_name: 'Işık' })
  deleteRequest(deleted)
  const found = (search: string) => listRequests({ search }).map(request => request.id)
  expect([found(' ışık '), found('55'), found('%')]).toEqual([[ids[2], ids[0]], [ids[1], ids[0]], []])
  expect(() => deleteRequest(deleted)).toThrow('Request not found.')
})
