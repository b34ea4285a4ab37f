import { beforeEach, expect, test } from 'vitest'
import { setLanguage } from '../../i18n'
import { useTestDatabase } from '../../testing/testDatabase'
import { exportReportToExcel } from '../rapor/exportService'
import { readWorkbook } from '../workbook/xlsxHelpers'
import { createProperty, recordRentPayment } from './realEstateService'

useTestDatabase()
beforeEach(() => {
  setLanguage('en')
  const lease = { transaction_status: 'kiralandi', lease_start_date: '2025-01-01' } as const
  const { id } = createProperty({ title: 'Flat', ...lease, tenant_name: 'Ali', rent_amount_kurus: 900_50, floor: 0 })
  recordRentPayment(id, { payment_date: '2025-03-05', pay_kurus: 400_00 })
  createProperty({ title: 'No rent', ...lease })
  createProperty({ title: 'Field', property_type: 'arsa', status: 'satilik', is_shared: true })
})

async function sheetsOf(...report: Parameters<typeof exportReportToExcel>) {
  return (await readWorkbook((await exportReportToExcel(...report)).filePath)).map(sheet => sheet.rows)
}

test('the portfolio is listed with its summary', async () => {
  const [list, summary] = await sheetsOf('emlakReport', {})
  expect(list!.slice(4).map(row => [0, 4, 8, 12, 19].map(column => row[column] ?? ''))).toEqual([
    ['Field', 0, '', '', 'Shared'],
    ['No rent', 0, '', '', ''],
    ['Flat', 0, 0, 900.5, ''],
  ])
  expect(summary!.filter(row => typeof row[1] === 'number').map(row => row.join(' '))).toEqual([
    'Total Properties 3',
    'In Portfolio 1',
    'Rented 2',
    'Land 1',
    'Apartment 2',
    'Rented Properties 1',
    expect.stringMatching(/^Monthly Rent Potential .* 900.5$/),
  ])
})

test('a list without properties names its filters and has no summary', async () => {
  const [list, summary] = await sheetsOf('emlakReport', { search: 'flat', property_type: 'arsa' })
  expect([list![2]![0], list!.length, summary]).toEqual(['Filter: Land, Search: flat', 4, undefined])
})

test('the sums of a rent month stand under their columns', async () => {
  const [sheet] = await sheetsOf('rentReport', { month: '2025-03' })
  expect(sheet!.slice(4).map(row => [row[0], ...row.slice(5)])).toEqual([
    ['Flat', 900.5, 400, 500.5],
    ['Total', 900.5, 400, 500.5],
  ])
})
