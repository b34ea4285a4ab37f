import type { ExportResult } from '../../../shared/api/files'
import type { DocumentFilters, SaleDetail } from '../../../shared/api/trade'
import { shownLineKurus } from '../../../shared/lineAmounts'
import { labelOf, PAYMENT_TYPE_LABELS } from '../../constants'
import { t, unitLabel } from '../../i18n'
import { formatDateLocal, todayFileSuffix } from '../../utils/dateUtils'
import { BAR, moneyFormat, pdfFacts, pdfPage, pdfTable, pdfTotal } from '../pdf/page'
import { writePdf } from '../pdf/writePdf'
import { getExportFolderPath } from '../workbook/exportFolder'
import { milliunitToQty } from '../workbook/xlsxHelpers'
import { SALE } from './kinds'
import { writeListWorkbook } from './listWorkbook'
import { buildSaleNo, getSaleById } from './satisService'

export const exportSatisListToExcel = (filters: DocumentFilters = {}) => writeListWorkbook(SALE, filters)

export async function exportSatisFisiToPdf(id: number): Promise<ExportResult> {
  const sale = getSaleById(id)
  if (!sale) throw new Error(t('export.err_sale_not_found'))
  // Not the stored number: in a restored file that may be any text, even a path.
  const fileName = `satis-fisi-${buildSaleNo(id)}-${todayFileSuffix()}.pdf`
  return writePdf({ html: buildSatisFisiHtml(sale), folder: getExportFolderPath(), fileName })
}

function buildSatisFisiHtml(sale: SaleDetail): string {
  const money = moneyFormat()
  const heading = t('pdf.sale_receipt_title')
  const no = sale.sale_no ?? ''
  const rows = sale.items.map(line => [
    line.product_name,
    `${milliunitToQty(line.quantity_milliunit)} ${unitLabel(line.unit)}`.trim(),
    money(line.unit_price_kurus),
    money(shownLineKurus(line, { vatInclusive: sale.vat_inclusive })),
  ])
  return pdfPage({
    title: `${heading} ${no}`,
    heading,
    warning: sale.is_cancelled ? t('pdf.cancelled_label') : '',
    subtitle: `${no}${BAR}${formatDateLocal(sale.sale_date) || '-'}`,
    blocks: [
      pdfFacts([
        ['pdf.cari_label', sale.cari_account_name],
        ['pdf.payment_type_label', labelOf(PAYMENT_TYPE_LABELS, sale.payment_type)],
        ['pdf.description_label', sale.description, 'wide'],
      ]),
      pdfTable({
        headings: [t('pdf.col_product'), t('pdf.col_quantity'), t('pdf.col_unit_price'), t('pdf.col_amount')],
        rows,
        textColumn: 0,
      }),
      pdfTotal('pdf.grand_total', money(sale.total_kurus)),
      sale.vat_inclusive && pdfTotal('pdf.vat_included', money(sale.vat_total_kurus), 'small'),
    ],
  })
}
