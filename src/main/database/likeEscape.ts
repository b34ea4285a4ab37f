import { foldText } from '../../shared/textFold'

/** The condition that a column holds the text in the named parameter, which `likeParam` has made. */
export function contains(column: string, parameter: string): string {
  return String.raw`tr_lower(${column}) LIKE @${parameter} ESCAPE '\'`
}

/** Finds the text anywhere, whatever its case; its wildcards match themselves. */
export function likeParam(search: unknown): string {
  return `%${foldText(search).replace(/[\\%_]/g, '\\$&')}%`
}
