import { expect, it } from 'vitest'
import { setLanguage, t } from '../../i18n'
import { useTestDatabase } from '../../testing/testDatabase'
import {
  activateCashAccount,
  createCashAccount,
  deactivateCashAccount,
  getAccountIdForPayment,
  getDefaultCashAccountId,
  listAllCashAccounts,
  listCashAccounts,
  setDefaultCashAccount,
  updateCashAccount,
} from './cashAccountService'
import {
  cancelCashTransaction,
  createCashTransaction,
  getCashBalance,
  getDailyCashSummary,
  getMonthlyCashSummary,
} from './cashService'

useTestDatabase()
setLanguage('en')

it('keeps exactly one default account, which stays active', () => {
  const bank = createCashAccount({ name: ' Banka ', account_type: 'banka' })
  expect(bank).toMatchObject({ name: 'Banka', is_default: 0, is_active: 1, opening_balance_kurus: 0 })
  expect(() => deactivateCashAccount(1)).toThrow(t('errCore.kasahesap_default_deactivate'))
  setDefaultCashAccount(bank.id)
  deactivateCashAccount(1)
  expect(() => setDefaultCashAccount(1)).toThrow(t('errCore.kasahesap_not_found'))
  expect(getDefaultCashAccountId()).toBe(bank.id)
  expect(listCashAccounts().map(account => [account.id, account.is_default])).toEqual([[bank.id, 1]])
  expect(listAllCashAccounts().map(account => account.id)).toEqual([bank.id, 1])
})

it('changes only what an update names and refuses what is no amount', () => {
  const { id } = createCashAccount({ name: 'Terminal', account_type: 'pos' })
  expect(updateCashAccount(id, { opening_balance_kurus: 5_000 })).toMatchObject({
    name: 'Terminal',
    account_type: 'pos',
    opening_balance_kurus: 5_000,
  })
  expect(() => updateCashAccount(id, { name: '  ' })).toThrow(t('errCore.kasahesap_name_required'))
  for (const opening_balance_kurus of [-1, 0.5, 2 ** 53]) {
    expect(() => updateCashAccount(id, { opening_balance_kurus })).toThrow(t('errCore.kasahesap_opening_invalid'))
  }
})

it('leads card money to the oldest terminal in use', () => {
  const [first, second] = ['A', 'B'].map(name => createCashAccount({ name, account_type: 'pos' }).id) as [
    number,
    number,
  ]
  const accounts = [getAccountIdForPayment('card', 'income')]
  deactivateCashAccount(first)
  accounts.push(getAccountIdForPayment('card', 'income'), getAccountIdForPayment('card', 'expense'))
  deactivateCashAccount(second)
  accounts.push(getAccountIdForPayment('card', 'income'))
  activateCashAccount(first)
  accounts.push(getAccountIdForPayment('card', 'income'))
  expect(accounts).toEqual([first, second, null, null, first])
})

it('counts opening balances in the balance only, and a day with its time as that day', () => {
  updateCashAccount(1, { opening_balance_kurus: 10_000 })
  const bank = createCashAccount({ name: 'Banka', account_type: 'banka', opening_balance_kurus: 500 }).id
  const enter = (transaction_type: 'income' | 'expense', amount_kurus: number, transaction_date: string, account = 1) =>
    createCashTransaction({ transaction_type, amount_kurus, transaction_date, cash_account_id: account }).id
  enter('income', 700, '2026-03-31T23:59:59')
  enter('expense', 200, '2026-03-01', bank)
  enter('income', 40, '2026-04-01')
  cancelCashTransaction(enter('income', 9_999, '2026-03-31'))
  deactivateCashAccount(bank)

  expect(getCashBalance()).toEqual({
    balanceKurus: 10_000 + 500 + 700 - 200 + 40,
    openingKurus: 10_500,
    incomeKurus: 740,
    expenseKurus: 200,
  })
  expect(getCashBalance(bank)).toMatchObject({ balanceKurus: 300, openingKurus: 500 })
  expect(getDailyCashSummary('2026-03-31')).toEqual({
    date: '2026-03-31',
    incomeKurus: 700,
    expenseKurus: 0,
    netKurus: 700,
  })
  expect(getMonthlyCashSummary(2026, 3)).toMatchObject({ year: 2026, month: 3, incomeKurus: 700, netKurus: 500 })
  expect(getMonthlyCashSummary(2026, 3, bank)).toMatchObject({ incomeKurus: 0, netKurus: -200 })
})
