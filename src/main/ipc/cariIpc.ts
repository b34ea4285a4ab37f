import { api } from '../../shared/api'
import { longReading } from '../reading/longReading'
import {
  commitCariImport,
  downloadCariTemplate,
  exportCariListToExcel,
  exportCariTransactionsToExcel,
  previewCariImport,
  readCariStatement,
  selectImportFile,
} from '../services/cari/cariExportService'
import {
  bulkDeleteCariAccounts,
  cancelCariTransaction,
  createCariAccount,
  createCariTransaction,
  getCariAccountById,
  getCariBalance,
  getCariSummary,
  getOpenCariItems,
  listCariAccounts,
  listCariNames,
  listCariTransactions,
  softDeleteCariAccount,
  updateCariAccount,
} from '../services/cari/cariService'
import { writePdf } from '../services/pdf/writePdf'
import { handleArea } from './ipcHelper'

const exportCariExtreToPdf = longReading(readCariStatement, writePdf)

export function registerCariIpc(): void {
  handleArea(api.cari, {
    list: longReading(listCariAccounts),
    listNames: listCariNames,
    get: getCariAccountById,
    create: createCariAccount,
    update: updateCariAccount,
    delete: id => softDeleteCariAccount(id, { guard: true }),
    bulkDelete: ids => bulkDeleteCariAccounts(ids, { guard: true }),
    listTransactions: longReading((cariAccountId, filters) => listCariTransactions(cariAccountId, filters || {})),
    createTransaction: createCariTransaction,
    cancelTransaction: id => cancelCariTransaction(id, { byUser: true }),
    listOpenItems: longReading(getOpenCariItems),
    balance: getCariBalance,
    summary: getCariSummary,
    exportList: longReading(exportCariListToExcel),
    exportTransactions: longReading(exportCariTransactionsToExcel),
    exportStatement: exportCariExtreToPdf,
    downloadTemplate: downloadCariTemplate,
    selectImportFile,
    previewImport: longReading(previewCariImport),
    commitImport: commitCariImport,
  })
}
