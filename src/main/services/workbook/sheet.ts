import { getDateLocale, t } from '../../i18n'
import { getLetterheadLines } from '../settings/companySettings'

interface MoneyCell {
  __money: true
  v: number
}
interface QuantityCell {
  __qty: true
  v: number
}
/** Empty, a text, a plain number, or a number marked by `money` or `qty`. */
export type SheetCell = string | number | null | undefined | MoneyCell | QuantityCell

/** What every sheet builder returns: the rows from the top, and which of them are headings. */
export interface SheetDef {
  rows: SheetCell[][]
  /** The column header row, counted from 0 within `rows`; none on a sheet of totals. */
  headerRowIndex?: number
  /** Rows whose first cell names a section or a total. */
  labelRows?: number[]
  /** For a title over running text: the width of the one column, in characters. Longer lines wrap. */
  proseWidth?: number
}

/** A sheet as it is written: the letterhead stands on top and has moved everything else down. */
export interface Worksheet {
  rows: SheetCell[][]
  letterheadRowCount: number
  headerRowIndex: number | null
  labelRows: ReadonlySet<number>
  proseWidth?: number
}

/** An amount in currency units: a number cell with the money format. */
export const money = (value: number): MoneyCell => ({ __money: true, v: value })
/** A quantity: a number cell without a format, so 1.5 kg and 12 pieces both read naturally. */
export const qty = (value: number): QuantityCell => ({ __qty: true, v: value })

const kurusToTL = (kurus: number) => kurus / 100
/** The money cell of an amount as it is stored. */
export const lira = (kurus: number) => money(kurusToTL(kurus))
export const milliunitToQty = (milliunits: number) => milliunits / 1000

/** The cell of a quantity as it is stored. */
export const quantityCell = (milliunits: number) => qty(milliunitToQty(milliunits))

/** The first four rows of a titled sheet: title, time of writing, filter, blank. */
export function buildHeaderRows(title: string, filter?: string | null): SheetCell[][] {
  return [
    [title],
    [`${t('export.created_at')}: ${new Date().toLocaleString(getDateLocale())}`],
    [`${t('export.filter_label')}: ${filter || t('export.filter_all')}`],
    [],
  ]
}

export function buildStyledWorksheet(sheet: SheetDef & { letterhead?: boolean }): Worksheet {
  const letterhead = sheet.letterhead ? getLetterheadLines() : []
  const top: SheetCell[][] = letterhead.length > 0 ? [...letterhead.map(line => [line]), []] : []
  return {
    rows: top.concat(sheet.rows),
    letterheadRowCount: top.length,
    headerRowIndex: sheet.headerRowIndex === undefined ? null : sheet.headerRowIndex + top.length,
    labelRows: new Set(sheet.labelRows?.map(row => row + top.length)),
    proseWidth: sheet.proseWidth,
  }
}
