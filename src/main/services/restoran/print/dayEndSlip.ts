/*
 * Turns the summary of one day into the list of print operations for its slip. Small helpers made
 * inside the function fix the paper width and format labels, counts and money; the returned array
 * then sets the order of the sections. Nothing is calculated here: totals and averages are printed
 * as the summary gives them. Sections that depend on sales, guests, deposits or credit drop out
 * when they have nothing to show.
 */
import type { DayEndSummary, PaymentEntry, PrinterSettings } from '../../../../shared/api/restoran'
import { DAY_END_PAYMENT_KEYS, wasUsed } from '../../../../shared/dayEndPayments'
import { labelMap } from '../../../../shared/labels'
import { type TextKey, t } from '../../../i18n'
import { BLANK, type Emphasis, type ReceiptOp, RULE, WIDTHS } from './receiptOps'
import {
  BIG,
  BOLD,
  CENTERED,
  fittedPair,
  formatDateTime,
  formatDay,
  headerOps,
  money,
  quantity,
  textOps,
  when,
} from './slipText'

const PAYMENT_LABELS = labelMap(DAY_END_PAYMENT_KEYS, t)

/**
 * The time of printing is a parameter, so a caller can fix it; the default is taken anew at each
 * call.
 */
export function composeDayEnd(day: DayEndSummary, settings: PrinterSettings, now = new Date()): ReceiptOp[] {
  const width = WIDTHS[settings.width]
  const row = (label: string, value: string, style?: Emphasis) => fittedPair(label, value, width, style)
  const amount = (label: TextKey, kurus: number, style?: Emphasis) => row(t(label), money(kurus), style)
  // The count may be text because complimentary and voided items are counted in milliunits and go
  // through quantity first. A label X with count 3 becomes "X (3)".
  const counted = (label: string, count: number | string, kurus: number) => row(`${label} (${count})`, money(kurus))
  const heading = (title: TextKey) => [RULE, ...textOps(t(title), width, BOLD)]
  // Entries that fail wasUsed get no row. A payment type without a label is printed under its raw
  // key, so its money still shows on the slip.
  const payments = (entries: PaymentEntry[]) =>
    entries
      .filter(wasUsed)
      .map(entry =>
        counted(PAYMENT_LABELS[entry.payment_type] ?? entry.payment_type, entry.sale_count, entry.total_kurus),
      )

  const { deli } = day
  // Decides which figure is the big one: the grand total when the deli sold something, otherwise
  // the total of the tabs. The deli's own payment section depends on it too.
  const hasDeliSales = deli.sale_count > 0
  const openDeposits = { amount: money(day.openDepositKurus), count: day.openDepositTabCount }
  const voidReasons = { withReason: day.voidedItemWithReasonCount, withoutReason: day.voidedItemWithoutReasonCount }
  // The rows passed to when are built before it decides, as they are plain arguments. They must
  // therefore compose without error even when their condition is false, such as the average per
  // guest on a day with no guests.
  return [
    ...headerOps(width),
    ...textOps(t('restoran.gunsonu_receipt_title'), width, { ...CENTERED, ...BOLD }),
    ...textOps(t('restoran.gunsonu_receipt_date', { date: formatDay(day.date) }), width, CENTERED),
    ...textOps(t('restoran.gunsonu_receipt_printed', { date: formatDateTime(now) }), width, CENTERED),
    RULE,
    row(t('restoran.gunsonu_closed_tabs'), String(day.tabCount)),
    ...(hasDeliSales
      ? [
          amount('restoran_rapor.deli_tabs_total', day.totalKurus),
          counted(t('restoran_rapor.deli_total'), deli.sale_count, deli.total_kurus),
          amount('restoran_rapor.deli_grand_total', day.grandTotalKurus, BIG),
        ]
      : [amount('restoran.gunsonu_total', day.totalKurus, BIG)]),
    amount('restoran.gunsonu_average_tab', day.averageTabKurus),
    ...when(
      day.guestTotal > 0,
      row(t('restoran.gunsonu_guests'), String(day.guestTotal)),
      amount('restoran.gunsonu_average_guest', day.averagePerGuestKurus),
    ),

    ...heading('restoran.gunsonu_payments'),
    ...payments(day.payments),
    ...when(!day.payments.some(wasUsed), ...textOps(t('restoran.gunsonu_no_sales'), width)),
    ...when(day.openDepositKurus > 0, ...textOps(t('restoran.gunsonu_open_deposit', openDeposits), width)),
    ...when(hasDeliSales, ...heading('restoran_rapor.deli_payments'), ...payments(deli.payments)),
    ...when(day.cariBreakdown.length > 0, ...heading('restoran.gunsonu_credit_by_cari')),
    ...day.cariBreakdown.map(entry => row(entry.name || t('restoran.gunsonu_unknown_cari'), money(entry.total_kurus))),

    RULE,
    counted(t('restoran.gunsonu_comp'), quantity(day.complimentaryQuantityMilliunit), day.complimentaryValueKurus),
    counted(t('restoran.gunsonu_discount'), day.discountedTabCount, day.discountTotalKurus),
    counted(t('restoran.gunsonu_cancelled_tabs'), day.cancelledTabCount, day.cancelledTabValueKurus),
    counted(t('restoran.gunsonu_voided_items'), quantity(day.voidedItemQuantityMilliunit), day.voidedItemValueKurus),
    ...textOps(t('restoran.gunsonu_voided_reasons', voidReasons), width),
    BLANK,
    ...textOps(t('restoran.gunsonu_receipt_non_fiscal'), width, CENTERED),
  ]
}
