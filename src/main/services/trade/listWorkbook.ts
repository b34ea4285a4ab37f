import type { ExportResult } from '../../../shared/api/files'
import { type DocumentFilters, documentDate, documentNo } from '../../../shared/api/trade'
import { labelOf, PAYMENT_TYPE_LABELS } from '../../constants'
import { t, unitLabel } from '../../i18n'
import { formatDateLocal } from '../../utils/dateUtils'
import { getVatEnabled } from '../settings/vatSettings'
import { getExportFolderPath } from '../workbook/exportFolder'
import {
  buildHeaderRows,
  buildStyledWorksheet,
  lira,
  milliunitToQty,
  periodText,
  todayFileSuffix,
  writeWorkbook,
} from '../workbook/xlsxHelpers'
import type { DocumentKind } from './kinds'
import { eachDocumentWithLines, type NamedLine } from './lists'

export async function writeListWorkbook(kind: DocumentKind, filters: DocumentFilters): Promise<ExportResult> {
  const hasVat = getVatEnabled()
  const rows = buildHeaderRows(t(`export.${kind.name}_list_title`), periodText(filters))
  const headerRowIndex = rows.length
  rows.push([
    t('common.date'),
    t('export.col_doc_no'),
    t('export.col_cari'),
    t('export.col_products'),
    t('export.col_payment_type'),
    ...(hasVat ? [t('export.col_vat_tl')] : []),
    t('export.col_total_amount'),
    t('common.status'),
    t('common.description'),
  ])
  for (const [document, lines] of eachDocumentWithLines(kind, filters)) {
    rows.push([
      formatDateLocal(documentDate(document)),
      documentNo(document),
      document.cari_account_name || '-',
      formatItemsText(lines),
      labelOf(PAYMENT_TYPE_LABELS, document.payment_type),
      ...(hasVat ? [lira(document.vat_total_kurus)] : []),
      lira(document.total_kurus),
      t(document.is_cancelled ? 'common.cancelled' : 'common.active'),
      document.description,
    ])
  }
  return writeWorkbook(buildStyledWorksheet({ rows, headerRowIndex, letterhead: true }), {
    folder: getExportFolderPath(),
    fileName: `${kind.name}-listesi-${todayFileSuffix()}.xlsx`,
    sheetName: t(`export.sheet_${kind.table}`),
  })
}

/** "Tea ×2.5 kg; Cup ×3 pcs" */
function formatItemsText(lines: readonly NamedLine[]): string {
  const texts = lines.map(
    ([name, milliunit, unit]) => `${name} ×${milliunitToQty(milliunit)} ${unitLabel(unit || 'adet')}`,
  )
  return texts.join('; ') || '-'
}
