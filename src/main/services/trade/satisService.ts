import type { Done, DoneMany, ListPart } from '../../../shared/api/contract'
import type { DocumentFilters, SaleDetail, SaleInput, SaleListRow } from '../../../shared/api/trade'
import { calculateNetLineTotal, type VatMode } from '../../../shared/lineAmounts'
import { inTransaction } from '../../database/db'
import { hasRow } from '../../database/rows'
import { t } from '../../i18n'
import { allOrNone } from '../cari/cariService'
import { releaseOpenTabLines } from '../restoran/tabs/tabRows'
import { getProductStock, requireProduct } from '../stok/stokService'
import { cancelDocument, insertDocument, type PostingOptions, replaceDocument } from './documents'
import { assertAccountExists, type Draft, readDraft } from './draft'
import { buildDocumentNo, SALE } from './kinds'
import { findDocument, listDocumentPage, listDocuments, requireDocument, requireEditable } from './lists'

/** Only the core's own callers have options; the sales screen never does. */
export type SaleOptions = PostingOptions & VatMode

export const buildSaleNo = (id: number) => buildDocumentNo(SALE, id)
export const listSales = (filters: DocumentFilters = {}) => listDocuments<SaleListRow>(SALE, filters)
export const listSalesPage = (filters: DocumentFilters, part: ListPart) =>
  listDocumentPage<SaleListRow>(SALE, filters, part)

export function getSaleById(id: number): SaleDetail | null {
  const sale = findDocument<SaleDetail>(SALE, id)
  return sale && { ...sale, vat_inclusive: pricesIncludeVat(sale) }
}

export function createSale(data: SaleInput, options: SaleOptions = {}): SaleDetail {
  const draft = readDraft(SALE, data, options)
  assertAccountExists(SALE, draft)
  if (!options.allowNegativeStock) assertEnoughStock(draft)
  const prepaidKurus = options.prepaid_kurus ?? 0
  if (!Number.isInteger(prepaidKurus) || prepaidKurus < 0 || prepaidKurus > draft.totalKurus) {
    throw new Error(t('errCore.satis_prepaid_invalid'))
  }
  return getSaleById(insertDocument(SALE, draft, options))!
}

export function updateSale(id: number, data: SaleInput): SaleDetail {
  const sale = requireEditable(SALE, id)
  if (hasRow('open_tab_items WHERE paid_sale_id = ?', id)) throw new Error(t('errCore.satis_restoran_edit_locked'))
  const draft = readDraft(SALE, data)
  assertDiscountsSent(id, data)
  assertAccountExists(SALE, draft)
  replaceDocument(SALE, sale, draft, () => assertEnoughStock(draft))
  return getSaleById(id)!
}

export function cancelSale(id: number): Done {
  const sale = requireDocument(SALE, id)
  if (sale.is_cancelled) return { success: true }
  // Deposits entered the cash book apart from the sale and would be left without an owner.
  if (hasRow('open_tab_payments WHERE sale_id = ? AND is_cancelled = 0', id)) {
    throw new Error(t('errCore.satis_cancel_has_tab_payments'))
  }
  inTransaction(() => {
    cancelDocument(SALE, sale)
    releaseOpenTabLines(id)
  })
  return { success: true }
}

export function bulkCancelSales(ids: readonly number[] | null | undefined): DoneMany {
  return allOrNone(ids, cancelSale)
}

/** Tells which product is short, also when only several lines together take more than there is. */
function assertEnoughStock({ lines }: Draft): void {
  const takenMilliunit = new Map<number, number>()
  for (const { product_id, quantity_milliunit } of lines) {
    const { id, name, is_service } = requireProduct(product_id)
    const taken = (takenMilliunit.get(id) ?? 0) + quantity_milliunit
    takenMilliunit.set(id, taken)
    if (!is_service && taken > getProductStock(id)) {
      throw new Error(t('errCore.satis_stock_insufficient_named', { name }))
    }
  }
}

/** A form that knows nothing of discounts would drop them without a word. */
function assertDiscountsSent(id: number, { items }: SaleInput): void {
  const areSent = items.some(item => (item.discount_kurus ?? item.is_comp ?? null) !== null)
  if (!areSent && hasRow('sale_items WHERE sale_id = ? AND is_deleted = 0 AND (discount_kurus > 0 OR is_comp)', id)) {
    throw new Error(t('errCore.satis_discount_edit_locked'))
  }
}

/**
 * The mode isn't stored, but the lines tell it. Only a tab's sale can have it, and a cancelled one may have been
 * released by its tab. Older tabs added VAT on top.
 */
function pricesIncludeVat({ from_tab, is_cancelled, vat_total_kurus, items }: SaleDetail): boolean {
  return (
    Boolean(from_tab || is_cancelled) &&
    vat_total_kurus > 0 &&
    items.every(line => line.line_total_kurus + line.vat_amount_kurus === calculateNetLineTotal(line))
  )
}
