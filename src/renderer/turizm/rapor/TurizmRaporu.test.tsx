// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { api } from '../../api'
import { press, type } from '../../testing/user'
import { answer, startOffice } from '../testRecords'
import { TurizmRaporu } from './TurizmRaporu'

vi.mock('../../api', () => import('../../testing/fakeApi'))

beforeEach(startOffice)
afterEach(cleanup)

test('a report waits for its button, stars the people’s amounts and exports what is chosen now', async () => {
  const { visaReport } = api.turizm.reports
  const rows = [
    { id: 1, fee_kurus: 900_00, has_participants: true, participant_count: 2 },
    { id: 2, fee_kurus: 50_00, has_participants: false },
  ]
  answer(visaReport, { rows, count: 2, totals: { fee_kurus: 950_00 } })
  answer(api.rapor.exportExcel, { fileName: 'vize.xlsx' })
  render(<TurizmRaporu />)
  press('Visa Applications')
  type('Date Range', 'custom')
  type('Start date', '')
  type('End date', '2026-03-01')
  expect(visaReport).not.toHaveBeenCalled()
  press('Show Report')
  await screen.findByText('$900.00 *')
  screen.getByText('$50.00')
  screen.getByText(/^\* On records with guests/)
  expect(visaReport).toHaveBeenCalledWith({ date_from: '', date_to: '2026-03-01' })

  type('Status', 'onaylandi')
  press('Export to Excel')
  await screen.findByText('Excel created: vize.xlsx')
  expect(api.rapor.exportExcel).toHaveBeenCalledWith('visaReport', {
    date_from: '',
    date_to: '2026-03-01',
    status: 'onaylandi',
  })

  press('Hotel Reservations')
  expect(screen.queryByRole('table')).toBeNull()
  expect(screen.getByLabelText('Status')).toHaveProperty('value', '')
})
