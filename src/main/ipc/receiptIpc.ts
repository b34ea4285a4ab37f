/*
 * Attaches the printing requests: settings and a test print for each of two printers, the printer
 * list, and the receipts and kitchen slips.
 */
import { desktop } from '../../desktop'
import { api } from '../../shared/api'
import * as receipt from '../services/restoran/receiptService'
import { handleArea } from './ipcHelper'

/**
 * The arrow function calls listPrinters on desktop itself and takes no arguments, so nothing from
 * the request is passed on.
 */
const listSystemPrinters = () => desktop.listPrinters()

export function registerReceiptIpc(): void {
  handleArea(api.restoran.printing, {
    receiptPrinter: { get: receipt.getPrinterSettings, set: receipt.setPrinterSettings, test: receipt.printTest },
    kitchenPrinter: {
      get: receipt.getKitchenPrinterSettings,
      set: receipt.setKitchenPrinterSettings,
      test: receipt.printKitchenTest,
    },
    listPrinters: listSystemPrinters,
    previewReceipt: receipt.previewReceipt,
    printReceipt: receipt.printReceipt,
    printKitchenSlip: receipt.printKitchenSlip,
  })
}
