// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { type ReactNode, useState } from 'react'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { CariName } from '../../shared/api/cari'
import { api } from '../api'
import { setLanguage } from '../i18n'
import { press, refusals, type } from '../testing/user'
import { hasUnsavedForms } from '../windowEvents'
import { CariField } from './CariField'
import { nonNegativeAmountError, quantityError, rateError, requiredError, wholeNumberError } from './checks'
import { FormDialog } from './FormDialog'
import { DateField, TextField } from './fields'
import { bindPaymentMethod, PaymentMethodFields } from './PaymentMethodFields'
import { type FieldErrors, type FormState, useForm } from './useForm'

vi.mock('../api', () => import('../testing/fakeApi'))

const EMPTY = { account: '', agent: '', note: '', payment_type: '', cash_account_id: '', date: '' }
type Values = typeof EMPTY
const save = vi.fn<(values: Values) => Promise<void>>()

interface ExampleProps {
  initial?: Partial<Values>
  check?: (values: Values) => FieldErrors<Values>
  beforeSave?: () => Promise<boolean>
  fields: (form: FormState<Values>) => ReactNode
}

function Example({ initial, fields, ...options }: ExampleProps) {
  const [isOpen, setIsOpen] = useState(true)
  const form = useForm({ initial: { ...EMPTY, ...initial }, save, ...options })
  if (!isOpen) return null
  return (
    <FormDialog form={form} title="Example" onCancel={() => setIsOpen(false)}>
      {fields(form)}
    </FormDialog>
  )
}

async function show(props: ExampleProps): Promise<void> {
  await act(async () => render(<Example {...props} />))
}

const accountField = (form: FormState<Values>) => (
  <CariField {...form.field('account')} label="Account" addLabel="New" />
)
const input = (label: string) => screen.getByLabelText<HTMLInputElement>(label)
const pressKey = (key: string, target: Element = document.activeElement!) => fireEvent.keyDown(target, { key })
const account = (id: number, name: string, is_active: 0 | 1 = 1): CariName => ({
  id,
  name,
  account_type: 'customer',
  is_active,
})

beforeEach(() => {
  setLanguage('en')
  vi.mocked(api.cari.listNames).mockResolvedValue([
    account(1, 'Ege Gıda'),
    account(2, 'Ege'),
    account(3, 'Işık Ltd.'),
    account(4, 'Ali Kaya'),
    account(5, 'Ali Kaya'),
    account(6, 'Eski', 0),
  ])
})
afterEach(() => {
  cleanup()
  vi.resetAllMocks()
})

test.each([
  ['a full name that longer ones hold', 'ege ', '2'],
  ['the only match', 'işik', '3'],
  ['nothing', '', ''],
])('Save straight after typing %s stores what was meant', async (_case, typed, stored) => {
  await show({ initial: { account: '1' }, fields: accountField })
  type('Account', typed)
  press('Save')
  await waitFor(() => expect(save).toHaveBeenCalledExactlyOnceWith({ ...EMPTY, account: stored }))
})

test.each([
  ['a mistyped name', 'Egge'],
  ['the name of two accounts', 'Ali Kaya'],
  ['an inactive account', 'Eski'],
])('%s stays in the field and refuses the save', async (_case, typed) => {
  await show({ initial: { account: '1' }, fields: accountField })
  type('Account', typed)
  act(() => screen.getByRole('button', { name: 'Save' }).focus())
  press('Save')
  expect(screen.getByRole('alert').textContent).toBe('Choose an entry from the list, or empty the field.')
  expect([input('Account').value, document.activeElement, save.mock.calls]).toEqual([typed, input('Account'), []])

  // The first Escape takes the typing back, and only the second closes the dialog.
  pressKey('Escape')
  expect([input('Account').value, screen.queryByRole('alert')]).toEqual(['Ege Gıda', null])
  pressKey('Escape')
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('leaving a picker takes its match and closes the choices, which would lie over the buttons', async () => {
  await show({ fields: accountField })
  type('Account', 'ltd')
  act(() => screen.getByRole('button', { name: 'Save' }).focus())
  expect([input('Account').value, screen.queryAllByRole('option')]).toEqual(['Işık Ltd.', []])
})

test('Tab after typing takes a name that begins with it before one that only holds it', async () => {
  await show({ fields: accountField })
  type('Account', 'a')
  pressKey('Tab', input('Account'))
  expect(input('Account').value).toBe('Ali Kaya')
})

test('every click into a picker, and every choice, selects what is chosen, so that typing replaces it', async () => {
  await show({ initial: { account: '1' }, fields: accountField })
  const field = input('Account')
  const selectedAfterClick = () => {
    fireEvent.mouseDown(field)
    const wasSelected = field.selectionStart !== field.selectionEnd
    fireEvent.click(field)
    // As the browser does after a click on selected text.
    if (wasSelected) field.setSelectionRange(3, 3)
    return [field.selectionStart, field.selectionEnd]
  }
  const whole = [0, 'Ege Gıda'.length]
  expect([selectedAfterClick(), selectedAfterClick()]).toEqual([whole, whole])

  act(() => field.focus())
  type('Account', 'işik')
  pressKey('Enter')
  expect([field.selectionStart, field.selectionEnd]).toEqual([0, 'Işık Ltd.'.length])
})

test('the choices are shown once: shown anew at every key, they would not scroll to the marked one', async () => {
  const showPopover = vi.fn()
  Object.assign(HTMLElement.prototype, { showPopover })
  onTestFinished(() => void Reflect.deleteProperty(HTMLElement.prototype, 'showPopover'))
  await show({ fields: accountField })
  type('Account', 'e')
  for (const key of ['ArrowDown', 'ArrowDown']) pressKey(key, input('Account'))
  expect(showPopover).toHaveBeenCalledOnce()
})

test('account fields share one request, keep a stored account and learn of a new one', async () => {
  vi.mocked(api.cari.create).mockResolvedValue(account(7, 'Selin') as never)
  await show({
    initial: { agent: '6' },
    fields: form => (
      <>
        {accountField(form)}
        <CariField {...form.field('agent')} label="Agent" stored={{ id: 6, name: null }} />
      </>
    ),
  })
  expect(input('Agent').value).toBe('Eski')

  press('New')
  pressKey('Escape')
  expect(screen.queryByLabelText('Account Name')).toBeNull()
  press('New')
  type('Account Name', 'Selin')
  const wouldSubmit = pressKey('Enter')
  expect(wouldSubmit).toBe(false)
  press('Save Account')
  await waitFor(() => expect(input('Account').value).toBe('Selin'))
  type('Agent', 'sel')
  press('Save')
  await waitFor(() => expect(save).toHaveBeenCalledExactlyOnceWith({ ...EMPTY, account: '7', agent: '7' }))
  expect(api.cari.listNames).toHaveBeenCalledOnce()
})

test('Save creates and chooses the account that is still typed beside the field; a refusal saves nothing', async () => {
  vi.mocked(api.cari.create)
    .mockRejectedValueOnce(new Error('The disk is full.'))
    .mockResolvedValueOnce(account(7, 'Selin') as never)
  await show({ fields: accountField })
  type('Account', 'Selin')
  press('New')
  type('Phone (optional)', '555')
  press('Save')
  await screen.findByText('Account name is required.')

  type('Account Name', 'Selin')
  press('Save')
  await screen.findByText('The disk is full.')
  expect([document.activeElement, save.mock.calls]).toEqual([input('Account Name'), []])

  press('Save')
  await waitFor(() => expect(save).toHaveBeenCalledExactlyOnceWith({ ...EMPTY, account: '7' }))
  expect(api.cari.create).toHaveBeenLastCalledWith(expect.objectContaining({ name: 'Selin', phone: '555' }))
})

test('an account that is chosen after all takes the place of the new one beside the field', async () => {
  await show({ fields: accountField })
  press('New')
  type('Account Name', 'Selin')
  type('Account', 'ltd')
  pressKey('Enter', input('Account'))
  press('Save')
  await waitFor(() => expect(save).toHaveBeenCalledExactlyOnceWith({ ...EMPTY, account: '3' }))
  expect(api.cari.create).not.toHaveBeenCalled()
})

test('a name is not called unknown before the names are there', async () => {
  let answer = (_names: CariName[]) => {}
  vi.mocked(api.cari.listNames).mockReturnValue(new Promise(resolve => (answer = resolve)))
  await show({ fields: accountField })
  type('Account', 'Zeytin')
  expect(screen.getByText('Loading...')).toBeTruthy()
  answer([])
  expect(await screen.findByText('No results found')).toBeTruthy()
})

test('a form is busy from the first click: it saves once, and its dialog stays for the refusal', async () => {
  let finishLookUp = (_maySave: boolean) => {}
  const beforeSave = vi.fn(() => new Promise<boolean>(resolve => (finishLookUp = resolve)))
  save.mockRejectedValue(new Error('The disk is full.'))
  await show({ beforeSave, fields: form => <TextField {...form.field('note')} label="Note" /> })
  const form = input('Note').form!
  fireEvent.submit(form)
  fireEvent.submit(form)
  pressKey('Escape')
  finishLookUp(true)
  await screen.findByText('The disk is full.')
  expect([beforeSave.mock.calls.length, save.mock.calls.length]).toEqual([1, 1])
})

test('Escape asks about unsaved input, and then closes only that question', async () => {
  await show({ fields: form => <TextField {...form.field('note')} label="Note" /> })
  type('Note', 'Half a thought')
  pressKey('Escape')
  expect(screen.getAllByRole('dialog')).toHaveLength(2)
  pressKey('Escape')
  expect([screen.getAllByRole('dialog').length, document.activeElement]).toEqual([1, input('Note')])
})

test('a disabled field is not refused, and a refusal without a field is still said', async () => {
  const check = ({ note, agent }: Values) => ({ note: requiredError(note), agent: requiredError(agent, 'No agent.') })
  const fields = (form: FormState<Values>) => <TextField {...form.field('note')} label="Note" disabled />
  await show({ check, fields })
  press('Save')
  expect([screen.getByRole('alert').textContent, save.mock.calls]).toEqual(['No agent.', []])
  cleanup()

  await show({ check, fields, initial: { agent: '1' } })
  press('Save')
  await waitFor(() => expect(save).toHaveBeenCalledOnce())
})

test('the default cash account is saved, but is no unsaved change', async () => {
  vi.mocked(api.kasa.accounts.list).mockResolvedValue([{ id: 3, name: 'Cash', is_default: 1 }] as never)
  await show({ fields: form => <PaymentMethodFields {...bindPaymentMethod(form)} /> })
  expect(hasUnsavedForms()).toBe(false)
  type('Payment Method', 'card')
  expect(hasUnsavedForms()).toBe(true)
  press('Save')
  await waitFor(() => expect(save).toHaveBeenCalledWith({ ...EMPTY, payment_type: 'card', cash_account_id: '3' }))
})

test('the calendar speaks the language of the program and is worked by keyboard', async () => {
  setLanguage('tr')
  await show({ initial: { date: '2024-01-31' }, fields: form => <DateField {...form.field('date')} label="Tarih" /> })
  for (const key of [' ', 'PageDown']) pressKey(key)
  // February 2024 begins on a Thursday, in a week that begins on Monday.
  expect(document.querySelector('.calendar')!.textContent).toMatch(/Şubat 2024›Pzt\D+29303112.*TemizleBugün$/)
  for (const key of ['ArrowLeft', 'ArrowDown', 'Enter']) pressKey(key)
  expect(input('Tarih').value).toBe('07.02.2024')

  for (const key of [' ', 'Escape']) pressKey(key)
  expect([document.querySelector('.calendar'), screen.getAllByRole('dialog').length]).toEqual([null, 1])

  for (const key of ['ArrowUp', 'ArrowUp', 'ArrowDown']) pressKey(key)
  expect(input('Tarih').value).toBe('08.02.2024')
})

test('Enter reads a date before the form is sent, and what is none stays to be mended', async () => {
  await show({ initial: { date: '2024-01-02' }, fields: form => <DateField {...form.field('date')} label="Date" /> })
  type('Date', '2/31')
  pressKey('Enter')
  press('Save')
  expect([input('Date').value, refusals()]).toEqual(['2/31', ['Enter a valid date and year.']])
  type('Date', '12/31/23')
  pressKey('Enter')
  expect([input('Date').value, refusals()]).toEqual(['12/31/2023', []])
  press('Save')
  await waitFor(() => expect(save).toHaveBeenCalledExactlyOnceWith({ ...EMPTY, date: '2023-12-31' }))
})

test('a filter hears of a whole date at once, of others when the field is left, and never of what is none', () => {
  const told: string[] = []
  function Filter() {
    const [date, setDate] = useState('1985-12-27')
    const onChange = (date: string) => {
      told.push(date)
      setDate(date)
    }
    return <DateField label="Date" value={date} onChange={onChange} />
  }
  render(<Filter />)
  const state = () => [told.splice(0), input('Date').value, refusals()]
  const afterTyping = (text: string) => {
    act(() => input('Date').focus())
    type('Date', text)
    return state()
  }
  const afterLeaving = () => {
    act(() => input('Date').blur())
    return state()
  }
  expect(afterTyping('3/1/1985')).toEqual([['1985-03-01'], '3/1/1985', []])
  expect(afterLeaving()).toEqual([[], '03/01/1985', []])
  expect(afterTyping('13/1')).toEqual([[], '13/1', []])
  expect(afterLeaving()).toEqual([[], '13/1', ['Enter a valid date and year.']])
  expect(afterTyping('3/2/25')).toEqual([[], '3/2/25', []])
  expect(afterLeaving()).toEqual([['2025-03-02'], '03/02/2025', []])
  expect(afterTyping('')).toEqual([[''], '', []])
  expect([afterTyping('3/3/25'), afterLeaving()]).toEqual([
    [[], '3/3/25', []],
    [['2025-03-03'], '03/03/2025', []],
  ])
})

test('a page that needs a date keeps the last one while another is typed', () => {
  render(<DateField label="Date" value="1985-12-27" onChange={() => {}} />)
  act(() => input('Date').focus())
  type('Date', '')
  expect(input('Date').value).toBe('')
  act(() => input('Date').blur())
  expect(input('Date').value).toBe('12/27/1985')
})

test('a date that is half typed at midnight stays, and one that is not typed at all becomes the new day', () => {
  const field = (value: string) => <DateField label="Date" value={value} onChange={() => {}} />
  const { rerender } = render(field('2026-12-30'))
  rerender(field('2026-12-31'))
  expect(input('Date').value).toBe('12/31/2026')
  type('Date', '12/2')
  rerender(field('2027-01-01'))
  expect(input('Date').value).toBe('12/2')
})

test('a year that nobody means is refused', async () => {
  await show({ fields: form => <DateField {...form.field('date')} label="Date" /> })
  for (const date of ['1026-05-06', '1899-12-31', '2100-01-01']) {
    type('Date', date)
    press('Save')
    expect(screen.getByRole('alert').textContent).toBe('Enter a valid date and year.')
  }
  type('Date', '1900-01-01')
  press('Save')
  await waitFor(() => expect(save).toHaveBeenCalledExactlyOnceWith({ ...EMPTY, date: '1900-01-01' }))
})

const CODE = '8690000000028'

test.each([
  ['prices', nonNegativeAmountError, ['', '0', '12.50', '869,000,000,002.80'], ['-1', '12abc', CODE, `12.50${CODE}`]],
  ['quantities', quantityError, ['', '0', '12.50'], ['12abc', `2.5${CODE}`]],
  ['rates', rateError, ['', '0', '8.125', '8,125', '100'], ['100.01', '-1', '1.2.3', '1e1', '.', `8.${CODE}`]],
  ['counts', (text: string) => wholeNumberError(text, { min: 1 }), ['', '1', ' 12 '], ['0', '1.5', '-2', CODE]],
])('the check of %s', (_case, check, passed, refused) => {
  expect([...passed, ...refused].filter(text => check(text))).toEqual(refused)
})
