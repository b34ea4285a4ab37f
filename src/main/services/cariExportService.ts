/** Workbooks of the accounts: what is written out, and new accounts read in. */
export { commitCariImport, previewCariImport, selectImportFile } from './cari/accountImport'
export { downloadCariTemplate, exportCariListToExcel, exportCariTransactionsToExcel } from './cari/workbooks'
