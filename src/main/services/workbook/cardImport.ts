import type { ImportCommitResult, ImportDuplicate, ImportPreview, ImportRowError } from '../../../shared/api/files'
import { inTransaction } from '../../database/db'
import { deleteToken } from '../../ipc/importTokenStore'
import { type ImportColumns, type ImportRow, type ImportTable, readImportTable } from './importTable'

/** A way in which two cards can be the same one. */
interface DuplicateTest<Identity> {
  /** Equal for the same card; empty where the card has nothing to compare. */
  keyOf: (card: Identity) => string
  reason?: (card: Identity) => string
}

type Duplicate = Omit<ImportDuplicate, 'row'>
export type RowOutcome<Card> = { card: Card } | { error: string } | { duplicate: Duplicate }
export type DuplicateCheck<Identity> = (card: Identity) => { duplicate: Duplicate } | undefined

/** One kind of card that comes in from a sheet. `Identity` holds the fields by which a card is known again. */
export interface CardImport<Field extends string, Identity, Card extends Identity> {
  columns: ImportColumns<Field>
  listStored: () => Identity[]
  nameOf: (card: Identity) => string
  /** The first one that hits gives the reason. */
  duplicateTests: DuplicateTest<Identity>[]
  /** Asks `checkDuplicate` at the point where a known card's other faults no longer matter. */
  readRow: (row: ImportRow<Field>, checkDuplicate: DuplicateCheck<Identity>) => RowOutcome<Card>
  create: (card: Card) => unknown
}

/** What a commit would do now. Nothing is written, and the token stays valid. */
export async function previewCardImport<Field extends string, Identity, Card extends Identity>(
  kind: CardImport<Field, Identity, Card>,
  token: string,
): Promise<ImportPreview> {
  const table = await readImportTable(token, kind.columns)
  const { valid, errors, duplicates } = sortRows(kind, table)
  return { totalRows: table.totalRows, validCount: valid.length, errors, duplicates, leftOut: table.leftOut }
}

/** Creates the card of every valid row, all or none. The file is read anew, as it now stands. */
export async function commitCardImport<Field extends string, Identity, Card extends Identity>(
  kind: CardImport<Field, Identity, Card>,
  token: string,
): Promise<ImportCommitResult> {
  const table = await readImportTable(token, kind.columns)
  // No pause from here on: a card that another request created in it would be created twice.
  const { valid, errors, duplicates } = sortRows(kind, table)
  inTransaction(() => {
    for (const card of valid) kind.create(card)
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

/** Only a valid row takes its name and codes, so a faulty row doesn't keep its corrected copy out. */
function sortRows<Field extends string, Identity, Card extends Identity>(
  kind: CardImport<Field, Identity, Card>,
  { rows }: ImportTable<Field>,
): { valid: Card[]; errors: ImportRowError[]; duplicates: ImportDuplicate[] } {
  const tests = kind.duplicateTests.map(test => ({ ...test, taken: new Set<string>() }))
  const take = (card: Identity) => {
    for (const { keyOf, taken } of tests) if (keyOf(card)) taken.add(keyOf(card))
  }
  const checkDuplicate: DuplicateCheck<Identity> = card => {
    const hit = tests.find(({ keyOf, taken }) => taken.has(keyOf(card)))
    return hit && { duplicate: { name: kind.nameOf(card), ...(hit.reason && { reason: hit.reason(card) }) } }
  }
  for (const card of kind.listStored()) take(card)

  const valid: Card[] = []
  const errors: ImportRowError[] = []
  const duplicates: ImportDuplicate[] = []
  for (const row of rows) {
    const outcome = kind.readRow(row, checkDuplicate)
    if ('error' in outcome) errors.push({ row: row.number, message: outcome.error })
    else if ('duplicate' in outcome) duplicates.push({ row: row.number, ...outcome.duplicate })
    else {
      take(outcome.card)
      valid.push(outcome.card)
    }
  }
  return { valid, errors, duplicates }
}
