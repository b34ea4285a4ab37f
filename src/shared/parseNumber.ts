const CURRENCY = /^(?:[₺$€£¥]|TRY|TL|USD|EUR|GBP|CHF|JPY|RUB)/i
const CURRENCY_AT_END = /(?:[₺$€£¥]|TRY|TL|USD|EUR|GBP|CHF|JPY|RUB)$/i
const CORE = /^[\d.,\s'’]+$/

interface Separators {
  decimal: string
  group: string
}
const separatorsByLocale = new Map<string, Separators>()

export function getSeparators(locale: string): Separators {
  let found = separatorsByLocale.get(locale)
  if (!found) {
    const parts = new Intl.NumberFormat(locale).formatToParts(1234567.8)
    found = {
      decimal: parts.find(part => part.type === 'decimal')?.value ?? '.',
      group: parts.find(part => part.type === 'group')?.value ?? ',',
    }
    separatorsByLocale.set(locale, found)
  }
  return found
}

/** The one rule for typed numbers and spreadsheet text; null when the text is no number. */
export function parseLocaleNumber(input: unknown, locale: string): number | null {
  if (input === null || input === undefined) return null
  const { core, negative } = stripEdges(String(input))
  if (!CORE.test(core)) return null
  const plain = toPlainDecimal(core.replace(/[\s'’]/g, ''), getSeparators(locale).decimal)
  if (plain === null || !/^\d+(\.\d+)?$/.test(plain)) return null
  return negative ? -Number(plain) : Number(plain)
}

/** Takes blanks, currency units and one leading sign away from the edges. */
function stripEdges(text: string): { core: string; negative: boolean } {
  let core = text.trimStart()
  let sign = ''
  for (;;) {
    const unit = core.match(CURRENCY)
    if (unit) core = core.slice(unit[0].length).trimStart()
    else if (!sign && /^[-+−]/.test(core)) {
      sign = core.charAt(0)
      core = core.slice(1).trimStart()
    } else break
  }
  core = core.trimEnd()
  for (let unit = core.match(CURRENCY_AT_END); unit; unit = core.match(CURRENCY_AT_END)) {
    core = core.slice(0, -unit[0].length).trimEnd()
  }
  return { core, negative: sign === '-' || sign === '−' }
}

function toPlainDecimal(digits: string, localeDecimal: string): string | null {
  const comma = digits.lastIndexOf(',')
  const point = digits.lastIndexOf('.')
  if (comma < 0 && point < 0) return digits
  if (comma >= 0 && point >= 0) {
    const [decimal, group] = comma > point ? [',', '.'] : ['.', ',']
    return digits.replaceAll(group, '').replace(decimal, '.')
  }
  const separator = comma >= 0 ? ',' : '.'
  const groups = digits.split(separator)
  if (groups.length > 2) return isGrouping(groups) ? groups.join('') : null
  const [head = '', tail = ''] = groups
  const grouped = separator !== localeDecimal && /^\d{3}$/.test(tail) && /^\d{1,3}$/.test(head) && head !== '0'
  return grouped ? head + tail : `${head}.${tail}`
}

function isGrouping(groups: string[]): boolean {
  const [first = '', ...rest] = groups
  return (
    first.length >= 1 &&
    first.length <= 3 &&
    rest.every(group => group.length === 2 || group.length === 3) &&
    rest.at(-1)?.length === 3
  )
}
