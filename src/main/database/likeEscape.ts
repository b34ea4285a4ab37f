import { foldText } from '../../shared/textFold'

/**
 * The condition that a column holds the text in the named parameter, which `likeParam` has made. Folding is what takes
 * the time, so only a text is folded that LIKE by itself can neither rule out nor find.
 */
export function contains(column: string, parameter: string): string {
  const like = (text: string, pattern = `@${parameter}`) => String.raw`${text} LIKE ${pattern} ESCAPE '\'`
  const mayHold = like(column, `rough_pattern(@${parameter})`)
  // A text in plain ASCII can differ from its folded form by its blanks alone.
  const hasOddBlanks = ['  ', '\t', '\n'].map(blanks => `instr(${column}, '${blanks}')`).join(' OR ')
  const mayDiffer = `(length(${column}) < octet_length(${column}) OR instr(@${parameter}, ' ') AND (${hasOddBlanks}))`
  const holdsFolded = `${mayDiffer} AND ${like(`tr_lower(${column})`)}`
  return `(${mayHold} AND (${like(column)} OR ${holdsFolded}))`
}

/** 1 for a name that begins with the text, for the order of a picker: `ORDER BY ${beginsWith('name', 'search')} DESC`. */
export function beginsWith(column: string, parameter: string): string {
  return String.raw`(tr_lower(${column}) LIKE substr(@${parameter}, 2) ESCAPE '\') IS TRUE`
}

export function containsAny(columns: readonly string[], parameter: string): string {
  return `(${columns.map(column => contains(column, parameter)).join(' OR ')})`
}

/**
 * Leaves open each letter that LIKE cannot fold: all beyond ASCII, i (from İ and ı) and k (from the kelvin sign). A
 * blank may stand for several.
 */
export function roughPattern(pattern: string | null): string | null {
  return pattern?.replace(/[ik\P{ASCII}]/gu, '_').replaceAll(' ', '%') ?? null
}

/** Finds the text anywhere, whatever its case; its wildcards match themselves. */
export function likeParam(search: unknown): string {
  return `%${foldText(search).replace(/[\\%_]/g, '\\$&')}%`
}
