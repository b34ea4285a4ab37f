import { useMemo } from 'react'
import type { StockMovement } from '../../shared/api/stok'
import { MOVEMENT_TYPE_KEYS } from '../../shared/labels'
import { useT } from '../i18n'
import { type Column, DataTable } from '../kit/DataTable'
import { CheckField } from '../kit/fields'
import { DateRangeInput, Select } from '../kit/inputs'
import { CancelledBadge } from '../kit/StatusBadge'
import { useFilters } from '../kit/useFilters'
import { formatDate } from '../utils/dates'
import { formatQuantityWithUnit } from '../utils/formatQuantity'
import { MOVEMENT_TYPE_LABELS, optionList } from '../utils/labels'

const COLUMNS: Column<StockMovement>[] = [
  {
    key: 'date',
    header: 'common.date',
    cell: movement => formatDate(movement.movement_date),
    sortBy: movement => movement.movement_date,
  },
  {
    key: 'type',
    header: 'stok.movement_type',
    cell: ({ movement_type }) => MOVEMENT_TYPE_LABELS[movement_type] ?? movement_type,
  },
  { key: 'quantity', header: 'common.quantity', kind: 'amount', cell: quantityText },
  { key: 'description', header: 'common.description', kind: 'grow', cell: movement => movement.description },
  {
    key: 'status',
    header: 'common.status',
    cell: movement => <CancelledBadge isCancelled={movement.is_cancelled === 1} />,
  },
]

const TYPE_OPTIONS = optionList(Object.entries(MOVEMENT_TYPE_KEYS))
const NO_FILTERS = { type: '', from: '', to: '' }
const START_FILTERS = { ...NO_FILTERS, showsCancelled: false }

interface MovementListProps {
  /** Undefined as long as they couldn't be read. */
  movements: StockMovement[] | undefined
  isLoading: boolean
  onCancel: (movement: StockMovement) => void
}

export function MovementList({ movements, isLoading, onCancel }: MovementListProps) {
  const t = useT()
  const { filters, change } = useFilters(START_FILTERS)
  const { type, from, to, showsCancelled } = filters
  const shown = useMemo(() => movements?.filter(movement => passes(movement, filters)), [movements, filters])
  const isNarrowed = Boolean(type || from || to)

  return (
    <>
      <div className="bar">
        <Select
          options={TYPE_OPTIONS}
          emptyLabel={t('stok.all_types')}
          aria-label={t('common.type')}
          value={type}
          onChange={type => change({ type })}
        />
        <DateRangeInput
          from={from}
          to={to}
          onChange={(from, to) => change({ from, to })}
          fromLabel={t('cari.start_date_aria')}
          toLabel={t('cari.end_date_aria')}
        />
        {isNarrowed && (
          <button type="button" className="btn quiet" onClick={() => change(NO_FILTERS)}>
            {t('stok.filter_clear')}
          </button>
        )}
      </div>
      <div className="bar">
        <CheckField
          label={t('stok.show_cancelled')}
          value={showsCancelled}
          onChange={showsCancelled => change({ showsCancelled })}
        />
        {movements && shown && (
          <span className="push hint">
            {t('stok.records_count', { count: shown.length })}
            {isNarrowed && ` ${t('stok.records_total', { total: movements.length })}`}
          </span>
        )}
      </div>
      <DataTable
        height="fill"
        columns={COLUMNS}
        rows={shown}
        isLoading={isLoading}
        rowState={movement => movement.is_cancelled === 1 && 'cancelled'}
        startSort={{ column: 'date', direction: 'descending' }}
        filters={filters}
        emptyText={t(movements?.length ? 'stok.no_filtered_movements' : 'stok.no_movements')}
        label={t('stok.movements_title')}
        actions={[
          {
            label: 'common.cancel_action',
            onClick: onCancel,
            // That of a sale or purchase is taken back with its document.
            isHidden: movement => movement.is_cancelled === 1 || Boolean(movement.source_type),
            isDanger: true,
          },
        ]}
      />
    </>
  )
}

function passes(movement: StockMovement, { type, from, to, showsCancelled }: typeof START_FILTERS): boolean {
  if (movement.is_cancelled && !showsCancelled) return false
  const day = movement.movement_date.slice(0, 10)
  return (!type || movement.movement_type === type) && day >= from && (!to || day <= to)
}

/** Only an adjustment can go either way, so only it has a sign. */
function quantityText({ movement_type, quantity_milliunit, unit }: StockMovement): string {
  const sign = movement_type === 'adjustment' && quantity_milliunit > 0 ? '+' : ''
  return sign + formatQuantityWithUnit(quantity_milliunit, unit)
}
