import { LISTING_TYPE_KEYS, PROPERTY_TYPE_KEYS } from '../../../../shared/labels'
import { type TextKey, t } from '../../../i18n'
import { buildLabelMap, type ImportRow, lookupByLabel, parseImportNumber } from '../../workbook/xlsxHelpers'

/** The cells of the imports. An empty one reads as null, a faulty one ends its row. */

class RowError extends Error {}

interface NumberRule {
  /** 100 turns currency units into kuruş. */
  scale: number
  accepts: (value: number, rounded: number) => boolean
  refusal: TextKey
}

export const AMOUNT: NumberRule = { scale: 100, accepts: value => value >= 0, refusal: 'emlak.imp_err_price_invalid' }
export const COUNT: NumberRule = { scale: 1, accepts: value => value >= 0, refusal: 'emlak.imp_err_number_invalid' }

interface LabelRule<Code extends string> {
  labels: ReadonlyMap<string, Code>
  refusal: TextKey
}

export const PROPERTY_TYPE_MAP = labelRule(PROPERTY_TYPE_KEYS, 'emlak.imp_err_type_invalid')
export const LISTING_MAP = labelRule(LISTING_TYPE_KEYS, 'emlak.imp_err_listing_invalid')

export function refuse(...text: Parameters<typeof t>): never {
  throw new RowError(t(...text))
}

/** What `read` answers, or the first thing that it refuses. */
export function unlessRefused<Outcome>(read: () => Outcome): Outcome | { error: string } {
  try {
    return read()
  } catch (error) {
    if (error instanceof RowError) return { error: error.message }
    throw error
  }
}

export function readNumber<Field extends string>(row: ImportRow<Field>, field: Field, rule: NumberRule): number | null {
  if (!row.text(field)) return null
  const value = parseImportNumber(row.cell(field))!
  const rounded = Math.round(value * rule.scale)
  if (Number.isSafeInteger(rounded) && rule.accepts(value, rounded)) return rounded
  return refuse(rule.refusal, { value: row.text(field) })
}

export function readLabel<Code extends string>(text: string, { labels, refusal }: LabelRule<Code>): Code | null {
  return text ? (lookupByLabel(labels, text) ?? refuse(refusal, { value: text })) : null
}

export function labelRule<Code extends string>(
  keys: Record<Code, TextKey>,
  refusal: TextKey,
  aliases?: Record<string, NoInfer<Code>>,
): LabelRule<Code> {
  return { labels: buildLabelMap(keys, aliases), refusal }
}
