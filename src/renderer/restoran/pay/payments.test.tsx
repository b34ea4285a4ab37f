// @vitest-environment happy-dom
import { fireEvent, screen, within } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { OpenTabDetail } from '../../../shared/api/restoran'
import { api } from '../../api'
import { t } from '../../i18n'
import { isDisabled, press, type } from '../../testing/user'
import { core, line, pollFinds, settle, showEditor, tabOf, useFakeRestaurant } from '../testing'

// Vitest hoists this above the imports, so the `api` imported here and in the components is the
// fake one.
vi.mock('../../api', () => import('../../testing/fakeApi'))
useFakeRestaurant()

/**
 * Amounts are in kuruş: the separator in 610_00 stands where the decimal point would, at 610.00.
 */
const KEBAB = line(1, 'Kebab', 610_00)
const COLA = line(2, 'Cola', 40_00)
const CLOSED = { ...tabOf([], { status: 'closed' }), stock_warnings: [] }
const notice = (amount: string) => t('restoran.stale_amount_refreshed', { amount })

/**
 * Opens the editor first, since the button that leads to the dialog is in it, and settles before
 * handing the dialog back, so that a test begins with its opening requests answered.
 */
async function openDialog(tab: OpenTabDetail, button: string): Promise<HTMLElement> {
  await showEditor(tab)
  press(button)
  const dialog = await screen.findByRole('dialog')
  await settle()
  return dialog
}

// The labels are the English button texts, and each opens another dialog on the same tab, so one
// that failed to announce a change would fail under its own name.
test.each(['Close Tab', 'Split Bill / Partial Payment', 'Pay by Amount', 'Split Equally'])(
  'a poll changes no amount under "%s" without a word',
  async button => {
    const dialog = await openDialog(tabOf([KEBAB]), button)
    expect(dialog.textContent).not.toContain('The tab was updated')
    // The second line raises the amount from 610.00 to 650.00 while the dialog stands open.
    await pollFinds(tabOf([KEBAB, COLA]))
    within(dialog).getByText(notice('$650.00'))
  },
)

test('a change just before the dialog and one just before the confirmation are both announced', async () => {
  await showEditor(tabOf([KEBAB]))
  // The editor has already drawn 610.00; from here on a fetch finds 650.00, so the dialog opens on
  // an amount that the cashier hasn't seen.
  core.tabs.get.mockResolvedValue(tabOf([KEBAB, COLA]))
  press('Close Tab')
  await screen.findByText(notice('$650.00'))
  await settle()

  core.tabs.get.mockResolvedValue(tabOf([COLA]))
  // The first attempt is refused with the stale amount text and the second succeeds. After the
  // refusal the tab is fetched again, which finds only the cola at 40.00.
  core.payments.closeTab.mockRejectedValueOnce(new Error(t('restoran.stale_amount_error'))).mockResolvedValue(CLOSED)
  press('Close and Create Sale')
  await settle()
  // `getByText` throws on more than one match, so this also proves that the notice stands in one
  // line of the dialog and not in both.
  expect(screen.getByText(/The tab was updated/).textContent).toBe(notice('$40.00'))
  press('Close and Create Sale')
  await screen.findByText('Tab closed.')
  // The tab id is dropped and the options are compared: the first request names 650.00, the second
  // 40.00, each being the amount on the screen when it was confirmed.
  expect(core.payments.closeTab.mock.calls.map(([, options]) => options)).toEqual(
    [650_00, 40_00].map(expected_remaining_kurus => ({
      payment_type: 'cash',
      cari_account_id: null,
      cash_account_id: 3,
      expected_remaining_kurus,
    })),
  )
})

test("a payment that is refused after Escape is reported in the editor's error line", async () => {
  await openDialog(tabOf([KEBAB]), 'Close Tab')
  // This text isn't the stale amount error, so the refusal is passed on in its own words.
  core.payments.closeTab.mockRejectedValue(new Error('The till is inactive.'))
  press('Close and Create Sale')
  // Escape comes while the request is still unanswered; the dialog has to be gone at once, and the
  // later failure needs another place to appear.
  fireEvent.keyDown(document, { key: 'Escape' })
  expect(screen.queryByRole('dialog')).toBeNull()
  expect((await screen.findByRole('alert')).textContent).toBe('The till is inactive.')
})

test('too little cash stops the payment, but only while it is paid in cash', async () => {
  const dialog = await openDialog(tabOf([line(1, 'Pide', 62_40)]), 'Close Tab')
  // The tab is 62.40. A blank box stops nothing, the exact sum gives zero change, and 50 is 12.40
  // short. "-5" shows no change at all but still stops the payment, because it is text that holds
  // no usable amount.
  for (const [tendered, shown, isStopped] of [
    ['', '', false],
    ['100', 'Change: $37.60', false],
    ['62.40', 'Change: $0.00', false],
    ['-5', '', true],
    ['50', 'Short: $12.40', true],
  ] as const) {
    type('Amount received', tendered)
    expect([within(dialog).getByRole('status').textContent, isDisabled('Close and Create Sale')]).toEqual([
      shown,
      isStopped,
    ])
  }
  // The box was last given 50, which is too little; choosing card alone must lift the stop.
  type('Payment Type', 'card')
  expect(isDisabled('Close and Create Sale')).toBe(false)
})

test('a sale on account needs the account and names no cash account', async () => {
  // With no accounts to choose from, the sale can go on only after one is created in the dialog.
  vi.mocked(api.cari.listNames).mockResolvedValue([])
  vi.mocked(api.cari.create).mockResolvedValue({ id: 9, name: 'Ege', is_active: 1 } as never)
  core.payments.closeTab.mockResolvedValue(CLOSED)
  await openDialog(tabOf([KEBAB]), 'Close Tab')
  type('Payment Type', 'cari')
  press('Close and Create Sale')
  await screen.findByText('Select an account for credit payment.')
  press('+ New Account')
  type('Account Name', 'Ege')
  press('Save Account')
  await settle()
  press('Close and Create Sale')
  await screen.findByText('Tab closed.')
  // The whole list of calls is compared, so the first press, made without an account, must have
  // sent nothing.
  expect(core.payments.closeTab.mock.calls).toEqual([
    [7, { payment_type: 'cari', cari_account_id: 9, cash_account_id: null, expected_remaining_kurus: 610_00 }],
  ])
})

// Three ways to owe nothing: the line is already paid, a deposit covers all 610.00, or the line is
// given free with a discount equal to its price. The first two count as paid already, the last as
// free.
test.each([
  ['restoran.tab_payment_close_zero', tabOf([{ ...KEBAB, is_paid: true }])],
  ['restoran.tab_payment_close_zero', tabOf([KEBAB], { deposit_kurus: 610_00 })],
  ['restoran.tab_payment_close_free', tabOf([line(1, 'Çay', 30_00, { discount_type: 'comp', discount_kurus: 30_00 })])],
] as const)('a tab with nothing to pay can be closed, and says why: %s', async (reason, tab) => {
  core.payments.closeTab.mockResolvedValue(CLOSED)
  await openDialog(tab, 'Close Tab')
  screen.getByText(t(reason))
  press('Close and Create Sale')
  await screen.findByText('Tab closed.')
  // Zero is sent as an amount like any other, so the core can still refuse if something was
  // ordered meanwhile.
  expect(core.payments.closeTab.mock.lastCall![1]).toMatchObject({ expected_remaining_kurus: 0 })
})

test('one of three units is paid once with its share of the discount, however often it is confirmed', async () => {
  // Three units at 10.00 less 1.00 make 29.00; one unit's share is 9.666…, which is rounded to the
  // 9.67 expected below.
  const terms = { quantity_milliunit: 3_000, discount_type: 'amount', discount_kurus: 1_00 } as const
  const dialog = await openDialog(tabOf([line(1, 'Simit', 10_00, terms), COLA]), 'Split Bill / Partial Payment')
  // A promise that never settles keeps the payment pending, so the second submit below meets one
  // that is still under way.
  core.payments.payItems.mockReturnValue(new Promise(() => {}))
  press('Take Payment')
  await screen.findByText('Select at least one item.')
  // One more than the line holds; the refusal has to name the line and its limit of 3.
  type('Units to pay Simit', '4')
  press('Take Payment')
  await screen.findByText(/^Invalid units: Simit \(at most 3;/)

  type('Units to pay Simit', '1')
  // Submitting the form directly goes round the button, so a disabled button alone wouldn't hold
  // back the second request.
  fireEvent.submit(dialog.querySelector('form')!)
  fireEvent.submit(dialog.querySelector('form')!)
  expect(core.payments.payItems).toHaveBeenCalledExactlyOnceWith(
    7,
    [{ item_id: 1, quantity_milliunit: 1_000 }],
    expect.objectContaining({ expected_selected_kurus: 9_67 }),
  )
})

test('a deposit may not exceed what remains, and names the amount that was shown', async () => {
  await openDialog(tabOf([KEBAB]), 'Pay by Amount')
  core.payments.addDeposit.mockResolvedValue({ ...tabOf([KEBAB], { deposit_kurus: 100_00 }), payment_id: 1 })
  // One kuruş above the 610.00 that remains, the smallest excess there is.
  type('Amount to take', '610.01')
  expect(isDisabled('Take Payment')).toBe(true)
  type('Amount to take', '100')
  press('Take Payment')
  await screen.findByText('Payment taken. Remaining after payment: $510.00')
  // The expected amount is the 610.00 from before the deposit, not the 510.00 left after it.
  expect(core.payments.addDeposit.mock.calls).toEqual([
    [7, { amount_kurus: 100_00, payment_type: 'cash', cash_account_id: 3, expected_remaining_kurus: 610_00 }],
  ])
  // Once a deposit is on the tab, paying by line is no longer offered.
  expect(isDisabled('Split Bill / Partial Payment')).toBe(true)
})

test('a taken share leaves the others alone; a changed tab divides the open ones anew', async () => {
  const meal = line(1, 'Meal', 100_00)
  const dialog = await openDialog(tabOf([meal]), 'Split Equally')
  // A function, so that each call reads the amounts as they stand in the dialog at that moment.
  const shares = () => [...dialog.querySelectorAll('li b')].map(amount => amount.textContent)
  const answerSlices = (slices: number[], remaining_kurus: number) =>
    core.payments.equalSplit.mockResolvedValue({ slices, remaining_kurus, people: slices.length })

  // 100.00 doesn't divide by three, so the first share carries the odd kuruş: 33.34 + 33.33 +
  // 33.33.
  answerSlices([33_34, 33_33, 33_33], 100_00)
  // The stray letter must not reach the core: the request checked below asks for 3 people.
  type('Number of people', '3a')
  press('Calculate')
  const [take] = await screen.findAllByRole('button', { name: 'Take This Share' })
  const deposit_kurus = 33_34
  core.payments.addDeposit.mockResolvedValue({ ...tabOf([meal], { deposit_kurus }), payment_id: 1 })
  type('Payment Type 1', 'card')
  // Two clicks in a row on one share must make one deposit.
  fireEvent.click(take!)
  fireEvent.click(take!)
  await screen.findByText('Taken')
  expect(core.payments.addDeposit).toHaveBeenCalledExactlyOnceWith(
    7,
    expect.objectContaining({ amount_kurus: 33_34, payment_type: 'card' }),
  )
  // Taking 33.34 leaves 66.66, which is just what the two open shares add up to, so no new split
  // is requested and no change is announced.
  expect(core.payments.equalSplit).toHaveBeenCalledExactlyOnceWith(7, 3)
  expect(dialog.textContent).not.toContain('The tab was updated')
  // The button that was pressed has done its work, so the focus moves on to the next open share.
  expect(document.activeElement).toBe(screen.getByLabelText('Payment Type 2'))

  // 100.00 + 40.00 - 33.34 leaves 106.66, or 53.33 for each of the two open shares; the taken one
  // keeps its 33.34.
  answerSlices([53_33, 53_33], 106_66)
  await pollFinds(tabOf([meal, COLA], { deposit_kurus }))
  await screen.findByText(t('restoran.tab_payment_slices_stale'))
  expect(core.payments.equalSplit).toHaveBeenLastCalledWith(7, 2)
  expect(shares()).toEqual(['$33.34', '$53.33', '$53.33'])

  // Now 33.35 - 33.34 leaves a single kuruş for two people. One open share takes it and the other
  // is dropped, without the 53.33 answers still set on the fake being used.
  await pollFinds(tabOf([line(1, 'Meal', 33_35)], { deposit_kurus }))
  expect(shares()).toEqual(['$33.34', '$0.01'])
})
