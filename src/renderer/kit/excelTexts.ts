import type { TextKey } from '../i18n'

/** What a list says about its workbooks, unless it brings words of its own. */
export const EXCEL_TEXTS = {
  templateCreated: 'common.template_created',
  templateError: 'common.template_error',
  exportItem: 'common.excel_export',
  exportCreated: 'common.excel_created',
  exportError: 'common.excel_error',
  importTitle: 'common.import_confirm_title',
  importQuestion: 'common.import_confirm_question',
  importButton: 'common.import_confirm_btn',
  importResult: 'common.import_complete_cari',
  importError: 'common.import_error',
  totalCount: 'common.import_total_rows',
  validCount: 'common.import_valid_count',
  duplicateCount: 'common.import_dup_count',
  errorCount: 'common.import_error_count',
  errorsTitle: 'common.import_errors_title',
  errorRow: 'common.import_error_row',
  duplicatesTitle: 'common.import_dup_title',
  duplicateRow: 'common.import_dup_row',
} satisfies Record<string, TextKey>

export type ExcelTexts = Record<Exclude<keyof typeof EXCEL_TEXTS, 'importQuestion'>, TextKey> & {
  /** The line below the summary of an import; null for none. */
  importQuestion: TextKey | null
}
