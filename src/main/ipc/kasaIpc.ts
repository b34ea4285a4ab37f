import { cashBook, recurringTemplates } from '../../shared/api/kasa'
import { longReading } from '../reading/longReading'
import {
  bulkCancelCashTransactions,
  cancelCashTransaction,
  createCariLinkedCashTransaction,
  createCashTransaction,
  getCashBalance,
  getCashTransactionById,
  getDailyCashSummary,
  getMonthlyCashSummary,
  listCashPage,
  listRecentCashTransactions,
  updateCashTransaction,
} from '../services/kasa/cashService'
import {
  commitKasaImport,
  downloadKasaTemplate,
  exportCashTransactionsToExcel,
  previewKasaImport,
  selectImportFile,
} from '../services/kasa/kasaExportService'
import {
  createTemplate,
  deleteTemplate,
  generateFromTemplates,
  getPendingTemplates,
  getTemplateById,
  listTemplates,
  setTemplateActive,
  updateTemplate,
} from '../services/kasa/recurringService'
import { handleArea } from './ipcHelper'

/** The user acts on the cash book itself, so rows that other records count on are protected. */
const USER_PATH = { rejectSourced: true }

export function registerKasaIpc(): void {
  handleArea(cashBook, {
    list: longReading(listCashPage),
    get: getCashTransactionById,
    create: data => createCashTransaction(data, USER_PATH),
    createLinked: data => createCariLinkedCashTransaction(data, USER_PATH),
    update: (id, data) => updateCashTransaction(id, data, USER_PATH),
    cancel: id => cancelCashTransaction(id, USER_PATH),
    bulkCancel: ids => bulkCancelCashTransactions(ids, USER_PATH),
    dailySummary: getDailyCashSummary,
    monthlySummary: getMonthlyCashSummary,
    balance: longReading(getCashBalance),
    recent: listRecentCashTransactions,
    exportExcel: longReading(exportCashTransactionsToExcel),
    downloadTemplate: downloadKasaTemplate,
    selectImportFile,
    previewImport: longReading(previewKasaImport),
    commitImport: commitKasaImport,
  })
  handleArea(recurringTemplates, {
    list: listTemplates,
    get: getTemplateById,
    create: createTemplate,
    update: updateTemplate,
    delete: deleteTemplate,
    setActive: setTemplateActive,
    pending: getPendingTemplates,
    generate: generateFromTemplates,
  })
}
