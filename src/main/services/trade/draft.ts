import { MAX_QUANTITY_MILLIUNIT } from '../../../shared/api/stok'
import { type DocumentInput, PAYMENT_TYPES, type PaymentType, type SaleLineInput } from '../../../shared/api/trade'
import {
  type Amounts,
  calculateDocumentAmounts,
  calculateLineAmounts,
  calculateLineTotal,
  type VatMode,
} from '../../../shared/lineAmounts'
import { normalizeVatRate } from '../../../shared/vat'
import { t } from '../../i18n'
import { isValidCalendarDate } from '../../utils/dateUtils'
import { getCariAccountById } from '../cari/cariService'
import type { DocumentKind } from './kinds'

/** What a caller sent, checked and added up, before anything is written. */
export interface Draft extends Amounts {
  input: DocumentInput
  date: string
  lines: DraftLine[]
}

interface DraftLine {
  product_id: number
  quantity_milliunit: number
  unit_price_kurus: number
  vat_rate: number
  discount_kurus: number
  is_comp: 0 | 1
  line_total_kurus: number
  vat_amount_kurus: number
}

type DatedInput = DocumentInput & { [Column in DocumentKind['dateColumn']]?: string }

/** Throws the first refusal. Reads no table. */
export function readDraft(kind: DocumentKind, input: DatedInput, mode: VatMode = {}): Draft {
  const date = input[kind.dateColumn]
  if (!date) throw new Error(t(`errCore.${kind.name}_date_required`))
  if (!isValidCalendarDate(date)) throw new Error(t(`errCore.${kind.name}_date_invalid`))
  assertPaymentType(kind, input.payment_type)
  if (input.payment_type === 'cari' && !input.cari_account_id) throw new Error(t(`errCore.${kind.name}_cari_required`))
  if (!Array.isArray(input.items) || input.items.length === 0) {
    throw new Error(t(`errCore.${kind.name}_product_required`))
  }
  const lines = input.items.map(item => readLine(kind, item, mode))
  const amounts = calculateDocumentAmounts(lines, mode)
  assertAmount(kind, amounts.totalKurus)
  return { input, date, lines, ...amounts }
}

export function assertPaymentType(kind: DocumentKind, paymentType: PaymentType): void {
  if (!PAYMENT_TYPES.includes(paymentType)) throw new Error(t(`errCore.${kind.name}_payment_type_invalid`))
}

/** An account that is no longer active will do. */
export function assertAccountExists(kind: DocumentKind, { input }: Draft): void {
  if (input.cari_account_id && !getCariAccountById(input.cari_account_id)) {
    throw new Error(t(`errCore.${kind.name}_cari_not_found`))
  }
}

function readLine(kind: DocumentKind, item: SaleLineInput | null, mode: VatMode): DraftLine {
  if (!item?.product_id) throw new Error(t(`errCore.${kind.name}_product_required`))
  const line = {
    product_id: Number(item.product_id),
    quantity_milliunit: Number(item.quantity_milliunit),
    unit_price_kurus: Number(item.unit_price_kurus),
    vat_rate: normalizeVatRate(item.vat_rate),
    discount_kurus: kind.givesAway ? Number(item.discount_kurus ?? 0) : 0,
  }
  assertAmount(kind, line.quantity_milliunit, { least: 1, most: MAX_QUANTITY_MILLIUNIT })
  assertAmount(kind, line.unit_price_kurus)
  assertAmount(kind, line.discount_kurus, { most: calculateLineTotal(line.quantity_milliunit, line.unit_price_kurus) })
  const { subtotalKurus, vatTotalKurus } = calculateLineAmounts(line, mode)
  return { ...line, is_comp: item.is_comp ? 1 : 0, line_total_kurus: subtotalKurus, vat_amount_kurus: vatTotalKurus }
}

function assertAmount(kind: DocumentKind, value: number, { least = 0, most = Infinity } = {}): void {
  if (!Number.isSafeInteger(value) || value < least || value > most) {
    throw new Error(t(`errCore.${kind.name}_amount_invalid`))
  }
}
