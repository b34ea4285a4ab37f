import { foldText } from '../../shared/textFold'

/**
 * The condition that a column holds the text in the named parameter, which `likeParam` has made. Folding is what takes
 * the time, so a text that is all ASCII is left to LIKE, which folds that by itself.
 */
export function contains(column: string, parameter: string): string {
  const folded = `iif(length(${column}) < octet_length(${column}), tr_lower(${column}), ${column})`
  return String.raw`${folded} LIKE @${parameter} ESCAPE '\'`
}

/** Finds the text anywhere, whatever its case; its wildcards match themselves. */
export function likeParam(search: unknown): string {
  return `%${foldText(search).replace(/[\\%_]/g, '\\$&')}%`
}
