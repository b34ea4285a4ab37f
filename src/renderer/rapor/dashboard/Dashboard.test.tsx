// @vitest-environment happy-dom
import { cleanup, render, screen, waitFor, within } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { DashboardSummary } from '../../../shared/api/rapor/dashboard'
import { api } from '../../api'
import { setLanguage } from '../../i18n'
import { press } from '../../testing/user'
import { Dashboard } from './Dashboard'

vi.mock('../../api', () => import('../../testing/fakeApi'))

const SUMMARY = {
  totalReceivableKurus: 1234_56,
  totalPayableKurus: 200_00,
  cashBalanceKurus: 3000_00,
  todayIncomeKurus: 300_00,
  todayExpenseKurus: 100_00,
  recentCariTransactions: [
    { id: 1, transaction_date: '2025-03-07', cari_account_name: 'Ada', transaction_type: 'debt', amount_kurus: 11_00 },
  ],
  recentCashTransactions: [
    { id: 1, transaction_date: '2025-03-07', transaction_type: 'income', category: 'sale', amount_kurus: 12_00 },
  ],
  cariStatus: { debtCount: 2, creditCount: 1, noneCount: 1, total: 4 },
  stockStatus: { normalCount: 3, criticalCount: 1, total: 4 },
} as unknown as DashboardSummary

beforeEach(() => {
  setLanguage('en')
  vi.mocked(api.dashboard.summary).mockResolvedValue(SUMMARY)
  vi.mocked(api.dashboard.trend).mockImplementation(async days =>
    Array.from({ length: days }, (_, i) => ({
      date: `2025-03-${String(i + 1).padStart(2, '0')}`,
      incomeKurus: i === 0 ? 50_00 : 0,
      expenseKurus: i === 0 ? 200_00 : 0,
    })),
  )
  vi.mocked(api.dashboard.overdueAccounts).mockResolvedValue([
    { id: 1, name: 'Late', account_type: 'customer', overdue_kurus: 60_00, earliest_due_date: '2025-03-01' },
  ])
  vi.mocked(api.dashboard.criticalStock).mockResolvedValue([
    { id: 1, name: 'Nuts', unit: 'kg', currentStockMilliunit: 2_500, criticalStockMilliunit: 10_000 },
  ])
  vi.mocked(api.emlak.rents.dashboardSummary).mockResolvedValue({
    total: 3,
    portfoyCount: 1,
    kiraliCount: 2,
    satildiCount: 0,
    monthlyRentKurus: 1800_00,
    unpaidThisMonth: 1,
  })
  vi.mocked(api.cek.listUpcoming).mockResolvedValue([
    { id: 1, check_type: 'received', due_date: '2025-03-09', amount_kurus: 70_00, cari_account_name: 'Ada' },
  ] as never)
})
afterEach(() => {
  cleanup()
  vi.resetAllMocks()
})

test('hidden amounts stand nowhere on the page, also not in tooltips or the table behind the chart', async () => {
  const { container } = render(<Dashboard />)
  await screen.findByText('$1,234.56')
  await screen.findByText('Nuts')
  await screen.findByText(/Monthly rent: \$1,800.00/)
  expect(container.innerHTML.match(/\$[\d,.]+/g)!.length).toBeGreaterThan(20)

  press('Hide Numbers')
  expect(container.innerHTML).not.toMatch(/\$|\d[.,]\d\d\b/)
  expect(screen.getByText('75%')).toBeTruthy()
  expect(screen.getByText('2.5 kg')).toBeTruthy()

  press('Refresh')
  await waitFor(() => expect(api.dashboard.summary).toHaveBeenCalledTimes(2))
  expect(container.innerHTML).not.toContain('$')
  press('Show Numbers')
  expect(screen.getByText('$1,234.56')).toBeTruthy()
})

test('the chart gives every day two bars and reads as a table', async () => {
  const { container } = render(<Dashboard />)
  const table = await screen.findByRole('table', { name: 'Income / Expense Trend' })
  expect(within(table).getByRole('row', { name: '03/01/2025 $50.00 $200.00' })).toBeTruthy()
  const heights = () => [...container.querySelectorAll('.chart rect')].map(bar => Number(bar.getAttribute('height')))
  expect(heights().slice(0, 4)).toEqual([20, 80, 2, 2])

  press('30 Days')
  await waitFor(() => expect(heights()).toHaveLength(60))
  const labels = [...container.querySelectorAll('.chart text')].map(label => label.textContent).filter(Boolean)
  expect(labels).toEqual(['1 Mar', '5 Mar', '10 Mar', '15 Mar', '20 Mar', '25 Mar', '30 Mar'])
})

test.each([
  ['No cash movements today.', { todayIncomeKurus: 0, todayExpenseKurus: 0 }],
  ['No receivable/payable records.', { totalReceivableKurus: 0, totalPayableKurus: 0 }],
  ['Data is up to date.', {}],
])('the status line reads "%s"', async (line, changes) => {
  vi.mocked(api.dashboard.summary).mockResolvedValue({ ...SUMMARY, ...changes })
  render(<Dashboard />)
  expect(await screen.findByText(line, { selector: '.hint' })).toBeTruthy()
})

test('figures that are long in coming are not shown as zeros', async () => {
  vi.mocked(api.dashboard.summary).mockReturnValue(new Promise(() => {}))
  const { container } = render(<Dashboard />)
  await waitFor(() => expect(api.cek.listUpcoming).toHaveBeenCalled())
  expect(screen.getByText('Loading...')).toBeTruthy()
  expect(container.textContent).not.toMatch(/\$|No /)
})

test('a failed request leaves the rest of the page; the next good answer clears the error', async () => {
  vi.mocked(api.dashboard.summary).mockRejectedValueOnce(new Error('SQLITE_BUSY'))
  vi.mocked(api.dashboard.criticalStock).mockRejectedValueOnce(new Error('SQLITE_BUSY'))
  render(<Dashboard />)
  expect((await screen.findByRole('alert')).textContent).toBe('Could not load dashboard data.')
  expect(screen.getByText('No account movements found.')).toBeTruthy()
  expect(await screen.findByText('Checks Due Within 7 Days')).toBeTruthy()
  expect(screen.queryByText('Overdue Receivables')).toBeNull()

  press('Refresh')
  expect(await screen.findByText('Overdue Receivables')).toBeTruthy()
  expect(await screen.findByText('$1,234.56')).toBeTruthy()
  expect(screen.queryByRole('alert')).toBeNull()
})
