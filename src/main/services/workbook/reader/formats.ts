/** The formats that every workbook knows by their number alone, first and last of each run. */
const BUILT_IN_DATE_FORMATS = [
  [14, 22],
  [27, 36],
  [45, 47],
  [50, 58],
] as const
const MAX_FORMAT_CHARS = 255
/** Quoted texts, single characters after their sign, and colours, conditions or currencies in brackets. */
const LITERALS = /"[^"]*"|[\\_*].|\[[^[\]]*\]/g

/** A format is the number of a built-in one, or a code like "dd.mm.yyyy". */
export function isDateFormat(format: number | string): boolean {
  if (typeof format === 'number') return BUILT_IN_DATE_FORMATS.some(([from, to]) => format >= from && format <= to)
  const signs = format.slice(0, MAX_FORMAT_CHARS).replace(LITERALS, '')
  // In "0.00 m" the letter is a unit; a date has no places for digits, except for the parts of a second.
  return /[dmyhs]/i.test(signs) && !/[0#?]/.test(signs.replace(/s\.0+/i, ''))
}

/** 10%, as somebody typed it, is kept as 0.1 with such a format. */
export function isPercentFormat(format: number | string): boolean {
  if (typeof format === 'number') return format === 9 || format === 10
  return format.slice(0, MAX_FORMAT_CHARS).replace(LITERALS, '').includes('%')
}
