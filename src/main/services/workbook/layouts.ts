import type { DateRange } from '../../../shared/api/contract'
import { type TextKey, t } from '../../i18n'
import { buildHeaderRows, type SheetCell, type SheetDef } from './sheet'

/** The forms of a sheet: of a list, a report or a template. */

interface TotalsAndTable {
  heading: SheetCell[][]
  /** A label and its value each. */
  totals: SheetCell[][]
  note?: string
  header: SheetCell[]
  rows: SheetCell[][]
}

type Column<Row> = [header: TextKey, cell: (row: Row) => SheetCell]

export interface Section {
  title: TextKey
  header?: SheetCell[]
  rows: SheetCell[][]
}

/** A heading and one table. */
export function tableSheet<Row>(heading: SheetCell[][], rows: readonly Row[], columns: Column<Row>[]): SheetDef {
  return {
    rows: [...heading, columns.map(([header]) => t(header)), ...rows.map(row => columns.map(([, cell]) => cell(row)))],
    headerRowIndex: heading.length,
  }
}

/** A sheet to fill in: a note, the headings, and samples that an import knows to skip. */
export function templateSheet(note: TextKey, columns: [header: TextKey, ...samples: SheetCell[]][]): SheetDef {
  const table = columns[0]!.map((_, row) => columns.map(column => (row === 0 ? t(column[0]) : column[row])))
  return { rows: [[t(note)], [], ...table], headerRowIndex: 2 }
}

/** For the title of a sheet of statistics. */
export function rangeText({ date_from, date_to }: DateRange): string {
  return `${date_from ?? ''} / ${date_to ?? ''}`
}

/** For a heading's filter line; nothing for a period without ends. */
export function periodText({ date_from, date_to }: DateRange): string {
  return date_from || date_to ? `${date_from ?? ''} - ${date_to ?? ''}` : ''
}

/** The totals stand above the table, where they are seen without scrolling. */
export function totalsAndTableSheet({ heading, totals, note, header, rows }: TotalsAndTable): SheetDef {
  const top = [...heading, ...totals, ...(note ? [[note]] : []), []]
  return {
    rows: [...top, header, ...rows],
    headerRowIndex: top.length,
    labelRows: totals.map((_, i) => heading.length + i),
  }
}

/** Small tables below one another, each under its title. A filter, also an empty one, gets its line in the head. */
export function sectionsSheet(title: string, sections: Section[], filter?: string | null): SheetDef {
  const rows = buildHeaderRows(title, filter).slice(0, filter === undefined ? 2 : 3)
  const labelRows: number[] = []
  for (const section of sections) {
    rows.push([])
    for (const label of [[t(section.title)], section.header]) {
      if (label) labelRows.push(rows.push(label) - 1)
    }
    for (const row of section.rows) rows.push(row)
  }
  return { rows, labelRows }
}
