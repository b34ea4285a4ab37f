// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { CashRangeReport, CashReportRow, MonthlyCashReport } from '../../../shared/api/kasa'
import { api } from '../../api'
import { setLanguage } from '../../i18n'
import { KasaRaporu } from './KasaRaporu'

// Vitest lifts this call above the imports, so the component and the tests share the same fake
// api.
vi.mock('../../api', () => import('../../testing/fakeApi'))

/**
 * Counts on through all tests, so no two entries share an id.
 */
let id = 0
/**
 * The changes are spread last and can replace any field, as a null category does below. The cast
 * is needed because only the fields used here are filled in.
 */
const entry = (type: 'income' | 'expense', kurus: number, date: string, changes: Partial<CashReportRow> = {}) =>
  ({
    id: ++id,
    transaction_type: type,
    amount_kurus: kurus,
    transaction_date: date,
    category: 'sale',
    ...changes,
  }) as CashReportRow

/**
 * Totals are added up from the rows, so they cannot disagree with them. The two dates are fixed
 * whatever the rows hold, and the export test relies on that.
 */
function rangeOf(transactions: CashReportRow[]): CashRangeReport {
  const sum = (type: string) =>
    transactions.filter(row => row.transaction_type === type).reduce((kurus, row) => kurus + row.amount_kurus, 0)
  const [incomeKurus, expenseKurus] = [sum('income'), sum('expense')]
  const netKurus = incomeKurus - expenseKurus
  return { date_from: '2025-01-01', date_to: '2025-02-28', incomeKurus, expenseKurus, netKurus, transactions }
}

/**
 * Two days with the same expense and no income: this gives a tie for the peak expense, no peak
 * income, and a margin to work out against an income of 0. Amounts are in kurus, so 30_00 is
 * 30.00.
 */
const MONTH: MonthlyCashReport = {
  year: 2025,
  month: 3,
  incomeKurus: 0,
  expenseKurus: 30_00,
  netKurus: -30_00,
  days: [
    { date: '2025-03-04', incomeKurus: 0, expenseKurus: 15_00, netKurus: -15_00 },
    { date: '2025-03-05', incomeKurus: 0, expenseKurus: 15_00, netKurus: -15_00 },
  ],
}

beforeEach(() => {
  // The tests find elements by their English text.
  setLanguage('en')
  // Only Date is faked. Real timers must go on running, since findBy and waitFor poll with them.
  // Months count from 0, so this is noon on 7 March 2025.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2025, 2, 7, 12) })
  // Two accounts, because the account choice is not drawn for fewer.
  vi.mocked(api.kasa.accounts.list).mockResolvedValue([
    { id: 1, name: 'Till' },
    { id: 2, name: 'Bank' },
  ] as never)
  // Answers with the date it was asked for, unlike the fixed answers around it.
  vi.mocked(api.rapor.dailyCash).mockImplementation(async date => ({ ...rangeOf([]), date }))
  vi.mocked(api.rapor.cashRange).mockResolvedValue(rangeOf([entry('income', 12_00, '2025-01-01')]))
  vi.mocked(api.rapor.monthlyCash).mockResolvedValue(MONTH)
  vi.mocked(api.rapor.exportExcel).mockResolvedValue({ success: true, fileName: 'a.xlsx', filePath: '/a.xlsx' })
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
  // Drops the answers and the recorded calls, so beforeEach has to set the answers again and call
  // counts start from zero.
  vi.resetAllMocks()
})

/** The card whose heading begins with the word. */
function card(word: 'Daily' | 'Date Range' | 'Monthly') {
  // All three cards are on the page together with buttons of the same name, so each query is
  // confined to the section around its heading.
  const heading = screen.getByRole('heading', { name: `${word} Income / Expense Report` })
  const inCard = within(heading.closest('section')!)
  return { ...inCard, click: (name: string) => fireEvent.click(inCard.getByRole('button', { name })) }
}

test('each card asks when told to; a new account asks again for what is shown, with the fields as they stand', async () => {
  render(<KasaRaporu />)
  const account = await screen.findByRole('combobox', { name: 'Account:' })
  fireEvent.change(account, { target: { value: '1' } })
  // No report is shown yet, so choosing an account has nothing to reload.
  expect(api.rapor.monthlyCash).not.toHaveBeenCalled()

  card('Monthly').click('Show Report')
  expect(await card('Monthly').findByText('03/04/2025')).toBeTruthy()
  // The select holds the text "1", but the api is given the number. The month comes from the faked
  // clock.
  expect(api.rapor.monthlyCash).toHaveBeenLastCalledWith(2025, 3, 1)

  // Changing the field alone asks for nothing; the new month goes out with the account change that
  // follows.
  fireEvent.change(card('Monthly').getByLabelText('Month'), { target: { value: '2025-02' } })
  fireEvent.change(account, { target: { value: '2' } })
  await waitFor(() => expect(api.rapor.monthlyCash).toHaveBeenLastCalledWith(2025, 2, 2))
  // These two cards show no report, so the account change passes them by.
  expect(api.rapor.dailyCash).not.toHaveBeenCalled()
  expect(api.rapor.cashRange).not.toHaveBeenCalled()
})

test('the day is exported as its field stands, the range as it is shown', async () => {
  render(<KasaRaporu />)
  card('Daily').click('Show Report')
  expect(await card('Daily').findByText('No records found for this date.')).toBeTruthy()
  // Changed after the report was shown, so the export can tell the field's date from the report's.
  fireEvent.change(card('Daily').getByLabelText('Date'), { target: { value: '2025-03-01' } })
  card('Daily').click('Export to Excel')
  expect(await card('Daily').findByText('Excel file created: a.xlsx')).toBeTruthy()
  // No account is chosen. The matcher treats a key set to undefined as absent, so the expected
  // object leaves the account out.
  expect(api.rapor.exportExcel).toHaveBeenLastCalledWith('dailyCash', { date: '2025-03-01' })

  card('Date Range').click('Show Report')
  await card('Date Range').findByText('Sales')
  // Searched on the whole screen: showing another card's report takes away the message of the
  // daily export.
  expect(screen.queryByText('Excel file created: a.xlsx')).toBeNull()
  fireEvent.change(card('Date Range').getByRole('combobox'), { target: { value: 'last_year' } })
  card('Date Range').click('Export to Excel')
  await card('Date Range').findByText('Excel file created: a.xlsx')
  // The bounds that rangeOf puts in each report, not those of last year, which was chosen but not
  // shown.
  const shown = { date_from: '2025-01-01', date_to: '2025-02-28' }
  expect(api.rapor.exportExcel).toHaveBeenLastCalledWith('cashRange', shown)
})

test('overnight the fields take the new day, but none above a report of the old one', async () => {
  // The last evening of March, so that the next morning changes the month as well as the day.
  vi.setSystemTime(new Date(2025, 2, 31, 18))
  render(<KasaRaporu />)
  card('Daily').click('Show Report')
  await card('Daily').findByText('No records found for this date.')
  vi.setSystemTime(new Date(2025, 3, 1, 8))
  // Moving the faked clock fires nothing by itself; the mouse move is the event after which the
  // fields are expected to have caught up.
  fireEvent.mouseMove(window)
  // The daily card shows a report of 31 March and keeps that date, while the monthly card, with no
  // report, moves on to April.
  expect(card('Daily').getByLabelText('Date')).toHaveProperty('value', '03/31/2025')
  expect(card('Monthly').getByLabelText('Month')).toHaveProperty('value', '04/2025')
})

test('a failure or an empty date is told in its card, which keeps its report', async () => {
  render(<KasaRaporu />)
  const range = card('Date Range')
  range.click('Show Report')
  await range.findByText('Sales')
  // Rejects one call only; later ones get the answer set in beforeEach.
  vi.mocked(api.rapor.cashRange).mockRejectedValueOnce(new Error(''))
  range.click('Show Report')
  expect((await range.findByRole('alert')).textContent).toBe('Failed to load report data.')

  fireEvent.change(range.getByRole('combobox'), { target: { value: 'custom' } })
  fireEvent.change(range.getByLabelText('End date'), { target: { value: '' } })
  range.click('Show Report')
  expect(range.getByRole('alert').textContent).toBe('Please select a valid date range.')
  expect(range.getByText('Sales')).toBeTruthy()
  // The first report and the failed one. The click with the invalid range was stopped before it
  // reached the api.
  expect(api.rapor.cashRange).toHaveBeenCalledTimes(2)

  card('Daily').click('Show Report')
  // The alert stood in the range card, yet showing the daily report clears it.
  await waitFor(() => expect(screen.queryByRole('alert')).toBeNull())
})

test('a range is drawn by month and category and warns of what takes more than a quarter of the expenses', async () => {
  const participant = { category: 'turizm_katilimci', hotel_reservation_id: 3, tour_id: 4 }
  // Expenses come to exactly 100.00, so a quarter is 25.00: two categories sit right on it, one is
  // a kurus below and one a kurus above.
  vi.mocked(api.rapor.cashRange).mockResolvedValue(
    rangeOf([
      entry('income', 100_00, '2025-01-05'),
      entry('income', 100_01, '2025-02-05', participant),
      entry('expense', 25_00, '2025-01-06', { category: 'rent' }),
      entry('expense', 25_01, '2025-02-06', { category: null }),
      entry('expense', 24_99, '2025-02-07', { category: 'Parking' }),
      entry('expense', 25_00, '2025-01-07', { category: 'purchase' }),
    ]),
  )
  render(<KasaRaporu />)
  const range = card('Date Range')
  range.click('Show Report')
  await range.findByText('Parking')
  range.click('Chart')

  // Only the 25.01 without a category is named. Its share is worded as 25%, although the test
  // itself works on exact kurus.
  expect(range.getByText(/^⚠/).textContent).toBe('⚠ High expense warning: Other accounts for 25% of total expenses')
  expect(within(range.getByRole('table')).getByRole('row', { name: 'Jan 25 $100.00 $50.00' })).toBeTruthy()
  // February nets 100.01 - 25.01 - 24.99 = 50.01 and beats January's 50.00 by one kurus. The
  // average is 200.01 / 2, rounded up to 100.01. Label, value and note run together because
  // textContent puts no space between elements.
  const insights = [...document.querySelectorAll('.facts > div')].map(insight => insight.textContent)
  expect(insights).toEqual([
    'Best MonthFeb 25$50.01',
    'Highest IncomeParticipant — Hotel$100.01',
    'Biggest ExpenseOther$25.01',
    'Avg. Income / Transaction$100.012 transactions',
  ])
})

test('a month without income has no best day, and the earlier of two equal days is the peak', async () => {
  render(<KasaRaporu />)
  card('Monthly').click('Show Report')
  await card('Monthly').findByText('03/04/2025')
  card('Monthly').click('Chart')
  // The title is handed to the chart as well as to the heading, so the selector narrows the match
  // to the h3.
  expect(card('Monthly').getByText('March — Daily Income / Expense', { selector: 'h3' })).toBeTruthy()
  expect([...document.querySelectorAll('.facts > div')].map(insight => insight.textContent)).toEqual([
    'Peak Income Day—',
    'Peak Expense Day2025-03-04$15.00',
    'Active Days2out of 2 days',
    'Profit Margin0%',
  ])
})

test('a period without entries has no charts, and the table does not stand in for them', async () => {
  vi.mocked(api.rapor.cashRange).mockResolvedValue(rangeOf([]))
  render(<KasaRaporu />)
  const range = card('Date Range')
  range.click('Show Report')
  await range.findByText('Total Income')
  range.click('Chart')
  // getByText throws when nothing matches, so this line is a check without an expect.
  range.getByText('No records found for this date range.')
  expect(range.queryByText('Total Income')).toBeNull()
})

test('each report brings the VAT of its period anew, for all accounts; a failure hides only that', async () => {
  const amounts = { sales_base_kurus: 0, sales_vat_kurus: 0, purchase_base_kurus: 100_00, purchase_vat_kurus: 8_50 }
  const totals = { ...amounts, payable_kurus: -8_50 }
  // Gives a new object per call, where the answer from beforeEach would be the same MONTH each
  // time.
  vi.mocked(api.rapor.monthlyCash).mockImplementation(async () => ({ ...MONTH }))
  // The first call succeeds and all later ones fail, so the second report arrives without its VAT.
  vi.mocked(api.rapor.vatSummary)
    .mockResolvedValueOnce({ enabled: true, date_from: '', date_to: '', rows: [{ rate: 8.5, ...amounts }], totals })
    .mockRejectedValue(new Error('Busy.'))
  render(<KasaRaporu />)
  fireEvent.change(await screen.findByRole('combobox', { name: 'Account:' }), { target: { value: '2' } })
  card('Monthly').click('Show Report')
  // Payable is -8.50, which is worded as carried forward and shown without the sign.
  expect((await screen.findByText('VAT Carried Forward')).nextSibling!.textContent).toBe('$8.50')
  screen.getByRole('cell', { name: '8.5%' })
  screen.getByText(/independent of the account filter/)
  // Account 2 is chosen, yet the summary is asked for by period alone.
  expect(api.rapor.vatSummary).toHaveBeenLastCalledWith({ year: 2025, month: 3 })

  card('Monthly').click('Show Report')
  await waitFor(() => expect(screen.queryByText('VAT Summary')).toBeNull())
  expect(screen.queryByRole('alert')).toBeNull()
  // The report itself stays on screen when its VAT fails.
  screen.getByText('Total Expense')
})
