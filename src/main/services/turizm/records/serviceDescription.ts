import type {
  NewService,
  PaymentInput,
  ServiceColumnsOf,
  ServiceFields,
  ServiceFilters,
  ServiceKind,
  ServiceRecordView,
  SummedColumns,
} from '../../../../shared/api/turizm'
import type { TextParams } from '../../../../shared/translator'
import type { TextKey } from '../../../i18n'
import type { ServiceRef } from '../money/serviceRefs'

type Column<Kind extends ServiceKind> = keyof ServiceColumnsOf[Kind] & string

/** The columns that a save writes. */
type EnteredColumns<Kind extends ServiceKind> = Omit<
  ServiceColumnsOf[Kind],
  'id' | 'related_cari_transaction_id' | 'is_deleted' | 'deleted_at' | 'created_at' | 'updated_at'
>

/** All that sets hotel reservations, vehicle rentals, insurances and visa applications apart. */
export interface ServiceDescription<Kind extends ServiceKind> extends ServiceRef {
  /** The day that the debt is dated, and that lists and reports go by. */
  date: Column<Kind>
  searched: Column<Kind>[]
  /** Its own filters, as conditions on `record`. */
  filters: { [Name in keyof ServiceFilters]?: string }
  summed: SummedColumns[Kind][]
  /** The column that holds the number of participants, while there are any. */
  headCount?: Column<Kind>
  /** Of deposits and confirmed payments. */
  paymentCategory: string
  texts: Record<'notFound' | 'label' | 'debt' | 'payment', TextKey>
  /** What the texts of its debt and its payments name. */
  names(record: ServiceColumnsOf[Kind]): TextParams
  /** Checks what a form gave, over the stored record unless it is new. */
  columns(data: ServiceFields<Kind>, stored?: ServiceRecordView<Kind>): EnteredColumns<Kind>
  /** What is paid with a new record. It may refuse the record. */
  upfrontPayment(data: NewService<Kind>, record: EnteredColumns<Kind>): PaymentInput | null
  /** Refuses an edit that doesn't fit what has been paid. */
  assertEditAllowed(stored: ServiceRecordView<Kind>, edited: EnteredColumns<Kind>): void
}
