import { beforeEach, describe, expect, test } from 'vitest'
import type { PropertyFields } from '../../../shared/api/emlak'
import { getDatabase, statement } from '../../database/db'
import { setLanguage, t } from '../../i18n'
import { createToken } from '../../ipc/importTokenStore'
import { fileToImport } from '../../testing/fileToImport'
import { useTestDatabase } from '../../testing/testDatabase'
import { createCariAccount, softDeleteCariAccount } from '../cari/cariService'
import { createCashAccount, deactivateCashAccount } from '../kasa/cashAccountService'
import { exportReportToExcel } from '../rapor/exportService'
import { setCurrency } from '../settings/currencySettings'
import { readWorkbook, type SheetCell } from '../workbook/xlsxHelpers'
import * as imports from './emlakImportService'
import { parseRentDate, parseRentPeriod } from './imports/rentRow'
import { createRequest, listRequests, updateRequest } from './realEstateRequestService'
import { createProperty, listProperties, recordRentPayment, updateProperty } from './realEstateService'

useTestDatabase()
beforeEach(() => setLanguage('en'))

const lines = (errors: { row: number; message: string }[]) => errors.map(({ row, message }) => `${row} ${message}`)

describe.each([
  ['tr', 'en'],
  ['en', 'tr'],
])('templates written in %s with € and read in %s', (written, read) => {
  async function filled(download: typeof imports.downloadPropertyTemplate, ...rows: SheetCell[][]) {
    setLanguage(written)
    setCurrency({ symbol: '€', code: 'EUR' })
    const { filePath } = await download()
    setLanguage(read)
    return rows.length ? fileToImport([...(await readWorkbook(filePath))[0]!.rows, ...rows]) : createToken(filePath)
  }

  test('import nothing as they are', async () => {
    const previews = [
      await imports.previewPropertyImport(await filled(imports.downloadPropertyTemplate)),
      await imports.previewRequestImport(await filled(imports.downloadRequestTemplate)),
      await imports.previewRentHistoryImport(await filled(imports.downloadRentHistoryTemplate)),
    ]
    const leftOut = { columns: [] }
    expect(previews).toMatchObject([2, 2, 1].map(totalRows => ({ totalRows, validCount: 0, errors: [], leftOut })))
  })

  test('keep their amounts', async () => {
    await imports.commitPropertyImport(await filled(imports.downloadPropertyTemplate, ['Flat', '', '', 12.5]))
    await imports.commitRequestImport(await filled(imports.downloadRequestTemplate, ['Ali', '', '', '', 10, 20]))
    expect(listProperties()).toMatchObject([{ price_kurus: 12_50, property_type: 'daire', status: 'kiralik' }])
    expect(listRequests()).toMatchObject([{ budget_min_kurus: 10_00, budget_max_kurus: 20_00, property_type: null }])
  })
})

test('each row of a portfolio is created, known already or faulty', async () => {
  createProperty({ title: 'IŞIK', address: 'Moda', transaction_status: 'pasif' })
  const token = await fileToImport([
    ['Title', 'Address', 'Property Type', 'Price', 'Rooms', 'Floor', 'Partner Agent Phone'],
    ['ışık', 'MODA'],
    ['Işık', 'Kadıköy', 'İŞ YERİ', '1,250.50', 2.5, -1, '0555'],
    ['işik', 'kadıköy'],
    [' ', ' '],
    ['', 'Moda'],
    ['A', '', 'Castle'],
    ['B', '', '', '12abc'],
    ['C', '', '', 1e15],
    ['D', '', '', '', -1],
  ])
  const result = await imports.commitPropertyImport(token)
  expect(result.duplicates.map(duplicate => duplicate.row)).toEqual([2, 4])
  expect(lines(result.errors)).toEqual([
    '6 Title is empty.',
    '7 Invalid property type: Castle',
    '8 Invalid amount: 12abc',
    '9 Invalid amount: 1000000000000000',
    '10 Invalid number: -1',
  ])
  expect(listProperties({ transaction_status: 'portfoy' })).toMatchObject([
    { property_type: 'is_yeri', price_kurus: 1250_50, room_count: 3, floor: -1, is_shared: 0, partner_phone: null },
  ])
})

test.each([
  ['tr', 'en'],
  ['en', 'tr'],
])('a portfolio exported in %s comes back in %s', async (written, read) => {
  const flat = {
    title: 'Flat',
    status: 'satilik',
    price_kurus: 1250_50,
    room_count: 3,
    area_m2: 90,
    floor: -1,
  } as const
  createProperty(flat)
  setLanguage(written)
  const { filePath } = await exportReportToExcel('emlakReport', {})
  getDatabase().exec('DELETE FROM real_estate_properties')
  setLanguage(read)
  await imports.commitPropertyImport(createToken(filePath))
  expect(listProperties()).toMatchObject([flat])
})

test('only an open request of the same kind makes a row a duplicate', async () => {
  createRequest({ customer_name: 'Ali', customer_phone: '0555 11' })
  updateRequest(createRequest({ customer_name: 'Veli' }).id, { status: 'vazgecti' })
  const token = await fileToImport([
    ['Customer Name', 'Phone', 'Request Type', 'Budget Min', 'Budget Max'],
    ['ALİ', '05-5511'],
    ['Ali', '0555 11', 'For Sale'],
    ['Veli', '', '', 5, 0],
    ['Can', '', '', 5, 4],
  ])
  expect(await imports.previewRequestImport(token)).toMatchObject({
    totalRows: 4,
    validCount: 2,
    duplicates: [{ row: 2, name: 'ALİ' }],
    errors: [{ row: 5, message: 'Minimum budget cannot exceed maximum budget.' }],
  })
})

describe('past rent', () => {
  const HEADER = ['Property', 'Period (YYYY-MM)', 'Amount Received', 'Collection Date', 'Period Amount', 'Payment Type']
  const MARCH = ['Flat', '2025-03', 100, '2025-03-05']
  const file = (...rows: SheetCell[][]) => fileToImport([HEADER, ...rows])
  const preview = async (...rows: SheetCell[][]) => imports.previewRentHistoryImport(await file(...rows))
  const commit = (token: string, id = 1) => imports.commitRentHistoryImport(token, { cash_account_id: id })
  const letFlat = (fields: PropertyFields = {}) =>
    createProperty({ title: 'Flat', transaction_status: 'kiralandi', rent_amount_kurus: 250_00, ...fields }).id
  const receipts = () =>
    getDatabase()
      .prepare(
        'SELECT rent_period, transaction_date, amount_kurus, payment_type, cash_account_id FROM cash_transactions',
      )
      .raw()
      .all()

  test('periods and dates are read as spreadsheets leave them', () => {
    const periods = [2025.1, 2025.2, 2025.11, '2025.2', '3/2025', '2025-03-01', '2025-13', '2025-02-30']
    expect(periods.map(parseRentPeriod)).toEqual([
      '2025-10',
      null,
      '2025-11',
      '2025-02',
      '2025-03',
      '2025-03',
      null,
      null,
    ])
    const dates = [25_569.7, 19_999, '2025-3-5 10:00', '5.3.2025', '2025-03-051', '30/02/2025']
    expect(dates.map(parseRentDate)).toEqual(['1970-01-01', null, '2025-03-05', '2025-03-05', null, null])
  })

  test('is written as the preview said, and the same file again writes nothing', async () => {
    recordRentPayment(letFlat(), { payment_date: '2025-01-02' })
    const rows = [
      ['FLAT', '2025-03', 100, '2024-12-01', 200, 'Havale/EFT'],
      ['Flat', '2025-03', 100, '2025-03-06'],
      ['Flat', '2025-04', 100, '2025-04-06'],
      ['Flat', '2025-01', 240, '2025-01-02'],
    ]
    expect(await preview(...rows)).toMatchObject({
      validCount: 3,
      totalKurus: 300_00,
      partialCount: 1,
      conflicts: [{ row: 5, period: '2025-01', db_paid_kurus: 250_00, file_pay_kurus: 240_00 }],
      canCommit: true,
    })
    const { id } = createCashAccount({ name: 'Past', account_type: 'kasa' })
    expect(await commit(await file(...rows), id)).toEqual({ success: true, created: 3, skipped: 1, errorCount: 0 })
    expect(receipts().slice(1)).toEqual([
      ['2025-03', '2024-12-01', 100_00, 'transfer', id],
      ['2025-03', '2025-03-06', 100_00, null, id],
      ['2025-04', '2025-04-06', 100_00, null, id],
    ])
    expect(await preview(...rows)).toMatchObject({ validCount: 0, skippedCount: 4, conflictCount: 1, canCommit: false })
  })

  test.each<[SheetCell[], string]>([
    [['Nowhere'], 'No property with this name: Nowhere'],
    [['twin'], 'More than one property has this name'],
    [['Free'], 'not currently Rented'],
    [['Flat', 'March'], 'Invalid period (must be YYYY-MM): March'],
    [['Flat', '2025-04', 0.004], 'Invalid amount received'],
    [
      ['Flat', '2025-04', 1, '2025-04-01', 251],
      'Period amount (251.00) cannot exceed the agreed current rent (250.00).',
    ],
    [['Flat', '2025-04', 1, '2999-01-01'], 'cannot be in the future'],
    [['Flat', '2025-03', 1, '2024-11-30'], 'too far before the period'],
    [['Flat', '2025-04', 1, '2025-04-01', '', 'Cheque'], 'Cheque collections cannot be used'],
    [MARCH, 'Row repeats the same property'],
    [['Flat', '2025-03', 1, '2025-03-06', 240], '2025-03 (200.00 and 240.00)'],
    [['Flat', '2025-03', 100.01, '2025-03-06'], '(100.01) exceeds the remaining amount of the period (100.00)'],
  ])('the row %j keeps the whole file out', async (row, message) => {
    letFlat()
    letFlat({ title: 'Twin' })
    for (const title of ['Twin', 'Free']) createProperty({ title })
    const token = await file([...MARCH, 200], row)
    expect((await imports.previewRentHistoryImport(token)).errors).toEqual([
      { row: 3, message: expect.stringContaining(message) },
    ])
    await expect(commit(token)).rejects.toThrow('1 rows with errors')
    expect(receipts()).toEqual([])
  })

  test('the preview names the row whose month a former tenant owes', async () => {
    const [before, now] = ['Ali', 'Veli'].map(name => createCariAccount({ name, account_type: 'customer' }).id)
    const id = letFlat({ tenant_cari_account_id: before })
    recordRentPayment(id, { payment_date: '2025-03-05', pay_kurus: 100_00 })
    updateProperty(id, { tenant_cari_account_id: now })
    const { skipped, errors } = await preview(MARCH, ['Flat', '2025-03', 50, '2025-03-09'])
    expect(skipped).toMatchObject([{ row: 2, conflict: false }])
    expect(errors).toMatchObject([{ row: 3 }])
    expect(() => recordRentPayment(id, { rent_period: '2025-03' })).toThrow(errors[0]!.message)
  })

  test('the preview names the rows that the tenant’s account can’t take', async () => {
    const [now, gone] = ['Veli', 'Can'].map(name => createCariAccount({ name }).id)
    const id = letFlat({ tenant_name: 'Ali', lease_start_date: '2025-01-01' })
    updateProperty(id, { tenant_cari_account_id: now })
    letFlat({ title: 'Shop', tenant_cari_account_id: gone })
    softDeleteCariAccount(gone!)
    const { errors } = await preview(MARCH, ['Shop', '2025-03', 100, '2025-03-05'])
    expect(lines(errors)).toEqual([
      `2 ${t('errTravel.realEstate_rent_cari_changed')}`,
      `3 ${t('errTravel.realEstate_cari_not_found')}`,
    ])
  })

  test('a commit that fails writes nothing and may be tried again', async () => {
    letFlat()
    const token = await file(MARCH, ['Flat', '2025-04', 7, '2025-04-05'])
    const closed = createCashAccount({ name: 'Closed', account_type: 'kasa' }).id
    deactivateCashAccount(closed)
    await expect(commit(token, closed)).rejects.toThrow('not found or is not active')
    getDatabase().exec(`CREATE TEMP TRIGGER full BEFORE INSERT ON cash_transactions WHEN NEW.amount_kurus = 700
      BEGIN SELECT RAISE(ABORT, 'disk full'); END`)
    await expect(commit(token)).rejects.toThrow('disk full')
    expect([receipts(), statement('SELECT id FROM real_estate_rent_periods').all()]).toEqual([[], []])
    getDatabase().exec('DROP TRIGGER full')
    expect((await commit(token)).created).toBe(2)
  })
})
