/** A purchase is a sale the other way round. Everything that tells the two apart in the books stands here. */

export const SALE = {
  name: 'satis',
  table: 'sales',
  linesTable: 'sale_items',
  /** The column by which a line names its document. */
  lineLink: 'sale_id',
  dateColumn: 'sale_date',
  numberColumn: 'sale_no',
  prefix: 'SAT',
  /** Describes the movements and the money record. */
  text: 'errCore.desc_sale',
  notFound: 'errCore.satis_sale_not_found',
  cancelledEdit: 'errCore.satis_sale_cancelled_edit',
  movementType: 'out',
  cash: { transaction_type: 'income', category: 'sale' },
  check: { check_type: 'received', source_type: 'sale' },
  checkLink: 'related_sale_id',
  cariType: 'debt',
  /** Discounts and complimentary lines, down to a document with nothing to pay. */
  givesAway: true,
  movesServices: false,
  /** Card and transfer income has accounts of its own, so a changed payment type is routed anew. */
  routesCashByPaymentType: true,
} as const

export const PURCHASE = {
  name: 'alis',
  table: 'purchases',
  linesTable: 'purchase_items',
  lineLink: 'purchase_id',
  dateColumn: 'purchase_date',
  numberColumn: 'purchase_no',
  prefix: 'ALS',
  text: 'errCore.desc_purchase',
  notFound: 'errCore.alis_purchase_not_found',
  cancelledEdit: 'errCore.alis_purchase_cancelled_edit',
  movementType: 'in',
  cash: { transaction_type: 'expense', category: 'purchase' },
  check: { check_type: 'issued', source_type: 'purchase' },
  checkLink: 'related_purchase_id',
  cariType: 'credit',
  givesAway: false,
  movesServices: true,
  routesCashByPaymentType: false,
} as const

export type DocumentKind = typeof SALE | typeof PURCHASE

/** SAT-000042; an id of more than six digits is written whole. */
export function buildDocumentNo(kind: DocumentKind, id: number): string {
  return `${kind.prefix}-${String(id).padStart(6, '0')}`
}

/** How a message names a stored document; one of an older file may have no number. */
export function documentNoSql({ numberColumn }: DocumentKind): string {
  return `COALESCE(NULLIF(${numberColumn}, ''), '#' || id)`
}
