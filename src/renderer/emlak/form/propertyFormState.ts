import {
  CLOSED_STATUSES,
  type DealStatus,
  type ListingType,
  type PropertyFields,
  type PropertyRecord,
  type PropertyType,
} from '../../../shared/api/emlak'
import { t } from '../../i18n'
import { nonNegativeAmountError, requiredError, wholeNumberError } from '../../kit/checks'
import type { FieldErrors, FormState } from '../../kit/useForm'
import { todayStr } from '../../utils/dates'
import { formatKurusOrBlank, parseAmountToKurusOrZero } from '../../utils/money'
import {
  type CommissionValues,
  checkCommission,
  commissionFields,
  commissionFromRate,
  EMPTY_COMMISSION,
} from './commissionState'

/** The texts that are stored as they are typed. */
const TEXTS = [
  'title',
  'address',
  'google_maps_url',
  'listing_url',
  'partner_name',
  'partner_phone',
  'notes',
  'tenant_name',
  'tenant_phone',
  'lease_start_date',
  'lease_end_date',
  'buyer_name',
  'buyer_phone',
  'sale_date',
] as const
const NUMBERS = [
  'room_count',
  'area_m2',
  'floor',
  'rent_day',
  'tenant_cari_account_id',
  'buyer_cari_account_id',
] as const
const LAST_RENT_DAY = 31

export interface PropertyFormValues extends CommissionValues, Record<(typeof TEXTS | typeof NUMBERS)[number], string> {
  property_type: PropertyType
  status: ListingType
  transaction_status: DealStatus
  is_shared: boolean
  price_kurus_str: string
  rent_amount_kurus_str: string
  sale_price_str: string
}

/** What every part of the form is given. */
export interface PropertyFormPart {
  form: FormState<PropertyFormValues>
  /** Absent for a new property. */
  stored?: PropertyRecord
}

/** Of a stored property, or of a new one. */
export function toPropertyFormValues(stored?: PropertyRecord): PropertyFormValues {
  const texts = [...TEXTS, ...NUMBERS].map(name => [name, String(stored?.[name] ?? '')])
  return {
    ...Object.fromEntries(texts),
    property_type: stored?.property_type ?? 'daire',
    status: stored?.status ?? 'kiralik',
    transaction_status: stored?.transaction_status ?? 'portfoy',
    is_shared: Boolean(stored?.is_shared),
    price_kurus_str: formatKurusOrBlank(stored?.price_kurus),
    rent_amount_kurus_str: formatKurusOrBlank(stored?.rent_amount_kurus),
    sale_price_str: formatKurusOrBlank(stored?.sale_price_kurus),
    ...EMPTY_COMMISSION,
    commission_str: formatKurusOrBlank(stored?.commission_kurus),
    commission_cari_account_id: String(stored?.commission_cari_account_id ?? ''),
    date: todayStr(),
  }
}

/** An edit together with what follows from it: a tenant lets the property, a buyer sells it, a rate sets the commission. */
export function withConsequences(
  values: PropertyFormValues,
  edit: Partial<PropertyFormValues>,
): Partial<PropertyFormValues> {
  const changes = { ...edit }
  // In the portfolio, the account is all that the form shows of a tenant or a buyer.
  if (values.transaction_status === 'portfoy') {
    if (values.status === 'kiralik' && edit.tenant_cari_account_id) changes.transaction_status = 'kiralandi'
    if (values.status === 'satilik' && edit.buyer_cari_account_id) {
      changes.transaction_status = 'satildi'
      changes.sale_date = values.sale_date || todayStr()
    }
  }
  if (['commission_rate', 'price_kurus_str', 'sale_price_str', 'transaction_status'].some(name => name in changes)) {
    const commission = commissionFromRate({ ...values, ...changes })
    if (commission !== null) changes.commission_str = commission
  }
  // Whoever buys in a buyer's place takes over the commission too.
  const isBuyersCommission = values.commission_cari_account_id === values.buyer_cari_account_id
  if (isBuyersCommission && values.buyer_cari_account_id && edit.buyer_cari_account_id) {
    changes.commission_cari_account_id = edit.buyer_cari_account_id
  }
  if (edit.commission_collect === '') changes.commission_paid_str = null
  return changes
}

export function checkProperty(values: PropertyFormValues, collectedKurus: number): FieldErrors<PropertyFormValues> {
  const { transaction_status: status, lease_start_date: start, lease_end_date: end } = values
  return {
    title: requiredError(values.title, t('emlak.field_title_required')),
    price_kurus_str: nonNegativeAmountError(values.price_kurus_str),
    room_count: wholeNumberError(values.room_count),
    area_m2: wholeNumberError(values.area_m2),
    floor: wholeNumberError(values.floor.trim().replace(/^-(?=\d)/, ''), { message: t('components.whole_number') }),
    ...(status === 'kiralandi' && {
      rent_day: wholeNumberError(values.rent_day, { min: 1, max: LAST_RENT_DAY }),
      rent_amount_kurus_str: nonNegativeAmountError(values.rent_amount_kurus_str),
      lease_end_date: end && end < start ? t('emlak.lease_end_before_start') : undefined,
    }),
    ...(status === 'satildi' && { sale_price_str: nonNegativeAmountError(values.sale_price_str) }),
    ...(CLOSED_STATUSES.includes(status) && checkCommission(values, collectedKurus)),
  }
}

/** What the form doesn't show in the chosen state is sent empty, except the commission, which then stays as stored. */
export function toPropertyFields(values: PropertyFormValues, collectedKurus: number): PropertyFields {
  const { transaction_status: status } = values
  const empty = toPropertyFormValues()
  const lease = status === 'kiralandi' ? values : empty
  const sale = status === 'satildi' ? values : empty
  const partner = values.is_shared ? values : empty
  return {
    title: values.title.trim(),
    property_type: values.property_type,
    status: values.status,
    transaction_status: status,
    price_kurus: parseAmountToKurusOrZero(values.price_kurus_str),
    address: textOrNull(values.address),
    google_maps_url: textOrNull(values.google_maps_url),
    listing_url: textOrNull(values.listing_url),
    room_count: numberOrNull(values.room_count),
    area_m2: numberOrNull(values.area_m2),
    floor: numberOrNull(values.floor),
    is_shared: values.is_shared,
    partner_name: textOrNull(partner.partner_name),
    partner_phone: textOrNull(partner.partner_phone),
    notes: textOrNull(values.notes),
    tenant_cari_account_id: numberOrNull(lease.tenant_cari_account_id),
    tenant_name: lease.tenant_cari_account_id ? null : textOrNull(lease.tenant_name),
    tenant_phone: textOrNull(lease.tenant_phone),
    rent_day: numberOrNull(lease.rent_day),
    rent_amount_kurus: parseAmountToKurusOrZero(lease.rent_amount_kurus_str),
    lease_start_date: textOrNull(lease.lease_start_date),
    lease_end_date: textOrNull(lease.lease_end_date),
    buyer_cari_account_id: numberOrNull(sale.buyer_cari_account_id),
    buyer_name: sale.buyer_cari_account_id ? null : textOrNull(sale.buyer_name),
    buyer_phone: textOrNull(sale.buyer_phone),
    sale_price_kurus: parseAmountToKurusOrZero(sale.sale_price_str),
    sale_date: textOrNull(sale.sale_date),
    ...(CLOSED_STATUSES.includes(status) && commissionFields(values, collectedKurus)),
  } satisfies Required<Omit<PropertyFields, `commission_${string}`>>
}

function textOrNull(text: string): string | null {
  return text.trim() || null
}

function numberOrNull(text: string): number | null {
  return text.trim() ? Number(text) : null
}
