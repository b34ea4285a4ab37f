import assert from 'node:assert/strict'
import { sumOf } from '../../../shared/arithmetic'
import { dayIn, shown, totalKurus } from '../choices'
import { page } from '../page'

/** The list's balances are those of the ledger: the accounts' own rules see to that. */
export async function checkAccountReports(): Promise<void> {
  const balances = (await page.cari.list({})).map(({ id, balance }) => ({ id, netKurus: balance.netKurus }))
  const owed = [1, -1].map(sign => sumOf(balances, ({ netKurus }) => Math.max(0, sign * netKurus)))
  const home = await page.dashboard.summary()
  const report = await page.rapor.cariBalance({})
  assert.deepEqual([home.totalReceivableKurus, home.totalPayableKurus], owed, 'the balances on the home page')
  assert.deepEqual([sumOf(report, row => row.debtToUsKurus), sumOf(report, row => row.debtByUsKurus)], owed)
  assert.equal(home.cariStatus.total, report.length, 'the accounts on the home page')
  for (const { id, netKurus } of balances) assert.equal(report.find(row => row.id === id)?.netKurus ?? 0, netKurus)
}

export async function checkDueTracking(): Promise<void> {
  const due = await page.rapor.vadeTakibi()
  const sections = [due.overdue, due.upcoming, due.future]
  assert.deepEqual(sections.map(totalKurus), [due.totalOverdueKurus, due.totalUpcomingKurus, due.totalFutureKurus])

  const alerts = await page.dashboard.overdueAccounts(1_000)
  for (const id of shown('cari_accounts')) {
    const debts = (await page.cari.listOpenItems(id, 'receivable')).filter(
      item => item.transaction_type === 'debt' && item.due_date,
    )
    const openKurus = (isInSection: (day: string) => boolean) =>
      sumOf(debts, debt => (isInSection(debt.due_date!) ? debt.remaining_kurus : 0))
    const expected = [
      openKurus(day => day < dayIn(0)),
      openKurus(day => day >= dayIn(0) && day <= dayIn(30)),
      openKurus(day => day > dayIn(30)),
    ]
    const listed = sections.map(items => totalKurus(items.filter(item => item.cari_id === id && !item.source)))
    assert.deepEqual(listed, expected, `what is due from account ${id}`)
    assert.equal(alerts.find(alert => alert.id === id)?.overdue_kurus ?? 0, expected[0], `the alert of account ${id}`)
  }
}
