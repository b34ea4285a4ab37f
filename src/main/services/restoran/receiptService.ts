/*
 * Joins the settings of a printer with the slip to put on paper. The functions pass on a composer
 * instead of finished text, because the layout depends on the settings it is given. Preview and
 * print of a receipt share settings and composer, so the two can't drift apart.
 */
import type { Done } from '../../../shared/api/contract'
import type { KitchenSlipTicket, ReceiptPrinter, SlipPreview } from '../../../shared/api/restoran'
import { getPrinterSettings, resolveKitchenSettings } from './print/printerSettings'
import { previewSlip, printSlip } from './print/printSlip'
import { composeKitchenSlip, composeReceipt, composeTest } from './print/slips'
import { sanitizeTicket } from './print/ticket'
import { getSentOrder } from './tabs/kitchen'
import { requireTab } from './tabs/tabRows'
import { detailOf } from './tabs/views'

/** The thermal printers and their slips, for the desk and the waiters. No slip is a fiscal document. */

export {
  getKitchenPrinterSettings,
  getPrinterSettings,
  setKitchenPrinterSettings,
  setPrinterSettings,
} from './print/printerSettings'

export function previewReceipt(tabId: number): SlipPreview {
  return previewSlip(getPrinterSettings(), receiptOf(tabId))
}

export async function printReceipt(tabId: number): Promise<Done> {
  return printSlip(getPrinterSettings(), receiptOf(tabId))
}

export async function printKitchenSlip(ticket: KitchenSlipTicket): Promise<Done> {
  // The ticket names an order, whose present state is looked up first; sanitizeTicket then refuses
  // one with no usable item left.
  return printSlip(resolveKitchenSettings(), settings =>
    composeKitchenSlip(sanitizeTicket(getSentOrder(ticket)), settings),
  )
}

export async function printTest(): Promise<Done> {
  return printSlip(getPrinterSettings(), composeTest)
}

export async function printKitchenTest(): Promise<Done> {
  return printSlip(resolveKitchenSettings(), composeTest)
}

function receiptOf(tabId: number) {
  // The tab is read only when the slip is composed, so a missing printer is reported before an
  // unknown tab.
  return (settings: ReceiptPrinter) => composeReceipt(detailOf(requireTab(tabId)), settings)
}
