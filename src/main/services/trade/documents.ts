import { type DocumentDetail, documentNo } from '../../../shared/api/trade'
import { inTransaction, statement } from '../../database/db'
import { insertRow, markCancelled, timeStamp, updateRow } from '../../database/rows'
import { t } from '../../i18n'
import { settleAccountsOnce } from '../cari/cariService'
import { assertSettledCheckUnchanged } from '../cek/checkService'
import { cancelStockMovement, createStockMovement, requireProduct } from '../stok/stokService'
import type { Draft } from './draft'
import { buildDocumentNo, type DocumentKind } from './kinds'
import { cashAccountOfEdit, NO_MONEY, postMoney, replaceMoney, reverseMoney } from './money'

/** The one writer of sales, purchases and their lines. A document takes back exactly the records that it links. */

export interface PostingOptions {
  allowNegativeStock?: boolean
  /** What was collected apart from the document; only the rest is posted. */
  prepaid_kurus?: number | null
  /** The date of the money record, where it isn't the document's. */
  settle_date?: string | null
}

/** Answers the new document's id. */
export function insertDocument(kind: DocumentKind, draft: Draft, options: PostingOptions = {}): number {
  return inTransaction(() => {
    const now = timeStamp()
    const id = insertRow(kind.table, { ...headerColumns(kind, draft), created_at: now })
    const no = buildDocumentNo(kind, id)
    const text = t(kind.text, { no })
    insertLines(kind, draft, { id, text, now }, options)
    const links = postMoney(kind, draft.input, {
      documentId: id,
      text,
      date: options.settle_date || draft.date,
      amountKurus: draft.totalKurus - (options.prepaid_kurus ?? 0),
    })
    updateRow(kind.table, id, { [kind.numberColumn]: no, ...links, updated_at: now })
    return id
  })
}

/**
 * Takes back what the document posted and posts the draft in its place. `onceReversed` may refuse in between, when the
 * stock is as it would be without the document.
 */
export function replaceDocument(
  kind: DocumentKind,
  stored: DocumentDetail,
  draft: Draft,
  onceReversed?: () => void,
): void {
  const { id, related_check_id, cari_account_id } = stored
  for (const line of draft.lines) requireProduct(line.product_id)
  // A settled cheque has posted its own records; written anew, it would be pending again.
  const keepsCheck = assertSettledCheckUnchanged(related_check_id, draft.input, draft.totalKurus, cari_account_id)
  const input = { ...draft.input, cash_account_id: cashAccountOfEdit(kind, stored, draft.input) }

  // Settled between the old debt and the new one, the account's collections would move on to its other debts.
  settleAccountsOnce(() => {
    const now = timeStamp()
    const text = t(kind.text, { no: documentNo(stored) })
    reverseStock(kind, id)
    onceReversed?.()
    statement(`
      UPDATE ${kind.linesTable} SET is_deleted = 1, deleted_at = @now, updated_at = @now
      WHERE ${kind.lineLink} = @id AND is_deleted = 0`).run({ id, now })
    insertLines(kind, draft, { id, text, now })
    const links = keepsCheck
      ? { ...NO_MONEY, related_check_id }
      : replaceMoney(kind, stored, input, { documentId: id, text, date: draft.date, amountKurus: draft.totalKurus })
    updateRow(kind.table, id, { ...headerColumns(kind, draft), ...links, updated_at: now })
  })
}

/** The lines stay live and the header keeps its links, so that the document can still be read. */
export function cancelDocument(kind: DocumentKind, stored: DocumentDetail): void {
  settleAccountsOnce(() => {
    markCancelled(kind.table, stored.id)
    reverseStock(kind, stored.id)
    reverseMoney(stored)
  })
}

function insertLines(
  kind: DocumentKind,
  draft: Draft,
  { id, text, now }: { id: number; text: string; now: string },
  { allowNegativeStock = false }: PostingOptions = {},
): void {
  for (const { discount_kurus, is_comp, ...line } of draft.lines) {
    const { unit, is_service } = requireProduct(line.product_id)
    const movement = {
      product_id: line.product_id,
      quantity_milliunit: line.quantity_milliunit,
      movement_type: kind.movementType,
      movement_date: draft.date,
      source_type: kind.name,
      description: text,
    }
    const movesStock = !is_service || kind.movesServices
    insertRow(kind.linesTable, {
      ...line,
      ...(kind.givesAway && { discount_kurus, is_comp }),
      [kind.lineLink]: id,
      unit,
      related_stock_movement_id: movesStock ? createStockMovement(movement, { allowNegativeStock }).id : null,
      created_at: now,
      updated_at: now,
    })
  }
}

/** Movements of older files don't know their source and may have been cancelled by hand. */
function reverseStock(kind: DocumentKind, id: number): void {
  const movements = statement<{ id: number }>(`
    SELECT movement.id FROM ${kind.linesTable} line
    JOIN stock_movements movement ON movement.id = line.related_stock_movement_id
    WHERE line.${kind.lineLink} = ? AND line.is_deleted = 0 AND movement.is_deleted = 0 AND movement.is_cancelled = 0`).all(
    id,
  )
  for (const movement of movements) cancelStockMovement(movement.id, { allowSourced: true })
}

function headerColumns(kind: DocumentKind, draft: Draft) {
  return {
    [kind.dateColumn]: draft.date,
    cari_account_id: draft.input.cari_account_id || null,
    payment_type: draft.input.payment_type,
    description: draft.input.description || null,
    subtotal_kurus: draft.subtotalKurus,
    vat_total_kurus: draft.vatTotalKurus,
    total_kurus: draft.totalKurus,
  }
}
