/*
 * Composes the three slips, a customer's receipt, a kitchen slip and a test print, as lists of
 * operations; nothing is printed here. Each composer looks up the characters per line from the
 * paper width and hands that number down, so wrapping happens before an operation exists. Amounts
 * come in kurus and quantities in thousandths, and they become text only here. The totals are
 * taken from the tab as they stand and are not added up again from its items.
 */
import type { OpenTab, OpenTabDetail, PrinterSettings, ReceiptPrinter, TabItem } from '../../../../shared/api/restoran'
import { labelOf, PAYMENT_TYPE_LABELS } from '../../../constants'
import { getNumberLocale, t, tableCaption } from '../../../i18n'
import { BLANK, lengthOf, type ReceiptOp, RULE, WIDTHS } from './receiptOps'
import {
  BIG,
  BOLD,
  CENTERED,
  fittedPair,
  formatDateTime,
  headerOps,
  money,
  pairOp,
  quantity,
  textOp,
  textOps,
  when,
  wrapText,
} from './slipText'
import type { CleanTicket } from './ticket'

/**
 * Counts towards the line's width, so text that is wrapped has to leave room for it.
 */
const INDENT = '  '
/**
 * 123456 kurus, or 1234.56, is large enough to show the thousands separator as well as the
 * decimals.
 */
const TEST_AMOUNT_KURUS = 1_234_56

/**
 * The arguments of `when` are evaluated even if its condition fails. So `paidOps` also runs for a
 * tab without payments, and the footer must be a string, though it may be empty.
 */
export function composeReceipt(tab: OpenTabDetail, settings: ReceiptPrinter, now = new Date()): ReceiptOp[] {
  const width = WIDTHS[settings.width]
  return [
    ...headerOps(width),
    ...textOps(t('restoran.receipt_title'), width, { ...CENTERED, ...BOLD }),
    ...textOps(tableCaption('restoran.receipt_table', tab.table_no), width),
    ...tabInfoOps(tab, width, now),
    RULE,
    ...tab.items.flatMap(item => billedItemOps(item, width)),
    RULE,
    ...totalOps(tab),
    ...when(tab.paid_kurus > 0, ...paidOps(tab, width)),
    BLANK,
    ...when(settings.footer, ...textOps(settings.footer, width, CENTERED)),
    ...textOps(t('restoran.receipt_non_fiscal'), width, CENTERED),
  ]
}

/**
 * Expects a ticket that sanitizeTicket has been through, since quantities are formatted here
 * without a check. Big text is only double height, so it wraps at the same width as the rest.
 */
export function composeKitchenSlip(ticket: CleanTicket, settings: PrinterSettings, now = new Date()): ReceiptOp[] {
  const width = WIDTHS[settings.width]
  return [
    ...textOps(t('restoran.kitchen_slip_title'), width, { ...CENTERED, ...BIG }),
    ...textOps(tableCaption('restoran.receipt_table', ticket.table_no), width, BIG),
    ...tabInfoOps(ticket, width, now),
    RULE,
    ...ticket.items.flatMap(item => [
      ...textOps(`${quantity(item.quantity_milliunit)} x ${item.product_name}`, width, BIG),
      ...itemNoteOps(item.item_note, width),
    ]),
    RULE,
  ]
}

export function composeTest(settings: PrinterSettings, now = new Date()): ReceiptOp[] {
  const width = WIDTHS[settings.width]
  return [
    ...textOps(t('restoran.test_print_title'), width, { ...CENTERED, ...BIG }),
    ...textOps(formatDateTime(now), width, CENTERED),
    RULE,
    ...textOps(t('restoran.test_print_body'), width),
    RULE,
    pairOp(t('restoran.receipt_total'), money(TEST_AMOUNT_KURUS), BOLD),
  ]
}

/**
 * A guest count of null or 0 and an empty note leave out their lines.
 */
function tabInfoOps({ guest_count, notes }: Pick<OpenTab, 'guest_count' | 'notes'>, width: number, now: Date) {
  return [
    ...textOps(t('restoran.receipt_date', { date: formatDateTime(now) }), width),
    ...(guest_count ? textOps(t('restoran.guest_receipt', { count: guest_count }), width) : []),
    ...(notes ? textOps(t('restoran.note_receipt_tab', { note: notes }), width, BOLD) : []),
  ]
}

/**
 * Wrapping drops the blanks at the start of a line, so the indent is added afterwards, to each
 * line. On 58 mm paper that leaves 32 - 2 = 30 characters for the note.
 */
function itemNoteOps(note: string | null, width: number): ReceiptOp[] {
  if (!note) return []
  return wrapText(t('restoran.note_receipt_item', { note }), width - INDENT.length).map(line =>
    textOp(INDENT + line, BOLD),
  )
}

function billedItemOps(item: TabItem, width: number): ReceiptOp[] {
  const count = `${INDENT}${quantity(item.quantity_milliunit)} x ${money(item.unit_price_kurus)}`
  const amount = money(item.gross_kurus)
  // The 1 is the blank that must part the two. At 32 characters, a count of 20 and an amount of 11
  // just fit; with an amount of 12 they need 33, and the amount moves to a line of its own, still
  // at the right edge.
  const isOneLine = lengthOf(count) + 1 + lengthOf(amount) <= width
  return [
    ...textOps(item.product_name, width, BOLD),
    ...(isOneLine ? [pairOp(count, amount)] : [textOp(count), pairOp('', amount)]),
    ...itemNoteOps(item.item_note, width),
    ...when(
      item.is_comp || item.discount_kurus > 0,
      pairOp(INDENT + discountLabel(item), deduction(item.discount_kurus), { bold: item.is_comp }),
    ),
  ]
}

/**
 * A percentage is stored in hundredths: 1250 reads as 12.5. Types other than comp and percent get
 * the plain label.
 */
function discountLabel({ discount_type, discount_value }: TabItem): string {
  if (discount_type === 'comp') return t('restoran.receipt_line_comp')
  if (discount_type !== 'percent') return t('restoran.receipt_line_discount')
  const percent = ((discount_value ?? 0) / 100).toLocaleString(getNumberLocale(), { maximumFractionDigits: 2 })
  return t('restoran.receipt_line_discount_pct', { percent })
}

/** Menu prices include their VAT, so its line adds nothing to the total. */
function totalOps(tab: OpenTabDetail): ReceiptOp[] {
  const discountKurus = tab.discount_total_kurus - tab.comp_total_kurus
  return [
    ...when(tab.discount_total_kurus > 0, pairOp(t('restoran.receipt_subtotal'), money(tab.gross_kurus))),
    ...when(discountKurus > 0, pairOp(t('restoran.receipt_discount'), deduction(discountKurus))),
    ...when(tab.comp_total_kurus > 0, pairOp(t('restoran.receipt_comp'), deduction(tab.comp_total_kurus))),
    pairOp(t('restoran.receipt_total'), money(tab.total_kurus), BIG),
    ...when(tab.vat_total_kurus > 0, pairOp(t('restoran.receipt_vat_included'), money(tab.vat_total_kurus))),
  ]
}

function paidOps(tab: OpenTabDetail, width: number): ReceiptOp[] {
  // Cancelled deposits are not listed.
  const deposits = tab.payments.filter(deposit => !deposit.is_cancelled)
  return [
    ...deposits.map(({ payment_type, amount_kurus }) => {
      const type = labelOf(PAYMENT_TYPE_LABELS, payment_type)
      // The payment type's label varies in length, so it is the part to be cut: beside a figure of
      // 9 characters on a 32-character line, 22 remain for it.
      return fittedPair(INDENT + t('restoran.receipt_deposit', { type }), money(amount_kurus), width)
    }),
    pairOp(t('restoran.receipt_paid'), money(tab.paid_kurus)),
    pairOp(t('restoran.receipt_remaining'), money(tab.remaining_kurus), BOLD),
  ]
}

/**
 * Expects a positive amount, as the tab and its items hold them.
 */
function deduction(kurus: number): string {
  return `-${money(kurus)}`
}
