/*
 * Builds the columns of the request table, most of them with a second value below the first. The
 * helpers turn optional figures into short texts and leave out what is not set. The status column
 * draws a small component that joins the linked property, the reason for giving up and the status
 * badge, and reports a click on the property through the callback given to the builder.
 */
import type { CustomerRequest, RequestStatus } from '../../../shared/api/emlak'
import { REQUEST_STATUS_KEYS } from '../../../shared/labels'
import { t } from '../../i18n'
import type { Column } from '../../kit/DataTable'
import { StatusBadge, type StatusBadgeTone } from '../../kit/StatusBadge'
import { formatCurrency } from '../../utils/money'
import { listingBadge, PROPERTY_TYPE_LABELS } from '../emlakLabels'

/**
 * Typed as a Record over the status type, so a new status without a tone fails to compile.
 */
const REQUEST_STATUS_BADGE_TONE: Record<RequestStatus, StatusBadgeTone> = {
  aktif: 'warning',
  karsilandi: 'success',
  vazgecti: 'neutral',
}

/**
 * A function and not a constant, because the status cell needs the caller's callback.
 */
export function requestColumns(onOpenProperty: (propertyId: number) => void): Column<CustomerRequest>[] {
  return [
    {
      key: 'customer',
      header: 'emlak.req_col_customer',
      kind: 'grow',
      cell: request => request.customer_name,
      below: { key: 'phone', header: 'emlak.req_field_phone', cell: request => request.customer_phone },
    },
    {
      key: 'looking',
      header: 'emlak.req_col_looking',
      cell: ({ request_type: listing, property_type: type }) => (
        <>
          {listingBadge(listing)} {type ? PROPERTY_TYPE_LABELS[type] : t('emlak.req_any_type')}
        </>
      ),
      below: { key: 'size', header: () => `${t('emlak.req_field_room')} · m²`, cell: formatSize },
    },
    {
      key: 'budget',
      header: 'emlak.req_col_budget',
      cell: formatBudgetRange,
      below: { key: 'region', header: 'emlak.req_col_region', kind: 'cut', cell: request => request.region },
    },
    {
      key: 'status',
      header: 'common.status',
      isOverActions: true,
      cell: request => <Outcome request={request} onOpenProperty={onOpenProperty} />,
    },
  ]
}

function formatBudgetRange({ budget_min_kurus: min, budget_max_kurus: max }: CustomerRequest): string | null {
  // A bound of null or 0 counts as not set. With 0 and 500000 kuruş the text is "up to", with
  // 500000 and null it is "from", and with neither the cell gets null.
  if (min && max) return `${formatCurrency(min)} – ${formatCurrency(max)}`
  if (max) return t('emlak.req_budget_up_to', { amount: formatCurrency(max) })
  return min ? t('emlak.req_budget_from', { amount: formatCurrency(min) }) : null
}

function formatSize({ room_count: rooms, area_m2: area }: CustomerRequest): string {
  // Unset parts and zeros are dropped before joining, so 90 m² without rooms gives "90+ m²" with
  // no stray dot, and a request with neither gives an empty text.
  return [rooms && `${rooms} ${t('emlak.req_room_short')}`, area && `${area}+ m²`].filter(Boolean).join(' · ')
}

function Outcome({ request, onOpenProperty }: { request: CustomerRequest; onOpenProperty: (id: number) => void }) {
  const { status, matched_property_id: propertyId, give_up_note: note } = request
  // Built on every render but shown only with a property id, so the empty title fallback does not
  // matter for requests without a link.
  const property = t('emlak.req_linked_to', { title: request.matched_property_title ?? '' })
  return (
    <span className="estate-outcome">
      {propertyId && (
        <button type="button" title={property} onClick={() => onOpenProperty(propertyId)}>
          {property}
        </button>
      )}
      {status === 'vazgecti' && note && <small title={note}>{note}</small>}
      <StatusBadge tone={REQUEST_STATUS_BADGE_TONE[status]}>{t(REQUEST_STATUS_KEYS[status])}</StatusBadge>
    </span>
  )
}
