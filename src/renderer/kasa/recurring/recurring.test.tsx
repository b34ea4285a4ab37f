// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { PendingTemplate, RecurringGenerateResult, RecurringTemplate } from '../../../shared/api/kasa'
import { api } from '../../api'
import { setLanguage } from '../../i18n'
import { press, refusals, type } from '../../testing/user'
import { todayStr } from '../../utils/dates'
import { registerUnsavedForm } from '../../windowEvents'
import { RecurringPrompt } from './RecurringPrompt'
import { RecurringTemplates } from './RecurringTemplates'

vi.mock('../../api', () => import('../../testing/fakeApi'))
const recurring = vi.mocked(api.kasa.recurring)

const template = (id: number, name: string, changes: Partial<PendingTemplate> = {}) =>
  ({
    id,
    name,
    transaction_type: 'expense',
    amount_kurus: 1850000,
    day_of_month: 10,
    category: 'rent',
    payment_type: 'transfer',
    cash_account_id: null,
    cari_account_id: null,
    is_active: 1,
    due_months: [{ month: '2026-03', date: '2026-03-10' }],
    truncated: false,
    ...changes,
  }) as PendingTemplate

const generated = (changes: Partial<RecurringGenerateResult>): RecurringGenerateResult => ({
  success: true,
  created: 0,
  skipped: 0,
  items: [],
  errors: [],
  ...changes,
})

beforeEach(() => {
  setLanguage('en')
  vi.resetAllMocks()
  vi.mocked(api.cari.listNames).mockResolvedValue([])
  vi.mocked(api.kasa.accounts.list).mockResolvedValue([{ id: 1, name: 'Cash' }] as never)
})
afterEach(cleanup)

test('what failed stays ticked for another try; what was posted is gone', async () => {
  const rent = template(1, 'Rent', {
    due_months: [
      { month: '2026-02', date: '2026-02-10' },
      { month: '2026-03', date: '2026-03-10' },
    ],
    cari_account_name: 'Ege',
  })
  const power = template(2, 'Power')
  const phone = template(3, 'Phone')
  const onGenerated = vi.fn()
  recurring.pending.mockResolvedValue([rent, power, phone])
  render(<RecurringPrompt onGenerated={onGenerated} />)
  await screen.findByText('02/10/2026, 03/10/2026 (2 month(s)) · Ege')
  fireEvent.click(screen.getByLabelText('Phone'))

  const partly = generated({ created: 2, errors: [{ template_id: 2, message: 'The cash account is inactive.' }] })
  let finish = (_: RecurringGenerateResult) => {}
  recurring.generate.mockReturnValue(new Promise(resolve => (finish = resolve)))
  recurring.pending.mockResolvedValue([power, phone])
  press('Create selected (2)')
  press('Create selected (2)')
  fireEvent.keyDown(document, { key: 'Escape' })
  finish(partly)
  await screen.findByText('The cash account is inactive.')
  expect(recurring.generate).toHaveBeenCalledExactlyOnceWith([1, 2], todayStr())
  expect(onGenerated).toHaveBeenCalledExactlyOnceWith(partly)
  expect(screen.queryByLabelText('Rent')).toBeNull()
  expect(screen.getByLabelText('Power')).toHaveProperty('checked', true)
  expect(screen.getByLabelText('Phone')).toHaveProperty('checked', false)

  recurring.generate.mockRejectedValueOnce(new Error('The disk is full.'))
  press('Create selected (1)')
  await screen.findByText('The disk is full.')
  expect(screen.queryByText('The cash account is inactive.')).toBeNull()

  // Posted elsewhere in the meantime.
  recurring.generate.mockResolvedValue(generated({ skipped: 1 }))
  press('Create selected (1)')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(onGenerated).toHaveBeenCalledOnce()
})

test('a program that is never closed offers each month once, in a pause, and posts what it has shown', async () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 31, 18) })
  const pause = (hours: number) => act(() => vi.advanceTimersByTimeAsync(hours * 61 * 60_000))
  const isOffered = () => screen.queryByRole('dialog') !== null
  const due = (month: string) => template(1, 'Rent', { due_months: [{ month, date: `${month}-31` }] })
  recurring.pending.mockResolvedValue([])
  render(<RecurringPrompt onGenerated={() => {}} />)
  await pause(1)
  expect(isOffered()).toBe(false)

  recurring.pending.mockResolvedValue([due('2026-12')])
  const forget = registerUnsavedForm(() => true, false)
  await pause(1)
  expect(isOffered()).toBe(false)
  // Nobody saves what is half typed before the month is over.
  recurring.pending.mockResolvedValue([])
  await pause(24)
  forget()
  await pause(1)
  press('Later')
  recurring.pending.mockResolvedValue([due('2026-12')])
  await pause(2)
  expect(isOffered()).toBe(false)

  recurring.pending.mockResolvedValue([due('2027-01')])
  await pause(1)
  const shownOn = todayStr()
  await pause(48)
  recurring.generate.mockResolvedValue(generated({ created: 1 }))
  press('Create selected (1)')
  expect(recurring.generate).toHaveBeenCalledExactlyOnceWith([1], shownOn)
  vi.useRealTimers()
})

test('a template is checked before it is saved, and an edit leaves its active state alone', async () => {
  recurring.list.mockResolvedValue([template(7, 'Rent', { is_active: 0, cash_account_id: 5 }) as RecurringTemplate])
  render(<RecurringTemplates onBack={() => {}} />)
  press('New Template')
  type(/Amount/, '0')
  for (const day of ['0', '32', '1.5', '']) {
    type(/Day of Month/, day)
    press('Save')
    expect(refusals()).toEqual([
      'Template name cannot be empty.',
      'Amount must be a valid number.',
      'Day of month must be between 1 and 31.',
    ])
  }
  type(/Template Name/, ' Shop rent ')
  type(/Amount/, '18,500')
  type(/Day of Month/, '31')
  press('Save')
  const edit = await screen.findByRole('button', { name: 'Edit' })
  expect(recurring.create).toHaveBeenCalledExactlyOnceWith({
    name: 'Shop rent',
    transaction_type: 'expense',
    amount_kurus: 1850000,
    day_of_month: 31,
    category: null,
    payment_type: null,
    cash_account_id: null,
    cari_account_id: null,
    description: null,
    is_active: true,
  })

  fireEvent.click(edit)
  type(/Amount/, '19,000.50')
  press('Save')
  await waitFor(() => expect(recurring.update).toHaveBeenCalledOnce())
  const [id, changes] = recurring.update.mock.calls[0]!
  expect(id).toBe(7)
  expect(changes).toMatchObject({ amount_kurus: 1900050, cash_account_id: 5 })
  expect(changes).not.toHaveProperty('is_active')
})
