import type { DateRange } from '../../../shared/api/contract'
import { listedDocuments, type SummaryDocument, type SummaryReport } from '../../../shared/api/rapor/trade'
import { type DocumentKindName, documentDate, documentNo } from '../../../shared/api/trade'
import { api } from '../../api'
import { type TextKey, t, useT } from '../../i18n'
import { type Column, DataTable } from '../../kit/DataTable'
import { DateRangeChoice, useDateRangeChoice } from '../../kit/DateRangeChoice'
import { Figures } from '../../kit/Figures'
import { useRequestOnDemand } from '../../kit/useRequestOnDemand'
import { paymentSplitCells } from '../../rapor/paymentSplitCells'
import { ReportCard, useReportTab } from '../../rapor/ReportCard'
import { formatDate } from '../../utils/dates'
import { formatQuantity } from '../../utils/formatQuantity'
import { PAYMENT_TYPE_LABELS } from '../../utils/labels'
import { formatCurrency } from '../../utils/money'

const SUMMARIES = {
  satis: {
    type: 'salesSummary',
    title: 'raporlar.satis_summary',
    total: 'raporlar.total_sales_amount',
    onAccount: 'raporlar.cari_sales',
    count: 'raporlar.sales_count',
    quantity: 'raporlar.sold_quantity',
    columns: columnsWith('raporlar.col_sale_no'),
  },
  alis: {
    type: 'purchaseSummary',
    title: 'raporlar.alis_summary',
    total: 'raporlar.total_purchase_amount',
    onAccount: 'raporlar.cari_purchases',
    count: 'raporlar.purchase_count',
    quantity: 'raporlar.purchased_quantity',
    columns: columnsWith('raporlar.col_purchase_no'),
  },
} as const

export type TradeTab = ReturnType<typeof useTradeTab>

/** Reports and exports take the period as the controls say it at the click. */
export function useTradeTab() {
  const choice = useDateRangeChoice('this_month', { customDate: '' })
  return { ...useReportTab(), choice }
}

/** The sales or the purchases of a period, and how they were paid. */
export function SummaryCard({ kind, tab }: { kind: DocumentKindName; tab: TradeTab }) {
  const t = useT()
  const summary = SUMMARIES[kind]
  const request = useRequestOnDemand<[DateRange], SummaryReport>(api.rapor[summary.type], 'raporlar.report_load_error')
  const report = request.data
  return (
    <ReportCard
      isMain
      tab={tab}
      title={t(summary.title)}
      fields={<DateRangeChoice choice={tab.choice} label={t(summary.title)} />}
      request={request}
      onShow={() => request.ask(tab.choice.bounds())}
      onExport={() => tab.exportReport(summary.type, tab.choice.bounds())}
    >
      {report && (
        <>
          <Figures
            small
            figures={[
              { label: t(summary.total), value: formatCurrency(report.totalKurus), isTotal: true },
              ...paymentSplitCells(kind, report),
              { label: t(summary.onAccount), value: formatCurrency(report.cariKurus) },
              { label: t(summary.count), value: report.count },
              { label: t(summary.quantity), value: formatQuantity(report.totalQuantityMilliunit) },
            ]}
          />
          <DataTable
            isWhole
            // The top sellers stand below the sales.
            height={kind === 'satis' ? 'low' : 'fill'}
            columns={summary.columns}
            rows={listedDocuments(report)}
            filters={request.asked}
            isLoading={request.isLoading}
            emptyText={t('raporlar.no_records_range')}
          />
        </>
      )}
    </ReportCard>
  )
}

function columnsWith(numberHeader: TextKey): Column<SummaryDocument>[] {
  return [
    { key: 'date', header: 'common.date', cell: row => formatDate(documentDate(row)) },
    { key: 'number', header: numberHeader, cell: documentNo },
    { key: 'account', header: 'raporlar.col_cari', kind: 'grow', cell: row => row.cari_account_name },
    {
      key: 'payment',
      header: 'raporlar.col_payment_type',
      cell: row => PAYMENT_TYPE_LABELS[row.payment_type] ?? row.payment_type,
    },
    { key: 'total', header: 'common.total', kind: 'amount', cell: row => formatCurrency(row.total_kurus) },
    {
      key: 'status',
      header: 'common.status',
      tone: () => 'muted',
      cell: row => t(row.is_cancelled ? 'raporlar.status_cancelled' : 'raporlar.status_active'),
    },
  ]
}
