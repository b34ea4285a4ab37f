/*
 * Turns measured sheets into the XML parts of an xlsx package. The small parts are built at once,
 * while the rows of a worksheet come from a generator as the caller reads it. For each cell a
 * style is chosen from its place and a form from its content and the cell below, and the two
 * together give one format number. That number is a position in the list that the style part
 * writes, so both sides must go through the same two constant lists in the same order.
 */
import { localizeCatalogText } from '../settings/currencySettings'
import { MAX_CELL_CHARS } from './reader/limits'
import type { SheetCell, Worksheet } from './sheet'

interface Style {
  size: number
  bold?: boolean
  color?: string
  fill?: string
}
const PLAIN_STYLE: Style = { size: 11 }
const TITLE_STYLE: Style = { size: 14, bold: true }
const META_STYLE: Style = { size: 10, color: '595959' }
const LABEL_STYLE: Style = { size: 11, bold: true }
const TABLE_HEADER_STYLE: Style = { size: 11, bold: true, fill: 'E2E8F0' }
/**
 * A style's position is also its font number and fixes the numbers of its formats. The plain style
 * stands first because cells without a format of their own use number 0.
 */
const STYLES = [PLAIN_STYLE, TITLE_STYLE, META_STYLE, LABEL_STYLE, TABLE_HEADER_STYLE]
const CURRENCY_FORMAT = '#,##0.00'

/** Every style comes in each of these forms, in this order. The indent keeps figures off the text at their right. */
const FORMS = ['text', 'lines', 'figure', 'money', 'figureHeading'] as const
type Form = (typeof FORMS)[number]
const ALIGNMENTS: Record<Form, string> = {
  text: '',
  lines: 'wrapText="1"',
  figure: 'horizontal="right" indent="1"',
  money: 'horizontal="right" indent="1"',
  figureHeading: 'horizontal="right" indent="1" wrapText="1"',
}

/** In points. */
const LINE_HEIGHT = 15
const MAX_ROW_HEIGHT = 409
/** Enough to keep the packing busy, little enough that a waiting request does not notice. */
const PIECE_CHARS = 128 * 1024

const XML = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n'
const MAIN = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main'
const PACKAGE = 'http://schemas.openxmlformats.org/package/2006'
const OFFICE = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships'
const CONTENT = 'application/vnd.openxmlformats-officedocument.spreadsheetml'

/**
 * Needs a width for each column in which a row has a cell: the column letters are made from this
 * list, and a cell beyond it would get a broken reference.
 */
interface MeasuredWorksheet extends Worksheet {
  name: string
  columnWidths: number[]
}

/** On paper all columns stand side by side on A4, over as many pages as the rows need. */
const FIT_TO_PAGE = '<sheetPr><pageSetUpPr fitToPage="1"/></sheetPr>'
/** In characters; what is wider would be too small to read on an upright page. */
const UPRIGHT_PAGE_WIDTH = 110
/** In percent. A lone column counts as fitting the page however wide it is, and would be cut off. */
const PROSE_SCALE = 75

/** The files inside a workbook, each as pieces of text that are made when they are asked for. */
export function workbookParts(sheets: MeasuredWorksheet[], currencyLabel: string): Record<string, Iterable<string>> {
  // Order ties the parts together: the second sheet is worksheets/sheet2.xml and, because sheets
  // come first among the relationships, rId2, the id that workbookXml gives it. The styles must
  // therefore stay behind them.
  const sheetPaths = sheets.map((_, i) => `worksheets/sheet${i + 1}.xml`)
  return {
    '[Content_Types].xml': [contentTypesXml(sheetPaths)],
    '_rels/.rels': [relationshipsXml([['officeDocument', 'xl/workbook.xml']])],
    'xl/workbook.xml': [workbookXml(sheets)],
    'xl/_rels/workbook.xml.rels': [
      relationshipsXml([...sheetPaths.map((path): [string, string] => ['worksheet', path]), ['styles', 'styles.xml']]),
    ],
    'xl/styles.xml': [stylesXml()],
    ...Object.fromEntries(sheets.map((sheet, i) => [`xl/${sheetPaths[i]}`, worksheetXml(sheet, currencyLabel)])),
  }
}

function* worksheetXml(sheet: MeasuredWorksheet, currencyLabel: string): Generator<string> {
  const columns = sheet.columnWidths.map(
    (width, i) => `<col min="${i + 1}" max="${i + 1}" width="${width}" customWidth="1"/>`,
  )
  const letters = sheet.columnWidths.map((_, i) => columnLetters(i))
  let xml = `${XML}<worksheet xmlns="${MAIN}">${sheet.proseWidth ? '' : FIT_TO_PAGE}${columns.length > 0 ? `<cols>${columns.join('')}</cols>` : ''}<sheetData>`
  for (const [i, row] of sheet.rows.entries()) {
    // Row numbers come from the index, so a skipped empty row still shows as a blank line.
    if (row.length === 0) continue
    xml += `<row r="${i + 1}"${rowHeight(sheet, i)}>`
    for (const [column, cell] of row.entries()) {
      // An amount in a plain cell gets 0 * 5 + 3 = 3, a heading over numbers 4 * 5 + 4 = 24.
      // indexOf compares by identity, so styleOf must return the constants themselves.
      const format = STYLES.indexOf(styleOf(sheet, i, column)) * FORMS.length + FORMS.indexOf(formOf(sheet, i, column))
      xml += cellXml(cell, `${letters[column]}${i + 1}`, format, currencyLabel)
    }
    xml += '</row>'
    if (xml.length > PIECE_CHARS) {
      yield xml
      xml = ''
    }
  }
  const width = sheet.columnWidths.reduce((sum, column) => sum + column, 0)
  const orientation = width > UPRIGHT_PAGE_WIDTH ? 'landscape' : 'portrait'
  const size = sheet.proseWidth ? `scale="${PROSE_SCALE}"` : 'fitToHeight="0"'
  yield `${xml}</sheetData><pageSetup paperSize="9" orientation="${orientation}" ${size}/></worksheet>`
}

/** Not every spreadsheet program makes room for a text of several lines by itself. */
function rowHeight({ rows, headerRowIndex, columnWidths, proseWidth }: MeasuredWorksheet, row: number): string {
  // A heading of 25 characters in a column 10 wide counts as 3 lines and asks for 45 points; an
  // empty line still counts as one.
  const lineCounts = rows[row]!.map((cell, column) => {
    if (typeof cell !== 'string' || !(proseWidth || row === headerRowIndex || cell.includes('\n'))) return 1
    return cell.split('\n').reduce((sum, line) => sum + Math.max(1, Math.ceil(line.length / columnWidths[column]!)), 0)
  })
  const lines = Math.max(1, ...lineCounts)
  return lines > 1 ? ` ht="${Math.min(lines * LINE_HEIGHT, MAX_ROW_HEIGHT)}" customHeight="1"` : ''
}

function styleOf(sheet: Worksheet, row: number, column: number): Style {
  if (row === sheet.headerRowIndex) return TABLE_HEADER_STYLE
  if (column > 0) return PLAIN_STYLE
  if (sheet.labelRows.has(row)) return LABEL_STYLE
  const top = sheet.letterheadRowCount
  if (row === 0 || row === top) return TITLE_STYLE
  // Without a header row the row is compared with itself, so the lines below the title count as
  // meta lines. With the header at row 4 under a letterhead of 4 rows, row 5 lies within top + 2 =
  // 6 but is content and stays plain.
  const isContent = sheet.proseWidth || row > (sheet.headerRowIndex ?? row)
  return row <= top + 2 && !isContent ? META_STYLE : PLAIN_STYLE
}

function formOf({ rows, headerRowIndex, labelRows, proseWidth }: Worksheet, row: number, column: number): Form {
  if (proseWidth) return 'lines'
  // An empty cell below, or none, counts as text, so a heading over it is not moved to the right.
  const isOverFigure = typeof (rows[row + 1]?.[column] ?? '') !== 'string'
  if (row === headerRowIndex) return isOverFigure ? 'figureHeading' : 'lines'
  const cell = rows[row]![column] ?? ''
  // A sheet of several small tables has label rows for their headings.
  if (typeof cell === 'string' && column > 0 && isOverFigure && labelRows.has(row)) return 'figure'
  if (typeof cell === 'string') return cell.includes('\n') ? 'lines' : 'text'
  return typeof cell === 'object' && '__money' in cell ? 'money' : 'figure'
}

/**
 * Returns nothing for an empty cell; the others carry their own reference and so keep their place.
 * Texts are stored as inline strings, so "=1+1" is shown and not calculated.
 */
function cellXml(cell: SheetCell, reference: string, format: number, currencyLabel: string): string {
  if (cell === null || cell === undefined || cell === '') return ''
  if (typeof cell === 'string') {
    const text = escapeXml(localizeCatalogText(cell, currencyLabel))
    return `<c r="${reference}" s="${format}" t="inlineStr"><is><t xml:space="preserve">${text}</t></is></c>`
  }
  const value = typeof cell === 'number' ? cell : cell.v
  // NaN and the infinities cannot stand in a number cell, so the cell is left out.
  if (!Number.isFinite(value)) return ''
  return `<c r="${reference}" s="${format}"><v>${value}</v></c>`
}

/** One character that the format forbids would make the whole workbook unreadable. */
function escapeXml(text: string): string {
  // The text is cut before escaping, so that no entity is cut in two; a surrogate pair split by
  // the cut loses its remaining half in the removal that follows. The underscore is escaped after
  // that removal, which could itself join up a sequence such as _x0041_, and readers would take
  // that for the letter A. The ampersand comes before the other signs, or the ampersands of their
  // entities would be escaped again.
  if (!/[&<>"_\r\p{Cc}\p{Cs}\uFFFE\uFFFF]/u.test(text) && text.length <= MAX_CELL_CHARS) return text
  return text
    .slice(0, MAX_CELL_CHARS)
    .replace(/\r\n?/g, '\n')
    .replace(/(?![\n\t])[\p{Cc}\p{Cs}\uFFFE\uFFFF]/gu, '')
    .replace(/_(?=x[\dA-Fa-f]{4}_)/g, '_x005F_')
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;')
}

export function columnLetters(index: number): string {
  // No letter stands for zero, hence the - 1: 25 gives Z, 26 gives AA and 702 gives AAA.
  const last = String.fromCharCode(65 + (index % 26))
  return index < 26 ? last : columnLetters(Math.floor(index / 26) - 1) + last
}

function stylesXml(): string {
  const fonts = STYLES.map(
    ({ size, bold, color = '000000' }) =>
      `<font>${bold ? '<b/>' : ''}<sz val="${size}"/><color rgb="FF${color}"/><name val="Calibri"/><family val="2"/></font>`,
  )
  // The format reserves the first two fills, so a style's own fill starts at number 2.
  const fills = ['<patternFill patternType="none"/>', '<patternFill patternType="gray125"/>']
  // Writes the formats style by style, and within a style in the order of FORMS: 25 in all, just
  // as worksheetXml counts them.
  const formats = STYLES.flatMap(({ fill }, font) => {
    if (fill) fills.push(`<patternFill patternType="solid"><fgColor rgb="FF${fill}"/></patternFill>`)
    const look = `fontId="${font}" fillId="${fill ? fills.length - 1 : 0}" borderId="0" xfId="0" applyNumberFormat="1" applyFont="1" applyFill="1" applyAlignment="1"`
    return FORMS.map(
      form =>
        `<xf numFmtId="${form === 'money' ? 164 : 0}" ${look}><alignment vertical="center" ${ALIGNMENTS[form]}/></xf>`,
    )
  })
  return `${XML}<styleSheet xmlns="${MAIN}">
<numFmts count="1"><numFmt numFmtId="164" formatCode="${CURRENCY_FORMAT}"/></numFmts>
<fonts count="${fonts.length}">${fonts.join('')}</fonts>
<fills count="${fills.length}">${fills.map(fill => `<fill>${fill}</fill>`).join('')}</fills>
<borders count="1"><border><left/><right/><top/><bottom/><diagonal/></border></borders>
<cellStyleXfs count="1"><xf numFmtId="0" fontId="0" fillId="0" borderId="0"/></cellStyleXfs>
<cellXfs count="${formats.length}">${formats.join('')}</cellXfs>
<cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles>
</styleSheet>`
}

function workbookXml(sheets: MeasuredWorksheet[]): string {
  const entries = sheets.map(
    (sheet, i) => `<sheet name="${escapeXml(sheet.name)}" sheetId="${i + 1}" r:id="rId${i + 1}"/>`,
  )
  return `${XML}<workbook xmlns="${MAIN}" xmlns:r="${OFFICE}"><sheets>${entries.join('')}</sheets></workbook>`
}

function relationshipsXml(targets: [type: string, path: string][]): string {
  const entries = targets.map(
    ([type, path], i) => `<Relationship Id="rId${i + 1}" Type="${OFFICE}/${type}" Target="${path}"/>`,
  )
  return `${XML}<Relationships xmlns="${PACKAGE}/relationships">${entries.join('')}</Relationships>`
}

function contentTypesXml(sheetPaths: string[]): string {
  // Part names start at the root of the package, while the relationship targets are relative.
  const part = (path: string, type: string) => `<Override PartName="/xl/${path}" ContentType="${CONTENT}.${type}+xml"/>`
  return `${XML}<Types xmlns="${PACKAGE}/content-types">
<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>
<Default Extension="xml" ContentType="application/xml"/>
${part('workbook.xml', 'sheet.main')}${part('styles.xml', 'styles')}${sheetPaths.map(path => part(path, 'worksheet')).join('')}
</Types>`
}
