import type { CustomerRequest } from '../../../shared/api/emlak'
import { todayStr } from '../../utils/dates'
import type { PropertyFormValues } from '../form/propertyFormState'

/** A property's form that was opened to fulfil a request. */
export interface RequestLink {
  requestId: number
  prefill: Partial<PropertyFormValues>
}

/** The customer becomes the buyer or the tenant. */
export function linkTo({ id, request_type: type, customer_name: name, customer_phone }: CustomerRequest): RequestLink {
  const phone = customer_phone ?? ''
  return {
    requestId: id,
    prefill:
      type === 'satilik'
        ? { transaction_status: 'satildi', buyer_name: name, buyer_phone: phone, sale_date: todayStr() }
        : { transaction_status: 'kiralandi', tenant_name: name, tenant_phone: phone },
  }
}
