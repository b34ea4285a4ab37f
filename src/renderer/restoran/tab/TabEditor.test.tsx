// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react'
import { expect, type Mock, test, vi } from 'vitest'
import { api } from '../../api'
import { setLanguage } from '../../i18n'
import { press, pressInDialog, type } from '../../testing/user'
import { isAnythingHalfTyped } from '../../windowEvents'
import { appendQuickNote } from '../QuickNoteChips'
import { core, line, pollFinds, settle, showEditor, tabOf, useFakeRestaurant } from '../testing'

vi.mock('../../api', () => import('../../testing/fakeApi'))
useFakeRestaurant()

const KEBAB = line(1, 'Kebab', 320_00)
const typedIn = (label: string) => screen.getByLabelText<HTMLInputElement>(label).value

test('five quick taps are five lines, and only the first takes the note', async () => {
  await showEditor(tabOf([]))
  core.lines.add.mockReturnValue(new Promise(() => {}))
  press(/^Add a note/)
  press('no onion')
  for (let tap = 0; tap < 5; tap++) press(/^Kebab/)
  expect(core.lines.add.mock.calls.map(([, added]) => added.item_note)).toEqual(['no onion', ...Array(4)])
})

test('Enter in the search adds the only match; a refused item leaves its note for the next try', async () => {
  await showEditor(tabOf([]))
  core.lines.add.mockRejectedValue(new Error('Menu item not found.'))
  const enter = () => fireEvent.keyDown(screen.getByRole('searchbox'), { key: 'Enter' })
  enter()
  press(/^Add a note/)
  type('Note', ' weak ')
  type('Search products…', ' cay ')
  enter()
  await screen.findByText('Menu item not found.')
  expect(core.lines.add).toHaveBeenCalledExactlyOnceWith(7, {
    menu_item_id: 2,
    quantity_milliunit: 1_000,
    item_note: 'weak',
  })
  expect([typedIn('Search products…'), typedIn('Note')]).toEqual(['', ' weak '])
})

test("a poll shows a waiter's quantity and the kitchen's word, and nothing disturbs what is being typed", async () => {
  const soup = line(2, 'Soup', 85_00)
  await showEditor(tabOf([KEBAB, soup]))
  expect(isAnythingHalfTyped()).toBe(false)
  type('Quantity Soup', '4')
  expect(isAnythingHalfTyped()).toBe(true)
  await pollFinds(
    tabOf([line(1, 'Kebab', 320_00, { quantity_milliunit: 3_000, sent_at: 'then', kitchen_status: 'ready' }), soup]),
  )
  screen.getByText('$1,045.00')
  screen.getByText('Ready')
  expect([typedIn('Quantity Kebab'), typedIn('Quantity Soup')]).toEqual(['3', '4'])
})

test('a quantity is prefilled without grouping and sent once; what is no quantity is taken back', async () => {
  await showEditor(tabOf([line(1, 'Su', 10, { quantity_milliunit: 1_500_000 })]))
  setLanguage('tr')
  await settle()
  core.lines.setQuantity.mockReturnValue(new Promise(() => {}))
  const leaveField = () => fireEvent.blur(screen.getByLabelText('Miktar Su'))
  for (const text of ['0', 'x', '1500']) {
    type('Miktar Su', text)
    leaveField()
    expect(typedIn('Miktar Su')).toBe('1500')
  }
  type('Miktar Su', '2.5')
  leaveField()
  leaveField()
  expect(core.lines.setQuantity).toHaveBeenCalledExactlyOnceWith(1, 2_500)
})

test.each([
  ['percent', '12.5', 1_250],
  ['percent', '101', 'Percent cannot exceed 100.'],
  ['percent', 'x', 'Enter a valid value greater than zero.'],
  ['amount', '320', 320_00],
  ['amount', '320.01', 'The discount amount can be at most $320.00.'],
])('a discount by %s of %s gives %s', async (kind, text, outcome) => {
  await showEditor(tabOf([KEBAB]))
  core.discounts.setOnLine.mockResolvedValue(tabOf([KEBAB]))
  press('Discount Kebab')
  type('Discount type', kind)
  type('Value', text)
  press('Apply')
  await settle()
  if (typeof outcome === 'string') screen.getByText(outcome)
  expect(core.discounts.setOnLine.mock.calls).toEqual(
    typeof outcome === 'string' ? [] : [[1, { type: kind, value: outcome }]],
  )
})

/** A button, or a field with what is typed into it before it is left. */
type Step = [button: string] | [field: string, text: string]

test.each<[task: string, steps: Step[], request: Mock, sent: unknown[]]>([
  [
    'discount the tab',
    [
      ['Tab actions'],
      ['Discount Tab'],
      ['Discount type', 'amount'],
      ['Value', '12.5'],
      ['Note (optional)', 'late'],
      ['Apply'],
    ],
    core.discounts.setOnTab,
    [7, { type: 'amount', value: 12_50, note: 'late' }],
  ],
  [
    'comp a part of a line',
    [['Comp Kebab'], ['Quantity to comp', '2'], ['Comp']],
    core.discounts.compLine,
    [1, { quantity_milliunit: 2_000 }],
  ],
  [
    'move the tab',
    [['Tab actions'], ['Move Table'], ['New table name', ' Garden '], ['Move']],
    core.tabs.move,
    [7, 'Garden'],
  ],
  [
    'merge the tab',
    [['Tab actions'], ['Merge Tabs'], ['Move the lines of this tab to which tab?', '9'], ['Merge']],
    core.tabs.merge,
    [7, 9],
  ],
  ['undo a deposit', [['Undo Payment $20.00'], ['Undo Payment']], core.payments.cancelDeposit, [5]],
  ['grant a cancel request', [['Approve request (delete) Soup']], core.lines.resolveCancelRequest, [2, true]],
  ['reject a cancel request', [['Reject Soup']], core.lines.resolveCancelRequest, [2, false]],
  [
    'add from stock',
    [['Add from stock'], ['Add Product', 'cola'], ['Quantity', '2.5'], ['Add']],
    core.lines.add,
    [7, { product_id: 3, quantity_milliunit: 2_500 }],
  ],
])('to %s sends what was typed', async (_, steps, request, sent) => {
  const asked = line(2, 'Soup', 85_00, { sent_at: 'then', cancel_request_status: 'pending' })
  const payments = [{ id: 5, amount_kurus: 20_00, payment_type: 'cash', is_cancelled: 0 }] as never
  core.tabs.list.mockResolvedValue([7, 8, 9].map(id => ({ id, table_no: `Table ${id}` })) as never)
  vi.mocked(api.stok.products.listChoices).mockResolvedValue([{ id: 3, name: 'Cola' }] as never)
  await showEditor(tabOf([line(1, 'Kebab', 320_00, { quantity_milliunit: 3_000 }), asked], { payments }))
  request.mockReturnValue(new Promise(() => {}))
  for (const [control, text] of steps) {
    if (text === undefined) {
      fireEvent.click(
        screen.queryByRole('menuitem', { name: control }) ?? screen.getByRole('button', { name: control }),
      )
    } else {
      type(control, text)
      act(() => screen.getByLabelText(control).blur())
    }
    await settle()
  }
  expect(request).toHaveBeenCalledExactlyOnceWith(...sent)
})

test('an answer that comes after Escape closes no other dialog', async () => {
  await showEditor(tabOf([KEBAB]))
  core.lines.remove.mockResolvedValue(tabOf([]))
  press('Delete Kebab')
  pressInDialog('Delete')
  fireEvent.keyDown(document, { key: 'Escape' })
  press('Table note / guests')
  await screen.findByText('The tab has no items.')
  screen.getByRole('dialog', { name: 'Table note and guest count' })
})

test('a tab that has ended elsewhere says so and takes its dialog and buttons away', async () => {
  await showEditor(tabOf([KEBAB]))
  press('Close Tab')
  await screen.findByRole('dialog')
  await pollFinds(tabOf([KEBAB], { status: 'cancelled' }))
  screen.getByText('This tab is no longer open.')
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(screen.queryByRole('button', { name: /Close Tab|Kebab/ })).toBeNull()
})

test('only a tab without lines is discarded when the editor is left', async () => {
  await showEditor(tabOf([{ ...KEBAB, is_paid: true }], { id: 1 }))
  cleanup()
  await showEditor(tabOf([], { id: 2 }))
  cleanup()
  expect(core.tabs.discardEmpty.mock.calls).toEqual([[2]])
})

test.each([
  ['', 'hot'],
  [' no salt ', 'no salt, hot'],
  ['a ,  hot , b', 'a ,  hot , b'],
  ['shot', 'shot, hot'],
  ['no onions', 'no onions'],
])('the label "hot" makes of the note "%s", within 12 characters, "%s"', (note, expected) => {
  expect(appendQuickNote(note, 'hot', 12)).toBe(expected)
})
