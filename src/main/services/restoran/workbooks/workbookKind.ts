import type { TextKey } from '../../../i18n'
import type { ImportRow, SheetCell } from '../../workbook/xlsxHelpers'

/** What the menu's and the costing's workbook each have to say about themselves; the rest they share. */

/** Names the workbook's folder and files, and begins the keys of its texts. */
export type WorkbookArea = 'menu' | 'maliyet'

export interface DataSheet<Field extends string, Row> {
  name: TextKey
  /** The headings, in the order in which they are written. */
  columns: Record<Field, TextKey>
  required: Field[]
  /** Fields in which a cell that shows 10% is 10. */
  percents?: Field[]
  exportRows(): Partial<Record<Field, SheetCell>>[]
  /** `sample` gives a text with the note by which an import knows to skip its row. */
  sampleRows(sample: (text: TextKey) => string): Partial<Record<Field, SheetCell>>[]
  /** Throws the refusal of the first rule that the row breaks. */
  readRow(row: ImportRow<Field>): Row
  /** The names that no two rows may share, and the refusal of the second one. */
  identify(row: Row): { names: string[]; repeatedText: string }
}

export interface Place {
  sheet: string
  row: number
}
export type Placed<Row> = Row & { place: Place }
export type RowsBySheet<Rows> = { [Sheet in keyof Rows]: Placed<Rows[Sheet]>[] }

/** An import under way. */
export interface ImportRun {
  /** A refusal of `work` becomes an error at the place, and takes back what `work` has written. */
  attempt(place: Place, work: () => void): void
  refuse(place: Place, message: string): void
  errorCount(): number
}

export interface WorkbookKind<Rows, Totals> {
  area: WorkbookArea
  /** In the order of their tabs. */
  sheets: { [Sheet in keyof Rows]: DataSheet<string, Rows[Sheet]> }
  /** Writes the rows that were read without fault; a preview takes it all back afterwards. */
  apply(rows: RowsBySheet<Rows>, run: ImportRun): Totals
  countRecords(totals: Totals): { created: number; updated: number }
}
