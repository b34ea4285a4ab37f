import { expect, it } from 'vitest'
import type { CashEntryInput } from '../../../shared/api/kasa'
import { getDatabase } from '../../database/db'
import { setLanguage } from '../../i18n'
import { insert } from '../../testing/oldDatabases'
import { useTestDatabase } from '../../testing/testDatabase'
import { createCariAccount } from '../cari/cariService'
import { exportReportToExcel } from '../rapor/exportService'
import {
  buildCashRangeSheet,
  buildCashRangeStatsSheet,
  buildMonthlyCashSheet,
  buildMonthlyCashStatsSheet,
} from '../reportBuilders/kasaBuilders'
import { buildYearEndSheet } from '../reportBuilders/yearEndBuilder'
import { newPaymentSplit } from '../trade/rapor/paymentSplit'
import { readWorkbook, type SheetDef } from '../workbook/xlsxHelpers'
import { createCashAccount } from './cashAccountService'
import { cancelCashTransaction, createCariLinkedCashTransaction, createCashTransaction } from './cashService'
import { getCashRangeReport, getDailyCashReport, getMonthlyCashReport } from './kasaRaporService'

useTestDatabase()
setLanguage('en')

/** The cells as they are read, money as its number. */
const cells = ({ rows }: SheetDef) =>
  rows.map(row => row.map(cell => (typeof cell === 'object' ? (cell?.v ?? null) : cell)))

function enter(data: Partial<CashEntryInput>): number {
  return createCashTransaction({
    transaction_type: 'income',
    amount_kurus: 10_000,
    transaction_date: '2026-03-10',
    ...data,
  }).id
}

/** March: 300 in, 120 out; April: 5 out. */
function enterSpring() {
  const tour = insert(getDatabase(), 'tours', { name: 'Kapadokya' })
  const cari = createCariAccount({ name: 'Deniz' }).id
  enter({ transaction_date: '2026-03-10T18:00:00', category: 'other' })
  enter({ category: 'sale', description: 'Till' })
  enter({ category: 'turizm_katilimci', tour_id: tour })
  createCariLinkedCashTransaction({
    transaction_type: 'expense',
    amount_kurus: 12_000,
    transaction_date: '2026-03-31',
    category: 'Flowers',
    cari_account_id: cari,
  })
  enter({ transaction_type: 'expense', amount_kurus: 500, transaction_date: '2026-04-01' })
  cancelCashTransaction(enter({ amount_kurus: 77 }))
}

it('reports a day in the order of its hours, for one account or for all', () => {
  enterSpring()
  const bank = createCashAccount({ name: 'Banka' }).id
  enter({ amount_kurus: 1, cash_account_id: bank })
  const day = getDailyCashReport('2026-03-10')
  expect(day).toMatchObject({ date: '2026-03-10', incomeKurus: 30_001, expenseKurus: 0, netKurus: 30_001 })
  expect(day.transactions.map(row => row.category)).toEqual(['sale', 'turizm_katilimci', null, 'other'])
  expect(getDailyCashReport('2026-03-10', bank).transactions).toHaveLength(1)
  expect(getDailyCashReport('2026-03-09')).toMatchObject({ netKurus: 0, transactions: [] })
})

it('writes a range with its statistics', () => {
  enterSpring()
  const report = getCashRangeReport({ date_from: '2026-03-01', date_to: '2026-04-01' })
  const main = buildCashRangeSheet(report)
  expect(main).toMatchObject({ headerRowIndex: 8, labelRows: [4, 5, 6] })
  expect(cells(main).slice(2)).toEqual([
    ['Filter: Date Range: 2026-03-01 - 2026-04-01'],
    [],
    ['Total Income (TL)', 300],
    ['Total Expense (TL)', 125],
    ['Net (TL)', 175],
    [],
    ['Date', 'Type', 'Category', 'Description', 'Amount (TL)', 'Related Account', 'Property'],
    ['03/10/2026', 'Income', 'Sales', 'Till', 100, null, null],
    ['03/10/2026', 'Income', 'Tour participant', null, 100, null, null],
    ['03/10/2026', 'Income', 'Other', null, 100, null, null],
    ['03/31/2026', 'Expense', 'Flowers', null, 120, 'Deniz', null],
    ['04/01/2026', 'Expense', '', null, 5, null, null],
  ])

  const statistics = buildCashRangeStatsSheet(report)
  expect(statistics.labelRows).toEqual([3, 9, 10, 15, 16, 20, 21])
  expect(cells(statistics).slice(2)).toEqual([
    [],
    ['SUMMARY'],
    ['Total Income (TL)', 300],
    ['Total Expense (TL)', 125],
    ['Net Profit (TL)', 175],
    ['Profit Margin (%)', 58],
    [],
    ['INCOME CATEGORIES'],
    ['Category', 'Amount (TL)', 'Share (%)'],
    ['Sales', 100, 33],
    ['Participant — Tour', 100, 33],
    ['Other', 100, 33],
    [],
    ['EXPENSE CATEGORIES'],
    ['Category', 'Amount (TL)', 'Share (%)'],
    ['Flowers', 120, 96],
    ['Other', 5, 4],
    [],
    ['MONTHLY BREAKDOWN'],
    ['Month', 'Income (TL)', 'Expense (TL)', 'Net (TL)'],
    ['2026-03', 300, 120, 180],
    ['2026-04', 0, 5, -5],
  ])
})

it('sums a month by its days', () => {
  enterSpring()
  const report = getMonthlyCashReport(2026, 3)
  expect(report).toEqual({
    year: 2026,
    month: 3,
    incomeKurus: 30_000,
    expenseKurus: 12_000,
    netKurus: 18_000,
    days: [
      { date: '2026-03-10', incomeKurus: 30_000, expenseKurus: 0, netKurus: 30_000 },
      { date: '2026-03-31', incomeKurus: 0, expenseKurus: 12_000, netKurus: -12_000 },
    ],
  })
  expect(cells(buildMonthlyCashSheet(report)).slice(8)).toEqual([
    ['Date', 'Income (TL)', 'Expense (TL)', 'Net (TL)'],
    ['2026-03-10', 300, 0, 300],
    ['2026-03-31', 0, 120, -120],
  ])
  expect(cells(buildMonthlyCashStatsSheet(report)).slice(7)).toEqual([
    ['Profit Margin (%)', 60],
    ['Active Days', 2],
    [],
    ['TOP INCOME DAYS'],
    ['Date', 'Income (TL)'],
    ['2026-03-10', 300],
    [],
    ['TOP EXPENSE DAYS'],
    ['Date', 'Expense (TL)'],
    ['2026-03-31', 120],
  ])
})

it('leaves the statistics out of the workbook of an empty period', async () => {
  enterSpring()
  const sheetsOf = async (month: number) => {
    const { filePath } = await exportReportToExcel('monthlyCash', { year: 2026, month })
    return (await readWorkbook(filePath)).map(sheet => sheet.name)
  }
  expect(await sheetsOf(3)).toEqual(['Income-Expense', 'Statistics'])
  expect(await sheetsOf(5)).toEqual(['Income-Expense'])
})

it('marks the headings of a year', () => {
  const trade = { ...newPaymentSplit(), totalKurus: 900, cashKurus: 500, cariKurus: 400, count: 2 }
  const months = Array.from({ length: 12 }, (_, month) => ({
    month: month + 1,
    label: `Month ${month + 1}`,
    incomeKurus: 100,
    expenseKurus: 40,
    netKurus: 60,
    salesKurus: 0,
    purchasesKurus: 0,
  }))
  const sheet = buildYearEndSheet({
    year: 2025,
    cashSummary: { incomeKurus: 1_200, expenseKurus: 480, netKurus: 720 },
    salesSummary: { ...trade, checkKurus: 100 },
    purchaseSummary: trade,
    monthlyBreakdown: months,
  })
  const rows = cells(sheet)
  expect(sheet.labelRows?.map(row => rows[row]?.[0])).toEqual([
    'CASH SUMMARY',
    'SALES SUMMARY',
    'PURCHASES SUMMARY',
    'MONTHLY BREAKDOWN',
  ])
  expect(rows[sheet.headerRowIndex!]).toHaveLength(6)
  expect([rows[12], rows[19]]).toEqual([
    ['Uncollected Cheque Sales (TL)', 1],
    ['Unpaid Cheque Purchases (TL)', 0],
  ])
  expect(rows.slice(25)).toHaveLength(12)
})
