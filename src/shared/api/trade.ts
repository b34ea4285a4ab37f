import type { CheckStatus } from './cek'
import {
  type DateRange,
  type Done,
  type DoneMany,
  type LedgerRow,
  type ListPage,
  type ListPart,
  request,
} from './contract'
import type { ExportResult } from './files'
import { isNonEmptyIntArray, isPlainObject, isPositiveInt } from './rules'

export const PAYMENT_TYPES = ['cash', 'card', 'transfer', 'cek', 'other', 'cari'] as const
/** `cek` waits in the cheque register, `cari` goes on the account, the others enter the cash book. */
export type PaymentType = (typeof PAYMENT_TYPES)[number]

export type DocumentKindName = 'satis' | 'alis'

/** What a sale and a purchase have in common: everything but the names of their number and date. */
export interface DocumentHeader extends LedgerRow {
  id: number
  cari_account_id: number | null
  payment_type: PaymentType
  /** Without VAT, also where the prices included it. */
  subtotal_kurus: number
  vat_total_kurus: number
  total_kurus: number
  description: string | null
  /** At most one of the three is set; a cancelled document keeps it. */
  related_cash_transaction_id: number | null
  related_cari_transaction_id: number | null
  related_check_id: number | null
  cari_account_name: string | null
}

export interface Sale extends DocumentHeader {
  sale_no: string
  sale_date: string
  /** 1 when it paid lines of a restaurant tab. */
  from_tab: 0 | 1
}

export interface Purchase extends DocumentHeader {
  purchase_no: string
  purchase_date: string
}

export type TradeDocument = Sale | Purchase

export const documentNo = (document: Pick<Sale, 'sale_no'> | Pick<Purchase, 'purchase_no'>) =>
  'sale_no' in document ? document.sale_no : document.purchase_no
export const documentDate = (document: Pick<Sale, 'sale_date'> | Pick<Purchase, 'purchase_date'>) =>
  'sale_date' in document ? document.sale_date : document.purchase_date

export interface DocumentLine {
  id: number
  product_id: number
  product_name: string
  quantity_milliunit: number
  /** The product's unit when the line was written. */
  unit: string
  unit_price_kurus: number
  /** Less the discount and without VAT, also where the price included it. */
  line_total_kurus: number
  vat_rate: number
  vat_amount_kurus: number
  related_stock_movement_id: number | null
  is_deleted: 0 | 1
  deleted_at: string | null
  created_at: string
  updated_at: string
}

export interface SaleLine extends DocumentLine {
  sale_id: number
  discount_kurus: number
  is_comp: 0 | 1
}

export interface PurchaseLine extends DocumentLine {
  purchase_id: number
}

/** All null without a cheque, or once it is deleted. */
interface DocumentCheck {
  check_no: string | null
  check_bank: string | null
  check_drawer: string | null
  check_due_date: string | null
  check_status: CheckStatus | null
}

export interface SaleDetail extends Sale, DocumentCheck {
  items: SaleLine[]
  vat_inclusive: boolean
}

export interface PurchaseDetail extends Purchase, DocumentCheck {
  items: PurchaseLine[]
}

export type DocumentDetail = SaleDetail | PurchaseDetail

interface ProductNames {
  /** The live lines as `Tea::2500::kg;;Cup::3000::adet`. */
  product_names: string | null
}

export type SaleListRow = Sale & ProductNames
export type PurchaseListRow = Purchase & ProductNames
export type DocumentListRow = SaleListRow | PurchaseListRow

export interface DocumentFilters extends DateRange {
  /** In the account's name, the number or the name of a product. */
  search?: string | null
  payment_type?: PaymentType | '' | null
  /** Anything but `active` and `cancelled` gives both. */
  status?: string | null
}

export interface LineInput {
  product_id: number
  quantity_milliunit: number
  unit_price_kurus: number
  vat_rate?: number | null
}

export interface SaleLineInput extends LineInput {
  discount_kurus?: number | null
  is_comp?: boolean | 0 | 1 | null
}

export interface DocumentInput {
  payment_type: PaymentType
  /** Required for `cari`; with any other payment type it is only noted. */
  cari_account_id?: number | null
  cash_account_id?: number | null
  description?: string | null
  check_no?: string | null
  check_bank?: string | null
  check_drawer?: string | null
  check_due_date?: string | null
  items: LineInput[]
}

export interface SaleInput extends DocumentInput {
  sale_date: string
  items: SaleLineInput[]
}

export interface PurchaseInput extends DocumentInput {
  purchase_date: string
}

function documentRequests<Row, Detail, Input extends object>(kind: DocumentKindName) {
  return {
    list: request<(filters: DocumentFilters, part: ListPart) => ListPage<Row>>(
      `${kind}:list`,
      isPlainObject,
      isPlainObject,
    ),
    get: request<(id: number) => Detail | null>(`${kind}:get`, isPositiveInt),
    create: request<(data: Input) => Detail>(`${kind}:create`, isPlainObject),
    update: request<(id: number, data: Input) => Detail>(`${kind}:update`, isPositiveInt, isPlainObject),
    cancel: request<(id: number) => Done>(`${kind}:cancel`, isPositiveInt),
    bulkCancel: request<(ids: number[]) => DoneMany>(`${kind}:bulkCancel`, isNonEmptyIntArray),
    exportList: request<(filters: DocumentFilters) => ExportResult>(`${kind}:exportList`, isPlainObject),
  }
}

export const satis = {
  ...documentRequests<SaleListRow, SaleDetail, SaleInput>('satis'),
  exportReceipt: request<(id: number) => ExportResult>('satis:exportReceipt', isPositiveInt),
}
export const alis = documentRequests<PurchaseListRow, PurchaseDetail, PurchaseInput>('alis')
