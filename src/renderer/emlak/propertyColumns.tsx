/*
 * Describes the columns of a property table: an entry turns a property into a cell, and some carry
 * a second line below it. Headers are kept as text keys and `t` is called inside the cell
 * functions, so the list, built once on loading, holds no text in a fixed language. The helpers at
 * the end pick what to show by the transaction status.
 */
import type { Property } from '../../shared/api/emlak'
import { type TextKey, t } from '../i18n'
import type { Column } from '../kit/DataTable'
import { StatusBadge, type StatusBadgeTone } from '../kit/StatusBadge'
import { formatDate } from '../utils/dates'
import { formatCurrency, formatCurrencyOrBlank } from '../utils/money'
import { dealBadge, listingBadge, PROPERTY_TYPE_LABELS, shortened } from './emlakLabels'
import { leaseEndState } from './leaseEnd'

const ADDRESS_LENGTH = 30

export const PROPERTY_COLUMNS: readonly Column<Property>[] = [
  {
    key: 'title',
    header: 'emlak.col_title',
    kind: 'grow',
    cell: ({ title, is_shared }) => (is_shared ? withBadge(title, 'info', 'emlak.badge_shared') : title),
    below: {
      key: 'address',
      header: 'common.address',
      kind: 'grow',
      // The full address stays readable in the title when the visible text is cut.
      cell: ({ address }) => address && <span title={address}>{shortened(address, ADDRESS_LENGTH, '...')}</span>,
    },
  },
  {
    key: 'type',
    header: 'emlak.col_type',
    // A type without a label shows its raw value instead of an empty cell.
    cell: ({ property_type: type }) => PROPERTY_TYPE_LABELS[type] ?? type,
    below: { key: 'listing', header: 'emlak.col_listing', cell: property => listingBadge(property.status) },
  },
  { key: 'status', header: 'common.status', cell: property => dealBadge(property.transaction_status) },
  {
    key: 'tenant',
    header: 'emlak.col_tenant',
    kind: 'grow',
    cell: property => property.tenant_name,
    below: { key: 'leaseEnd', header: 'emlak.info_lease_end', kind: 'grow', cell: leaseEndLine },
  },
  { key: 'price', header: 'emlak.col_price', kind: 'amount', isOverActions: true, cell: priceOrRent },
]

function leaseEndLine({ transaction_status: status, lease_end_date: end }: Property) {
  // A lease end still stored under another status is not shown.
  if (status !== 'kiralandi' || !end) return null
  const text = t('emlak.list_lease_end', { date: formatDate(end) })
  // A lease that ends today has 0 days left and counts as 'soon', so it shows the plain date. One
  // that ended yesterday has -1 and gets the badge.
  return leaseEndState(end)?.state === 'expired' ? withBadge(text, 'danger', 'emlak.lease_expired') : text
}

function withBadge(text: string, tone: StatusBadgeTone, badge: TextKey) {
  return (
    <span className="estate-badged">
      <span title={text}>{text}</span> <StatusBadge tone={tone}>{t(badge)}</StatusBadge>
    </span>
  )
}

function priceOrRent({ transaction_status: status, rent_amount_kurus: rent, price_kurus: price }: Property) {
  // A rent of 0 falls through to the price, even under this status.
  if (status === 'kiralandi' && rent > 0) return t('emlak.rent_per_month', { amount: formatCurrency(rent) })
  return formatCurrencyOrBlank(price)
}
