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

const USER = { byUser: true }

export function registerKasaIpc(): void {
  handleArea(cashBook, {
    list: longReading(listCashPage),
    get: getCashTransactionById,
    create: data => createCashTransaction(data, USER),
    createLinked: data => createCariLinkedCashTransaction(data, USER),
    update: (id, data) => updateCashTransaction(id, data, USER),
    cancel: id => cancelCashTransaction(id, USER),
    bulkCancel: ids => bulkCancelCashTransactions(ids, USER),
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
