import { type RefObject, useMemo } from 'react'
import type { OpenCariItem } from '../../shared/api/cari'
import { t, useT } from '../i18n'
import { type Column, DataTable } from '../kit/DataTable'
import { MessageLine } from '../kit/MessageLine'
import { useLatest } from '../kit/useLatest'
import { formatDate } from '../utils/dates'
import { formatCurrency } from '../utils/money'

interface OpenItemsProps {
  /** `undefined` until they are there. */
  items: readonly OpenCariItem[] | undefined
  error: string
  /** The ids of the ticked ones. */
  ticked: readonly number[]
  onTick: (ids: readonly number[]) => void
}

/** What a new collection or payment can close. */
export function OpenItems({ items, error, ticked, onTick }: OpenItemsProps) {
  const t = useT()
  const latest = useLatest(onTick)
  const columns = useMemo(() => [tickColumn(ticked, latest), ...ITEM_COLUMNS], [ticked, latest])
  return (
    <div className="wide">
      <header>
        <h3>{t('cari.open_items_title')}</h3>
        <p className="hint">{t('cari.open_items_hint')}</p>
      </header>
      <MessageLine error={error} />
      {items?.length === 0 && <p className="muted">{t('cari.open_items_empty')}</p>}
      {items && items.length > 0 && (
        <DataTable isWhole height="low" columns={columns} rows={items} label={t('cari.open_items_title')} />
      )}
    </div>
  )
}

function tickColumn(ticked: readonly number[], onTick: RefObject<OpenItemsProps['onTick']>): Column<OpenCariItem> {
  return {
    key: 'tick',
    header: 'cari.open_items_select',
    cell: ({ id }) => (
      <input
        type="checkbox"
        aria-label={`${t('cari.open_items_select')} #${id}`}
        checked={ticked.includes(id)}
        onChange={({ target }) =>
          onTick.current(target.checked ? [...ticked, id] : ticked.filter(other => other !== id))
        }
      />
    ),
  }
}

const ITEM_COLUMNS: Column<OpenCariItem>[] = [
  {
    key: 'description',
    header: 'common.description',
    kind: 'grow',
    cell: item => item.description,
    below: { key: 'date', header: 'common.date', cell: item => formatDate(item.transaction_date) },
  },
  {
    key: 'remaining',
    header: 'cari.open_items_remaining',
    kind: 'amount',
    cell: item => formatCurrency(item.remaining_kurus),
    below: { key: 'due', header: 'common.due_date', cell: item => formatDate(item.due_date) },
  },
]
