import type { ImportDuplicate, ImportFileChoice, ImportRowError } from '../../../shared/api/files'
import type {
  CashImportCommitResult,
  CashImportOptions,
  CashImportPreview,
  CashPaymentType,
  CashTransactionType,
} from '../../../shared/api/kasa'
import { KASA_CATEGORY_KEYS, KASA_TRANSACTION_TYPE_KEYS } from '../../../shared/labels'
import { singleSpaced } from '../../../shared/textFold'
import { inTransaction, statement } from '../../database/db'
import { type TextKey, t } from '../../i18n'
import { deleteToken } from '../../ipc/importTokenStore'
import { mapValues } from '../../utils/mapValues'
import { exportSubfolder } from '../workbook/exportFolder'
import {
  buildLabelMap,
  chooseImportFile,
  findWholeHeaderIndex,
  type ImportColumns,
  type ImportRow,
  type ImportTable,
  lookupByLabel,
  PAID_TYPE_ALIASES,
  PAID_TYPE_KEYS,
  parseImportDate,
  parseImportNumber,
  readImportTable,
} from '../workbook/xlsxHelpers'
import { createCashTransaction } from './cashTransactionService'
import { EMLAK_ONLY_CATEGORIES } from './guards'
import { addImportMarker, IMPORT_MARKERS, stripImportMarker } from './importMarker'

const HEADER_ALIASES = {
  date: ['tarih', 'date'],
  type: ['işlem türü', 'transaction type'],
  category: ['kategori', 'category'],
  description: ['açıklama', 'description'],
  amount: ['tutar', 'amount'],
  payment: ['ödeme türü', 'payment type'],
}
type Field = keyof typeof HEADER_ALIASES

const COLUMNS: ImportColumns<Field> = {
  find: header => mapValues(HEADER_ALIASES, aliases => findWholeHeaderIndex(header, aliases)),
  required: ['date', 'amount'],
  missingText: 'export.err_kasa_cols_missing',
}

/** What modules write themselves is no choice for a file. */
const USER_CATEGORY_KEYS = Object.fromEntries(
  Object.entries(KASA_CATEGORY_KEYS).filter(([category]) => !/^(emlak|turizm)_/.test(category)),
) as Record<string, TextKey>

const TRANSACTION_TYPE_BY_LABEL = buildLabelMap<CashTransactionType>(KASA_TRANSACTION_TYPE_KEYS)
const PAYMENT_TYPE_IMPORT_MAP = buildLabelMap<CashPaymentType>(PAID_TYPE_KEYS, PAID_TYPE_ALIASES)
const CATEGORY_IMPORT_MAP = buildLabelMap(USER_CATEGORY_KEYS, {
  // What lower-casing "Vize İşlemi" without regard to Turkish leaves: an i with a dot of its own.
  'vize i\u0307şlemi': 'visa',
})

const MAX_ROWS_NAMED = 5

interface CashImportRow {
  row: number
  /** The same row stands earlier in the file. */
  fileRepeated: boolean
  transaction_type: CashTransactionType
  amount_kurus: number
  description: string
  category: string | null
  transaction_date: string
  payment_type: CashPaymentType | null
}

interface ImportedCashRows {
  valid: CashImportRow[]
  errors: ImportRowError[]
  duplicates: ImportDuplicate[]
}

export function selectImportFile(): Promise<ImportFileChoice> {
  return chooseImportFile(t('export.dialog_kasa_import_title'), exportSubfolder('kasa'))
}

export async function previewKasaImport(token: string): Promise<CashImportPreview> {
  const table = await readImportTable(token, COLUMNS)
  const { valid, errors, duplicates } = classifyRows(table)
  const repeated = valid.filter(row => row.fileRepeated)
  return {
    totalRows: table.totalRows,
    validCount: valid.length - repeated.length,
    errors,
    duplicates,
    leftOut: table.leftOut,
    fileDuplicateCount: repeated.length,
    fileDuplicateRows: repeated.slice(0, MAX_ROWS_NAMED).map(({ row }) => row),
  }
}

/**
 * Writes the valid rows, all or none. The file is read anew, and rows that were imported in the meantime stay out:
 * nothing else runs between the look at the book and the writing.
 */
export async function commitKasaImport(
  token: string,
  options?: CashImportOptions | null,
): Promise<CashImportCommitResult> {
  const { valid, errors, duplicates } = classifyRows(await readImportTable(token, COLUMNS))
  const chosen = options?.includeFileRepeated === true ? valid : valid.filter(row => !row.fileRepeated)
  inTransaction(() => {
    for (const { row: _, fileRepeated: __, ...entry } of chosen) createCashTransaction(entry)
  })
  deleteToken(token)
  const skippedFileRepeated = valid.length - chosen.length
  return {
    success: true,
    created: chosen.length,
    skipped: duplicates.length + skippedFileRepeated,
    skippedFileRepeated,
    errorCount: errors.length,
    errors,
    duplicates,
  }
}

function classifyRows({ has, rows }: ImportTable<Field>): ImportedCashRows {
  if (!has('type')) throw new Error(t('export.err_kasa_type_col_missing'))
  const importedKeys = loadExistingImportKeys()
  const result: ImportedCashRows = { valid: [], errors: [], duplicates: [] }
  const fileKeys = new Set<string>()
  for (const { number: row, ...cells } of rows) {
    const entry = readEntry(cells)
    if (typeof entry === 'string') {
      result.errors.push({ row, message: entry })
      continue
    }
    const importKey = importDuplicateKey(entry)
    if (importedKeys.has(importKey)) {
      result.duplicates.push({ row, name: entry.description })
      continue
    }
    const fileKey = [importKey, entry.category ?? '', entry.payment_type ?? ''].join('|')
    result.valid.push({ row, fileRepeated: fileKeys.has(fileKey), ...entry })
    fileKeys.add(fileKey)
  }
  return result
}

/** The entry in a row, or the text that says what is wrong with it. */
function readEntry({
  cell,
  text,
}: Pick<ImportRow<Field>, 'cell' | 'text'>): Omit<CashImportRow, 'row' | 'fileRepeated'> | string {
  const date = parseImportDate(cell('date'))
  if (!date) return t('export.err_kasa_date_invalid', { value: cell('date') })
  const type = lookupByLabel(TRANSACTION_TYPE_BY_LABEL, cell('type'))
  if (!type) return t('export.err_kasa_type_invalid', { value: cell('type') })

  const amount = parseImportNumber(cell('amount'))
  const amountKurus = Math.round((amount ?? 0) * 100)
  if (!amount || !Number.isSafeInteger(amountKurus)) {
    return t('export.err_kasa_amount_invalid', { value: cell('amount') })
  }
  if (amount < 0) return t('export.err_kasa_amount_negative', { value: cell('amount') })

  const category = text('category')
  if (EMLAK_ONLY_CATEGORIES.includes(category.toLowerCase())) {
    return t('export.err_kasa_category_emlak', { value: category })
  }
  const payment = text('payment')
  const paymentType = payment ? lookupByLabel(PAYMENT_TYPE_IMPORT_MAP, payment) : null
  if (paymentType === undefined) return t('export.err_kasa_payment_invalid', { value: payment })
  if (paymentType === 'cek') return t('export.err_kasa_cheque_unsupported')

  return {
    transaction_type: type,
    amount_kurus: amountKurus,
    description: addImportMarker(text('description')),
    category: lookupByLabel(CATEGORY_IMPORT_MAP, category) ?? (category || null),
    transaction_date: date,
    payment_type: paymentType,
  }
}

/**
 * Category, payment type and cash account are no part of the key: a row that was corrected on the screen after its
 * import is still the same row, and so is one whose blanks were tidied up in the file.
 */
function importDuplicateKey(
  entry: Pick<CashImportRow, 'transaction_date' | 'transaction_type' | 'amount_kurus' | 'description'>,
): string {
  const description = stripImportMarker(singleSpaced(entry.description))
  return [entry.transaction_date.slice(0, 10), entry.transaction_type, entry.amount_kurus, description].join('|')
}

function loadExistingImportKeys(): Set<string> {
  const rows = statement<Parameters<typeof importDuplicateKey>[0]>(`
    SELECT transaction_date, transaction_type, amount_kurus, description FROM cash_transactions
    WHERE is_deleted = 0 AND is_cancelled = 0
      AND EXISTS (SELECT 1 FROM json_each(?) WHERE substr(description, -length(value)) = value)`).all(
    JSON.stringify(IMPORT_MARKERS),
  )
  return new Set(
    rows.filter(({ description }) => stripImportMarker(description) !== description).map(importDuplicateKey),
  )
}
