import type { StockWarning } from '../../../shared/api/restoran'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { type Column, DataTable } from '../../kit/DataTable'
import { formatQuantity } from '../../utils/formatQuantity'

const COLUMNS: Column<StockWarning>[] = [
  { key: 'product', header: 'restoran.sw_product', cell: row => row.product_name, kind: 'grow' },
  {
    key: 'requested',
    header: 'restoran.sw_requested',
    cell: row => formatQuantity(row.requested_milliunit),
    kind: 'number',
  },
  {
    key: 'available',
    header: 'restoran.sw_available',
    cell: row => formatQuantity(row.available_milliunit),
    kind: 'number',
  },
  {
    key: 'resulting',
    header: 'restoran.sw_remaining',
    cell: row => formatQuantity(row.resulting_milliunit),
    kind: 'number',
    tone: () => 'out',
  },
]

/** The guests have eaten it, so the sale stands; the owner is only told. */
export function StockWarnings({ warnings }: { warnings: readonly StockWarning[] }) {
  const t = useT()
  if (warnings.length === 0) return null
  return (
    <div className="shortage" role="alert">
      <Block title={t('restoran.stock_warning_title')} tone="warning">
        <DataTable columns={COLUMNS} rows={warnings} rowId={row => row.product_id} />
      </Block>
    </div>
  )
}
