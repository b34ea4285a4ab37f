import { useState } from 'react'
import type { StockStatusRow } from '../../shared/api/rapor/trade'
import type { Product } from '../../shared/api/stok'
import { api } from '../api'
import { useT } from '../i18n'
import { type Column, DataTable } from '../kit/DataTable'
import { TextInput } from '../kit/inputs'
import { useRequestOnDemand } from '../kit/useRequestOnDemand'
import { ReportCard, type ReportTab, useReportTab } from '../rapor/ReportCard'
import { formatQuantity } from '../utils/formatQuantity'
import { unitLabel } from '../utils/labels'
import { formatCurrency } from '../utils/money'
import { isCritical } from './productColumns'

const { name, sku, category, stock, unit, level, price } = {
  name: { key: 'name', header: 'raporlar.col_product_name', kind: 'grow', cell: product => product.name },
  sku: { key: 'sku', header: 'raporlar.col_sku', kind: 'cut', cell: product => product.sku },
  category: { key: 'category', header: 'raporlar.col_category', kind: 'cut', cell: product => product.category },
  stock: {
    key: 'stock',
    header: 'raporlar.col_current_stock',
    kind: 'amount',
    cell: product => formatQuantity(product.current_stock_milliunit),
  },
  unit: { key: 'unit', header: 'raporlar.col_unit', kind: 'cut', cell: product => unitLabel(product.unit) },
  level: {
    key: 'level',
    header: 'raporlar.col_critical_stock',
    kind: 'number',
    cell: product => formatQuantity(product.critical_stock_milliunit),
  },
  price: {
    key: 'price',
    header: 'raporlar.col_sale_price',
    kind: 'number',
    cell: product => formatCurrency(product.sale_price_kurus ?? 0),
  },
} satisfies Record<string, Column<Product>>

const status: Column<StockStatusRow> = {
  key: 'status',
  header: 'common.status',
  tone: product => (isCritical(product) ? 'alert' : 'muted'),
  cell: product => product.status,
}

const STATUS_COLUMNS = [name, sku, category, stock, unit, level, price, status]
const CRITICAL_COLUMNS = [name, stock, level, unit, category]

export function StokRaporu() {
  const tab = useReportTab()
  return (
    <div className="stack">
      <StatusCard tab={tab} />
      <CriticalCard tab={tab} />
    </div>
  )
}

function StatusCard({ tab }: { tab: ReportTab }) {
  const t = useT()
  const [search, setSearch] = useState('')
  const request = useRequestOnDemand(api.rapor.stockStatus, 'raporlar.report_load_error')
  const filters = { search: search.trim() || undefined }
  const hint = t('raporlar.stok_search_placeholder')
  return (
    <ReportCard
      isMain
      tab={tab}
      title={t('raporlar.stok_status_title')}
      fields={
        <TextInput
          type="search"
          style={{ '--min': '260px' }}
          placeholder={hint}
          aria-label={hint}
          value={search}
          onChange={setSearch}
        />
      }
      request={request}
      onShow={() => request.ask(filters)}
      onExport={() => tab.exportReport('stockStatus', filters)}
    >
      <DataTable
        isWhole
        height="low"
        columns={STATUS_COLUMNS}
        rows={request.data}
        filters={request.asked}
        isLoading={request.isLoading}
        emptyText={t('raporlar.no_records')}
      />
    </ReportCard>
  )
}

function CriticalCard({ tab }: { tab: ReportTab }) {
  const t = useT()
  const request = useRequestOnDemand(api.rapor.criticalStock, 'raporlar.report_load_error')
  return (
    <ReportCard
      tab={tab}
      title={t('raporlar.critical_stock_title')}
      request={request}
      onShow={() => request.ask({})}
      onExport={() => tab.exportReport('criticalStock', {})}
    >
      <DataTable
        isWhole
        height="low"
        columns={CRITICAL_COLUMNS}
        rows={request.data}
        isLoading={request.isLoading}
        emptyText={t('raporlar.no_critical_stock')}
      />
    </ReportCard>
  )
}
