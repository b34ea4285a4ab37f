/**
 * The fold behind every search and name comparison: İ, I and ı count as i, then lower case without language
 * rules. So "iced" finds "Iced Tea" on a Turkish computer and "incir" finds "İNCİR" on an English one.
 */
export function foldText(value: unknown): string {
  return String(value ?? '')
    .replace(/[İIı]/g, 'i')
    .toLowerCase()
}

const PLAIN: Record<string, string> = { ç: 'c', ğ: 'g', ö: 'o', ş: 's', ü: 'u' }

/** For searches typed without Turkish letters: "corba" finds "Çorba". */
export function foldTextAscii(value: unknown): string {
  return foldText(value).replace(/[çğöşü]/g, letter => PLAIN[letter]!)
}
