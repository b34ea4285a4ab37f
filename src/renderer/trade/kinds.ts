import type { Done, DoneMany, ListPage, ListPart } from '../../shared/api/contract'
import type { ExportResult } from '../../shared/api/files'
import type { CashTransactionType } from '../../shared/api/kasa'
import type {
  DocumentDetail,
  DocumentFilters,
  DocumentKindName,
  DocumentListRow,
  PurchaseInput,
  SaleInput,
} from '../../shared/api/trade'
import { api } from '../api'

/** Holds the one date that its kind reads. */
export type OrderInput = SaleInput & PurchaseInput

/** What tells the sales screen from the purchases screen. */
export interface OrderKind {
  /** Also the namespace of its texts. */
  name: DocumentKindName
  dateField: 'sale_date' | 'purchase_date'
  /** The price that a chosen product brings into its line. */
  priceField: 'sale_price_kurus' | 'purchase_price_kurus'
  direction: CashTransactionType
  hasScanner: boolean
  requests: {
    list: (filters: DocumentFilters, part: ListPart) => Promise<ListPage<DocumentListRow>>
    get: (id: number) => Promise<DocumentDetail | null>
    create: (data: OrderInput) => Promise<DocumentDetail>
    update: (id: number, data: OrderInput) => Promise<DocumentDetail>
    cancel: (id: number) => Promise<Done>
    bulkCancel: (ids: number[]) => Promise<DoneMany>
    exportList: (filters: DocumentFilters) => Promise<ExportResult>
    exportReceipt?: (id: number) => Promise<ExportResult>
  }
}

export const SATIS: OrderKind = {
  name: 'satis',
  dateField: 'sale_date',
  priceField: 'sale_price_kurus',
  direction: 'income',
  hasScanner: true,
  requests: api.satis,
}

export const ALIS: OrderKind = {
  name: 'alis',
  dateField: 'purchase_date',
  priceField: 'purchase_price_kurus',
  direction: 'expense',
  hasScanner: false,
  requests: api.alis,
}
