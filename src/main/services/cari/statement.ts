import type { CariAccount, CariBalance, CariTransaction } from '../../../shared/api/cari'
import type { DateRange } from '../../../shared/api/contract'
import { ACCOUNT_TYPE_LABELS, CARI_TRANSACTION_TYPE_LABELS, labelOf } from '../../constants'
import { t } from '../../i18n'
import { amountFormat, moneyFormat, pdfFacts, pdfPage, pdfTable, pdfTotal, printedAt } from '../pdf/page'
import type { PdfDocument } from '../pdf/writePdf'
import { localizeCurrencyText } from '../settings/currencySettings'
import { exportSubfolder } from '../workbook/exportFolder'
import { todayFileSuffix } from '../workbook/xlsxHelpers'
import { getBalanceEffect, getCariSummary } from './balances'
import { listCariTransactions } from './movements'

export function readCariStatement(cariAccountId: number, range: DateRange = {}): PdfDocument {
  const { account, balance } = getCariSummary(cariAccountId)
  const { date_from, date_to } = range
  const movements = listCariTransactions(cariAccountId, { date_from, date_to, status: 'active' }).reverse()
  return {
    html: buildEkstreHtml(account, balance, movements, range),
    folder: exportSubfolder('cari'),
    fileName: `cari-ekstre-${todayFileSuffix()}.pdf`,
  }
}

/** The statement's page without the letterhead; the movements stand in the order given. */
function buildEkstreHtml(
  account: CariAccount,
  balance: CariBalance,
  movements: readonly CariTransaction[],
  { date_from, date_to }: DateRange = {},
): string {
  const period = date_from || date_to ? `${date_from || '...'} — ${date_to || '...'}` : t('pdf.all_period')
  return pdfPage({
    heading: t('pdf.statement_title'),
    subtitle: `${t('pdf.period_label')}: ${period}`,
    blocks: [
      pdfFacts([
        ['pdf.cari_name_label', account.name],
        ['pdf.cari_type_label', labelOf(ACCOUNT_TYPE_LABELS, account.account_type)],
        ['pdf.phone_label', account.phone],
        ['pdf.email_label', account.email],
        ['pdf.address_label', account.address, 'wide'],
      ]),
      pdfTable({
        headings: [
          t('common.date'),
          t('pdf.col_tx_type'),
          t('common.description'),
          localizeCurrencyText(t('pdf.col_debt_tl')),
          localizeCurrencyText(t('pdf.col_credit_tl')),
          t('pdf.col_balance'),
        ],
        rows: movementRows(account, movements),
        textColumn: 2,
        emptyText: t('pdf.no_transactions'),
      }),
      pdfTotal('pdf.current_balance', balanceText(balance)),
    ],
    footer: `${t('export.created_at')}: ${printedAt()}`,
  })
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

function balanceText({ type, amountKurus }: CariBalance): string {
  if (type === 'none') return t('pdf.no_balance')
  return `${t(type === 'debt' ? 'pdf.creditor_label' : 'pdf.debtor_label')}: ${moneyFormat()(amountKurus)}`
}
