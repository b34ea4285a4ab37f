/** What of the accounts is written to files, and new accounts read from one. */
export { commitCariImport, previewCariImport, selectImportFile } from './cari/accountImport'
export { exportCariExtreToPdf } from './cari/statement'
export { downloadCariTemplate, exportCariListToExcel, exportCariTransactionsToExcel } from './cari/workbooks'
