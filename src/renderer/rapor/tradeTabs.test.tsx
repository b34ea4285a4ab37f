// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, within } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { SalesSummaryReport } from '../../shared/api/rapor/trade'
import { api } from '../api'
import { setLanguage } from '../i18n'
import { StokRaporu } from '../stok/StokRaporu'
import { press, type } from '../testing/user'
import { SatisRaporu } from '../trade/rapor/SatisRaporu'
import { YilSonuRaporu } from './YilSonuRaporu'

vi.mock('../api', () => import('../testing/fakeApi'))

const TOTALS = {
  count: 2,
  totalKurus: 90_00,
  cashKurus: 0,
  checkKurus: 50_00,
  cariKurus: 40_00,
  byPaymentType: { cash: 0, card: 0, transfer: 0, other: 0, cek: 50_00, cek_cleared: 0, cari: 40_00 },
}
const SALES: SalesSummaryReport = {
  ...TOTALS,
  date_from: null,
  date_to: null,
  totalQuantityMilliunit: 2_500,
  sales: [],
}

beforeEach(() => {
  setLanguage('en')
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2031, 2, 7, 12) })
  vi.mocked(api.rapor.exportExcel).mockResolvedValue({ success: true, fileName: 'a.xlsx', filePath: '/a.xlsx' })
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
  vi.resetAllMocks()
})

const pressIn = (card: string, name: string) =>
  act(async () => fireEvent.click(within(screen.getByRole('region', { name: card })).getByRole('button', { name })))
const figures = () => [...document.querySelectorAll('.figures > div')].map(figure => figure.textContent)

test('the sales tab shows the answer to its last question, and exports what its controls say', async () => {
  let answerLate!: (report: SalesSummaryReport) => void
  const slow = new Promise<SalesSummaryReport>(resolve => (answerLate = resolve))
  vi.mocked(api.rapor.salesSummary).mockReturnValueOnce(slow).mockResolvedValue(SALES)
  render(<SatisRaporu />)
  const choose = (value: string) => fireEvent.change(screen.getByRole('combobox'), { target: { value } })
  await pressIn('Sales Summary', 'Show Report')
  choose('custom')
  await pressIn('Sales Summary', 'Show Report')
  await act(async () => answerLate({ ...SALES, count: 99 }))
  expect(vi.mocked(api.rapor.salesSummary).mock.calls).toEqual([
    [{ date_from: '2031-03-01', date_to: '2031-03-07' }],
    [{}],
  ])
  expect(figures()).toEqual([
    'Total Sales Amount$90.00',
    'Cash$0.00',
    'Uncollected Cheque$50.00',
    'Account / Deferred Sales$40.00',
    'Number of Sales2',
    'Quantity Sold2.5',
  ])

  type('Start date', '2030-01-01')
  await pressIn('Sales Summary', 'Export to Excel')
  expect(api.rapor.exportExcel).toHaveBeenLastCalledWith('salesSummary', { date_from: '2030-01-01' })
  screen.getByText('Excel file created: a.xlsx')
})

test('the top sellers say "excl. VAT" by the setting at their Show, and stand without the setting', async () => {
  vi.mocked(api.rapor.topSelling).mockResolvedValue([])
  vi.mocked(api.app.vat.isEnabled).mockResolvedValueOnce(true).mockRejectedValue(new Error())
  render(<SatisRaporu />)
  for (const name of ['Total Sales Amount (excl. VAT)', 'Total Sales Amount']) {
    await pressIn('Top Selling Products', 'Show Report')
    screen.getByRole('columnheader', { name })
  }
})

test('the stock tab keeps its list when a load fails, and exports by the text in the field', async () => {
  vi.mocked(api.rapor.stockStatus).mockResolvedValueOnce([]).mockRejectedValue(new Error(''))
  render(<StokRaporu />)
  type(/Search product/, '  ')
  await pressIn('Stock Status Report', 'Show Report')
  await pressIn('Stock Status Report', 'Show Report')
  expect(api.rapor.stockStatus).toHaveBeenLastCalledWith({})
  expect(screen.getByRole('alert').textContent).toBe('Failed to load report data.')

  type(/Search product/, ' tea ')
  await pressIn('Stock Status Report', 'Export to Excel')
  expect(api.rapor.exportExcel).toHaveBeenLastCalledWith('stockStatus', { search: 'tea' })
  expect(screen.queryByRole('alert')).toBeNull()
})

test('the years reach from the one in which the tab opens to 2020, and the year on the screen is exported', async () => {
  const cashSummary = { incomeKurus: 0, expenseKurus: 0, netKurus: 0 }
  const report = { cashSummary, salesSummary: TOTALS, purchaseSummary: TOTALS, monthlyBreakdown: [] }
  vi.mocked(api.rapor.yearEnd).mockImplementation(async year => ({ ...report, year }))
  render(<YilSonuRaporu />)
  const years = screen.getAllByRole('option').map(option => option.textContent)
  expect([years[0], years.at(-1)]).toEqual(['2031', '2020'])
  press('Show Report')
  await screen.findByText('2031 — Cash Summary')
  expect(figures()).toContain('Unpaid Cheque$50.00')
  type('Select year', '2024')
  press('Export to Excel')
  await screen.findByText('Excel file created: a.xlsx')
  expect(api.rapor.exportExcel).toHaveBeenLastCalledWith('yearEndReport', { year: 2031 })
})
