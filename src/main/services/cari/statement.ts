import fs from 'node:fs/promises'
import path from 'node:path'
import { desktop } from '../../../desktop'
import type { CariAccount, CariBalance, CariTransaction, DateRange } from '../../../shared/api/cari'
import type { ExportResult } from '../../../shared/api/files'
import { ACCOUNT_TYPE_LABELS, CARI_TRANSACTION_TYPE_LABELS, labelOf } from '../../constants'
import { getLanguage, getNumberLocale, t } from '../../i18n'
import { escapeHtml } from '../../utils/escapeHtml'
import { log } from '../../utils/logService'
import { openWithoutWaiting } from '../../utils/openWithoutWaiting'
import { injectLetterhead } from '../settings/companySettings'
import { formatMoneyWithLabel, localizeCurrencyText } from '../settings/currencySettings'
import { exportSubfolder } from '../workbook/exportFolder'
import { todayFileSuffix } from '../workbook/xlsxHelpers'
import { getBalanceEffect, getCariSummary } from './balances'
import { listCariTransactions } from './movements'

export async function exportCariExtreToPdf(cariAccountId: number, range: DateRange = {}): Promise<ExportResult> {
  const { account, balance } = getCariSummary(cariAccountId)
  const { date_from, date_to } = range
  const movements = listCariTransactions(cariAccountId, { date_from, date_to, status: 'active' }).reverse()
  const pdf = await desktop.printToPdf(injectLetterhead(buildEkstreHtml(account, balance, movements, range)))

  const folder = exportSubfolder('cari')
  const fileName = `cari-ekstre-${todayFileSuffix()}.pdf`
  const filePath = path.join(folder, fileName)
  await fs.mkdir(folder, { recursive: true })
  await fs.writeFile(filePath, pdf)
  // The statement is written, whatever the viewer does.
  openWithoutWaiting(filePath, problem => log.warn('[cariStatement]', problem))
  return { success: true, fileName, filePath }
}

/** The statement's page without the letterhead; the movements stand in the order given. */
export function buildEkstreHtml(
  account: CariAccount,
  balance: CariBalance,
  movements: readonly CariTransaction[],
  { date_from, date_to }: DateRange = {},
): string {
  const period = date_from || date_to ? `${date_from || '...'} — ${date_to || '...'}` : t('pdf.all_period')
  const title = t('pdf.statement_title')
  const now = new Date()
  return `<!DOCTYPE html>
<html lang="${getLanguage()}">
<head>
<meta charset="utf-8">
<title>${title}</title>
<style>${STYLE}</style>
</head>
<body>
<h1>${title}</h1>
<p class="period">${t('pdf.period_label')}: ${escapeHtml(period)}</p>
<dl>
${entry('pdf.cari_name_label', account.name)}
${entry('pdf.cari_type_label', labelOf(ACCOUNT_TYPE_LABELS, account.account_type))}
${entry('pdf.phone_label', account.phone || '-')}
${entry('pdf.email_label', account.email || '-')}
${account.address ? entry('pdf.address_label', account.address, 'wide') : ''}
</dl>
${movementTable(account, movements)}
<p class="balance">${t('pdf.current_balance')}: ${escapeHtml(balanceText(balance))}</p>
<footer>${t('export.created_at')}: ${now.toLocaleDateString(getNumberLocale())} ${now.toLocaleTimeString(getNumberLocale())}</footer>
</body>
</html>`
}

/** The movements that stand in one table. Each page costs the browser a walk through the whole table it cuts. */
const ROWS_PER_TABLE = 100

// The page is only ever printed; hidden on a screen, it isn't laid out for one first.
const STYLE = `
@media screen { body { display: none } }
body { font: 11px 'IBM Plex Sans', 'Segoe UI', Arial, sans-serif; color: #1a1a1a; margin: 0 }
h1 { font-size: 18px; letter-spacing: 0.04em; text-align: center; margin: 0 0 4px }
.period { text-align: center; color: #444; margin: 0 0 16px }
dl { display: grid; grid-template-columns: 1fr 1fr; gap: 4px 24px; margin: 0 0 16px }
dl div { overflow-wrap: anywhere }
dl .wide { grid-column: 1 / -1; white-space: pre-line }
dt { display: inline; font-weight: bold }
dd { display: inline; margin: 0 }
table { width: 100%; border-collapse: collapse; table-layout: fixed }
th, td { text-align: left; vertical-align: top; padding: 0 }
table table th { background: #e2e8f0 }
table table :is(th, td) { border-bottom: 1px solid #cbd5e1; padding: 5px 6px; white-space: nowrap }
table table td:nth-child(3) { white-space: normal; overflow-wrap: anywhere }
table table tr { break-inside: avoid }
table table :is(th, td):nth-child(n+4) { text-align: right; font-variant-numeric: tabular-nums }
.empty { text-align: center; color: #444; padding: 16px }
.balance { font-size: 13px; font-weight: bold; text-align: right; margin: 14px 0 }
footer { font-size: 9px; color: #555; text-align: right }`

function entry(label: Parameters<typeof t>[0], value: string, className = ''): string {
  return `<div class="${className}"><dt>${t(label)}:</dt> <dd>${escapeHtml(value)}</dd></div>`
}

/** One table around many short ones repeats the headings on every page. */
function movementTable(account: CariAccount, movements: readonly CariTransaction[]): string {
  const headings = [
    t('common.date'),
    t('pdf.col_tx_type'),
    t('common.description'),
    localizeCurrencyText(t('pdf.col_debt_tl')),
    localizeCurrencyText(t('pdf.col_credit_tl')),
    t('pdf.col_balance'),
  ]
  const rows = movementRows(account, movements)
  const columns = columnWidths([headings, ...rows])
  const tables: string[] = []
  for (let start = 0; start < rows.length; start += ROWS_PER_TABLE) {
    tables.push(table(columns, rows.slice(start, start + ROWS_PER_TABLE), 'td'))
  }
  return `<table>
<thead><tr><td>${table(columns, [headings], 'th')}</td></tr></thead>
<tbody><tr><td>${tables.join('\n') || `<p class="empty">${t('pdf.no_transactions')}</p>`}</td></tr></tbody>
</table>`
}

function movementRows(account: CariAccount, movements: readonly CariTransaction[]): string[][] {
  const format = amountFormat()
  let runningKurus = 0
  return movements.map(movement => {
    const effectKurus = getBalanceEffect(movement, account)
    runningKurus += effectKurus
    return [
      movement.transaction_date.slice(0, 10),
      labelOf(CARI_TRANSACTION_TYPE_LABELS, movement.transaction_type),
      movement.description || '-',
      effectKurus > 0 ? format(effectKurus) : '',
      effectKurus < 0 ? format(-effectKurus) : '',
      `${format(Math.abs(runningKurus))} (${t(runningKurus < 0 ? 'pdf.debtor_label' : 'pdf.creditor_label')})`,
    ]
  })
}

/** The short tables must agree on their columns: each as wide as its widest text, the description takes the rest. */
function columnWidths(rows: readonly string[][]): string {
  return rows[0]!
    .map((_, i) => {
      if (i === 2) return '<col>'
      const widest = rows.reduce((width, cells) => Math.max(width, widthInDigits(cells[i]!)), 0)
      return `<col style="width: ${widest + 3}ch">`
    })
    .join('')
}

/** Points, brackets and thin letters are about half as wide as a digit, which the unit `ch` measures. */
function widthInDigits(text: string): number {
  return text.length - text.replace(/[^ .,()fijltı]/g, '').length / 2
}

function table(columns: string, rows: readonly string[][], cell: 'th' | 'td'): string {
  const body = rows.map(
    cells => `<tr>\n${cells.map(text => `<${cell}>${escapeHtml(text)}</${cell}>`).join('\n')}\n</tr>`,
  )
  return `<table><colgroup>${columns}</colgroup>\n${body.join('\n')}\n</table>`
}

function balanceText({ type, amountKurus }: CariBalance): string {
  if (type === 'none') return t('pdf.no_balance')
  return `${t(type === 'debt' ? 'pdf.creditor_label' : 'pdf.debtor_label')}: ${formatMoneyWithLabel(amountFormat()(amountKurus))}`
}

/** One formatter for a whole statement: making one for each amount takes longer than all the rest. */
function amountFormat(): (kurus: number) => string {
  const { format } = new Intl.NumberFormat(getNumberLocale(), { minimumFractionDigits: 2, maximumFractionDigits: 2 })
  return kurus => format(kurus / 100)
}
