import { type FormEvent, useState } from 'react'
import type { DocumentTotals } from '../../shared/api/rapor/trade'
import type { YearEndMonth, YearEndReport } from '../../shared/api/rapor/yearEnd'
import type { DocumentKindName } from '../../shared/api/trade'
import { api } from '../api'
import { type TextKey, useT } from '../i18n'
import { Block } from '../kit/Block'
import { type Column, DataTable } from '../kit/DataTable'
import { Figures } from '../kit/Figures'
import { Select } from '../kit/inputs'
import { MessageLine } from '../kit/MessageLine'
import { useAction } from '../kit/useAction'
import { formatCurrency } from '../utils/money'
import { CashTotals } from './CashTotals'
import { ExportButton } from './ExportButton'
import { paymentSplitCells } from './paymentSplitCells'
import { useReportExport } from './useReportExport'

const FIRST_YEAR = 2020

type MonthAmount = Exclude<keyof YearEndMonth, 'month' | 'label'>

const COLUMNS: Column<YearEndMonth>[] = [
  { key: 'month', header: 'raporlar.col_month', cell: month => month.label },
  amountColumn('incomeKurus', 'raporlar.col_cash_income'),
  amountColumn('expenseKurus', 'raporlar.col_cash_expense'),
  { ...amountColumn('netKurus', 'raporlar.net'), kind: 'amount', tone: month => toneOf(month.netKurus) },
  amountColumn('salesKurus', 'raporlar.col_sales'),
  amountColumn('purchasesKurus', 'raporlar.col_purchases'),
]

const TEXTS = {
  satis: { title: 'raporlar.satis_summary_label', total: 'raporlar.total_sales', count: 'raporlar.sales_sub' },
  alis: { title: 'raporlar.alis_summary_label', total: 'raporlar.total_purchases', count: 'raporlar.purchases_sub' },
} as const

/** One calendar year for the accountant. */
export function YilSonuRaporu() {
  const t = useT()
  const [years] = useState(yearOptions)
  const [year, setYear] = useState(String(new Date().getFullYear()))
  const [report, setReport] = useState<YearEndReport>()
  const loading = useAction()
  const exporting = useReportExport()

  const show = (event: FormEvent) => {
    event.preventDefault()
    exporting.clear()
    void loading.run(async () => setReport(await api.rapor.yearEnd(Number(year))), 'raporlar.report_load_error_short')
  }
  // The workbook holds the year on the screen, whatever has been chosen since.
  const exportShown = () => {
    loading.clear()
    void exporting.exportReport('yearEndReport', { year: report!.year })
  }

  return (
    <div className="stack">
      <Block title={t('raporlar.yil_sonu_title')}>
        <p className="hint">{t('raporlar.yil_sonu_desc')}</p>
        <form className="bar" onSubmit={show}>
          <Select aria-label={t('raporlar.select_year')} options={years} value={year} onChange={setYear} />
          <button type="submit" className="btn primary" disabled={loading.isBusy} aria-busy={loading.isBusy}>
            {t(loading.isBusy ? 'common.loading' : 'raporlar.show_report')}
          </button>
          {report && (
            <div className="push">
              <ExportButton isExporting={exporting.isExporting} onClick={exportShown} />
            </div>
          )}
        </form>
        <MessageLine error={loading.error || exporting.error} message={exporting.message} />
        {report && <Year report={report} />}
      </Block>
    </div>
  )
}

function Year({ report }: { report: YearEndReport }) {
  const t = useT()
  const { incomeKurus, expenseKurus, netKurus } = report.cashSummary
  return (
    <>
      <h3>{t('raporlar.cash_summary_year', { year: report.year })}</h3>
      <CashTotals sums={report.cashSummary} netLabel="raporlar.net_profit_loss" />
      <Documents kind="satis" totals={report.salesSummary} />
      <Documents kind="alis" totals={report.purchaseSummary} />
      <h3>{t('raporlar.monthly_distribution')}</h3>
      <DataTable
        columns={COLUMNS}
        rows={report.monthlyBreakdown}
        rowId={month => month.month}
        totals={{
          month: t('common.total'),
          incomeKurus: formatCurrency(incomeKurus),
          expenseKurus: formatCurrency(expenseKurus),
          netKurus: formatCurrency(netKurus),
          salesKurus: formatCurrency(report.salesSummary.totalKurus),
          purchasesKurus: formatCurrency(report.purchaseSummary.totalKurus),
        }}
      />
    </>
  )
}

function Documents({ kind, totals }: { kind: DocumentKindName; totals: DocumentTotals }) {
  const t = useT()
  const texts = TEXTS[kind]
  const note = t(texts.count, { count: totals.count })
  return (
    <>
      <h3>{t(texts.title)}</h3>
      <Figures
        small
        figures={[
          { label: t(texts.total), value: formatCurrency(totals.totalKurus), note, isTotal: true },
          ...paymentSplitCells(kind, totals),
          { label: t('raporlar.deferred_cari'), value: formatCurrency(totals.cariKurus) },
        ]}
      />
    </>
  )
}

/** Made when the tab opens: the program may have been running since last year. */
function yearOptions() {
  const thisYear = new Date().getFullYear()
  const years = Array.from({ length: Math.max(1, thisYear - FIRST_YEAR + 1) }, (_, back) => String(thisYear - back))
  return years.map(year => ({ value: year, label: year }))
}

function amountColumn(key: MonthAmount, header: TextKey): Column<YearEndMonth> {
  return { key, header, kind: 'number', cell: month => formatCurrency(month[key]) }
}

function toneOf(netKurus: number): 'out' | undefined {
  return netKurus < 0 ? 'out' : undefined
}
