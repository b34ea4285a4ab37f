// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import type { DueItem, DueTrackingReport } from '../../shared/api/cari'
import { api } from '../api'
import { setLanguage } from '../i18n'
import { VadeTakibi } from './VadeTakibi'

vi.mock('../api', () => import('../testing/fakeApi'))
afterEach(cleanup)

const COUNT = 60
const item = (id: number) =>
  ({ id, cari_name: `Account ${id}`, due_date: '2026-01-01', daysLeft: -3, amount_kurus: 100 }) as DueItem

const report = (rows: number): DueTrackingReport => ({
  today: '2026-01-04',
  overdue: Array.from({ length: rows }, (_, index) => item(index + 1)),
  upcoming: [],
  future: [],
  counts: { overdue: COUNT, upcoming: 0, future: 0 },
  totalOverdueKurus: COUNT * 100,
  totalUpcomingKurus: 0,
  totalFutureKurus: 0,
})

test('a long section shows its first rows under its true count, and then all of them', async () => {
  setLanguage('en')
  const whole = Promise.withResolvers<DueTrackingReport>()
  vi.mocked(api.rapor.vadeTakibi).mockImplementation(async rows => (rows ? report(rows) : whole.promise))
  render(<VadeTakibi />)
  await screen.findByText('Account 1')
  expect(screen.getByText(/Overdue \(60/)).toBeDefined()
  expect(screen.queryByText('Account 60')).toBeNull()
  whole.resolve(report(COUNT))
  await screen.findByText('Account 60')
})
