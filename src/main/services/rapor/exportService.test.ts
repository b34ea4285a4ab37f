/*
 * Writes reports as workbooks into the exports folder of the data folder and reads them back from
 * disk. The clock is held at 09:05:02 on 7 March 2025, which makes the file names predictable and
 * lets two exports fall into the same second. English is switched on because sheet names and
 * messages are compared as translated text, and Turkish is restored afterwards. A table of
 * expected paths and sheet names covers the report types one by one.
 */
import fs from 'node:fs'
import path from 'node:path'
import { readXlsx } from 'hucre/xlsx'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dataFolder } from '../../../desktop/paths'
import type { ReportType } from '../../../shared/api/rapor'
import { setLanguage } from '../../i18n'
import { useTestDatabase } from '../../testing/testDatabase'
import { createCashTransaction } from '../kasa/cashTransactionService'
import { setCompany } from '../settings/companySettings'
import { exportReportToExcel } from './exportService'

useTestDatabase()
beforeEach(() => {
  setLanguage('en')
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2025, 2, 7, 9, 5, 2) })
})
afterEach(() => {
  vi.useRealTimers()
  setLanguage('tr')
})

async function sheetsOf(filePath: string) {
  return (await readXlsx(fs.readFileSync(filePath))).sheets
}

test('reports that share a prefix keep their own files, also within one second', async () => {
  // Started together under a stopped clock, the two cash reports ask for the same file name; one
  // of them has to get a number instead of overwriting the other.
  const reports = await Promise.all([
    exportReportToExcel('dailyCash', {}),
    exportReportToExcel('monthlyCash', {}),
    exportReportToExcel('cariBalance', {}),
  ])
  const folder = path.join(dataFolder(), 'exports')
  // A hyphen sorts before a full stop, so the numbered file stands first although its name is
  // longer.
  expect(fs.readdirSync(path.join(folder, 'kasa')).sort()).toEqual([
    'kasa-raporu-2025-03-07-09-05-02-2.xlsx',
    'kasa-raporu-2025-03-07-09-05-02.xlsx',
  ])
  expect(fs.readdirSync(path.join(folder, 'cari'))).toEqual(['cari-ozet-2025-03-07-09-05-02.xlsx'])
  for (const { fileName, filePath } of reports) expect(path.basename(filePath)).toBe(fileName)
  // The sheet is read through the path each export returned, so a result that pointed to the other
  // cash report's file would show here.
  const names = await Promise.all(reports.map(async ({ filePath }) => (await sheetsOf(filePath))[0]!.name))
  expect(names).toEqual(['Daily Cash', 'Income-Expense', 'Account Balances'])
})

/**
 * The Record type demands an entry for each report type, so a new report does not compile until
 * its folder, file prefix and sheet name are added.
 */
const FILES: Record<ReportType, [file: string, sheet: string]> = {
  dailyCash: ['kasa/kasa-raporu', 'Daily Cash'],
  cashRange: ['kasa/kasa-raporu', 'Income-Expense'],
  monthlyCash: ['kasa/kasa-raporu', 'Income-Expense'],
  cariBalance: ['cari/cari-ozet', 'Account Balances'],
  vadeTakibi: ['cari/vade-takibi-raporu', 'Due Dates'],
  stockStatus: ['stok/stok-raporu', 'Stock Status'],
  criticalStock: ['stok/kritik-stok-raporu', 'Critical Stock'],
  salesSummary: ['satis/satis-raporu', 'Sales'],
  topSellingProducts: ['satis/en-cok-satilan-raporu', 'Top Sellers'],
  purchaseSummary: ['alis/alis-raporu', 'Purchases'],
  tourReport: ['turizm/tur-raporu', 'Tours'],
  hotelReport: ['turizm/otel-raporu', 'Hotels'],
  vehicleRentalReport: ['turizm/arac-kiralama-raporu', 'Vehicle Rental'],
  visaReport: ['turizm/vize-raporu', 'Visas'],
  insuranceReport: ['turizm/sigorta-raporu', 'Insurance'],
  yearEndReport: ['yilsonu/yil-sonu-raporu', 'Year End'],
  emlakReport: ['emlak/emlak-raporu', 'Real Estate'],
  rentReport: ['emlak/kira-takip-raporu', 'Rent Tracking'],
  restoranReport: ['restoran/restoran-raporu', 'Restaurant'],
}

test.each(Object.entries(FILES))('%s of empty books and without filters is one sheet', async (type, [file, sheet]) => {
  setCompany({ name: 'Yıldız Ticaret' })
  const { filePath } = await exportReportToExcel(type as ReportType, {})
  // Several reports share the cash prefix, yet none expects a number here, so a case must not find
  // files of an earlier one.
  expect(filePath).toBe(path.join(dataFolder(), 'exports', `${file}-2025-03-07-09-05-02.xlsx`))
  expect((await sheetsOf(filePath)).map(({ name, rows }) => [name, rows[0]![0]])).toEqual([[sheet, 'Yıldız Ticaret']])
})

test('a report with entries gets its statistics, and only the first sheet the letterhead', async () => {
  setCompany({ name: 'Yıldız Ticaret' })
  createCashTransaction({ transaction_type: 'income', amount_kurus: 12_50, transaction_date: '2025-03-07' })
  const { filePath } = await exportReportToExcel('cashRange', { date_from: '2025-03-01', date_to: '2025-03-07' })
  const sheets = await sheetsOf(filePath)
  // The second sheet starts with its own title where the first has the company name.
  expect(sheets.map(({ name, rows }) => [name, rows[0]![0]])).toEqual([
    ['Income-Expense', 'Yıldız Ticaret'],
    ['Statistics', 'Statistics Summary — 2025-03-01 / 2025-03-07'],
  ])

  // The only entry is from March, so February has no statistics to show and the workbook keeps a
  // single sheet.
  const empty = await exportReportToExcel('cashRange', { date_from: '2025-02-01', date_to: '2025-02-28' })
  expect(await sheetsOf(empty.filePath)).toHaveLength(1)
})

// The second name exists on ordinary objects by inheritance, so a plain lookup would find
// something; it must be refused like an unknown word.
test.each(['yearbook', 'constructor'])('there is no report "%s"', async type => {
  await expect(exportReportToExcel(type as ReportType, {})).rejects.toThrow('Invalid report type.')
  // The refusal has to come before a folder is created.
  expect(fs.existsSync(path.join(dataFolder(), 'exports'))).toBe(false)
})
