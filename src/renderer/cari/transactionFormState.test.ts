// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import type { OpenCariItem } from '../../shared/api/cari'
import { setLanguage } from '../i18n'
import { emptyCariTransactionForm, toTransactionInput } from './transactionFormState'

const item = (id: number, remaining_kurus: number) => ({ id, remaining_kurus }) as OpenCariItem

test.each([
  { amount: '600', chosen: [item(1, 300_00), item(2, 500_00)], parts: { 1: 300_00, 2: 300_00 } },
  { amount: '200', chosen: [item(1, 300_00), item(2, 500_00)], parts: { 1: 200_00 } },
  // The rest stays an advance.
  { amount: '900,50', chosen: [item(2, 500_00)], parts: { 2: 500_00 } },
  // Without a choice the core begins with the oldest item.
  { amount: '600', chosen: [], parts: undefined },
])('a collection of $amount fills the chosen items in their order: $parts', ({ amount, chosen, parts }) => {
  setLanguage('tr')
  const { allocations } = toTransactionInput(7, { ...emptyCariTransactionForm(), amount }, chosen)
  expect(allocations && Object.fromEntries(allocations.map(part => [part.transaction_id, part.amount_kurus]))).toEqual(
    parts,
  )
})
