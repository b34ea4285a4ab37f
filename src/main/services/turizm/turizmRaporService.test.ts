import fs from 'node:fs'
import path from 'node:path'
import { readXlsx } from 'hucre/xlsx'
import { afterEach, expect, it, vi } from 'vitest'
import { desktop } from '../../../desktop'
import type { TurizmReportFilters, TurizmReportType } from '../../../shared/api/turizm'
import { setLanguage } from '../../i18n'
import { expectRefusal } from '../../testing/checks'
import { AGENCY, AYSE, enterCash, useTravelBooks } from '../../testing/travelBooks'
import { page } from '../../wholeBooks/page'

useTravelBooks()
afterEach(() => vi.unstubAllEnvs())

const { tours, hotel, vehicle, insurance, visa, participants, reports } = page.turizm
const STAY = {
  hotel_name: 'İnci',
  check_in_date: '2026-03-31',
  check_out_date: '2026-04-01',
  price_per_night_kurus: 900_00,
}
const CAN = { full_name: 'Can', cari_account_id: AYSE, price_kurus: 1_000_00, payment: { paid_kurus: 500_00 } }

/** Each sheet's rows without the empty cells at their ends. */
async function workbook(type: TurizmReportType, filters: TurizmReportFilters = {}) {
  const { filePath } = await page.rapor.exportExcel(type, filters)
  const { sheets } = await readXlsx(fs.readFileSync(filePath))
  return {
    file: `${path.basename(path.dirname(filePath))}/${path.basename(filePath)}`,
    names: sheets.map(sheet => sheet.name),
    sheets: sheets.map(sheet => sheet.rows.map(row => row.filter(cell => cell !== null))),
  }
}

it('counts a record with participants by their money alone', async () => {
  const [plain, full, free] = [
    await hotel.create({ ...STAY, paid_kurus: 900_00 }),
    await hotel.create(STAY),
    await hotel.create(STAY),
  ]
  await participants.create({ ...CAN, hotel_reservation_id: full.id })
  await participants.create({ ...CAN, hotel_reservation_id: full.id, price_kurus: 500_00, payment: null })
  await participants.create({ full_name: 'Ece', hotel_reservation_id: free.id })

  expect(await reports.hotelReport({ date_to: '2026-03-31T00:00', year: 2020 })).toMatchObject({
    rows: [
      { total_kurus: 0, own_total_kurus: 900_00, payment_status: 'odendi' },
      { total_kurus: 1_500_00, paid_kurus: 500_00, remaining_kurus: 1_000_00, payment_status: 'kismi' },
      { total_kurus: 900_00, paid_kurus: null, remaining_kurus: null, has_participants: false },
    ],
    totals: { total_kurus: 2_400_00, pax: 4, participant_count: 3, paid_kurus: 500_00, remaining_kurus: 1_000_00 },
  })
  expect((await reports.hotelReport({ payment_status: 'odendi' })).rows).toMatchObject([
    { id: free.id },
    { id: plain.id },
  ])
  expect(await hotel.get(free.id)).toMatchObject({ payment_status: 'odenmedi' })

  const { file, sheets } = await workbook('hotelReport', { date_to: '2026-12-31' })
  expect(file).toBe('turizm/otel-raporu-2026-03-07-12-00-00.xlsx')
  const rows = sheets[0]!
  expect(rows[2]).toEqual(['Filter:  - 2026-12-31'])
  expect(rows.slice(4, 10).map(row => row[1])).toEqual([2_400, 4, 3, 3, 500, 1_000])
  expect([rows[10]![0], rows[12]![0]]).toEqual([expect.stringMatching(/^Note:/), 'Hotel Name'])
  expect(rows.slice(14)).toEqual([
    ['İnci', '3/31/2026', '4/1/2026', '-', 2, 1, 900, 1_500, 'Partial', '-', '-', 2, 500, 1_000],
    ['İnci', '3/31/2026', '4/1/2026', '-', 1, 1, 900, 900, 'Paid', '-', '-', '-', '-', '-'],
  ])
})

it('writes rentals, insurances and visas with their own columns', async () => {
  const period = { start_date: '2026-03-05', end_date: '2026-03-07', cari_account_id: AYSE }
  await vehicle.create({ ...period, vehicle_desc: 'Egea', plate: '35 AB 1', daily_rate_kurus: 100_50 })
  const policy = {
    ...period,
    insured_name: 'Can',
    insurance_company: 'Güven',
    premium_kurus: 70_00,
    commission_kurus: 7_00,
  }
  await participants.create({ ...CAN, insurance_id: (await insurance.create(policy)).id })
  const application = {
    applicant_name: 'Can',
    country: 'Almanya',
    application_date: '2026-03-05',
    cari_account_id: AYSE,
  }
  await visa.create({ ...application, fee_kurus: 80_00, status: 'onaylandi', result_date: 'soon' })
  await visa.create(application)
  setLanguage('tr')

  const figures = async (type: TurizmReportType, filters?: TurizmReportFilters) => {
    const rows = (await workbook(type, filters)).sheets[0]!
    return [rows[4]![1], rows.at(-1)!.join('|')]
  }
  expect(await figures('vehicleRentalReport')).toEqual([
    201,
    'Egea|35 AB 1|-|05.03.2026|07.03.2026|100.5|201|Ödenmedi|-|Ayşe|-|-|-',
  ])
  expect(await figures('insuranceReport')).toEqual([
    1_000,
    'Can|Güven|-|05.03.2026|07.03.2026|1000|7|Kısmi|-|Ayşe|1|500|500',
  ])
  expect(await figures('visaReport', { status: 'onaylandi' })).toEqual([
    80,
    'Can|Almanya|-|05.03.2026|-|soon|Onaylandı|80|Ayşe|-|-|-',
  ])
})

it('counts an undated tour on the local day of its entry, after all dated ones', async ({ skip }) => {
  skip(process.platform === 'win32', "the database's local time doesn't follow TZ there")
  vi.stubEnv('TZ', 'Europe/Istanbul')
  vi.setSystemTime(new Date('2025-12-31T22:30Z'))
  await tours.create({ name: 'Dated', start_date: '2026-01-01' })
  await tours.create({ name: 'Undated' })
  expect((await reports.tourReport({ year: 2026 })).rows).toMatchObject([{ name: 'Dated' }, { name: 'Undated' }])
  expect((await reports.tourReport({ date_to: '2025-12-31' })).rows).toEqual([])
})

it('adds statistics by type and by agency account to a workbook that has tours', async () => {
  expect((await workbook('tourReport')).names).toEqual(['Tours'])
  const namesake = await page.cari.create({ name: 'Other', account_type: 'agency' })
  await page.cari.update(namesake.id, { name: 'Ege Tur' })
  const direct = await tours.create({ name: 'Efes', start_date: '2026-03-05' })
  await participants.create({ ...CAN, tour_id: direct.id })
  await enterCash({ transaction_type: 'expense', amount_kurus: 600_00, tour_id: direct.id })
  const transfer = await tours.create({ name: 'Havalimanı', type: 'transfer', agency_cari_account_id: AGENCY })
  await enterCash({ amount_kurus: 700_00, tour_id: transfer.id })
  await tours.create({ name: 'Bergama', agency_cari_account_id: namesake.id })

  const { names, sheets } = await workbook('tourReport', { year: 2026 })
  expect(names).toEqual(['Tours', 'Statistics'])
  expect(sheets[0]!.slice(4, 11).map(row => row[1])).toEqual([1_200, 600, 600, 3, 1, 500, 500])
  expect(sheets[0]![13]).toEqual(['Tour', 'Efes', '3/5/2026', '-', '-', 500, 600, -100, 1, 500, 500])
  expect(sheets[1]![0]).toEqual(['Tour Statistics Summary — Year 2026'])
  expect(sheets[1]!.slice(14).filter(row => typeof row[1] === 'number')).toEqual([
    ['Transfer', 1, 700, 0, 700],
    ['Tour', 2, 500, 600, -100],
    ['Ege Tur', 1, 700, 700],
    ['No Agency', 1, 500, -100],
    ['Ege Tur', 1, 0, 0],
  ])
})

it('prints a voucher of the live rows, with texts as texts and without identity numbers', async () => {
  const print = vi.spyOn(desktop, 'printToPdf').mockResolvedValue(Buffer.from('%PDF'))
  vi.spyOn(desktop, 'openPath').mockResolvedValue('')
  const fields = {
    name: '<b>&',
    start_date: '2026-07-10',
    capacity: 0,
    notes: '<i>',
    sold_pax: 9,
    price_per_person_kurus: 1,
  }
  const { id } = await tours.create(fields)
  await participants.create({ ...CAN, tour_id: id, national_id: '10000000146' })
  await enterCash({ transaction_type: 'expense', amount_kurus: 1_234_56, tour_id: id })

  expect((await tours.exportVoucher(id)).fileName).toBe('tur-voucher-1-2026-03-07_12-00-00.pdf')
  const html = print.mock.lastCall![0]
  const text = html
    .replace(/^[\s\S]*<body>/, '')
    .replace(/<[^>]+>/g, ' ')
    .replace(/\s+/g, ' ')
  for (const part of [
    'Ref No: TUR-1 | Created: 3/7/2026',
    'Tour Name: &lt;b&gt;&amp; Type: Tour Date: 07/10/2026 — - Agency: - Capacity: 1 / 0 pax',
    'Loss $734.56',
    'Amount 03/07/2026 Expense - - $1,234.56 03/07/2026 Income turizm_katilimci Participant payment — Can $500.00 Notes &lt;i&gt;',
  ]) {
    expect(text).toContain(part)
  }
  expect(html).not.toContain('10000000146')
  await expectRefusal(tours.exportVoucher(99), 'export.err_tour_not_found')
})

it('lists the live airline rows, newest first', async () => {
  const ticket = { category: 'airline_revenue', amount_kurus: 100_00, provider: 'THY' }
  await enterCash(ticket)
  await enterCash({ ...ticket, transaction_date: '2026-03-01' })
  await page.kasa.cancel((await enterCash(ticket)).id)
  await enterCash({ amount_kurus: 100_00 })
  expect(await page.turizm.airlineEntries()).toMatchObject([{ id: 1, provider: 'THY' }, { id: 2 }])
})
