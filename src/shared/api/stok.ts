import { type DateRange, type Done, type DoneMany, type LedgerRow, request } from './contract'
import type { ExportResult, ImportCommitResult, ImportFileChoice, ImportPreview } from './files'
import { isNonEmptyArray, isNonEmptyIntArray, isNonEmptyString, isPlainObject, isPositiveInt } from './rules'

/** A billion units. Sums of such quantities stay exact, which those of barcodes in a quantity field would not. */
export const MAX_QUANTITY_MILLIUNIT = 1_000_000_000_000

export interface Product {
  id: number
  name: string
  sku: string | null
  barcode: string | null
  /** A known unit or any text as typed; fixed once the product has history. */
  unit: string
  category: string | null
  /** Null means that no price is set. */
  purchase_price_kurus: number | null
  sale_price_kurus: number | null
  /** Null means that the default rate applies. */
  vat_rate: number | null
  critical_stock_milliunit: number
  notes: string | null
  is_active: 0 | 1
  /** 1 on the cards that stand behind restaurant menu items without stock. */
  is_service: 0 | 1
  is_deleted: 0 | 1
  deleted_at: string | null
  created_at: string
  updated_at: string
  /** Summed from the live movements at the moment of asking. */
  current_stock_milliunit: number
}

export interface ProductRecord extends Product {
  /** Stored quantities carry no unit of their own, so the unit must stay once there are any. */
  unit_locked: boolean
}

/** What a form needs of a product to offer it, find it by its code and price a line. */
export type ProductChoice = Pick<
  Product,
  'id' | 'name' | 'unit' | 'sku' | 'barcode' | 'purchase_price_kurus' | 'sale_price_kurus' | 'vat_rate'
>

export interface ProductFilters {
  search?: string
  category?: string
  is_active?: boolean
  critical_only?: boolean
}

export interface ProductInput {
  name: string
  unit: string
  sku?: string | null
  barcode?: string | null
  category?: string | null
  purchase_price_kurus?: number | null
  sale_price_kurus?: number | null
  vat_rate?: number | null
  critical_stock_milliunit?: number
  notes?: string | null
}

export interface NewProduct extends ProductInput {
  /** Above zero, it becomes the card's first movement. */
  opening_stock_milliunit?: number
}

export type MovementType = 'in' | 'out' | 'adjustment' | 'opening' | 'fire'

export interface StockMovement extends LedgerRow {
  id: number
  product_id: number
  movement_type: MovementType
  /** Above zero, except for adjustments, whose sign is their direction. */
  quantity_milliunit: number
  unit: string
  description: string | null
  movement_date: string
  source_type: 'satis' | 'alis' | null
}

export interface StockMovementInput {
  product_id: number
  movement_type: MovementType
  quantity_milliunit: number
  description?: string | null
  movement_date: string
}

export interface ProductStockSummary {
  product: ProductRecord
  currentStockMilliunit: number
  criticalStockMilliunit: number
  isCritical: boolean
}

export interface PriceUpdate {
  id: number
  sale_price_kurus?: number | null
}

export const stok = {
  products: {
    list: request<(filters: ProductFilters) => Product[]>('stok:products:list', isPlainObject),
    listChoices: request<() => ProductChoice[]>('stok:products:listChoices'),
    get: request<(id: number) => ProductRecord | null>('stok:products:get', isPositiveInt),
    create: request<(data: NewProduct) => ProductRecord>('stok:products:create', isPlainObject),
    update: request<(id: number, data: Partial<ProductInput> & { is_active?: boolean }) => ProductRecord>(
      'stok:products:update',
      isPositiveInt,
      isPlainObject,
    ),
    delete: request<(id: number) => Done>('stok:products:delete', isPositiveInt),
    bulkDelete: request<(ids: number[]) => DoneMany>('stok:products:bulkDelete', isNonEmptyIntArray),
    bulkUpdatePrices: request<(updates: PriceUpdate[]) => DoneMany>('stok:products:bulkUpdatePrices', isNonEmptyArray),
    proposeBarcode: request<() => string>('stok:products:proposeBarcode'),
  },
  movements: {
    list: request<(productId: number) => StockMovement[]>('stok:movements:list', isPositiveInt),
    create: request<(data: StockMovementInput) => StockMovement>('stok:movements:create', isPlainObject),
    cancel: request<(id: number) => Done>('stok:movements:cancel', isPositiveInt),
  },
  stock: request<(productId: number) => number>('stok:stock', isPositiveInt),
  summary: request<(productId: number) => ProductStockSummary | null>('stok:summary', isPositiveInt),
  critical: {
    list: request<(limit: number) => Product[]>('stok:critical:list', isPositiveInt),
    count: request<() => number>('stok:critical:count'),
  },
  exportList: request<(filters: ProductFilters) => ExportResult>('stok:exportList', isPlainObject),
  exportMovements: request<(range: DateRange) => ExportResult>('stok:exportMovements', isPlainObject),
  downloadTemplate: request<() => ExportResult>('stok:downloadTemplate'),
  selectImportFile: request<() => ImportFileChoice>('stok:selectImportFile'),
  previewImport: request<(token: string) => ImportPreview>('stok:previewImport', isNonEmptyString),
  commitImport: request<(token: string) => ImportCommitResult>('stok:commitImport', isNonEmptyString),
}
