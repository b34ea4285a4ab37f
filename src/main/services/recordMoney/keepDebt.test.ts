import { expect, it } from 'vitest'
import { useTestDatabase } from '../../testing/testDatabase'
import { createCariAccount, listCariTransactions } from '../cari/cariService'
import { keepDebt, type WantedDebt } from './keepDebt'

useTestDatabase()

const [OLD_DAY, NEW_DAY] = ['2025-05-01', '2026-03-07']
const OWN_DATE = { followsDates: false }

it.each<[Partial<WantedDebt>, Parameters<typeof keepDebt>[2], [id: number, date: string][]]>([
  [{}, {}, [[1, OLD_DAY]]],
  [{ date: NEW_DAY }, {}, [[2, NEW_DAY]]],
  [{ dueDate: NEW_DAY }, {}, [[2, OLD_DAY]]],
  [{ date: NEW_DAY }, OWN_DATE, [[1, OLD_DAY]]],
  [{ date: NEW_DAY, description: 'Komisyon' }, OWN_DATE, [[1, OLD_DAY]]],
  [{ date: NEW_DAY, amountKurus: 1 }, OWN_DATE, [[2, NEW_DAY]]],
  [{ cariId: null }, {}, []],
  [{ amountKurus: 0 }, {}, []],
])('follows %j under the rules %j', (change, rules, left) => {
  const cariId = createCariAccount({ name: 'Ayşe' }).id
  const debt = { cariId, amountKurus: 900_00, description: 'Commission', date: OLD_DAY }
  const id = keepDebt(keepDebt(null, debt), { ...debt, ...change }, rules)
  expect(listCariTransactions(cariId, { status: 'active' }).map(row => [row.id, row.transaction_date])).toEqual(left)
  expect(id).toBe(left[0]?.[0] ?? null)
})
