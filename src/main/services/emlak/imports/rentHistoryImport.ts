import type {
  RentHistoryOptions,
  RentHistoryPreview,
  RentHistoryResult,
  SkippedRent,
} from '../../../../shared/api/emlak'
import type { ImportRowError } from '../../../../shared/api/files'
import { isPositiveInt } from '../../../../shared/api/rules'
import { sumOf } from '../../../../shared/arithmetic'
import { foldText } from '../../../../shared/textFold'
import { inTransaction } from '../../../database/db'
import { t } from '../../../i18n'
import { deleteToken, resolveToken } from '../../../ipc/importTokenStore'
import { todayLocal } from '../../../utils/dateUtils'
import { getCashAccountById } from '../../kasa/cashAccountService'
import { type ImportColumns, type ImportRow, readImportTable } from '../../workbook/xlsxHelpers'
import { listProperties } from '../propertyRows'
import { recordRentPayment, rentTerms } from '../rent/collecting'
import { hasTenantAccount } from '../rent/dues'
import { isOwedByAnother } from '../rent/monthOwner'
import { readReceiptTest, readRentMonths } from '../rent/monthStatus'
import { refuse, unlessRefused } from './cells'
import { plainAmount, RENT_TEMPLATE, type RentField, type RentRow, readRentRow } from './rentRow'
import { findColumns } from './templates'

const COLUMNS: ImportColumns<RentField> = {
  find: header => findColumns(RENT_TEMPLATE, header),
  required: ['property', 'period', 'paid', 'date'],
  missingText: 'emlak.imp_rent_err_cols_missing',
}
const ALL_MONTHS = { from: '0000-01', to: '9999-12' }

/** A month that earlier rows of the file pay into, as it will stand once they are written. */
interface PeriodState {
  totalKurus: number
  paidKurus: number
  /** The total that its first row named. */
  askedKurus: number | null
}

export async function previewRentHistoryImport(token: string): Promise<RentHistoryPreview> {
  const { totalRows, rows, leftOut } = await readImportTable(token, COLUMNS)
  const { valid, skipped, errors, periods } = sortRentRows(rows)
  const conflicts = skipped.filter(row => row.conflict)
  return {
    totalRows,
    validCount: valid.length,
    totalKurus: sumOf(valid, rent => rent.payKurus),
    partialCount: periods.filter(period => period.paidKurus < period.totalKurus).length,
    skipped,
    skippedCount: skipped.length,
    conflicts,
    conflictCount: conflicts.length,
    errors,
    leftOut,
    canCommit: errors.length === 0 && valid.length > 0,
  }
}

/** Every row becomes an ordinary collection of rent, all or none. The file is read anew, as it now stands. */
export async function commitRentHistoryImport(token: string, options: RentHistoryOptions): Promise<RentHistoryResult> {
  resolveToken(token)
  const accountId = Number(options.cash_account_id)
  assertCashAccount(accountId)
  const { rows } = await readImportTable(token, COLUMNS)
  // No pause from here on. The account may have been closed during the one before.
  assertCashAccount(accountId)
  const { valid, skipped, errors } = sortRentRows(rows)
  if (errors.length > 0) throw new Error(t('emlak.imp_rent_err_has_errors', { count: errors.length }))
  inTransaction(() => {
    for (const rent of valid) {
      recordRentPayment(rent.property.id, {
        cash_account_id: accountId,
        payment_date: rent.date,
        rent_period: rent.month.ym,
        pay_kurus: rent.payKurus,
        amount_kurus: rent.askedKurus,
        payment_type: rent.paymentType,
      })
    }
  })
  deleteToken(token)
  return { success: true, created: valid.length, skipped: skipped.length, errorCount: 0 }
}

function assertCashAccount(id: number): void {
  if (!isPositiveInt(id)) throw new Error(t('emlak.imp_rent_err_account_required'))
  if (!getCashAccountById(id)?.is_active) throw new Error(t('emlak.imp_rent_err_account_invalid'))
}

/** Plays the rows through in their order, as the ledger would take them, and writes nothing. */
function sortRentRows(rows: ImportRow<RentField>[]) {
  const books = readBooks(rows)
  const periods = new Map<string, PeriodState>()
  const seen = new Set<string>()

  const judge = (row: ImportRow<RentField>): { rent: RentRow } | SkippedRent => {
    const rent = readRentRow(row, books)
    const { property, month, date, payKurus } = rent
    const place = { row: row.number, name: row.text('property'), period: month.ym }
    const periodKey = `${property.id} ${month.ym}`
    const rowKey = `${periodKey} ${date} ${payKurus}`
    if (seen.has(rowKey)) refuse('emlak.imp_rent_err_duplicate_in_file', { value: place.name, period: month.ym })
    seen.add(rowKey)

    const earlier = periods.get(periodKey)
    if (earlier) assertSameTotal(earlier, rent)
    if (books.hasReceipt(property, { ym: month.ym, date, kurus: payKurus })) return { ...place, conflict: false }
    const { totalKurus } = rentTerms(property, month, rent.askedKurus)
    const period = earlier ?? { totalKurus, paidKurus: month.figures.paid_kurus, askedKurus: rent.askedKurus }
    const remainingKurus = Math.max(0, period.totalKurus - period.paidKurus)
    if (remainingKurus === 0 && !earlier) {
      return { ...place, conflict: true, db_paid_kurus: period.paidKurus, file_pay_kurus: payKurus }
    }
    if (payKurus > remainingKurus) {
      const amounts = { amount: plainAmount(payKurus), remaining: plainAmount(remainingKurus) }
      refuse('emlak.imp_rent_err_exceeds_remaining', amounts)
    }
    if (property.tenant_cari_account_id && !hasTenantAccount(property)) refuse('errTravel.realEstate_cari_not_found')
    if (isOwedByAnother(property, month)) refuse('errTravel.realEstate_rent_cari_changed')
    periods.set(periodKey, { ...period, paidKurus: period.paidKurus + payKurus })
    return { rent }
  }

  const valid: RentRow[] = []
  const skipped: SkippedRent[] = []
  const errors: ImportRowError[] = []
  for (const row of rows) {
    const outcome = unlessRefused(() => judge(row))
    if ('error' in outcome) errors.push({ row: row.number, message: outcome.error })
    else if ('rent' in outcome) valid.push(outcome.rent)
    else skipped.push(outcome)
  }
  return { valid, skipped, errors, periods: [...periods.values()] }
}

/** All that the books hold of the properties that the file names, read once for all its rows. */
function readBooks(rows: ImportRow<RentField>[]) {
  const byTitle = Map.groupBy(listProperties(), property => foldText(property.title).trim())
  const propertiesNamed = (name: string) => byTitle.get(foldText(name)) ?? []
  const named = [...new Set(rows.map(row => row.text('property')))].flatMap(propertiesNamed)
  return {
    propertiesNamed,
    statusOf: readRentMonths(named, ALL_MONTHS),
    hasReceipt: readReceiptTest(named, ALL_MONTHS),
    today: todayLocal(),
  }
}

function assertSameTotal({ askedKurus: first }: PeriodState, { askedKurus: second, month }: RentRow): void {
  if (!first || !second || first === second) return
  const amounts = { first: plainAmount(first), second: plainAmount(second) }
  refuse('emlak.imp_rent_err_period_total_mismatch', { period: month.ym, ...amounts })
}
