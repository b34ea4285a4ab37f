// @vitest-environment happy-dom
import { fireEvent, render, screen, within } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { DayEndSummary, RestaurantReportData } from '../../../shared/api/restoran'
import { api } from '../../api'
import { press, type } from '../../testing/user'
import { DayEndView } from '../gunSonu/DayEndView'
import { core, settle, useFakeRestaurant } from '../testing'
import { RestoranRaporu } from './RestoranRaporu'

vi.mock('../../api', () => import('../../testing/fakeApi'))
useFakeRestaurant()

const COUNTS = { tabCount: 0, voidedItemCount: 0, cancelledTabCount: 0 }
const BREAKDOWNS = { daily: [], topProducts: [], categories: [], tables: [], payments: [], hours: [] }
const LOSSES = { voidedItems: [], cancelledTabs: [], complimentaryByProduct: [], discountedTabs: [] }
const paid = (payment_type: string, total_kurus: number) => ({ payment_type, total_kurus, sale_count: 1 })

async function showReport(changes: Partial<RestaurantReportData>) {
  core.reports.get.mockResolvedValue({ ...COUNTS, ...BREAKDOWNS, ...LOSSES, ...changes } as RestaurantReportData)
  press('Show Report')
  await settle()
}

test("a report is empty without tabs, losses and money, but not with last night's remainder alone", async () => {
  render(<RestoranRaporu />)
  await showReport({})
  screen.getByText('No restaurant sales found in this date range.')
  expect(screen.queryByText('Export to Excel')).toBeNull()

  await showReport({ payments: [paid('card', 500_00), paid('voucher', 300_00)] })
  const rows = within(screen.getByRole('table', { name: 'Payment type breakdown' })).getAllByRole('row')
  expect(rows.slice(1).map(row => row.textContent)).toEqual(['Credit Card1$500.0063%', 'voucher1$300.0038%'])
})

test('the workbook takes the period as it is chosen now, open where a date is missing', async () => {
  vi.mocked(api.rapor.exportExcel).mockResolvedValue({ fileName: 'a.xlsx' } as never)
  render(<RestoranRaporu />)
  await showReport({ tabCount: 1 })
  fireEvent.change(screen.getByRole('combobox'), { target: { value: 'custom' } })
  type('End date', '2026-03-06')
  press('Export to Excel')
  await screen.findByText('Excel file created: a.xlsx')
  expect(api.rapor.exportExcel).toHaveBeenCalledExactlyOnceWith('restoranReport', { date_to: '2026-03-06' })
})

test('the charts scale to their largest value and say their figures in words', async () => {
  const { container } = render(<RestoranRaporu />)
  const daily = [100_00, 50_00, 0].map((total_kurus, day) => ({ date: `2026-03-0${day + 1}`, total_kurus }))
  await showReport({ tabCount: 1, daily: daily as never, payments: [paid('cash', 150_00), paid('card', 0)] })
  press('Chart')
  expect([...container.querySelectorAll('rect')].map(column => column.getAttribute('height'))).toEqual([
    '120',
    '60',
    '2',
  ])
  expect([...container.querySelectorAll<HTMLElement>('.share i')].map(bar => bar.style.width)).toEqual(['100%', '2%'])
  expect(screen.getAllByRole('listitem').map(item => item.textContent)).toContain('03/02/2026: $50.00')
})

test('the end of day keeps the summary of its day, while print takes the date in the field', async () => {
  core.dayEnd.preview.mockResolvedValue({ text: 'the slip' })
  core.dayEnd.print.mockRejectedValue(new Error('No printer selected.'))
  core.dayEnd.get.mockResolvedValue({
    date: '2026-03-06',
    payments: [],
    deli: { total_kurus: 20_00, sale_count: 1, payments: [paid('cek', 20_00), { ...paid('cash', 0), sale_count: 0 }] },
    cariBreakdown: [{ cari_account_id: null, name: '', total_kurus: 5_00, sale_count: 1 }],
  } as unknown as DayEndSummary)
  render(<DayEndView />)
  type('Date', '2026-03-06')
  press('Preview')
  await screen.findByText('the slip')
  press('Show Summary')
  await screen.findByText('Tab revenue')
  expect(screen.queryByText('the slip')).toBeNull()

  type('Date', '2026-03-07')
  press('Print')
  await screen.findByText('No printer selected.')
  expect(core.dayEnd.print).toHaveBeenCalledWith('2026-03-07')
  const rows = within(screen.getByRole('region', { name: 'Day: 03/06/2026' })).getAllByRole('row')
  expect(rows.slice(1).map(row => row.textContent)).toEqual(['Cheque$20.001', 'Unknown customer$5.001'])
})

test('the day that is left open at night is still the one to print the next morning, but not the next evening', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 6, 23, 40) })
  render(<DayEndView />)
  const comeBackAt = (day: number, hour: number) => {
    vi.setSystemTime(new Date(2026, 2, day, hour, 55))
    fireEvent.mouseMove(window)
    return screen.getByLabelText<HTMLInputElement>('Date').value
  }
  const shown = [comeBackAt(7, 0), comeBackAt(7, 9), comeBackAt(7, 18), comeBackAt(8, 0)]
  vi.useRealTimers()
  expect(shown).toEqual(['03/06/2026', '03/06/2026', '03/07/2026', '03/07/2026'])
})
