import type { ImportPreview } from '../../shared/api/files'
import type { CashImportPreview } from '../../shared/api/kasa'
import { t } from '../i18n'

/** Only so many rows of each kind are named; the counts tell the rest. */
const MAX_NAMED_ROWS = 10

/** What an import would do with the chosen file, line by line. */
export function describeImport(preview: ImportPreview | CashImportPreview): string {
  const { totalRows, validCount, duplicates, errors } = preview
  const lines = [
    t('common.import_total_rows', { count: totalRows }),
    t('common.import_valid_count', { count: validCount }),
  ]
  if (duplicates) lines.push(t('common.import_dup_count', { count: duplicates.length }))
  lines.push(t('common.import_error_count', { count: errors.length }))

  const repeated = fileDuplicateCountOf(preview)
  if (repeated > 0) {
    const rows = 'fileDuplicateRows' in preview ? preview.fileDuplicateRows.join(', ') : ''
    lines.push('', t('common.import_file_dup_warning', { count: repeated }))
    if (rows) lines.push(t('common.import_file_dup_rows', { rows }))
  }
  if (errors.length > 0) {
    lines.push('', t('common.import_errors_title'))
    for (const { row, message } of errors.slice(0, MAX_NAMED_ROWS)) {
      lines.push(t('common.import_error_row', { row, message }))
    }
  }
  if (duplicates?.length > 0) {
    lines.push('', t('common.import_dup_title'))
    for (const { row, name } of duplicates.slice(0, MAX_NAMED_ROWS))
      lines.push(t('common.import_dup_row', { row, name }))
  }
  return lines.join('\n')
}

/** Rows that repeat an earlier row of the same file; only the cash book counts them. */
export function fileDuplicateCountOf(preview: ImportPreview | CashImportPreview): number {
  return 'fileDuplicateCount' in preview ? preview.fileDuplicateCount : 0
}
