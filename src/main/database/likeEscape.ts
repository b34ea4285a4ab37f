import { foldText } from '../../shared/textFold'

/**
 * The condition that a column holds the text in the named parameter, which `likeParam` has made. Folding is what takes
 * the time, so only a text is folded that LIKE by itself can neither rule out nor find.
 */
export function contains(column: string, parameter: string): string {
  const like = (text: string, pattern = `@${parameter}`) => String.raw`${text} LIKE ${pattern} ESCAPE '\'`
  const mayHold = like(column, `rough_pattern(@${parameter})`)
  const holdsFolded = `length(${column}) < octet_length(${column}) AND ${like(`tr_lower(${column})`)}`
  return `(${mayHold} AND (${like(column)} OR ${holdsFolded}))`
}

/** 1 for a name that begins with the text, for the order of a picker: `ORDER BY ${beginsWith('name', 'search')} DESC`. */
export function beginsWith(column: string, parameter: string): string {
  return String.raw`(tr_lower(${column}) LIKE substr(@${parameter}, 2) ESCAPE '\') IS TRUE`
}

export function containsAny(columns: readonly string[], parameter: string): string {
  return `(${columns.map(column => contains(column, parameter)).join(' OR ')})`
}

/** Leaves open each letter that LIKE cannot fold: all beyond ASCII, i (from İ and ı) and k (from the kelvin sign). */
export function roughPattern(pattern: string | null): string | null {
  return pattern?.replace(/[ik\P{ASCII}]/gu, '_') ?? null
}

/** Finds the text anywhere, whatever its case; its wildcards match themselves. */
export function likeParam(search: unknown): string {
  return `%${foldText(search).replace(/[\\%_]/g, '\\$&')}%`
}
