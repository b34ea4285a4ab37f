import type { Property } from '../../../../shared/api/emlak'
import type { CashPaymentType } from '../../../../shared/api/kasa'
import { type TextKey, t } from '../../../i18n'
import { addDays, addMonths, monthKey } from '../../../utils/dateUtils'
import {
  type ImportRow,
  PAID_TYPE_ALIASES,
  PAID_TYPE_KEYS,
  parseImportDate,
  type SheetValue,
} from '../../workbook/xlsxHelpers'
import { rentTerms } from '../rent/collecting'
import type { RentMonth } from '../rent/monthStatus'
import { monthOf } from '../rent/months'
import { labelRule, readLabel, readNumber, refuse } from './cells'
import type { Template } from './templates'

const HEADINGS = {
  property: 'emlak.imp_rent_col_property',
  period: 'emlak.imp_rent_col_period',
  paid: 'emlak.imp_rent_col_paid',
  total: 'emlak.imp_rent_col_period_total',
  date: 'emlak.imp_rent_col_date',
  paymentType: 'emlak.imp_rent_col_pay_type',
} as const
export type RentField = keyof typeof HEADINGS

export const RENT_TEMPLATE: Template<RentField> = {
  fileName: 'emlak-gecmis-kira-sablonu.xlsx',
  note: 'emlak.imp_rent_note',
  headings: HEADINGS,
  samples: () => [
    {
      property: t('emlak.imp_rent_sample_property'),
      period: '2025-03',
      paid: 25_000,
      total: 25_000,
      date: '2025-03-05',
      paymentType: t('payment_type.cash'),
    },
  ],
}

const RENT_PAYMENT_TYPES = labelRule(PAID_TYPE_KEYS, 'emlak.imp_rent_err_pay_type_invalid', PAID_TYPE_ALIASES)

const MAX_MONTHS_IN_ADVANCE = 3
const YEAR_FIRST = /^(?<year>\d{4})[-/.](?<month>\d{1,2})$/
const MONTH_FIRST = /^(?<month>\d{1,2})[-/.](?<year>\d{4})$/
const ISO_DATE = /^\d{4}-\d{1,2}-\d{1,2}([T ]|$)/
const SERIAL_DAYS = { first: 20_000, last: 80_000, dayZero: '1899-12-30' }

/** One amount received for one month, as far as its row alone can tell. */
export interface RentRow {
  property: Property
  month: RentMonth
  date: string
  payKurus: number
  /** The month's total, where the row names one. */
  askedKurus: number | null
  paymentType: CashPaymentType | null
}

interface RentBooks {
  propertiesNamed: (name: string) => Property[]
  statusOf: (property: Property, ym: string) => RentMonth
  today: string
}

export function readRentRow(row: ImportRow<RentField>, { propertiesNamed, statusOf, today }: RentBooks): RentRow {
  const property = findRented(row.text('property'), propertiesNamed)
  const period =
    parseRentPeriod(row.cell('period')) ?? refuse('emlak.imp_rent_err_period_invalid', { value: row.text('period') })
  const month = statusOf(property, period)
  const payKurus =
    readAmount(row, 'paid', 'emlak.imp_rent_err_amount_invalid') ??
    refuse('emlak.imp_rent_err_amount_invalid', { value: '' })
  const askedKurus = readAmount(row, 'total', 'emlak.imp_rent_err_total_invalid')
  if (askedKurus && rentTerms(property, month, askedKurus).exceedsAgreedRent) {
    const amounts = { total: plainAmount(askedKurus), rent: plainAmount(property.rent_amount_kurus) }
    refuse('emlak.imp_rent_err_total_exceeds_rent', amounts)
  }
  const date = parseRentDate(row.cell('date')) ?? refuse('emlak.imp_rent_err_date_invalid', { value: row.text('date') })
  if (date > today) refuse('emlak.imp_rent_err_date_future', { value: date })
  if (addMonths(monthOf(date), MAX_MONTHS_IN_ADVANCE) < period) {
    refuse('emlak.imp_rent_err_date_far', { value: date, period })
  }
  const paymentType = readLabel(row.text('paymentType'), RENT_PAYMENT_TYPES)
  if (paymentType === 'cek') refuse('emlak.imp_rent_err_cheque')
  return { property, month, date, payKurus, askedKurus, paymentType }
}

export function parseRentPeriod(cell: SheetValue): string | null {
  const text = String(cell).trim()
  // A spreadsheet makes a date of a typed 2025-03, and 2025.1 of a typed 2025.10.
  if (ISO_DATE.test(text)) return parseImportDate(text)?.slice(0, 7) ?? null
  if (typeof cell === 'number' && /^\d{4}\.\d$/.test(text)) return text.endsWith('1') ? `${text.slice(0, 4)}-10` : null
  const parts = (text.match(YEAR_FIRST) ?? text.match(MONTH_FIRST))?.groups
  const [year, month] = [Number(parts?.year), Number(parts?.month)]
  return year >= 1000 && month >= 1 && month <= 12 ? monthKey(year, month) : null
}

export function parseRentDate(cell: SheetValue): string | null {
  if (typeof cell === 'string') return cell.includes('-') && !ISO_DATE.test(cell.trim()) ? null : parseImportDate(cell)
  return cell >= SERIAL_DAYS.first && cell <= SERIAL_DAYS.last ? addDays(SERIAL_DAYS.dayZero, Math.floor(cell)) : null
}

/** For messages: 25000.00 in every language. */
export function plainAmount(kurus: number): string {
  return (kurus / 100).toFixed(2)
}

function findRented(name: string, propertiesNamed: RentBooks['propertiesNamed']): Property {
  if (!name) refuse('emlak.imp_rent_err_property_empty')
  const [property, namesake] = propertiesNamed(name)
  if (!property) refuse('emlak.imp_rent_err_property_not_found', { value: name })
  if (namesake) refuse('emlak.imp_rent_err_property_ambiguous', { value: name })
  if (property.transaction_status !== 'kiralandi') refuse('emlak.imp_rent_err_not_rented', { value: name })
  if (!property.rent_amount_kurus) refuse('emlak.imp_rent_err_rent_undefined', { value: name })
  return property
}

function readAmount(row: ImportRow<RentField>, field: RentField, refusal: TextKey): number | null {
  return readNumber(row, field, { scale: 100, accepts: (_, kurus) => kurus > 0, refusal })
}
