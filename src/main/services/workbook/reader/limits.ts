/**
 * What a stranger's workbook may cost. A file of a few kilobytes can stand for gigabytes, so every step from the packed
 * bytes to the rows has its own bound; each leaves room for a full sheet of twenty columns.
 */
const MB = 1024 * 1024

export const MAX_ROWS = 100_000
/** What stands further to the right is left out. */
export const MAX_COLUMNS = 256
/** No spreadsheet program writes more into a cell. */
export const MAX_CELL_CHARS = 32_767
/** For one tag or one text, as written: a full cell in which every character is an escape. */
export const MAX_TOKEN_CHARS = 8 * MAX_CELL_CHARS
export const MAX_SHEET_BYTES = 100 * MB
/** Most of them may belong to sheets that are not read. */
export const MAX_SHARED_TEXTS_BYTES = 256 * MB
/** For the lists of tabs, parts and styles, which are kept whole. */
export const MAX_LIST_BYTES = 16 * MB

/** For all sheets that are read, together. */
const TOTALS = {
  xmlChars: MAX_SHEET_BYTES,
  tags: 10_000_000,
  escapes: 2_000_000,
  /** Only those with a value. */
  rows: MAX_ROWS,
  /** With the empty ones before a value. */
  cells: 2_500_000,
  /** Different ones. */
  sharedTexts: 750_000,
  /** Texts as the rows hold them. */
  textChars: 16 * MB,
}

/** The file may be sound, but an import does not take that much. */
export class TooMuchData extends Error {}

export class Budget {
  private readonly left = { ...TOTALS }

  spend(what: keyof typeof TOTALS, amount = 1): void {
    this.left[what] -= amount
    if (this.left[what] < 0) throw new TooMuchData(`More than ${TOTALS[what]} ${what}`)
  }
}
