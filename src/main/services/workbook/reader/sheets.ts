import { foldText } from '../../../../shared/textFold'
import { Archive } from './archive'
import { type Contents, readContents } from './contents'
import { dayOf } from './dates'
import { Budget, MAX_CELL_CHARS, MAX_COLUMNS, MAX_SHARED_TEXTS_BYTES, MAX_SHEET_BYTES, MAX_TOKEN_CHARS } from './limits'
import type { ImportedSheet, SheetChoice, SheetValue } from './types'
import { attribute, scanXml, unescapeXml, type XmlListener } from './xml'

/** An entry of the workbook's one list of texts. It is filled in last, when it is known which entries are needed. */
interface SharedText {
  text: string
}
type Cell = SheetValue | SharedText

interface Row {
  number: number
  cells: Cell[]
  percentColumns: number[]
}

interface Reading {
  contents: Contents
  budget: Budget
  sharedTexts: Map<number, SharedText>
}

const REFERENCE = attribute('r')
const TYPE = attribute('t')
const STYLE = attribute('s')
const BEFORE_A = 64

/** Only stored values are taken: no formula is worked out and no link is followed. */
export async function readSheets(file: Buffer, choice: SheetChoice): Promise<ImportedSheet[]> {
  const archive = new Archive(file)
  const budget = new Budget()
  const contents = await readContents(archive, budget)
  const reading: Reading = { contents, budget, sharedTexts: new Map() }

  const sheets = []
  for (const { name, part } of chooseTabs(contents.tabs, choice)) {
    const rows: Row[] = []
    await scanXml(archive.text(part, MAX_SHEET_BYTES), budget, collectRows(rows, reading))
    sheets.push({ name, rows })
  }
  if (contents.sharedTextsPart && reading.sharedTexts.size > 0) {
    await scanXml(archive.text(contents.sharedTextsPart, MAX_SHARED_TEXTS_BYTES), budget, fillSharedTexts(reading))
  }
  return sheets.map(({ name, rows }) => finishSheet(name, rows, budget))
}

function chooseTabs(tabs: Contents['tabs'], choice: SheetChoice): Contents['tabs'] {
  if (choice === 'all') return tabs
  if (choice === 'first') return tabs.slice(0, 1)
  const missing = new Set(choice.map(foldText))
  return tabs.filter(({ name }) => missing.delete(foldText(name)))
}

function collectRows(rows: Row[], reading: Reading): XmlListener {
  const content = new CellContent(reading.budget)
  let row: Row = { number: 0, cells: [], percentColumns: [] }
  let column = 0
  let cellAttributes = ''
  return {
    open(name, attributes) {
      if (name === 'c') {
        column = columnOf(REFERENCE(attributes)) || column + 1
        cellAttributes = attributes
      } else if (name === 'row') {
        row = { number: Number(REFERENCE(attributes)) || row.number + 1, cells: [], percentColumns: [] }
        column = 0
      } else content.open(name)
    },
    text: written => content.add(written),
    close(name) {
      if (name !== 'c') return content.close(name)
      const text = content.take()
      const cell = text === '' || column > MAX_COLUMNS ? '' : toCell(text, cellAttributes, reading)
      if (cell === '') return
      if (row.cells.length === 0) {
        reading.budget.spend('rows')
        rows.push(row)
      }
      reading.budget.spend('cells', Math.max(1, column - row.cells.length))
      while (row.cells.length < column - 1) row.cells.push('')
      row.cells[column - 1] = cell
      if (typeof cell === 'number' && reading.contents.percentStyles[Number(STYLE(cellAttributes))]) {
        row.percentColumns.push(column - 1)
      }
    },
  }
}

/** Counted from 1, and exact up to `MAX_COLUMNS`; 0 for a cell that does not say where it stands. */
function columnOf(reference: string): number {
  let column = 0
  for (let at = 0; column <= MAX_COLUMNS && reference.charCodeAt(at) > BEFORE_A; at++) {
    column = column * 26 + (reference.charCodeAt(at) % 32)
  }
  return column
}

function toCell(text: string, attributes: string, { contents, sharedTexts, budget }: Reading): Cell {
  switch (TYPE(attributes)) {
    case 's': {
      const index = Number(text)
      if (!sharedTexts.has(index)) {
        budget.spend('sharedTexts')
        sharedTexts.set(index, { text: '' })
      }
      return sharedTexts.get(index)!
    }
    case 'str':
    case 'inlineStr':
      return text
    case 'b':
      return String(text === '1' || text === 'true')
    case 'd':
      return text.slice(0, 'YYYY-MM-DD'.length)
    case 'e':
      return ''
    default: {
      const number = text.trim() === '' ? Number.NaN : Number(text)
      if (!Number.isFinite(number)) return text
      return contents.dateStyles[Number(STYLE(attributes))] ? dayOf(number, contents.countsFrom1904) : number
    }
  }
}

/** Stops after the last text that is needed: most of a long list may belong to sheets that nobody asked for. */
function fillSharedTexts({ sharedTexts, budget }: Reading): XmlListener {
  const content = new CellContent(budget)
  let index = 0
  let missing = sharedTexts.size
  return {
    open: name => content.open(name),
    text(written) {
      if (sharedTexts.has(index)) content.add(written)
    },
    close(name) {
      if (name !== 'si') return content.close(name)
      const wanted = sharedTexts.get(index++)
      if (!wanted) return
      wanted.text = content.take()
      missing--
    },
    isDone: () => missing === 0,
  }
}

function finishSheet(name: string, found: Row[], budget: Budget): ImportedSheet {
  const sheet: ImportedSheet = { name, rows: [], rowNumbers: [], percentColumns: [] }
  for (const { number, cells, percentColumns } of found) {
    const values = cells.map(cell => {
      // Here a text is stored once, but whoever gets the rows has a copy for each cell.
      const value = typeof cell === 'object' ? cell.text : cell
      if (typeof value === 'string') budget.spend('textChars', value.length)
      return value
    })
    while (values.at(-1) === '') values.pop()
    if (values.length === 0) continue
    sheet.rows.push(values)
    sheet.rowNumbers.push(number)
    sheet.percentColumns.push(percentColumns)
  }
  return sheet
}

/** Gathers a cell's value or the runs of its text, without its formula and without hints at its pronunciation. */
class CellContent {
  private written = ''
  private isInValue = false
  private isInHint = false

  constructor(private readonly budget: Budget) {}

  open(name: string): void {
    if (name === 'rPh') this.isInHint = true
    this.isInValue = (name === 'v' || name === 't') && !this.isInHint
  }

  close(name: string): void {
    if (name === 'rPh') this.isInHint = false
    this.isInValue = false
  }

  add(written: string): void {
    if (!this.isInValue) return
    this.written += written
    if (this.written.length > MAX_TOKEN_CHARS) throw new Error('A cell is too long')
  }

  take(): string {
    const text = unescapeXml(this.written, this.budget)
    this.written = ''
    if (text.length > MAX_CELL_CHARS) throw new Error('A cell is too long')
    return text
  }
}
