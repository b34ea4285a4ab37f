import type { CashAccount } from '../../../shared/api/kasa'
import { type DocumentDetail, documentDate, type PaymentType } from '../../../shared/api/trade'
import { calculateNetLineTotal } from '../../../shared/lineAmounts'
import { t } from '../../i18n'
import { nonNegativeAmountError, rateError } from '../../kit/checks'
import { suggestCashAccountId } from '../../utils/cashAccountSuggest'
import { todayStr } from '../../utils/dates'
import type { OrderInput, OrderKind } from '../kinds'
import { emptyOrderLine, lineField, type OrderLine, parseLine, storedOrderLine } from './orderLines'

export interface OrderValues {
  date: string
  payment_type: PaymentType
  cari_account_id: string
  /** Null follows the payment type until the user chooses; empty leaves the choice to the core. */
  cash_account_id: string | null
  description: string
  check_no: string
  check_drawer: string
  check_bank: string
  check_due_date: string
  lines: OrderLine[]
}

export interface Refusal {
  /** The name of the control that can mend it. */
  field: string
  message: string
}

/** A new document's values, or those of a stored one. */
export function startValues(stored?: DocumentDetail): OrderValues {
  return {
    date: stored ? documentDate(stored).slice(0, 10) : todayStr(),
    payment_type: stored?.payment_type ?? 'cash',
    cari_account_id: String(stored?.cari_account_id ?? ''),
    cash_account_id: stored ? '' : null,
    description: stored?.description ?? '',
    check_no: stored?.check_no ?? '',
    check_drawer: stored?.check_drawer ?? '',
    check_bank: stored?.check_bank ?? '',
    check_due_date: stored?.check_due_date?.slice(0, 10) ?? '',
    lines: stored?.items.length ? stored.items.map(storedOrderLine) : [emptyOrderLine()],
  }
}

/** The core keeps a cheque that is no longer pending, and refuses an edit that would change it. */
export function isCheckLocked(stored: DocumentDetail | undefined): boolean {
  return Boolean(stored?.check_status) && stored?.check_status !== 'pending'
}

export function entersCashBook(paymentType: PaymentType): boolean {
  return paymentType !== 'cari' && paymentType !== 'cek'
}

export function cashAccountOf(values: OrderValues, kind: OrderKind, accounts: readonly CashAccount[]): string {
  return values.cash_account_id ?? suggestCashAccountId(accounts, values.payment_type, kind.direction)
}

/** Everything that stops a save, the first to be told first. */
export function* refusalsOf(values: OrderValues, { checkLocked }: { checkLocked: boolean }): Generator<Refusal> {
  const { payment_type, lines } = values
  for (const line of lines) {
    const message = rateError(line.vat_rate)
    if (message) yield { field: lineField(line, 'vat_rate'), message }
  }
  if (payment_type === 'cari' && !values.cari_account_id) {
    yield { field: 'cari_account_id', message: t('common.cari_required') }
  }
  if (payment_type === 'cek' && !checkLocked) {
    if (!values.check_drawer.trim()) yield { field: 'check_drawer', message: t('common.check_drawer_required') }
    if (!values.check_due_date) yield { field: 'check_due_date', message: t('common.check_due_required') }
  }
  const sent = sentLines(lines)
  for (const line of lines) {
    // Left out, such a line would make the booked total another than the shown one.
    const counts = sent.length === 0 || calculateNetLineTotal(parseLine(line)) !== 0
    if (!line.product_id && counts)
      yield { field: lineField(line, 'product_id'), message: t('common.product_required') }
  }
  for (const line of sent) {
    const message = t('common.amount_invalid')
    if (parseLine(line).quantity_milliunit <= 0) yield { field: lineField(line, 'quantity'), message }
    // An article without a price would leave for nothing unseen. Whoever gives it away types the 0.
    if (!line.unit_price.trim() || nonNegativeAmountError(line.unit_price)) {
      yield { field: lineField(line, 'unit_price'), message }
    }
  }
}

export function toOrderInput(values: OrderValues, kind: OrderKind, accounts: readonly CashAccount[]): OrderInput {
  const { payment_type } = values
  const ofCheck = (text: string) => (payment_type === 'cek' && text.trim()) || null
  const input = {
    payment_type,
    cash_account_id: (entersCashBook(payment_type) && Number(cashAccountOf(values, kind, accounts))) || null,
    cari_account_id: Number(values.cari_account_id) || null,
    description: values.description.trim() || null,
    check_no: ofCheck(values.check_no),
    check_drawer: ofCheck(values.check_drawer),
    check_bank: ofCheck(values.check_bank),
    check_due_date: ofCheck(values.check_due_date),
    items: sentLines(values.lines).map(parseLine),
  }
  return { ...input, [kind.dateField]: values.date } as OrderInput
}

function sentLines(lines: readonly OrderLine[]): OrderLine[] {
  return lines.filter(line => line.product_id)
}
