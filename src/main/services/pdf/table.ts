import { escapeHtml } from '../../utils/escapeHtml'

interface Table {
  headings: string[]
  rows: readonly string[][]
  /** The column whose texts may wrap; it takes the room that the others leave. Those after it are figures. */
  textColumn: number
  emptyText?: string
}

/** Each page costs the browser a walk through the whole table that it cuts. */
const ROWS_PER_TABLE = 100
/** In digits. A longer text before the text column wraps, so that the text column keeps its room. */
const MAX_LABEL_WIDTH = 24
const PADDING = 2.5
/** How much wider a heading's letters are. */
const BOLD = 1.15

export const TABLE_STYLE = `
table { width: 100%; border-collapse: collapse; table-layout: fixed }
th, td { text-align: left; vertical-align: top; padding: 0 }
table table th { background: #e2e8f0 }
table table :is(th, td) { border-bottom: 1px solid #cbd5e1; padding: 5px 6px; white-space: nowrap }
table table .text { white-space: normal; overflow-wrap: anywhere }
table table tr { break-inside: avoid }
table table .figure { text-align: right; font-variant-numeric: tabular-nums }
.empty { text-align: center; color: #444; padding: 16px }`

/** One table around many short ones repeats the headings on every page. */
export function pdfTable({ headings, rows, textColumn, emptyText = '' }: Table): string {
  const columns = columnsOf({ headings, rows, textColumn })
  const widths = columns.map(({ width }) => (width ? `<col style="width: ${width}ch">` : '<col>')).join('')
  const table = (part: readonly string[][], tag: 'th' | 'td') => {
    const cell = (text: string, i: number) => `<${tag} class="${columns[i]!.className}">${escapeHtml(text)}</${tag}>`
    const body = part.map(cells => `<tr>\n${cells.map(cell).join('\n')}\n</tr>`)
    return `<table><colgroup>${widths}</colgroup>\n${body.join('\n')}\n</table>`
  }
  const tables: string[] = []
  for (let start = 0; start < rows.length; start += ROWS_PER_TABLE) {
    tables.push(table(rows.slice(start, start + ROWS_PER_TABLE), 'td'))
  }
  return `<table>
<thead><tr><td>${table([headings], 'th')}</td></tr></thead>
<tbody><tr><td>${tables.join('\n') || `<p class="empty">${escapeHtml(emptyText)}</p>`}</td></tr></tbody>
</table>`
}

/** The short tables must agree on their columns: each is as wide as its widest text. */
function columnsOf({ headings, rows, textColumn }: Table): { className: string; width?: number }[] {
  return headings.map((heading, i) => {
    if (i === textColumn) return { className: 'text' }
    const widest = rows.reduce(
      (width, cells) => Math.max(width, widthInDigits(cells[i]!)),
      widthInDigits(heading) * BOLD,
    )
    if (i > textColumn) return { className: 'figure', width: widest + PADDING }
    return { className: widest > MAX_LABEL_WIDTH ? 'text' : '', width: Math.min(widest, MAX_LABEL_WIDTH) + PADDING }
  })
}

/** Points, brackets and thin letters are about half as wide as a digit, which the unit `ch` measures. */
function widthInDigits(text: string): number {
  return text.length - text.replace(/[^ .,()fijltı]/g, '').length / 2
}
