import type { DateRange } from '../../../shared/api/contract'
import type { TopSellingRow } from '../../../shared/api/rapor/trade'
import { api } from '../../api'
import { type TextKey, useT } from '../../i18n'
import { type Column, DataTable } from '../../kit/DataTable'
import { useRequestOnDemand } from '../../kit/useRequestOnDemand'
import { ReportCard } from '../../rapor/ReportCard'
import { formatQuantity } from '../../utils/formatQuantity'
import { unitLabel } from '../../utils/labels'
import { formatCurrency } from '../../utils/money'
import { SummaryCard, type TradeTab, useTradeTab } from './SummaryCard'

// The amounts never hold VAT; that needs saying only where it is tracked.
const COLUMNS = columnsWith('raporlar.col_total_sales')
const COLUMNS_UNDER_VAT = columnsWith('raporlar.col_total_sales_ex_vat')

export function SatisRaporu() {
  const tab = useTradeTab()
  return (
    <div className="stack">
      <SummaryCard kind="satis" tab={tab} />
      <TopSellingCard tab={tab} />
    </div>
  )
}

function TopSellingCard({ tab }: { tab: TradeTab }) {
  const t = useT()
  const request = useRequestOnDemand(readTopSellers, 'raporlar.report_load_error')
  return (
    <ReportCard
      isExportQuiet
      tab={tab}
      title={t('raporlar.top_products_title')}
      request={request}
      onShow={() => request.ask(tab.choice.bounds())}
      onExport={() => tab.exportReport('topSellingProducts', tab.choice.bounds())}
    >
      <DataTable
        columns={request.data?.isVatTracked ? COLUMNS_UNDER_VAT : COLUMNS}
        rows={request.data?.products}
        filters={request.asked}
        rowId={product => product.product_id}
        isLoading={request.isLoading}
        emptyText={t('raporlar.no_records_range')}
      />
    </ReportCard>
  )
}

async function readTopSellers(period: DateRange) {
  const products = await api.rapor.topSelling(period)
  return { products, isVatTracked: await api.app.vat.isEnabled().catch(() => false) }
}

function columnsWith(totalHeader: TextKey): Column<TopSellingRow>[] {
  return [
    { key: 'name', header: 'raporlar.col_product_name', kind: 'grow', cell: row => row.product_name },
    {
      key: 'quantity',
      header: 'raporlar.col_sold_quantity',
      kind: 'number',
      cell: row => formatQuantity(row.quantity_milliunit),
    },
    { key: 'unit', header: 'raporlar.col_unit', kind: 'cut', cell: row => unitLabel(row.unit) },
    { key: 'total', header: totalHeader, kind: 'amount', cell: row => formatCurrency(row.total_kurus) },
    { key: 'count', header: 'raporlar.col_sales_count', kind: 'number', cell: row => row.sale_count },
  ]
}
