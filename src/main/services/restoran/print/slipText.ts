import { todayLocal } from '../../../../shared/dates'
import { getNumberLocale, t } from '../../../i18n'
import { timeOfDay } from '../../../utils/dateUtils'
import { getCompany } from '../../settings/companySettings'
import { formatMoneyWithLabel, getExportCurrencyLabel } from '../../settings/currencySettings'
import { type Alignment, cutTo, type Emphasis, lengthOf, printable, type ReceiptOp, RULE } from './receiptOps'

/** What the slips are composed of. A width is in characters. */

export const BOLD = { bold: true }
export const BIG = { bold: true, big: true }
export const CENTERED = { align: 'center' } as const

/** The printers' code pages lack these signs. */
const SPELLED_OUT = new Map([
  ['₺', 'TL'],
  ['€', 'EUR'],
])

export function money(kurus: number): string {
  const label = getExportCurrencyLabel()
  const amount = (kurus / 100).toLocaleString(getNumberLocale(), { minimumFractionDigits: 2, maximumFractionDigits: 2 })
  return formatMoneyWithLabel(amount, SPELLED_OUT.get(label) ?? label)
}

export function quantity(milliunits: number): string {
  return (milliunits / 1000).toLocaleString(getNumberLocale(), { maximumFractionDigits: 3 })
}

/** 05.03.2026, in every language. */
export function formatDay(day: string): string {
  return day.split('-').reverse().join('.')
}

export function formatDateTime(moment: Date): string {
  return `${formatDay(todayLocal(moment))} ${timeOfDay(moment).slice(0, 5)}`
}

export function wrapText(text: string, width: number): string[] {
  return text
    .normalize('NFC')
    .split('\n')
    .flatMap(paragraph => wrapParagraph(paragraph, width))
}

export function textOps(text: string, width: number, style?: Partial<Emphasis & { align: Alignment }>): ReceiptOp[] {
  return wrapText(text, width).map(line => textOp(line, style))
}

export function textOp(text: string, style?: Partial<Emphasis & { align: Alignment }>): ReceiptOp {
  return { op: 'text', text, align: 'left', bold: false, big: false, ...style }
}

export function pairOp(left: string, right: string, style?: Partial<Emphasis>): ReceiptOp {
  return { op: 'lr', left, right, bold: false, big: false, ...style }
}

/** The label gives way, so that the figure stays whole and on its line. */
export function fittedPair(label: string, figure: string, width: number, style?: Partial<Emphasis>): ReceiptOp {
  return pairOp(cutTo(printable(label), Math.max(1, width - lengthOf(figure) - 1)), figure, style)
}

/** For the lines that only some slips have. */
export function when(condition: unknown, ...ops: ReceiptOp[]): ReceiptOp[] {
  return condition ? ops : []
}

export function headerOps(width: number): ReceiptOp[] {
  const { name, address, phone } = getCompany()
  return [
    ...textOps(name || t('components.sidebar_title'), width, { ...CENTERED, ...BIG }),
    ...[address, phone].flatMap(text => (text ? textOps(text, width, CENTERED) : [])),
    RULE,
  ]
}

function wrapParagraph(paragraph: string, width: number): string[] {
  const lines: string[] = []
  // A word longer than the line comes as several, of which all but the last fill a line each.
  const pieces = paragraph.match(new RegExp(`\\S{1,${width}}`, 'gu')) ?? ['']
  for (const piece of pieces) {
    const joined = `${lines.at(-1)} ${piece}`
    if (lines.length > 0 && lengthOf(joined) <= width) lines[lines.length - 1] = joined
    else lines.push(piece)
  }
  return lines
}
