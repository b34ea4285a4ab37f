/*
 * Lays out a finished VAT summary as one sheet: a heading, a table with one row for each rate and
 * a total, then the result section. It calculates no tax itself; the amounts come from the
 * summary, and only row positions and the label of the result are worked out here.
 */
import type { VatAmounts, VatSummary } from '../../../shared/api/rapor/vat'
import { getSeparators } from '../../../shared/parseNumber'
import { getNumberLocale, t } from '../../i18n'
import { buildHeaderRows, lira, periodText, type SheetCell, type SheetDef } from '../workbook/xlsxHelpers'

export function buildVatSheet(summary: VatSummary): SheetDef {
  const { totals } = summary
  const heading = buildHeaderRows(t('report.vat_summary_title'), periodText(summary))
  const table = [
    [
      t('report.vat_col_rate'),
      t('report.vat_col_sales_base_tl'),
      t('report.vat_col_sales_vat_tl'),
      t('report.vat_col_purchase_base_tl'),
      t('report.vat_col_purchase_vat_tl'),
    ],
    ...summary.rows.map(row => amountsRow(rateText(row.rate), row)),
    amountsRow(t('report.vat_total'), totals),
    [],
  ]
  // The sign of the payable amount picks the label and is then dropped: -12500 kurus appears as
  // 12500 under the "carried" label, and 0 counts as payable.
  const result = [
    [t('report.vat_section_result')],
    [t('report.vat_calculated_tl'), lira(totals.sales_vat_kurus)],
    [t('report.vat_deductible_tl'), lira(totals.purchase_vat_kurus)],
    [
      t(totals.payable_kurus < 0 ? 'report.vat_carried_tl' : 'report.vat_payable_tl'),
      lira(Math.abs(totals.payable_kurus)),
    ],
    [],
    [t('report.vat_scope_note')],
  ]
  // Positions count from 0 across the joined rows. With two rates the table has five rows, its
  // closing blank one included, so the result label sits at heading.length + 5.
  return {
    rows: [...heading, ...table, ...result],
    headerRowIndex: heading.length,
    labelRows: [heading.length + table.length],
  }
}

function amountsRow(label: string, amounts: VatAmounts): SheetCell[] {
  const { sales_base_kurus, sales_vat_kurus, purchase_base_kurus, purchase_vat_kurus } = amounts
  return [label, ...[sales_base_kurus, sales_vat_kurus, purchase_base_kurus, purchase_vat_kurus].map(lira)]
}

/** "8.5%", "%8,5" */
function rateText(rate: number): string {
  return t('common.percent_value', { value: String(rate).replace('.', getSeparators(getNumberLocale()).decimal) })
}
