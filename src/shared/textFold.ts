/**
 * The fold behind every search and name comparison: İ, I and ı count as i, then lower case without language
 * rules. So "iced" finds "Iced Tea" on a Turkish computer and "incir" finds "İNCİR" on an English one. Blanks count
 * as they show.
 */
export function foldText(value: unknown): string {
  return singleSpaced(String(value ?? ''))
    .replace(/[İIı]/g, 'i')
    .toLowerCase()
}

/** The text as a list shows it: several blanks, a tab or a line break look like one blank. */
export function singleSpaced(text: string): string {
  return text.replace(/\s{2,}|[^\S ]/g, ' ')
}

const PLAIN: Record<string, string> = { ç: 'c', ğ: 'g', ö: 'o', ş: 's', ü: 'u' }

/** For searches typed without Turkish letters: "corba" finds "Çorba". */
export function foldTextAscii(value: unknown): string {
  return foldText(value).replace(/[çğöşü]/g, letter => PLAIN[letter]!)
}

/** For a picker: names that begin with the text come before those that only hold it. */
export function beginningFirst<Item extends { name: string }>(items: readonly Item[], text: string): Item[] {
  const folded = foldTextAscii(text)
  const begins = (item: Item) => foldTextAscii(item.name).startsWith(folded)
  return [...items.filter(begins), ...items.filter(item => !begins(item))]
}
