/*
 * Attaches the requests for sales and for purchases, in one function for each, because the two are
 * separate areas of the request table and are registered separately. In both, the paged list and
 * the Excel export of the list run through longReading, while single records and changes are
 * attached directly.
 */
import { api } from '../../shared/api'
import { longReading } from '../reading/longReading'
import { exportAlisListToExcel } from '../services/trade/alisExportService'
import {
  bulkCancelPurchases,
  cancelPurchase,
  createPurchase,
  getPurchaseById,
  listPurchasesPage,
  updatePurchase,
} from '../services/trade/alisService'
import { exportSatisFisiToPdf, exportSatisListToExcel } from '../services/trade/satisExportService'
import {
  bulkCancelSales,
  cancelSale,
  createSale,
  getSaleById,
  listSalesPage,
  updateSale,
} from '../services/trade/satisService'
import { handleArea } from './ipcHelper'

export function registerSatisIpc(): void {
  handleArea(api.satis, {
    list: longReading(listSalesPage),
    get: getSaleById,
    create: createSale,
    update: updateSale,
    cancel: cancelSale,
    bulkCancel: bulkCancelSales,
    exportList: longReading(exportSatisListToExcel),
    exportReceipt: exportSatisFisiToPdf,
  })
}

/**
 * Has the same keys as the sales group except exportReceipt, which exists for sales only.
 */
export function registerAlisIpc(): void {
  handleArea(api.alis, {
    list: longReading(listPurchasesPage),
    get: getPurchaseById,
    create: createPurchase,
    update: updatePurchase,
    cancel: cancelPurchase,
    bulkCancel: bulkCancelPurchases,
    exportList: longReading(exportAlisListToExcel),
  })
}
