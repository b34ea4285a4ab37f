/*
 * Reads and stores the settings of the receipt printer and the kitchen printer. Each printer is a
 * table that maps a setting to its key in the store and to a field that converts and checks the
 * value. readPrinter and storePrinter walk through such a table, so both printers share the same
 * code. Reading is lenient and falls back to defaults, while storing refuses what is not allowed.
 * The rest decides whether a printer is configured and takes its address apart.
 */
import {
  CHARSETS,
  type KitchenPrinter,
  MAX_PRINTER_TEXT_LENGTH,
  PAPER_WIDTHS,
  PRINTER_MODES,
  type PrinterSettings,
  type ReceiptPrinter,
  TYPES,
} from '../../../../shared/api/restoran/printing'
import { inTransaction } from '../../../database/db'
import { getLanguageInfo, t } from '../../../i18n'
import { getSetting, setSetting } from '../../settings/settingsStore'
import { DEFAULT_PORT } from './rawPrinter'

/** The two printers. Each field of theirs is one row of the settings. */

interface Field<Value> {
  /** What is stored may be anything; what is not allowed reads as the default. */
  read(stored: string | null): Value
  /** The text to store; undefined for a value that is not allowed. */
  write(value: unknown): string | undefined
}
/**
 * Mapped over the settings type, so a setting without a key and a field doesn't compile.
 */
type Printer<Settings> = { [Name in keyof Settings]: [key: string, field: Field<Settings[Name]>] }

const MAX_PORT = 65_535
/**
 * A host of letters, digits, dots and hyphens, with an optional port. Another colon, a slash or a
 * blank inside makes it fail.
 */
const ADDRESS_PATTERN = /^([A-Za-z\d.-]{1,253})(?::(\d{1,5}))?$/

const MODE = oneOf(PRINTER_MODES)
const TYPE = oneOf(TYPES)
/**
 * Widths are stored as text, so "58" has to become 58 before it can equal an allowed width.
 */
const WIDTH = oneOf(PAPER_WIDTHS, { convert: Number })
/**
 * A function, so that the language is asked for at each read and not once when the module loads.
 */
const CHARSET = oneOf(CHARSETS, { preferred: () => getLanguageInfo().receiptCharset })
const TEXT: Field<string> = {
  read: stored => stored ?? '',
  write: value => (isPrinterText(value) ? value.trim() : undefined),
}
/**
 * Accepts anything as text, because storePrinter checks the address itself and answers with a more
 * exact message.
 */
const ADDRESS: Field<string> = { read: TEXT.read, write: value => String(value ?? '').trim() }
const SWITCH: Field<boolean> = {
  read: stored => stored === 'true',
  // Only real booleans are stored; the text "true" is refused.
  write: value => (typeof value === 'boolean' ? String(value) : undefined),
}

const RECEIPT_PRINTER: Printer<ReceiptPrinter> = {
  mode: ['receipt_printer_mode', MODE],
  name: ['receipt_printer_name', TEXT],
  address: ['receipt_printer_address', ADDRESS],
  type: ['receipt_printer_type', TYPE],
  width: ['receipt_paper_width', WIDTH],
  charset: ['receipt_charset', CHARSET],
  footer: ['receipt_footer', TEXT],
}
const KITCHEN_PRINTER: Printer<KitchenPrinter> = {
  mode: ['kitchen_printer_mode', MODE],
  name: ['kitchen_printer_name', TEXT],
  address: ['kitchen_printer_address', ADDRESS],
  type: ['kitchen_printer_type', TYPE],
  width: ['kitchen_printer_width', WIDTH],
  charset: ['kitchen_printer_charset', CHARSET],
  auto_print: ['kitchen_auto_print', SWITCH],
}

export const getPrinterSettings = () => readPrinter(RECEIPT_PRINTER)
export const getKitchenPrinterSettings = () => readPrinter(KITCHEN_PRINTER)
export const setPrinterSettings = (changes: Partial<ReceiptPrinter>) => storePrinter(RECEIPT_PRINTER, changes)
export const setKitchenPrinterSettings = (changes: Partial<KitchenPrinter>) => storePrinter(KITCHEN_PRINTER, changes)

/** A place with a single printer prints its kitchen slips there. */
export function resolveKitchenSettings(): PrinterSettings {
  // The receipt printer may lack a configuration too; assertConfigured is what refuses it then.
  const kitchen = getKitchenPrinterSettings()
  return isConfigured(kitchen) ? kitchen : getPrinterSettings()
}

export function assertConfigured(settings: PrinterSettings): void {
  if (!isConfigured(settings)) throw new Error(t('restoran.print_err_not_configured'))
}

export function parseAddress(address: string): { host: string; port: number } | null {
  // Without a match the empty array leaves host undefined, and the result is null.
  const [, host, digits] = ADDRESS_PATTERN.exec(address.trim()) ?? []
  const port = Number(digits ?? DEFAULT_PORT)
  // The pattern lets any five digits through, so the range is checked here: "kasa:70000" and
  // "kasa:0" give null, and "kasa" alone gets the default port.
  return host && port >= 1 && port <= MAX_PORT ? { host, port } : null
}

function isConfigured({ mode, name, address }: PrinterSettings): boolean {
  return mode === 'network' ? parseAddress(address) !== null : name !== ''
}

function readPrinter<Settings>(printer: Printer<Settings>): Settings {
  const entries = fieldsOf(printer).map(([name, [key, field]]) => [name, field.read(getSetting(key))])
  return Object.fromEntries(entries) as Settings
}

function storePrinter<Settings extends PrinterSettings>(printer: Printer<Settings>, changes: Partial<Settings>) {
  return inTransaction(() => {
    // The changes are laid over what is stored, and the whole set is then checked and written. A
    // stored value that is no longer allowed is thereby replaced by its default.
    const settings = { ...readPrinter(printer), ...changes }
    // All texts are made before the first one is stored, so a refused value leaves every row as it
    // was.
    const rows = fieldsOf(printer).map(([name, [key, field]]) => {
      const text = field.write(settings[name])
      if (text === undefined) throw new Error(t('restoran.print_err_invalid_settings'))
      return { key, text }
    })
    // An empty address is accepted, since a Windows printer needs only its name. One that is
    // filled in must be valid in either mode.
    if (settings.address && !parseAddress(String(settings.address))) {
      throw new Error(t('restoran.print_err_invalid_address'))
    }
    for (const { key, text } of rows) setSetting(key, text)
    // Read back, so the caller gets the values as stored, with texts trimmed.
    return readPrinter(printer)
  })
}

function fieldsOf<Settings>(printer: Printer<Settings>) {
  return Object.entries(printer) as [keyof Settings, [key: string, field: Field<unknown>]][]
}

/** The default is the preferred value where it is allowed, else the first. */
function oneOf<Value>(
  allowed: readonly Value[],
  { convert = value => value, preferred }: { convert?: (value: unknown) => unknown; preferred?: () => unknown } = {},
): Field<Value> {
  // Compares after conversion and returns the allowed option itself, so 58 and "58" both give the
  // number 58.
  const find = (value: unknown) => allowed.find(option => option === convert(value))
  return {
    read: stored => find(stored) ?? find(preferred?.()) ?? allowed[0]!,
    write: value => find(value)?.toString(),
  }
}

function isPrinterText(value: unknown): value is string {
  if (typeof value !== 'string') return false
  const characters = [...value]
  // Length is counted in whole characters, so an emoji counts as one or few. Of the control
  // characters below the blank only tab and line feed pass; a carriage return is refused.
  return characters.length <= MAX_PRINTER_TEXT_LENGTH && characters.every(char => char >= ' ' || '\t\n'.includes(char))
}
