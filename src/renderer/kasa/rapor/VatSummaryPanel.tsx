/*
 * Shows the VAT of a report's period as three figures and a table by rate, with a note on its
 * scope. AMOUNTS drives both the table's columns and its totals line, so the two stay in step.
 * Nothing is computed beyond the sign of the payable sum, and the component keeps no state.
 */
import type { VatAmounts, VatRateRow, VatSummary } from '../../../shared/api/rapor/vat'
import { type TextKey, useT } from '../../i18n'
import { type Column, DataTable } from '../../kit/DataTable'
import { Figures } from '../../kit/Figures'
import { formatCurrency } from '../../utils/money'
import { formatPercent } from '../../utils/parseNumber'

/**
 * Order here is column order. An amount added to this list gets its column and its total together.
 */
const AMOUNTS: [keyof VatAmounts, TextKey][] = [
  ['sales_base_kurus', 'raporlar.vat_col_sales_base'],
  ['sales_vat_kurus', 'raporlar.vat_col_sales_vat'],
  ['purchase_base_kurus', 'raporlar.vat_col_purchase_base'],
  ['purchase_vat_kurus', 'raporlar.vat_col_purchase_vat'],
]

const COLUMNS: Column<VatRateRow>[] = [
  {
    key: 'rate',
    header: 'raporlar.vat_col_rate',
    // The rate is already a percentage: 8.5 shows as 8.5%.
    cell: row => formatPercent(row.rate),
  },
  ...AMOUNTS.map(
    ([key, header]): Column<VatRateRow> => ({ key, header, kind: 'number', cell: row => formatCurrency(row[key]) }),
  ),
]

interface VatSummaryPanelProps {
  summary: VatSummary | undefined
  /** The report around it is narrowed to one cash account; the summary never is. */
  isAccountChosen: boolean
}

export function VatSummaryPanel({ summary, isAccountChosen }: VatSummaryPanelProps) {
  const t = useT()
  // Covers a summary that is absent, as after a failed request, and one with VAT turned off; the
  // report around it is unaffected. Past this point a negative payable sum changes the label and
  // loses its sign: -850 is carried forward as 8.50.
  if (!summary?.enabled) return null
  const { rows, totals } = summary
  return (
    <>
      <h3>{t('raporlar.vat_title')}</h3>
      <Figures
        small
        bare
        figures={[
          { label: t('raporlar.vat_calculated'), value: formatCurrency(totals.sales_vat_kurus) },
          { label: t('raporlar.vat_deductible'), value: formatCurrency(totals.purchase_vat_kurus) },
          {
            label: t(totals.payable_kurus < 0 ? 'raporlar.vat_carried' : 'raporlar.vat_payable'),
            value: formatCurrency(Math.abs(totals.payable_kurus)),
            isTotal: true,
          },
        ]}
      />
      <DataTable
        label={t('raporlar.vat_title')}
        columns={COLUMNS}
        rows={rows}
        rowId={row => row.rate}
        emptyText={t('raporlar.vat_no_records')}
        totals={{
          rate: t('raporlar.vat_total'),
          ...Object.fromEntries(AMOUNTS.map(([key]) => [key, formatCurrency(totals[key])])),
        }}
      />
      <p className="hint">
        {t('raporlar.vat_scope_note')} {isAccountChosen && <span>{t('raporlar.vat_account_independent_note')}</span>}
      </p>
    </>
  )
}
