import { beforeEach, expect, it } from 'vitest'
import { setLanguage } from '../../i18n'
import { useTestDatabase } from '../../testing/testDatabase'
import { addDays, todayLocal } from '../../utils/dateUtils'
import { buildVadeTakibiSheet } from '../reportBuilders/cariBuilders'
import { getCariBalanceReport, getVadeTakibi } from './cariRaporService'
import { cancelCariTransaction, createCariAccount, createCariTransaction } from './cariService'

useTestDatabase()
beforeEach(() => setLanguage('en'))

const TODAY = todayLocal()

it('reports active accounts, and passive ones only while something is open between us', () => {
  const opening = { opening_balance_kurus: 500, opening_balance_type: 'credit' } as const
  createCariAccount({ name: 'Settled, passive', is_active: false })
  const owed = createCariAccount({ name: 'Owed, passive', phone: '0532', is_active: false, ...opening })
  const idle = createCariAccount({ name: 'Idle' })
  expect(getCariBalanceReport()).toMatchObject([
    { id: idle.id, netKurus: 0, status: 'No balance' },
    { id: owed.id, phone: '0532', debtToUsKurus: 0, debtByUsKurus: 500, netKurus: -500, status: 'We owe this account' },
  ])
})

it('sorts what is still open by how far its due date lies, and writes the open sections below all totals', () => {
  const { id } = createCariAccount({ name: 'Ay' })
  const post = (amount_kurus: number, dueInDays: number | null, transaction_type: 'debt' | 'adjustment' = 'debt') =>
    createCariTransaction({
      cari_account_id: id,
      transaction_type,
      amount_kurus,
      transaction_date: '2026-01-01',
      due_date: dueInDays === null ? null : addDays(TODAY, dueInDays),
    }).id
  post(100_000, -1)
  post(200, 31)
  post(30, 30)
  post(4, 0)
  post(5000, null)
  post(6000, 3, 'adjustment')
  cancelCariTransaction(post(7000, 3))
  createCariTransaction({ cari_account_id: id, transaction_type: 'collection', amount_kurus: 40_000 })

  const report = getVadeTakibi()
  const days = (items: typeof report.overdue) => items.map(item => [item.daysLeft, item.amount_kurus])
  expect(report.overdue).toMatchObject([
    { cari_id: id, cari_name: 'Ay', original_amount_kurus: 100_000, settled_amount_kurus: 40_000, daysLeft: -1 },
  ])
  expect([report.overdue, report.upcoming, report.future].map(days)).toEqual([
    [[-1, 60_000]],
    [
      [0, 4],
      [30, 30],
    ],
    [[31, 200]],
  ])
  expect([report.totalOverdueKurus, report.totalUpcomingKurus, report.totalFutureKurus]).toEqual([60_000, 34, 200])
  expect(report.counts).toEqual({ overdue: 1, upcoming: 2, future: 1 })
  expect(getVadeTakibi(1)).toEqual({ ...report, upcoming: report.upcoming.slice(0, 1) })

  const { rows, headerRowIndex } = buildVadeTakibiSheet(report, { sections: ['upcoming', 'overdue', 'nonsense'] })
  expect(rows[2]).toEqual(['Filter: Overdue, Upcoming (within 30 days)'])
  expect(rows[7]).toEqual(['Total Receivables', expect.objectContaining({ v: 602.34 })])
  expect(headerRowIndex).toBe(9)
  expect(rows.slice(10).map(row => row[4])).toEqual(['1 days overdue', 'Today', '30 days left'])
  expect(buildVadeTakibiSheet(report, { sections: [] }).rows.slice(2)).toHaveLength(8)
})
