import type { AccountType, BalanceType } from '../../../shared/api/cari'
import type {
  ImportCommitResult,
  ImportDuplicate,
  ImportFileChoice,
  ImportPreview,
  ImportRowError,
} from '../../../shared/api/files'
import { ACCOUNT_TYPE_KEYS } from '../../../shared/labels'
import { inTransaction } from '../../database/db'
import { t } from '../../i18n'
import { deleteToken } from '../../ipc/importTokenStore'
import { foldText } from '../../utils/textFold'
import { chooseImportFile, readImportSheet } from '../importFile'
import {
  buildLabelMap,
  findHeaderIndex,
  findWholeHeaderIndex,
  type ImportedSheet,
  isTemplateSampleRow,
  lookupByLabel,
  normalizeHeaderCell,
  parseImportNumber,
  type SheetValue,
} from '../xlsxHelpers'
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

function classifyRows({ rows, rowNumbers }: ImportedSheet, takenNames: Set<string>): ImportedAccounts {
  const headerIndex = rows.findIndex(
    row => findWholeHeaderIndex(row.map(normalizeHeaderCell), HEADER_ALIASES.name) >= 0,
  )
  if (headerIndex < 0) throw new Error(t('export.err_cari_col_missing'))
  const header = rows[headerIndex]!.map(normalizeHeaderCell)
  const columns = {
    name: findWholeHeaderIndex(header, HEADER_ALIASES.name),
    type: findWholeHeaderIndex(header, HEADER_ALIASES.type),
    phone: findWholeHeaderIndex(header, HEADER_ALIASES.phone),
    // The exported list explains the sign behind the heading's own words.
    balance: findHeaderIndex(header, HEADER_ALIASES.balance),
    notes: findWholeHeaderIndex(header, HEADER_ALIASES.notes),
  }

  const result: ImportedAccounts = { totalRows: rows.length - headerIndex - 1, valid: [], errors: [], duplicates: [] }
  for (const [i, cells] of rows.entries()) {
    if (i <= headerIndex || cells.every(cell => cell === '') || isTemplateSampleRow(cells)) continue
    const row = rowNumbers[i]!
    const name = textOf(cells[columns.name])
    const type = textOf(cells[columns.type])
    const accountType = type ? lookupByLabel(ACCOUNT_TYPES_BY_LABEL, type) : 'customer'
    const balance = cells[columns.balance] ?? ''
    const openingKurus = Math.round((parseImportNumber(balance) ?? 0) * 100)

    if (!name) result.errors.push({ row, message: t('export.err_cari_name_empty') })
    else if (takenNames.has(foldText(name))) result.duplicates.push({ row, name })
    else if (!accountType) result.errors.push({ row, message: t('export.err_cari_type_invalid', { value: type }) })
    else if (!Number.isSafeInteger(openingKurus)) {
      result.errors.push({ row, message: t('export.err_cari_balance_invalid', { value: balance }) })
    } else {
      takenNames.add(foldText(name))
      result.valid.push({
        name,
        account_type: accountType,
        phone: textOf(cells[columns.phone]) || null,
        opening_balance_kurus: Math.abs(openingKurus),
        opening_balance_type: openingKurus > 0 ? 'debt' : openingKurus < 0 ? 'credit' : 'none',
        notes: textOf(cells[columns.notes]) || null,
      })
    }
  }
  return result
}

function textOf(cell: SheetValue | undefined): string {
  return String(cell ?? '').trim()
}
