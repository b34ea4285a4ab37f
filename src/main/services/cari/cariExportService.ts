/** What of the accounts is written to files, and new accounts read from one. */
export { commitCariImport, previewCariImport, selectImportFile } from './accountImport'
export { readCariStatement } from './statement'
export { downloadCariTemplate, exportCariListToExcel, exportCariTransactionsToExcel } from './workbooks'
