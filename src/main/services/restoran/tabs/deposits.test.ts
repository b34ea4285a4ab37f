import { expect, test } from 'vitest'
import { getDatabase } from '../../../database/db'
import { expectRefusal, rows } from '../../../testing/checks'
import { deposit, discounts, lines, payments, tabs, tabWith, useRestaurant } from '../../../testing/restaurant'
import { createCashAccount } from '../../kasa/cashAccountService'
import { requestItemCancel } from '../masaService'

useRestaurant()

test('a deposit is in the cash book at once, once for a double click, and can be undone while the tab is open', async () => {
  const terminal = createCashAccount({ name: 'Terminal', account_type: 'pos' }).id
  const tab = await tabWith('4', 100_00)
  const input = { amount_kurus: 25_00, payment_type: 'card', expected_remaining_kurus: 100_00 } as const
  const taken = await payments.addDeposit(tab.id, input)
  await expectRefusal(payments.addDeposit(tab.id, input), 'restoran.stale_amount_error')
  expect(taken).toMatchObject({ deposit_kurus: 25_00, paid_kurus: 25_00, remaining_kurus: 75_00 })
  expect(taken.payments).toMatchObject([{ id: taken.payment_id, cash_account_name: 'Terminal' }])

  const undone = await payments.cancelDeposit(taken.payment_id)
  expect(undone).toMatchObject({ paid_kurus: 0, remaining_kurus: 100_00, payments: [{ is_cancelled: 1 }] })
  expect(await payments.cancelDeposit(taken.payment_id)).toEqual(undone)

  const whole = await deposit(tab.id, 100_00, { payment_type: 'card', cash_account_id: 1 })
  await payments.closeTab(tab.id)
  await expectRefusal(payments.cancelDeposit(whole.payment_id), 'restoran.err_payment_tab_closed')
  expect(rows('SELECT amount_kurus, cash_account_id, is_cancelled, description FROM cash_transactions')).toEqual([
    [25_00, terminal, 1, 'Table: 4 (partial payment)'],
    [100_00, 1, 0, 'Table: 4 (partial payment)'],
  ])
})

test.each([
  [{ amount_kurus: 0 }, 'restoran.err_payment_amount_invalid'],
  [{ amount_kurus: 100_01 }, 'restoran.err_payment_exceeds_remaining'],
  [{ payment_type: 'cari' }, 'restoran.err_payment_type_not_allowed'],
  [{ payment_type: 'cek' }, 'restoran.err_payment_type_not_allowed'],
  [{ payment_type: 'gold' }, 'restoran.err_payment_type_invalid'],
  [{ expected_remaining_kurus: null }, 'restoran.err_payment_expected_required'],
  [{ cash_account_id: 99 }, 'restoran.err_payment_cash_account_invalid'],
  [{ note: 7 }, 'restoran.err_note_invalid'],
] as const)('a deposit with %o is refused', async (wrong, key) => {
  await expectRefusal(deposit((await tabWith('1', 100_00)).id, 10_00, wrong), key)
})

test('no change may leave less to pay than the deposits have paid', async () => {
  const tab = await tabWith('1', { price_kurus: 30_00, units: 2 }, 40_00)
  await lines.sendToKitchen(tab.id)
  await deposit(tab.id, 71_00)
  for (const change of [
    () => lines.remove(2),
    () => lines.setQuantity(1, 1_000),
    () => discounts.setOnLine(2, { type: 'amount', value: 29_01 }),
    () => discounts.setOnTab(tab.id, { type: 'percent', value: 30_00 }),
    () => discounts.compLine(1, { quantity_milliunit: 1_000 }),
    () => discounts.compTab(tab.id),
  ]) {
    await expectRefusal(change(), 'restoran.err_edit_below_payments')
  }
  requestItemCancel(2, 'Cold')
  await expectRefusal(lines.resolveCancelRequest(2, true), 'restoran.err_cancel_approve_below_payments')
  expect(await discounts.setOnLine(2, { type: 'amount', value: 29_00 })).toMatchObject({ remaining_kurus: 0 })
})

test('a tab that was stored overpaid does not close, but can be put right step by step', async () => {
  const tab = await tabWith('1', 100_00)
  await deposit(tab.id, 100_00)
  getDatabase().exec('UPDATE open_tab_items SET unit_price_kurus = 4000')
  await expectRefusal(payments.closeTab(tab.id), 'restoran.err_close_deposit_exceeds')
  await lines.setQuantity(1, 2_000)
  await payments.cancelDeposit(1)
  expect(await tabs.get(tab.id)).toMatchObject({ remaining_kurus: 80_00 })
})

test('an equal split adds up to what remains, and gives everybody something to pay', async () => {
  const tab = await tabWith('1', 12_00)
  await deposit(tab.id, 2_00)
  expect(await payments.equalSplit(tab.id, 3)).toEqual({ remaining_kurus: 10_00, people: 3, slices: [334, 333, 333] })
  for (const people of [1, 51])
    await expectRefusal(payments.equalSplit(tab.id, people), 'restoran.err_split_people_invalid')
  await deposit(tab.id, 9_99)
  await expectRefusal(payments.equalSplit(tab.id, 2), 'restoran.err_split_people_invalid')
})
