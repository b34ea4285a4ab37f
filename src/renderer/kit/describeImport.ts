import type { ImportPreview } from '../../shared/api/files'
import type { CashImportPreview } from '../../shared/api/kasa'
import { t } from '../i18n'
import type { ExcelTexts } from './excelTexts'

/** Only so many rows of each kind are named; the counts tell the rest. */
const MAX_NAMED_ROWS = 10

/** What an import would do with the chosen file, line by line. */
export function describeImport(preview: ImportPreview | CashImportPreview, texts: ExcelTexts): string {
  const { totalRows, validCount, duplicates, errors } = preview
  const lines = [
    t(texts.totalCount, { count: totalRows }),
    t(texts.validCount, { count: validCount }),
    t(texts.duplicateCount, { count: duplicates.length }),
    t(texts.errorCount, { count: errors.length }),
  ]

  const repeated = fileDuplicateCountOf(preview)
  const passedOver = totalRows - validCount - duplicates.length - errors.length - repeated
  if (passedOver > 0) lines.push(t('common.import_passed_over', { count: passedOver }))
  if ('unreadColumns' in preview && preview.unreadColumns) {
    lines.push('', t('common.import_unread_columns', { columns: preview.unreadColumns.join(', ') }))
  }
  if (repeated > 0) {
    const rows = 'fileDuplicateRows' in preview ? preview.fileDuplicateRows.join(', ') : ''
    lines.push('', t('common.import_file_dup_warning', { count: repeated }))
    if (rows) lines.push(t('common.import_file_dup_rows', { rows }))
  }
  if (errors.length > 0) {
    lines.push('', t(texts.errorsTitle))
    for (const { row, message } of errors.slice(0, MAX_NAMED_ROWS)) {
      lines.push(t(texts.errorRow, { row, message }))
    }
  }
  if (duplicates.length > 0) {
    lines.push('', t(texts.duplicatesTitle))
    for (const { row, name, reason = '' } of duplicates.slice(0, MAX_NAMED_ROWS)) {
      lines.push(t(texts.duplicateRow, { row, name, reason }))
    }
  }
  return lines.join('\n')
}

/** Rows that repeat an earlier row of the same file; only the cash book counts them. */
export function fileDuplicateCountOf(preview: ImportPreview | CashImportPreview): number {
  return 'fileDuplicateCount' in preview ? preview.fileDuplicateCount : 0
}
