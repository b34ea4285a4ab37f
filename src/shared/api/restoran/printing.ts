import { type Done, request } from '../contract'
import { isPlainObject, isPositiveInt } from '../rules'
import type { KitchenSlipTicket } from './tabRecords'

export const PRINTER_MODES = ['windows', 'network'] as const
/** The command sets, by the makers who use them. */
export const TYPES = ['epson', 'rongta', 'star', 'tanca', 'daruma', 'custom'] as const
export const PAPER_WIDTHS = [80, 58] as const
export const CHARSETS = [
  'PC857_TURKISH',
  'WPC1254_TURKISH',
  'PC852_LATIN2',
  'PC850_MULTILINGUAL',
  'PC858_EURO',
  'PC437_USA',
  'WPC1252',
] as const
/** Of a printer's name and of the receipt's footer. */
export const MAX_PRINTER_TEXT_LENGTH = 120

export type PrinterType = (typeof TYPES)[number]
export type PaperWidth = (typeof PAPER_WIDTHS)[number]
export type Charset = (typeof CHARSETS)[number]

export interface PrinterSettings {
  mode: (typeof PRINTER_MODES)[number]
  /** As Windows knows it; empty for none. */
  name: string
  /** `host` or `host:port`; empty for none. */
  address: string
  type: PrinterType
  /** Millimetres. */
  width: PaperWidth
  charset: Charset
}

export interface ReceiptPrinter extends PrinterSettings {
  footer: string
}

export interface KitchenPrinter extends PrinterSettings {
  /** Whoever sends lines to the kitchen prints their slip right afterwards. */
  auto_print: boolean
}

export interface SystemPrinter {
  name: string
  isDefault: boolean
}

/** The lines of a slip as the printer will set them. */
export interface SlipPreview {
  text: string
}

function printerRequests<Settings extends PrinterSettings>(printer: string) {
  return {
    get: request<() => Settings>(`restoran:${printer}:get`),
    set: request<(changes: Partial<Settings>) => Settings>(`restoran:${printer}:set`, isPlainObject),
    test: request<() => Done>(`restoran:${printer}:test`),
  }
}

export const printing = {
  receiptPrinter: printerRequests<ReceiptPrinter>('receiptPrinter'),
  kitchenPrinter: printerRequests<KitchenPrinter>('kitchenPrinter'),
  listPrinters: request<() => SystemPrinter[]>('restoran:printing:listPrinters'),
  previewReceipt: request<(tabId: number) => SlipPreview>('restoran:printing:previewReceipt', isPositiveInt),
  printReceipt: request<(tabId: number) => Done>('restoran:printing:printReceipt', isPositiveInt),
  /** It shows the order as it stands, not as it was sent. */
  printKitchenSlip: request<(ticket: KitchenSlipTicket) => Done>('restoran:printing:printKitchenSlip', isPlainObject),
}
