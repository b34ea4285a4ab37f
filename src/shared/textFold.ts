/**
 * The fold behind every search and name comparison: İ, I and ı count as i, then lower case without language
 * rules. So "iced" finds "Iced Tea" on a Turkish computer and "incir" finds "İNCİR" on an English one.
 */
export function foldText(value: unknown): string {
  return String(value ?? '')
    .replace(/[İIı]/g, 'i')
    .toLowerCase()
}
