/*
 * Lays out three report cards, for a day, a range and a month, under one optional account choice.
 * A single useKasaRaporu call holds the requests and the account, and each card receives that
 * state whole and picks its own request from it. The show button loads with the current account;
 * once data is there, the card draws totals, VAT and a table, or in the range and month cards
 * charts if chosen. Table or chart is kept in the card itself, so the two cards switch
 * independently.
 */
import { type ReactNode, useState } from 'react'
import { useT } from '../../i18n'
import { type Column, DataTable } from '../../kit/DataTable'
import { DateRangeChoice } from '../../kit/DateRangeChoice'
import { DateInput, MonthInput, Select } from '../../kit/inputs'
import { type CashSums, CashTotals } from '../../rapor/CashTotals'
import { ReportCard } from '../../rapor/ReportCard'
import { type ReportView, ViewChoice } from '../../rapor/ViewChoice'
import { recordOption } from '../../utils/labels'
import { CashMonthCharts } from './CashMonthCharts'
import { CashRangeCharts } from './CashRangeCharts'
import { DAY_COLUMNS, ENTRY_COLUMNS } from './reportColumns'
import { type KasaRaporuState, useKasaRaporu } from './useKasaRaporu'
import { VatSummaryPanel } from './VatSummaryPanel'

/** Income and expense of one day, of a range of dates, and of a month by its days. */
export function KasaRaporu() {
  const t = useT()
  // Call the hook once, here: the cards must share one state for the account choice to reach all
  // of them. tab.account is the value of the select, tab.accountId what loading and exporting
  // take.
  const tab = useKasaRaporu()
  return (
    <div className="stack">
      {tab.accounts.length > 1 && (
        <div className="bar">
          <span id="report-account">{t('raporlar.account_label')}</span>
          <Select
            aria-labelledby="report-account"
            options={tab.accounts.map(recordOption)}
            emptyLabel={t('raporlar.all_accounts')}
            value={tab.account}
            onChange={tab.chooseAccount}
          />
        </div>
      )}
      <DailyCard tab={tab} />
      <RangeCard tab={tab} />
      <MonthlyCard tab={tab} />
    </div>
  )
}

interface CardProps {
  tab: KasaRaporuState
}

function DailyCard({ tab }: CardProps) {
  const t = useT()
  // date belongs to the field and report to the last answer, so the two can differ. The export
  // follows the field, which means the day can be exported without being shown first.
  const { date, setDate, data: report, isLoading, asked, vatSummary, load } = tab.daily
  return (
    <ReportCard
      tab={tab}
      request={tab.daily}
      onShow={() => load(tab.accountId)}
      title={t('raporlar.daily_title')}
      fields={<DateInput aria-label={t('common.date')} ahead={0} value={date} onChange={setDate} />}
      onExport={() => tab.exportReport('dailyCash', { date, cash_account_id: tab.accountId })}
    >
      {report && (
        <TotalsAndTable
          totals={report}
          vatPanel={<VatSummaryPanel summary={vatSummary} isAccountChosen={tab.account !== ''} />}
          columns={ENTRY_COLUMNS}
          rows={report.transactions}
          isLoading={isLoading}
          filters={asked}
          emptyText={t('raporlar.no_records_date')}
        />
      )}
    </ReportCard>
  )
}

function RangeCard({ tab }: CardProps) {
  const t = useT()
  // Kept here, outside the part that depends on the report, so the chosen view survives a new
  // report.
  const [view, setView] = useState<ReportView>('table')
  const { choice, data: report, isLoading, asked, vatSummary, load } = tab.range
  // The workbook holds the range on the screen, whatever has been chosen since.
  const exportShown = () => {
    // Needs a report on screen: without one, taking the dates from undefined throws. The dates
    // come from the report and not from choice, which may have moved on since it was loaded.
    const { date_from, date_to } = report!
    void tab.exportReport('cashRange', { date_from, date_to, cash_account_id: tab.accountId })
  }
  return (
    <ReportCard
      tab={tab}
      request={tab.range}
      onShow={() => load(tab.accountId)}
      title={t('raporlar.range_title')}
      fields={<DateRangeChoice choice={choice} label={t('raporlar.range_title')} />}
      onExport={exportShown}
      tools={<ViewChoice label={t('raporlar.range_title')} value={view} onChange={setView} />}
    >
      {report &&
        (view === 'chart' ? (
          <ChartView isEmpty={report.transactions.length === 0}>
            <CashRangeCharts report={report} />
          </ChartView>
        ) : (
          <TotalsAndTable
            totals={report}
            vatPanel={<VatSummaryPanel summary={vatSummary} isAccountChosen={tab.account !== ''} />}
            columns={ENTRY_COLUMNS}
            rows={report.transactions}
            isLoading={isLoading}
            filters={asked}
            emptyText={t('raporlar.no_records_range')}
          />
        ))}
    </ReportCard>
  )
}

function MonthlyCard({ tab }: CardProps) {
  const t = useT()
  const [view, setView] = useState<ReportView>('table')
  // month is the field's value; period is the form of it that is spread into the export request.
  // As with the day, the export does not read the report.
  const { month, setMonth, period, data: report, isLoading, asked, vatSummary, load } = tab.monthly
  return (
    <ReportCard
      tab={tab}
      request={tab.monthly}
      onShow={() => load(tab.accountId)}
      title={t('raporlar.monthly_title')}
      fields={<MonthInput aria-label={t('report.col_month')} ahead={0} value={month} onChange={setMonth} />}
      onExport={() => tab.exportReport('monthlyCash', { ...period, cash_account_id: tab.accountId })}
      tools={<ViewChoice label={t('raporlar.monthly_title')} value={view} onChange={setView} />}
    >
      {report &&
        (view === 'chart' ? (
          <ChartView isEmpty={report.days.length === 0}>
            <CashMonthCharts report={report} />
          </ChartView>
        ) : (
          <TotalsAndTable
            totals={report}
            vatPanel={<VatSummaryPanel summary={vatSummary} isAccountChosen={tab.account !== ''} />}
            columns={DAY_COLUMNS}
            rows={report.days}
            rowId={day => day.date}
            isLoading={isLoading}
            filters={asked}
            emptyText={t('raporlar.no_records_range')}
          />
        ))}
    </ReportCard>
  )
}

/**
 * The children arrive as an element that has not been rendered yet. When isEmpty is set they are
 * dropped, so the chart components do no summing for a period without entries. The totals go as
 * well, unlike in the table view, which keeps them above its empty text.
 */
function ChartView({ isEmpty, children }: { isEmpty: boolean; children: ReactNode }) {
  const t = useT()
  return isEmpty ? <p className="muted">{t('raporlar.no_records_range')}</p> : children
}

/**
 * Row ties the columns to the rows, so day columns cannot be paired with entries. rowId is given
 * for the days, which are told apart by their date; the entry tables leave it out.
 */
interface TotalsAndTableProps<Row> {
  totals: CashSums
  vatPanel: ReactNode
  columns: readonly Column<Row>[]
  rows: readonly Row[]
  rowId?: (row: Row) => string
  isLoading: boolean
  filters: unknown
  emptyText: string
}

/**
 * Whatever is not taken out by name here goes on to DataTable, so a prop added to the interface
 * reaches the table unless it is listed too.
 */
function TotalsAndTable<Row>({ totals, vatPanel, ...table }: TotalsAndTableProps<Row>) {
  return (
    <>
      <CashTotals sums={totals} netLabel="raporlar.net" />
      {vatPanel}
      <DataTable {...table} height="low" />
    </>
  )
}
