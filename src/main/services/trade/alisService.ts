import type { Done, DoneMany, ListPart } from '../../../shared/api/contract'
import type { DocumentFilters, PurchaseDetail, PurchaseInput, PurchaseListRow } from '../../../shared/api/trade'
import { inTransaction } from '../../database/db'
import { t } from '../../i18n'
import { allOrNone } from '../cari/cariService'
import { findProduct, getProductStock } from '../stok/stokService'
import { cancelDocument, insertDocument, replaceDocument } from './documents'
import { assertAccountExists, readDraft } from './draft'
import { PURCHASE } from './kinds'
import { findDocument, listDocumentPage, listDocuments, requireDocument, requireEditable } from './lists'

export const listPurchases = (filters: DocumentFilters = {}) => listDocuments<PurchaseListRow>(PURCHASE, filters)
export const listPurchasesPage = (filters: DocumentFilters, part: ListPart) =>
  listDocumentPage<PurchaseListRow>(PURCHASE, filters, part)
export const getPurchaseById = (id: number) => findDocument<PurchaseDetail>(PURCHASE, id)

export function createPurchase(data: PurchaseInput): PurchaseDetail {
  const draft = readDraft(PURCHASE, data)
  assertAccountExists(PURCHASE, draft)
  return getPurchaseById(insertDocument(PURCHASE, draft))!
}

export function updatePurchase(id: number, data: PurchaseInput): PurchaseDetail {
  const purchase = requireEditable(PURCHASE, id)
  const draft = readDraft(PURCHASE, data)
  assertAccountExists(PURCHASE, draft)
  // Only a product of the old lines can end lower than it was.
  guardingStock(purchase.items, () => replaceDocument(PURCHASE, purchase, draft))
  return getPurchaseById(id)!
}

export function cancelPurchase(id: number): Done {
  const purchase = requireDocument(PURCHASE, id)
  if (!purchase.is_cancelled) guardingStock(purchase.items, () => cancelDocument(PURCHASE, purchase))
  return { success: true }
}

export function bulkCancelPurchases(ids: readonly number[] | null | undefined): DoneMany {
  return allOrNone(ids, cancelPurchase)
}

/** What a purchase takes back may be sold already. A stock that is below zero may stay there, but not fall. */
function guardingStock(lines: readonly { product_id: number }[], work: () => void): void {
  inTransaction(() => {
    const before = snapshotStock(lines)
    work()
    assertStockNotWorsenedBelowZero(before)
  })
}

function snapshotStock(lines: readonly { product_id: number }[]): Map<number, number> {
  const productIds = new Set(lines.map(line => line.product_id))
  return new Map([...productIds].map(id => [id, getProductStock(id)]))
}

function assertStockNotWorsenedBelowZero(before: ReadonlyMap<number, number>): void {
  for (const [productId, beforeMilliunit] of before) {
    if (getProductStock(productId) < Math.min(0, beforeMilliunit)) {
      throw new Error(t('errCore.alis_stock_negative', { name: findProduct(productId)?.name ?? productId }))
    }
  }
}
