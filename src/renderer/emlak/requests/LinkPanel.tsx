/*
 * Lets the agent pick a property for one customer request. The request's listing and property type
 * become the filters of a portfolio query, the answer fills a table, and picking a row hands the
 * property's id to the caller, which does the linking. Focus moves to the cancel button on opening
 * and goes back to where it was on cancelling.
 */
import { useEffect, useRef, useState } from 'react'
import type { CustomerRequest, Property, PropertyFilters } from '../../../shared/api/emlak'
import { api } from '../../api'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { type Column, DataTable } from '../../kit/DataTable'
import { MessageLine } from '../../kit/MessageLine'
import { useRequest } from '../../kit/useRequest'
import { formatCurrencyOrBlank } from '../../utils/money'
import { LISTING_TYPE_LABELS, PROPERTY_TYPE_LABELS } from '../emlakLabels'

interface LinkPanelProps {
  request: CustomerRequest
  onChoose: (propertyId: number) => void
  onCancel: () => void
}

/**
 * Kept outside the component, so the table gets the same array on every render.
 */
const COLUMNS: readonly Column<Property>[] = [
  { key: 'title', header: 'emlak.col_title', kind: 'grow', cell: property => property.title },
  { key: 'type', header: 'emlak.col_type', cell: property => PROPERTY_TYPE_LABELS[property.property_type] },
  {
    key: 'price',
    header: 'emlak.info_price',
    kind: 'amount',
    cell: property => formatCurrencyOrBlank(property.price_kurus),
  },
  { key: 'address', header: 'common.address', kind: 'grow', cell: property => property.address },
]

/** What the portfolio has of the wanted kind. Budget, region and size are the agent's to judge. */
export function LinkPanel({ request, onChoose, onCancel }: LinkPanelProps) {
  const t = useT()
  const { customer_name: name, request_type: listing, property_type: type } = request
  // The listing type the customer asked for is compared with the property's status field, while
  // transaction_status holds the search to properties still in the portfolio.
  const filters: PropertyFilters = { status: listing, transaction_status: 'portfoy', property_type: type }
  const candidates = useRequest(api.emlak.properties.list, [filters], 'emlak.load_error')
  const cancelButton = useRef<HTMLButtonElement>(null)
  // The element focused at the first render, before the effect below moves the focus. State keeps
  // that first value; reading it again on cancel would give the cancel button itself.
  const [opener] = useState(document.activeElement as HTMLElement | null)
  // The row that opened it may stand far below.
  useEffect(() => cancelButton.current?.focus(), [])
  // Only cancelling gives the focus back. Choosing a row leaves it alone, as the caller decides
  // what is shown next.
  const cancel = () => {
    onCancel()
    opener?.focus()
  }

  return (
    <div className="estate-link">
      <Block
        title={t('emlak.req_link_title')}
        aside={
          <button ref={cancelButton} type="button" className="btn small" onClick={cancel}>
            {t('common.cancel')}
          </button>
        }
      >
        <p className="hint">{`${name} · ${LISTING_TYPE_LABELS[listing]}. ${t('emlak.req_link_hint')}`}</p>
        <MessageLine error={candidates.error} />
        <DataTable
          isWhole
          height="low"
          columns={COLUMNS}
          rows={candidates.data}
          isLoading={candidates.isLoading}
          emptyText={t('emlak.req_link_none')}
          actions={[{ label: 'emlak.req_link_pick', onClick: property => onChoose(property.id) }]}
        />
      </Block>
    </div>
  )
}
