import type { AccountType, BalanceType } from '../../../shared/api/cari'
import type {
  ImportCommitResult,
  ImportDuplicate,
  ImportFileChoice,
  ImportPreview,
  ImportRowError,
} from '../../../shared/api/files'
import { ACCOUNT_TYPE_KEYS } from '../../../shared/labels'
import { foldText } from '../../../shared/textFold'
import { inTransaction } from '../../database/db'
import { t } from '../../i18n'
import { deleteToken } from '../../ipc/importTokenStore'
import {
  buildLabelMap,
  chooseImportFile,
  filledRows,
  findHeaderIndex,
  findWholeHeaderIndex,
  type ImportedSheet,
  lookupByLabel,
  normalizeHeaderCell,
  parseImportNumber,
  readImportSheet,
  type SheetValue,
} from '../workbook/xlsxHelpers'
import { createCariAccount } from './accounts'
import { listCariAccounts } from './balances'

/** The headings of the template and of the exported list, in both languages. */
const HEADER_ALIASES = {
  name: ['cari adı', 'account name', 'customer name'],
  type: ['cari türü', 'account type'],
  phone: ['telefon', 'phone'],
  balance: ['açılış bakiyesi', 'opening balance'],
  notes: ['notlar', 'notes'],
}
type Field = keyof typeof HEADER_ALIASES

const ACCOUNT_TYPES_BY_LABEL = buildLabelMap<AccountType>(ACCOUNT_TYPE_KEYS, { tedarikci: 'supplier' })

interface AccountImportRow {
  name: string
  account_type: AccountType
  phone: string | null
  opening_balance_kurus: number
  opening_balance_type: BalanceType
  notes: string | null
}

interface ImportedAccounts {
  totalRows: number
  valid: AccountImportRow[]
  errors: ImportRowError[]
  duplicates: ImportDuplicate[]
}

export function selectImportFile(): Promise<ImportFileChoice> {
  return chooseImportFile(t('export.dialog_cari_import_title'))
}

export async function previewCariImport(token: string): Promise<ImportPreview> {
  const { totalRows, valid, errors, duplicates } = await readAccounts(token)
  return { totalRows, validCount: valid.length, errors, duplicates }
}

/** Creates the accounts of every valid row, all or none. The file is read anew, as it now stands. */
export async function commitCariImport(token: string): Promise<ImportCommitResult> {
  const { valid, errors, duplicates } = await readAccounts(token)
  inTransaction(() => {
    for (const row of valid) createCariAccount(row)
  })
  deleteToken(token)
  return {
    success: true,
    created: valid.length,
    skipped: duplicates.length,
    errorCount: errors.length,
    errors,
    duplicates,
  }
}

async function readAccounts(token: string): Promise<ImportedAccounts> {
  const sheet = await readImportSheet(token)
  const takenNames = new Set(listCariAccounts().map(({ name }) => foldText(name.trim())))
  return classifyRows(sheet, takenNames)
}

function classifyRows(sheet: ImportedSheet, takenNames: Set<string>): ImportedAccounts {
  const { headerIndex, columns } = findColumns(sheet.rows)
  const totalRows = sheet.rows.length - headerIndex - 1
  const result: ImportedAccounts = { totalRows, valid: [], errors: [], duplicates: [] }
  for (const { row, cells } of filledRows(sheet, headerIndex)) {
    const cellOf = (field: Field) => cells[columns[field]] ?? ''
    const name = String(cellOf('name')).trim()
    if (name && takenNames.has(foldText(name))) {
      result.duplicates.push({ row, name })
      continue
    }
    const account = readAccount(cellOf)
    if (typeof account === 'string') {
      result.errors.push({ row, message: account })
      continue
    }
    takenNames.add(foldText(name))
    result.valid.push(account)
  }
  return result
}

/** The header is the first row that names the account; notes may stand above it. */
function findColumns(rows: SheetValue[][]): { headerIndex: number; columns: Record<Field, number> } {
  const headerIndex = rows.findIndex(
    row => findWholeHeaderIndex(row.map(normalizeHeaderCell), HEADER_ALIASES.name) >= 0,
  )
  const header = rows[headerIndex]?.map(normalizeHeaderCell)
  if (!header) throw new Error(t('export.err_cari_col_missing'))
  const columns = {
    name: findWholeHeaderIndex(header, HEADER_ALIASES.name),
    type: findWholeHeaderIndex(header, HEADER_ALIASES.type),
    phone: findWholeHeaderIndex(header, HEADER_ALIASES.phone),
    // The exported list explains the sign behind the heading's own words.
    balance: findHeaderIndex(header, HEADER_ALIASES.balance),
    notes: findWholeHeaderIndex(header, HEADER_ALIASES.notes),
  }
  return { headerIndex, columns }
}

/** The account in a row, or the text that says what is wrong with it. */
function readAccount(cellOf: (field: Field) => SheetValue): AccountImportRow | string {
  const textOf = (field: Field) => String(cellOf(field)).trim()

  const name = textOf('name')
  if (!name) return t('export.err_cari_name_empty')
  const type = textOf('type')
  const accountType = type ? lookupByLabel(ACCOUNT_TYPES_BY_LABEL, type) : 'customer'
  if (!accountType) return t('export.err_cari_type_invalid', { value: type })
  const openingKurus = Math.round((parseImportNumber(cellOf('balance')) ?? 0) * 100)
  if (!Number.isSafeInteger(openingKurus)) return t('export.err_cari_balance_invalid', { value: cellOf('balance') })

  return {
    name,
    account_type: accountType,
    phone: textOf('phone') || null,
    opening_balance_kurus: Math.abs(openingKurus),
    opening_balance_type: openingKurus > 0 ? 'debt' : openingKurus < 0 ? 'credit' : 'none',
    notes: textOf('notes') || null,
  }
}
