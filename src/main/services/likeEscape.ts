import { foldText } from '../utils/textFold'

/** The argument for `tr_lower(column) LIKE ? ESCAPE '\'`: finds the text anywhere, its wildcards match themselves. */
export function likeParam(search: unknown): string {
  return `%${foldText(search).replace(/[\\%_]/g, '\\$&')}%`
}
