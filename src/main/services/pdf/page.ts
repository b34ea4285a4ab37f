import { getLanguage, getNumberLocale, type TextKey, t } from '../../i18n'
import { escapeHtml } from '../../utils/escapeHtml'
import { formatMoneyWithLabel, getExportCurrencyLabel } from '../settings/currencySettings'
import { TABLE_STYLE } from './table'

/** The parts that every printed document is made of. They take plain texts and answer HTML. */

export { pdfTable } from './table'

/** Between the parts of a subtitle or a footer. */
export const BAR = '\u00a0|\u00a0'

interface Page {
  heading: string
  /** Follows the heading in red. */
  warning?: string
  /** The file's own title, where it isn't the heading. */
  title?: string
  subtitle: string
  /** HTML, from top to bottom. */
  blocks: (string | false | null)[]
  footer?: string
  /** For blocks that only this document has. */
  style?: string
}

// The page is only ever printed; hidden on a screen, it isn't laid out for one first.
const STYLE = `
@media screen { body { display: none } }
body { font: 11px 'IBM Plex Sans', 'Segoe UI', Arial, sans-serif; color: #1a1a1a; margin: 0 }
header { text-align: center; border-bottom: 2px solid #334155; padding-bottom: 8px; margin-bottom: 14px }
h1 { font-size: 18px; letter-spacing: 0.04em; margin: 0 0 4px }
h1 strong { color: #b91c1c }
h2 { font-size: 13px; margin: 16px 0 6px; break-after: avoid }
header p { font-weight: bold; margin: 0 }
dl { display: grid; grid-template-columns: 1fr 1fr; gap: 4px 24px; margin: 0 0 16px }
dl div { overflow-wrap: anywhere }
dl .wide { grid-column: 1 / -1; white-space: pre-line }
dt { display: inline; font-weight: bold }
dd { display: inline; margin: 0 }
.total { font-size: 13px; font-weight: bold; text-align: right; margin: 14px 0 0 }
.total.small { font-size: 10px; font-weight: normal; margin-top: 4px; break-before: avoid }
footer { font-size: 9px; color: #555; text-align: right; margin-top: 14px; break-before: avoid }`

export function pdfPage({ heading, warning, title = heading, subtitle, blocks, footer, style = '' }: Page): string {
  return `<!DOCTYPE html>
<html lang="${getLanguage()}">
<head>
<meta charset="utf-8">
<title>${escapeHtml(title)}</title>
<style>${STYLE}${TABLE_STYLE}${style}</style>
</head>
<body>
<header>
<h1>${escapeHtml(heading)}${warning ? `<strong>${escapeHtml(warning)}</strong>` : ''}</h1>
<p>${escapeHtml(subtitle)}</p>
</header>
${blocks.filter(Boolean).join('\n')}
<footer>${escapeHtml(footer ?? `Velmo Rudoreze${BAR}${printedAt()}`)}</footer>
</body>
</html>`
}

type Fact = [label: TextKey, value: string | null | undefined, width?: 'wide']

/** Two columns of labelled values. An empty one reads "-", unless it is a wide one, which is then left out. */
export function pdfFacts(facts: (Fact | false)[]): string {
  const entries = facts.flatMap(fact => {
    if (!fact) return []
    const [label, value, width = ''] = fact
    if (width && !value) return []
    return `<div class="${width}"><dt>${t(label)}:</dt> <dd>${escapeHtml(value || '-')}</dd></div>`
  })
  return `<dl>\n${entries.join('\n')}\n</dl>`
}

/** A closing line on the right. */
export function pdfTotal(label: TextKey, value: string, size: 'small' | '' = ''): string {
  return `<p class="total ${size}">${t(label)}: ${escapeHtml(value)}</p>`
}

export function printedAt(now = new Date()): string {
  return `${now.toLocaleDateString(getNumberLocale())} ${now.toLocaleTimeString(getNumberLocale())}`
}

/** One formatter for a whole document: making one for each amount takes longer than all the rest. */
export function amountFormat(): (kurus: number) => string {
  const { format } = new Intl.NumberFormat(getNumberLocale(), { minimumFractionDigits: 2, maximumFractionDigits: 2 })
  return kurus => format(kurus / 100)
}

/** The same with the currency: "1.375,00 TL", "$1,375.00". */
export function moneyFormat(): (kurus: number) => string {
  const format = amountFormat()
  const label = getExportCurrencyLabel()
  return kurus => formatMoneyWithLabel(format(kurus), label)
}
