/** Workbooks of the cash book: what is written out, and new entries read in. */
export { commitKasaImport, previewKasaImport, selectImportFile } from './entryImport'
export { downloadKasaTemplate, exportCashTransactionsToExcel } from './workbooks'
