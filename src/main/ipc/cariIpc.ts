import { api } from '../../shared/api'
import {
  commitCariImport,
  downloadCariTemplate,
  exportCariExtreToPdf,
  exportCariListToExcel,
  exportCariTransactionsToExcel,
  previewCariImport,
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
  listCariTransactions,
  softDeleteCariAccount,
  updateCariAccount,
} from '../services/cari/cariService'
import { handleArea } from './ipcHelper'

export function registerCariIpc(): void {
  handleArea(api.cari, {
    list: listCariAccounts,
    get: getCariAccountById,
    create: createCariAccount,
    update: updateCariAccount,
    delete: id => softDeleteCariAccount(id, { guard: true }),
    bulkDelete: ids => bulkDeleteCariAccounts(ids, { guard: true }),
    listTransactions: (cariAccountId, filters) => listCariTransactions(cariAccountId, filters || {}),
    createTransaction: createCariTransaction,
    cancelTransaction: id => cancelCariTransaction(id, { rejectSourced: true }),
    listOpenItems: getOpenCariItems,
    balance: getCariBalance,
    summary: getCariSummary,
    exportList: exportCariListToExcel,
    exportTransactions: exportCariTransactionsToExcel,
    exportStatement: exportCariExtreToPdf,
    downloadTemplate: downloadCariTemplate,
    selectImportFile,
    previewImport: previewCariImport,
    commitImport: commitCariImport,
  })
}
