import type { ImportPreview, LeftOut, PassedOverReason } from '../../shared/api/files'
import type { CashImportPreview } from '../../shared/api/kasa'
import { t } from '../i18n'
import type { ExcelTexts } from './excelTexts'

/** Of more rows of a kind only the counts tell. */
const MAX_NAMED_ROWS = 200

/** What an import would do with the chosen file, line by line. */
export function describeImport(preview: ImportPreview | CashImportPreview, texts: ExcelTexts): string {
  const { totalRows, validCount, duplicates, errors, leftOut } = preview
  // Of a list that is known already, nobody misses a column.
  const columns = validCount + errors.length > 0 ? leftOut.columns : []
  const lines = [
    t(texts.totalCount, { count: totalRows }),
    t(texts.validCount, { count: validCount }),
    t(texts.duplicateCount, { count: duplicates.length }),
    t(texts.errorCount, { count: errors.length }),
    ...describeLeftOut({ ...leftOut, columns }),
  ]

  const repeated = fileDuplicateCountOf(preview)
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

/** The rows that are passed over, by the reason, and the columns that aren't taken. */
export function describeLeftOut({ rows, columns }: LeftOut): string[] {
  const reasons = (Object.keys(rows) as PassedOverReason[]).filter(reason => rows[reason].length > 0)
  const lines = reasons.map(reason => {
    const count = rows[reason].length
    const named = rows[reason].slice(0, MAX_NAMED_ROWS).join(', ')
    return t(`common.import_skip_${reason}`, { count, rows: count > MAX_NAMED_ROWS ? `${named}, …` : named })
  })
  if (columns.length > 0) lines.push(t('common.import_unread_columns', { columns: columns.join(', ') }))
  return lines
}

/** Rows that repeat an earlier row of the same file; only the cash book counts them. */
export function fileDuplicateCountOf(preview: ImportPreview | CashImportPreview): number {
  return 'fileDuplicateCount' in preview ? preview.fileDuplicateCount : 0
}
