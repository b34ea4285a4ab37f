import type { PassedOverReason } from '../../../shared/api/files'
import { isValidCalendarDate } from '../../../shared/dates'
import { PAYMENT_TYPE_KEYS } from '../../../shared/labels'
import { parseLocaleNumber } from '../../../shared/parseNumber'
import { foldText } from '../../../shared/textFold'
import { getNumberLocale, type TextKey, translationsFor } from '../../i18n'
import type { SheetValue } from './readWorkbook'

/** Both languages' words for it, so a template is recognised whichever language it was written in. */
const SAMPLE_NOTES = ['içe aktarılmaz', 'not imported'].map(foldText)

/** "Toplam Gıda" is a supplier, so nothing but a colon and a count like "12 kayıt" may follow. */
const TOTALS = /^((genel |ara )?toplam|(grand |sub)?total) ?:?( \d+ \p{L}+)?$/u

/** Why a row stays out although nothing is wrong with it. */
export function reasonToPassOver(row: SheetValue[]): PassedOverReason | null {
  const texts = row.map(cell => foldText(cell).trim()).filter(text => text !== '')
  if (texts.length === 0) return 'blank'
  if (TOTALS.test(texts[0]!)) return 'totals'
  return texts.some(text => SAMPLE_NOTES.some(note => text.includes(note))) ? 'samples' : null
}

export function normalizeHeaderCell(cell: SheetValue | undefined): string {
  return foldText(cell).trim()
}

/**
 * The column headed by one of the texts, else -1. A heading may go on after the text ("Opening Balance (TL)"), but
 * an exact one wins wherever it stands.
 */
export function findHeaderIndex(header: string[], candidates: string[]): number {
  const texts = candidates.map(foldText)
  for (const matches of [
    (cell: string, text: string) => cell === text,
    (cell: string, text: string) => cell.startsWith(text),
  ]) {
    for (const text of texts) {
      const index = header.findIndex(cell => matches(cell, text))
      if (index >= 0) return index
    }
  }
  return -1
}

/** The left-most column headed by exactly one of the texts, tried in their order, else -1. */
export function findWholeHeaderIndex(header: string[], candidates: string[]): number {
  const text = candidates.map(foldText).find(candidate => header.includes(candidate))
  return text === undefined ? -1 : header.indexOf(text)
}

/** How a row of a file can have been paid: on account is no payment. */
const { cari: _onAccount, ...PAID_TYPE_KEYS } = PAYMENT_TYPE_KEYS

export { PAID_TYPE_KEYS }
export const PAID_TYPE_ALIASES = { 'havale/eft': 'transfer', cheque: 'cek' } as const

/** Folded labels and the stored values that they stand for. */
type LabelLookup<Code extends string> = ReadonlyMap<string, Code>

/** Knows each value by its label in every language, by itself and by the given other words. */
export function buildLabelMap<Code extends string>(
  keys: Record<Code, TextKey>,
  aliases: Record<string, Code> = {},
): LabelLookup<Code> {
  const lookup = new Map<string, Code>()
  for (const [code, key] of Object.entries(keys) as [Code, TextKey][]) {
    for (const label of [code, ...translationsFor(key)]) lookup.set(foldText(label), code)
  }
  for (const [label, code] of Object.entries(aliases)) lookup.set(foldText(label), code)
  return lookup
}

export function lookupByLabel<Code extends string>(lookup: LabelLookup<Code>, cell: SheetValue): Code | undefined {
  return lookup.get(foldText(cell).trim())
}

/** null for an empty cell, NaN for a text that is no number. */
export function parseImportNumber(cell: SheetValue | null | undefined): number | null {
  if (cell === null || cell === undefined || cell === '') return null
  return typeof cell === 'number' ? cell : (parseLocaleNumber(cell, getNumberLocale()) ?? Number.NaN)
}

const YEAR_FIRST = /^(?<year>\d{4})-(?<month>\d{1,2})-(?<day>\d{1,2})/
const DAY_FIRST = /^(?<day>\d{1,2})[./](?<month>\d{1,2})[./](?<year>\d{4})$/

/** The business date in a cell, YYYY-MM-DD, or null. A plain number is no date, whatever day Excel would make of it. */
export function parseImportDate(cell: SheetValue): string | null {
  if (typeof cell === 'number') return null
  const text = cell.trim()
  const parts = (text.match(YEAR_FIRST) ?? text.match(DAY_FIRST))?.groups
  if (!parts || Number(parts.year) < 100) return null
  const date = `${parts.year}-${parts.month!.padStart(2, '0')}-${parts.day!.padStart(2, '0')}`
  return isValidCalendarDate(date) ? date : null
}
