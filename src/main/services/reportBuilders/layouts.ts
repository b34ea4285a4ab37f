import { type TextKey, t } from '../../i18n'
import { buildHeaderRows, type SheetCell, type SheetDef } from '../workbook/xlsxHelpers'

/** The two forms of a report's sheet. */

interface TotalsAndTable {
  heading: SheetCell[][]
  /** A label and its value each. */
  totals: SheetCell[][]
  note?: string
  header: SheetCell[]
  rows: SheetCell[][]
}

export interface Section {
  title: TextKey
  header?: SheetCell[]
  rows: SheetCell[][]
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

/** Statistics: small tables below one another, each under its title. */
export function sectionsSheet(title: string, sections: Section[]): SheetDef {
  const rows = buildHeaderRows(title).slice(0, 2)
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
