/*
 * Prints one tour as a PDF voucher in the export folder. The tour, its agency, its cash totals and
 * its cash rows come from a single `getTourSummary` call, and the rest only turns that summary
 * into HTML for `writePdf`. Nothing is written to the database.
 */
import type { ExportResult } from '../../../../shared/api/files'
import type { TourSummary } from '../../../../shared/api/turizm'
import { KASA_TRANSACTION_TYPE_LABELS, labelOf, TUR_TYPE_LABELS } from '../../../constants'
import { getDateLocale, type TextKey, t } from '../../../i18n'
import { formatDateLocal, todayFileSuffix } from '../../../utils/dateUtils'
import { escapeHtml } from '../../../utils/escapeHtml'
import { BAR, moneyFormat, pdfFacts, pdfPage, pdfTable } from '../../pdf/page'
import { writePdf } from '../../pdf/writePdf'
import { getExportFolderPath } from '../../workbook/exportFolder'
import { getTourSummary } from './tourLists'

/**
 * The class names must match those in `figures` and in the notes paragraph. `pre-wrap` keeps the
 * line breaks typed into the notes, and `break-inside: avoid` keeps the three boxes on one page.
 */
const STYLE = `
dl, .notes, .figures div { border: 1px solid #cbd5e1; border-radius: 4px; padding: 8px 10px }
.figures { display: grid; grid-template-columns: repeat(3, 1fr); gap: 10px; text-align: center; break-inside: avoid }
.figures small { display: block; color: #444; margin-bottom: 2px }
.figures strong { font-size: 14px }
.gain { color: #15803d }
.loss { color: #b91c1c }
.notes { white-space: pre-wrap; overflow-wrap: anywhere; margin: 0 }
footer { border-top: 1px solid #cbd5e1; padding-top: 6px }`

export async function exportTourVoucherToPdf(tourId: number): Promise<ExportResult> {
  const summary = getTourSummary(tourId)
  // The summary is null for a deleted tour as well as for an unknown id.
  if (!summary) throw new Error(t('export.err_tour_not_found'))
  return writePdf({
    html: buildVoucherHtml(summary),
    folder: getExportFolderPath(),
    fileName: `tur-voucher-${tourId}-${todayFileSuffix()}.pdf`,
  })
}

/** The voucher's page without the letterhead. It leaves the office, so it reads no participant's profile. */
function buildVoucherHtml(summary: TourSummary): string {
  const { tour, agency } = summary
  // The day of the export, not a date stored with the tour.
  const today = new Date().toLocaleDateString(getDateLocale())
  const dates = [tour.start_date, tour.end_date]
  // With only one of the two dates set, the other prints as a dash; with neither, the whole value
  // is null. A capacity of 0 is still printed, as only null leaves it out. Empty notes drop their
  // section.
  return pdfPage({
    heading: t('pdf.tour_voucher_title'),
    subtitle: `${t('pdf.tour_ref_no')}: TUR-${tour.id}${BAR}${t('pdf.tour_created_label')}: ${today}`,
    blocks: [
      pdfFacts([
        ['pdf.tour_name_label', tour.name],
        ['pdf.type_label', labelOf(TUR_TYPE_LABELS, tour.type || 'tur')],
        ['common.date', dates.some(Boolean) ? dates.map(date => formatDateLocal(date) || '-').join(' — ') : null],
        ['pdf.tour_agency_label', agency?.name],
        tour.capacity !== null && [
          'pdf.tour_capacity_label',
          t('pdf.tour_capacity_value', { sold: tour.sold_pax, capacity: tour.capacity }),
        ],
        ['pdf.tour_details_label', tour.details, 'wide'],
      ]),
      section('pdf.tour_financial_summary', figures(summary)),
      section('pdf.tour_transactions_title', movements(summary)),
      tour.notes && section('common.notes', `<p class="notes">${escapeHtml(tour.notes)}</p>`),
    ],
    style: STYLE,
  })
}

/**
 * Only the title is escaped here. `html` goes in as it stands, so a caller must escape stored text
 * first, as is done for the notes.
 */
function section(title: TextKey, html: string): string {
  return `<h2>${escapeHtml(t(title))}</h2>\n${html}`
}

function figures({ incomeKurus, expenseKurus, profitKurus }: TourSummary): string {
  const format = moneyFormat()
  const box = (label: TextKey, kurus: number, tone: 'gain' | 'loss') =>
    `<div><small>${t(label)}</small><strong class="${tone}">${escapeHtml(format(kurus))}</strong></div>`
  // A loss is shown without its minus sign under its own label: an income of 100_00 and an expense
  // of 140_00 print as a loss of 40_00. A result of exactly 0 counts as profit.
  return `<div class="figures">
${box('pdf.tour_total_income', incomeKurus, 'gain')}
${box('pdf.tour_total_expense', expenseKurus, 'loss')}
${profitKurus >= 0 ? box('pdf.tour_profit', profitKurus, 'gain') : box('pdf.tour_loss', -profitKurus, 'loss')}
</div>`
}

function movements({ transactions }: TourSummary): string {
  const format = moneyFormat()
  // Cancelled rows are left out. The cells of a row must stay in the order of the headings.
  return pdfTable({
    headings: [
      t('common.date'),
      t('pdf.type_label'),
      t('common.category'),
      t('common.description'),
      t('pdf.col_amount'),
    ],
    rows: transactions
      .filter(row => !row.is_cancelled)
      .map(row => [
        formatDateLocal(row.transaction_date) || '-',
        labelOf(KASA_TRANSACTION_TYPE_LABELS, row.transaction_type),
        row.category || '-',
        row.description || '-',
        format(row.amount_kurus),
      ]),
    textColumn: 3,
    emptyText: t('pdf.tour_no_transactions'),
  })
}
