import type { ReactNode } from 'react'
import type { Property } from '../../../shared/api/emlak'
import { type TextKey, t } from '../../i18n'
import type { Fact } from '../../kit/Facts'
import { StatusBadge } from '../../kit/StatusBadge'
import { formatDate } from '../../utils/dates'
import { formatCurrencyOrBlank } from '../../utils/money'
import { dealBadge, LISTING_TYPE_LABELS, PROPERTY_TYPE_LABELS } from '../emlakLabels'
import { leaseEndState } from '../leaseEnd'

/** Left out when it has no value. */
type Entry = [label: TextKey, value: ReactNode, place?: Fact[2]]

/** What is known of a property, in the order in which it is shown. */
export function propertyFacts(property: Property): Fact[] {
  const { area_m2: area, room_count: rooms } = property
  const partner = [property.partner_name, property.partner_phone].filter(Boolean).join(' · ')
  const entries: Entry[] = [
    ['emlak.info_property_type', PROPERTY_TYPE_LABELS[property.property_type] ?? property.property_type],
    ['emlak.info_listing_type', LISTING_TYPE_LABELS[property.status] ?? property.status],
    ['common.status', dealBadge(property.transaction_status)],
    ['emlak.info_price', formatCurrencyOrBlank(property.price_kurus)],
    ['emlak.info_area', area && `${area} m²`],
    ['emlak.info_rooms', rooms !== null && `${rooms}+1`],
    ['emlak.info_floor', property.floor?.toString()],
    ['common.address', property.address, 'wide'],
    ['emlak.info_partner', property.is_shared && (partner || t('emlak.badge_shared')), 'wide'],
    ...saleEntries(property),
    ...leaseEntries(property),
    ['common.notes', property.notes, 'wide'],
  ]
  return entries.filter(([, value]) => value).map(([label, value, place]) => [t(label), value, place])
}

function saleEntries(property: Property): Entry[] {
  const { buyer_name: buyer, sale_price_kurus: priceKurus, sale_date: date } = property
  if (property.transaction_status !== 'satildi' || !(buyer || priceKurus || date)) return []
  return [
    ['emlak.info_buyer', buyer && <b>{buyer}</b>, 'first'],
    ['emlak.info_buyer_phone', property.buyer_phone],
    ['emlak.info_sale_price', formatCurrencyOrBlank(priceKurus)],
    ['emlak.info_sale_date', formatDate(date)],
  ]
}

function leaseEntries(property: Property): Entry[] {
  const { tenant_name: tenant, rent_day: day, lease_end_date: end } = property
  if (!tenant) return []
  const amount = formatCurrencyOrBlank(property.rent_amount_kurus)
  const rent = amount && day ? t('emlak.rent_amount_day', { amount, day }) : amount
  const endLine = end && (
    <>
      {formatDate(end)} {property.transaction_status === 'kiralandi' && leaseBadge(end)}
    </>
  )
  return [
    ['emlak.info_tenant', tenant && <b>{tenant}</b>, 'first'],
    ['emlak.info_tenant_phone', property.tenant_phone],
    ['emlak.info_rent_amount', rent && <b>{rent}</b>, 'double'],
    ['emlak.info_lease_start', formatDate(property.lease_start_date), 'first'],
    ['emlak.info_lease_end', endLine, property.lease_start_date ? 'rest' : 'wide'],
  ]
}

function leaseBadge(end: string): ReactNode {
  const ending = leaseEndState(end)
  if (!ending) return null
  if (ending.state === 'expired') return <StatusBadge tone="danger">{t('emlak.lease_expired')}</StatusBadge>
  const text = ending.days === 0 ? t('emlak.lease_ends_today') : t('emlak.lease_ends_in', { days: ending.days })
  return <StatusBadge tone="warning">{text}</StatusBadge>
}
