// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react'
import { useState } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { api } from '../api'
import { setLanguage, t } from '../i18n'
import { press } from '../testing/user'
import { CariQuickAdd } from './CariQuickAdd'
import { ConfirmDialog } from './ConfirmDialog'
import { ExcelMenu } from './ExcelMenu'
import { DateInput } from './inputs'
import { Pagination } from './Pagination'
import { PaymentMethodFields, type PaymentMethodValues } from './PaymentMethodFields'
import { findProducts } from './ProductSearchSelect'
import type { Removes } from './RemovalWarning'
import { TabBar } from './TabBar'
import { useAction } from './useAction'
import { useConfirm } from './useConfirm'
import { useExcelOperations } from './useExcelOperations'
import { usePagination } from './usePagination'
import { useRequest } from './useRequest'

vi.mock('../api', () => import('../testing/fakeApi'))

beforeEach(() => setLanguage('en'))
afterEach(() => {
  cleanup()
  vi.resetAllMocks()
})

test('a request keeps its rows while it reloads and drops answers that come too late', async () => {
  const answers: ((rows: string[]) => void)[] = []
  const request = vi.fn((_filters: { search: string }) => new Promise<string[]>(resolve => answers.push(resolve)))
  const { result, rerender } = renderHook(({ search }) => useRequest(request, [{ search }], 'common.save_error'), {
    initialProps: { search: '' },
  })
  await act(async () => answers[0]!(['all']))
  rerender({ search: 'a' })
  rerender({ search: 'ab' })
  expect(result.current).toMatchObject({ data: ['all'], isLoading: true })
  await act(async () => answers[2]!(['ab']))
  await act(async () => answers[1]!(['a']))
  expect(result.current).toMatchObject({ data: ['ab'], isLoading: false, error: '' })
  expect(request).toHaveBeenCalledTimes(3)
})

test("a refusal stands until the list's next load, not only until the answer that was on its way", async () => {
  const refuse = () => Promise.reject(new Error('It has payments.'))
  const { result, rerender } = renderHook(list => useAction(undefined, list), {
    initialProps: { data: 1, isLoading: true },
  })
  await act(() => result.current.run(refuse, 'common.save_error'))
  rerender({ data: 2, isLoading: false })
  expect(result.current.error).toBe('It has payments.')
  rerender({ data: 2, isLoading: true })
  expect(result.current.error).toBe('')
})

test('a list that shrinks under its page shows the new last page', () => {
  const rows = (count: number) => Array.from({ length: count }, (_, index) => index)
  const { result, rerender } = renderHook(usePagination<number>, { initialProps: rows(101) })
  act(() => result.current.setPage(2))
  expect(result.current).toMatchObject({ page: 2, totalPages: 2, from: 101, to: 101, pageItems: [100] })
  rerender(rows(100))
  expect(result.current).toMatchObject({ page: 1, totalPages: 1, from: 1, to: 100 })
  rerender([])
  expect(result.current).toMatchObject({ page: 1, totalPages: 1, from: 0, to: 0 })
})

test.each([
  ['12/5/26', undefined, '2026-12-05'],
  ['3/15/26', '2026-03-15', '2026-03-15'],
  ['3/16/26', '2026-03-15', '1926-03-16'],
])('a date typed as %s, with %s as the last one, means %s', (typed, max, meant) => {
  const onChange = vi.fn()
  render(<DateInput aria-label="Date" value="" max={max} onChange={onChange} />)
  fireEvent.change(screen.getByLabelText('Date'), { target: { value: typed } })
  fireEvent.keyDown(screen.getByLabelText('Date'), { key: 'Enter' })
  expect(onChange).toHaveBeenCalledExactlyOnceWith(meant)
})

test('Escape in an open menu leaves the dialog around it open; the next one closes it', () => {
  function Example() {
    const { confirm, dialog } = useConfirm()
    return (
      <>
        <button type="button" onClick={() => confirm({ message: 'Sure?', onConfirm: () => {} })}>
          Ask
        </button>
        {dialog}
        <ExcelMenu
          items={[
            { key: 'a', label: 'Template' },
            { key: 'b', label: 'Hidden', hidden: true },
            { key: 'c', label: 'Export' },
          ]}
        />
      </>
    )
  }
  render(<Example />)
  const ask = screen.getByRole('button', { name: 'Ask' })
  ask.focus()
  fireEvent.click(ask)
  expect(document.activeElement?.textContent).toBe('Cancel')

  const trigger = screen.getByRole('button', { name: 'Excel' })
  fireEvent.keyDown(trigger, { key: 'ArrowUp' })
  expect(document.activeElement?.textContent).toBe('Export')
  fireEvent.keyDown(document.activeElement!, { key: 'ArrowDown' })
  expect(document.activeElement?.textContent).toBe('Template')
  fireEvent.keyDown(document.activeElement!, { key: 'Escape' })
  expect(screen.queryByRole('menu')).toBeNull()
  expect(document.activeElement).toBe(trigger)
  expect(screen.getByRole('dialog')).toBeTruthy()

  fireEvent.keyDown(document.body, { key: 'Escape' })
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(document.activeElement).toBe(ask)
})

test.each([
  { meanwhile: 'stays', focused: 'Delete' },
  { meanwhile: 'goes on to a field', focused: 'Note' },
])(
  'the focus returns to a button that its question disabled only while the keyboard waits: $meanwhile',
  async ({ focused }) => {
    let refuse = (_reason: Error) => {}
    function Example() {
      const { confirm, dialog } = useConfirm()
      const action = useAction()
      const onConfirm = () => action.run(() => new Promise((_, reject) => (refuse = reject)), 'common.save_error')
      return (
        <>
          <input aria-label="Note" />
          <button
            type="button"
            aria-label="Delete"
            disabled={action.isBusy}
            onClick={() => confirm({ message: 'Sure?', onConfirm })}
          />
          {dialog}
        </>
      )
    }
    render(<Example />)
    screen.getByLabelText('Delete').focus()
    await press('Delete')
    await press('Confirm')
    if (focused === 'Note') screen.getByLabelText('Note').focus()
    await act(async () => refuse(new Error('It has payments.')))
    await waitFor(() => expect(document.activeElement).toBe(screen.getByLabelText(focused)))
  },
)

test('the last page is not turned over, and its button can keep the focus', () => {
  const onPageChange = vi.fn()
  render(<Pagination page={2} totalPages={2} total={150} from={101} to={150} onPageChange={onPageChange} />)
  const next = screen.getByRole<HTMLButtonElement>('button', { name: 'Next' })
  expect([next.disabled, next.getAttribute('aria-disabled')]).toEqual([false, 'true'])
  fireEvent.click(next)
  fireEvent.click(screen.getByRole('button', { name: 'Previous' }))
  expect(onPageChange.mock.calls).toEqual([[1]])
})

test('a confirmation answers with its check box, which starts cleared every time', () => {
  const onConfirm = vi.fn()
  function Example() {
    const { confirm, dialog } = useConfirm()
    const ask = (checkboxLabel?: string) => () => confirm({ message: 'Sure?', checkboxLabel, onConfirm })
    return (
      <>
        <button type="button" onClick={ask('Old rows too')}>
          With box
        </button>
        <button type="button" onClick={ask()}>
          Without
        </button>
        {dialog}
      </>
    )
  }
  render(<Example />)
  press('With box')
  fireEvent.click(screen.getByRole('checkbox'))
  press('Confirm')
  press('With box')
  press('Confirm')
  press('Without')
  press('Confirm')
  expect(onConfirm.mock.calls).toEqual([[true], [false], []])
  expect(screen.queryByRole('dialog')).toBeNull()
})

test.each([
  ['tr', 'common.delete', ['İptal', 'Sil']],
  ['tr', 'common.cancel_action', ['Geri', 'İptal Et']],
  ['tr', 'kasa.bulk_cancel', ['Geri', 'Toplu İptal']],
  ['en', 'common.cancel_action', ['Back', 'Cancel']],
] as const)('in %s, the way out of %s is not taken for the cancel of a record', (language, confirmText, buttons) => {
  setLanguage(language)
  const onAnswer = () => {}
  render(<ConfirmDialog open message="" confirmText={t(confirmText)} onConfirm={onAnswer} onCancel={onAnswer} />)
  expect(screen.getAllByRole('button').map(button => button.textContent)).toEqual(buttons)
})

test('a question names the money that goes with a record, or why it cannot go, and can be answered meanwhile', async () => {
  setLanguage('en')
  const onConfirm = vi.fn()
  const removes: Removes = { removal: 'tour', ids: [7] }
  const ask = (key: number) =>
    render(
      <ConfirmDialog key={key} open message="Delete?" removes={removes} onConfirm={onConfirm} onCancel={vi.fn()} />,
    )

  vi.mocked(api.removal.money).mockReturnValueOnce(new Promise(() => {}))
  const { unmount } = ask(1)
  press('Confirm')
  expect(onConfirm).toHaveBeenCalledOnce()
  unmount()

  vi.mocked(api.removal.money).mockResolvedValueOnce({ cashKurus: 500_00, dueKurus: 0, reopenedKurus: 20_00 })
  const answered = ask(2)
  await screen.findByText(/^Cash entries cancelled as well: \$500\.00\. .* grows by \$20\.00\. .* cannot be undone\.$/)
  expect(api.removal.money).toHaveBeenLastCalledWith('tour', [7])
  answered.unmount()

  vi.mocked(api.removal.money).mockRejectedValueOnce(new Error('This tour has payments.'))
  ask(3)
  await screen.findByText('This tour has payments.')
})

test('arrow keys move between tabs without showing them', () => {
  const onChange = vi.fn()
  const tabs = ['One', 'Two', 'Three'].map(label => ({ key: label, label }))
  render(<TabBar tabs={tabs} activeKey="One" onChange={onChange} ariaLabel="Parts" />)
  fireEvent.keyDown(screen.getByRole('tab', { name: 'One' }), { key: 'ArrowLeft' })
  expect(document.activeElement?.textContent).toBe('Three')
  expect(screen.getAllByRole('tab').map(tab => tab.tabIndex)).toEqual([-1, -1, 0])
  expect(onChange).not.toHaveBeenCalled()
  fireEvent.click(document.activeElement!)
  expect(onChange).toHaveBeenCalledExactlyOnceWith('Three')
})

test('payment fields fill in the default account, but never over a chosen one', async () => {
  const accounts = [
    { id: 1, name: 'Cash', is_default: 1 },
    { id: 2, name: 'Bank', is_default: 0 },
  ]
  vi.mocked(api.kasa.accounts.list).mockResolvedValue(accounts as never)
  function Example({ chosen }: { chosen: string }) {
    const [values, setValues] = useState<PaymentMethodValues>({ payment_type: '', cash_account_id: chosen, date: '' })
    return <PaymentMethodFields values={values} onChange={(field, value) => setValues({ ...values, [field]: value })} />
  }
  for (const [chosen, shown] of [
    ['', '1'],
    ['2', '2'],
  ] as const) {
    render(<Example chosen={chosen} />)
    const select = (await screen.findByLabelText('Cash Account')) as HTMLSelectElement
    await waitFor(() => expect(select.value).toBe(shown))
    cleanup()
  }
})

test('a new customer needs a name, and a refusal keeps what was typed', async () => {
  vi.mocked(api.cari.create).mockRejectedValue(new Error('This name is taken.'))
  const onCreated = vi.fn()
  render(<CariQuickAdd onCreated={onCreated} onCancel={() => {}} />)
  const [name, phone, save] = [
    ...screen.getAllByRole('textbox'),
    screen.getAllByRole('button')[0]!,
  ] as HTMLInputElement[]
  fireEvent.change(name!, { target: { value: '  ' } })
  fireEvent.click(save!)
  await screen.findByText('Account name is required.')
  expect(api.cari.create).not.toHaveBeenCalled()

  fireEvent.change(name!, { target: { value: ' Selin ' } })
  fireEvent.change(phone!, { target: { value: ' ' } })
  fireEvent.click(save!)
  await screen.findByText('This name is taken.')
  expect(api.cari.create).toHaveBeenCalledExactlyOnceWith({
    name: 'Selin',
    account_type: 'customer',
    phone: null,
    opening_balance_kurus: 0,
    opening_balance_type: 'none',
  })
  expect([name!.value, save!.disabled, onCreated.mock.calls.length]).toEqual([' Selin ', false, 0])
})

test('an export goes to a date on the page that is none, instead of leaving it out', () => {
  const onExport = vi.fn<() => Promise<never>>()
  function Example() {
    const excel = useExcelOperations(useAction())
    return (
      <>
        <DateInput aria-label="From" value="" onChange={() => {}} />
        <button type="button" onClick={excel.exportItem(onExport).onSelect}>
          Export
        </button>
      </>
    )
  }
  render(<Example />)
  const from = screen.getByLabelText('From')
  act(() => from.focus())
  fireEvent.change(from, { target: { value: '02/31' } })
  act(() => from.blur())
  press('Export')
  expect([onExport.mock.calls, document.activeElement]).toEqual([[], from])
})

test('an import shows what it would do, asks about repeated rows and reports the outcome', async () => {
  const preview = {
    totalRows: 20,
    validCount: 5,
    errors: Array.from({ length: 12 }, (_, index) => ({ row: index + 2, message: 'No amount' })),
    duplicates: [],
    leftOut: {
      rows: { samples: [4], totals: [], blank: [30, 31] },
      columns: ['Tel'],
    },
    fileDuplicateCount: 3,
    fileDuplicateRows: [15, 16, 17],
  }
  vi.mocked(api.kasa.selectImportFile).mockResolvedValue({ success: true, token: 'abc' })
  vi.mocked(api.kasa.previewImport).mockResolvedValue(preview)
  vi.mocked(api.kasa.commitImport).mockResolvedValue({ created: 8, skipped: 0, errorCount: 12 } as never)
  const onImportSuccess = vi.fn()
  function Example() {
    const action = useAction()
    const excel = useExcelOperations(action)
    return (
      <>
        <button type="button" onClick={excel.importItem(api.kasa, onImportSuccess).onSelect}>
          Start
        </button>
        <output>{action.error || action.message}</output>
        {excel.dialog}
      </>
    )
  }
  render(<Example />)
  fireEvent.click(screen.getByText('Start'))
  const lines = (await screen.findByText(/Do you confirm the import/)).textContent!.split('\n')
  expect(lines).toContain('Error rows: 12')
  expect(lines).toContain('To skip (already exists): 0')
  expect(lines).toContain('Repeated rows (Excel row no.): 15, 16, 17')
  expect(lines).toContain('To skip (rows that say “not imported”): 1 (Excel row no.: 4)')
  expect(lines).toContain('To skip (blank rows): 2 (Excel row no.: 30, 31)')
  expect(lines).toContainEqual(expect.stringContaining('not taken from the file: Tel.'))
  expect(lines.filter(line => line.startsWith('Row '))).toHaveLength(12)

  fireEvent.click(screen.getByRole('checkbox'))
  press('Import')
  await screen.findByText('Import complete. Added: 8, Skipped: 0, Errors: 12')
  expect(api.kasa.commitImport).toHaveBeenCalledExactlyOnceWith('abc', { includeFileRepeated: true })
  expect(onImportSuccess).toHaveBeenCalledOnce()

  vi.mocked(api.kasa.previewImport).mockResolvedValue({ ...preview, validCount: 0 })
  fireEvent.click(screen.getByText('Start'))
  await screen.findByText(/^Total rows: 20\s+To import: 0/)
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('products are found by barcode first, then by SKU, by the start of their name, and anywhere', () => {
  const product = (id: number, name: string, sku = '', barcode = '') => ({ id, name, sku, barcode })
  const products = [
    product(1, 'Kuru İncir'),
    product(2, 'İncir Reçeli'),
    product(3, 'Ceviz', 'INCIR-X'),
    product(4, 'Su', '', '869'),
    product(5, 'Elma', 'A10'),
    product(6, 'Armut', 'A1'),
  ]
  const ids = (query: string) => findProducts(products, query).map(({ id }) => id)
  expect([ids('incir'), ids(' 869 '), ids('86'), ids('a1')]).toEqual([[2, 1, 3], [4], [], [6, 5]])
  expect(ids('')).toEqual([1, 2, 3, 4, 5, 6])
})
