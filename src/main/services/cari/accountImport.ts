import type { AccountType, BalanceType } from '../../../shared/api/cari'
import type { ImportCommitResult, ImportFileChoice, ImportPreview } from '../../../shared/api/files'
import { ACCOUNT_TYPE_KEYS } from '../../../shared/labels'
import { foldText } from '../../../shared/textFold'
import { t } from '../../i18n'
import { mapValues } from '../../utils/mapValues'
import { exportSubfolder } from '../workbook/exportFolder'
import {
  buildLabelMap,
  type CardImport,
  chooseImportFile,
  commitCardImport,
  type DuplicateCheck,
  findHeaderIndex,
  findWholeHeaderIndex,
  type ImportRow,
  lookupByLabel,
  parseImportNumber,
  previewCardImport,
  type RowOutcome,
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

const ACCOUNT_IMPORT: CardImport<Field, { name: string }, AccountImportRow> = {
  columns: {
    find: findColumns,
    required: ['name'],
    missingText: 'export.err_cari_col_missing',
    listOnly: ['durum', 'status'],
    calledTotal: { describedBy: ['type', 'notes'], addedUp: 'balance' },
  },
  listStored: listCariAccounts,
  nameOf: account => account.name,
  duplicateTests: [{ keyOf: ({ name }) => foldText(name).trim() }],
  readRow: readAccount,
  create: createCariAccount,
}

export function selectImportFile(): Promise<ImportFileChoice> {
  return chooseImportFile(t('export.dialog_cari_import_title'), exportSubfolder('cari'))
}

export function previewCariImport(token: string): Promise<ImportPreview> {
  return previewCardImport(ACCOUNT_IMPORT, token)
}

export function commitCariImport(token: string): Promise<ImportCommitResult> {
  return commitCardImport(ACCOUNT_IMPORT, token)
}

function findColumns(header: string[]): Record<Field, number> {
  // The exported list explains the sign behind the balance's own heading.
  return mapValues(HEADER_ALIASES, (aliases, field) =>
    (field === 'balance' ? findHeaderIndex : findWholeHeaderIndex)(header, aliases),
  )
}

function readAccount(
  { cell, text }: ImportRow<Field>,
  checkDuplicate: DuplicateCheck<{ name: string }>,
): RowOutcome<AccountImportRow> {
  const name = text('name')
  if (!name) return { error: t('export.err_cari_name_empty') }
  const duplicate = checkDuplicate({ name })
  if (duplicate) return duplicate

  const type = text('type')
  const accountType = type ? lookupByLabel(ACCOUNT_TYPES_BY_LABEL, type) : 'customer'
  if (!accountType) return { error: t('export.err_cari_type_invalid', { value: type }) }
  const balance = parseImportNumber(cell('balance')) ?? 0
  // Rounded without its sign, so that half a kuruş goes the same way on both sides.
  const openingKurus = Math.round(Math.abs(balance) * 100)
  if (!Number.isSafeInteger(openingKurus)) {
    return { error: t('export.err_cari_balance_invalid', { value: cell('balance') }) }
  }

  const card: AccountImportRow = {
    name,
    account_type: accountType,
    phone: text('phone') || null,
    opening_balance_kurus: openingKurus,
    opening_balance_type: openingKurus === 0 ? 'none' : balance > 0 ? 'debt' : 'credit',
    notes: text('notes') || null,
  }
  return { card }
}
