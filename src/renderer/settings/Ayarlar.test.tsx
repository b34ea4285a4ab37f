// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { BackupRecord, BackupStatus } from '../../shared/api/backup'
import type { CashAccount } from '../../shared/api/kasa'
import type { CompanyInfo } from '../../shared/api/settings'
import { api } from '../api'
import { setLanguage, t } from '../i18n'
import { chooseTab } from '../testing/user'
import { getCurrencySymbol, setCurrencyOverride } from '../utils/money'
import { IDLE_LOCK_CHANGED_EVENT, PASSWORD_CHANGED_EVENT } from '../windowEvents'
import { Ayarlar } from './Ayarlar'

vi.mock('../api', () => import('../testing/fakeApi'))

const COMPANY: CompanyInfo = { name: 'Yıldız', address: '', phone: '1', taxOffice: '', taxNumber: '', logo: null }
const account = (id: number, changes: Partial<CashAccount>) =>
  ({ id, account_type: 'kasa', is_default: 0, is_active: 1, opening_balance_kurus: 0, ...changes }) as CashAccount

beforeEach(() => {
  vi.resetAllMocks()
  setLanguage('en')
  setCurrencyOverride(null)
  vi.mocked(api.app.company.get).mockResolvedValue(COMPANY)
  vi.mocked(api.app.currency.get).mockResolvedValue({ symbol: '$', code: 'USD', isDefault: true })
  vi.mocked(api.app.vat.isEnabled).mockResolvedValue(true)
  vi.mocked(api.app.vat.getDefaultRate).mockResolvedValue(20)
  vi.mocked(api.app.password.isSet).mockResolvedValue({ isSet: true })
  vi.mocked(api.app.idleLock.get).mockResolvedValue(120)
  vi.mocked(api.kasa.accounts.listAll).mockResolvedValue([
    account(1, { name: 'Main', is_default: 1, opening_balance_kurus: 750 }),
    account(3, { name: 'Card' }),
    account(2, { name: 'Old', is_active: 0 }),
  ])
  vi.mocked(api.backup.status).mockResolvedValue({} as BackupStatus)
  vi.mocked(api.backup.list).mockResolvedValue([
    { id: 5, backup_type: 'manual', status: 'success', message: 'errSystem.backup_manual_ok', file_size: 3145728 },
    { id: 4, backup_type: 'restore', status: 'success', message: 'As stored', file_size: null },
    { id: 3, backup_type: 'auto', status: 'failed', message: null, file_size: 524288 },
  ] as BackupRecord[])
  for (const request of [api.app.getInfo, api.app.getDatabaseStatus, api.app.getLogPath]) {
    vi.mocked(request as () => Promise<unknown>).mockResolvedValue({})
  }
  render(<Ayarlar />)
})
afterEach(cleanup)

const press = async (button: string, inside = screen.getByRole('tabpanel')) =>
  fireEvent.click(await within(inside).findByRole('button', { name: button }))
const type = async (label: string, text: string) =>
  fireEvent.change(await screen.findByLabelText(label), { target: { value: text } })
const rowOf = (text: string) => screen.getByText(text).closest('tr')!

test('the company form shows what was stored, asks before typed texts are dropped, and saves them before a logo', async () => {
  chooseTab('Company')
  await type('Phone', ' 2 ')
  vi.mocked(api.app.company.set).mockResolvedValue({ success: true, company: { ...COMPANY, phone: '2' } })
  vi.mocked(api.app.company.chooseLogo).mockResolvedValue({ success: false, canceled: true })
  await press('Choose Logo')
  await waitFor(() => expect(api.app.company.chooseLogo).toHaveBeenCalledOnce())
  expect(api.app.company.set).toHaveBeenCalledOnce()

  await press('Save')
  await screen.findByText('Company information saved.')
  expect((screen.getByLabelText('Phone') as HTMLInputElement).value).toBe('2')
  expect((screen.getByRole('button', { name: 'Save' }) as HTMLButtonElement).disabled).toBe(true)

  await type('Phone', '3')
  chooseTab('Finance')
  await press('Cancel', screen.getByRole('dialog'))
  expect((screen.getByLabelText('Phone') as HTMLInputElement).value).toBe('3')
})

test('company details that could not be read cannot be overwritten with empty ones', async () => {
  vi.mocked(api.app.company.get).mockRejectedValue(new Error('x'))
  chooseTab('Company')
  await screen.findByText('Could not load company information.')
  expect(screen.queryByLabelText('Phone')).toBeNull()
})

test('opening balances are edited in their row and read the same in both languages', async () => {
  chooseTab('Finance')
  await screen.findByText('Main')
  expect(within(rowOf('Main')).queryByRole('button', { name: 'Deactivate' })).toBeNull()
  await press('Edit', rowOf('Main'))
  const field = within(rowOf('Main')).getByRole('textbox') as HTMLInputElement
  expect(field.value).toBe('7,5')
  fireEvent.change(field, { target: { value: '-1' } })
  await press('Save', rowOf('Main'))
  await screen.findByText('Opening balance must be a valid amount (zero or positive).')
  fireEvent.change(field, { target: { value: '7,5' } })
  await press('Save', rowOf('Main'))
  await screen.findByText('Opening balance updated.')
  expect(api.kasa.accounts.update).toHaveBeenCalledExactlyOnceWith(1, { opening_balance_kurus: 750 })
  expect(api.kasa.accounts.listAll).toHaveBeenCalledTimes(2)
})

test('the VAT rate takes a comma or a point, nothing beyond 100, and a refused switch turns back', async () => {
  chooseTab('Finance')
  const section = await screen.findByRole('region', { name: 'VAT Tracking' })
  for (const [text, stored] of [
    ['101', null],
    ['-1', null],
    ['x', null],
    ['18,5', 18.5],
    ['', 0],
  ] as const) {
    vi.mocked(api.app.vat.setDefaultRate).mockClear()
    await type('Default VAT rate (%)', text)
    await press('Save', section)
    await within(section).findByText(stored === null ? 'VAT rate must be between 0 and 100.' : 'VAT setting saved.')
    expect(vi.mocked(api.app.vat.setDefaultRate).mock.calls).toEqual(stored === null ? [] : [[stored]])
  }
  vi.mocked(api.app.vat.setEnabled).mockRejectedValue(new Error('Locked.'))
  const box = within(section).getByRole('checkbox') as HTMLInputElement
  fireEvent.click(box)
  await within(section).findByText('Locked.')
  expect(box.checked).toBe(true)
})

test('a currency of one’s own is checked, stored in capitals and shown at once', async () => {
  chooseTab('Finance')
  fireEvent.change(await screen.findByRole('combobox', { name: 'Currency' }), { target: { value: 'custom' } })
  await press('Save', screen.getByRole('region', { name: 'Currency' }))
  await screen.findByText('Symbol must be 1-5 characters.')
  await type('Symbol', 'CHF')
  await type('Code', 'chf')
  await press('Save', screen.getByRole('region', { name: 'Currency' }))
  await screen.findByText('Currency saved.')
  expect(api.app.currency.set).toHaveBeenCalledExactlyOnceWith({ symbol: 'CHF', code: 'CHF' })
  expect(getCurrencySymbol()).toBe('CHF')
})

test('a new password needs the current one, and the frame hears of the change', async () => {
  const onChanged = vi.fn()
  window.addEventListener(PASSWORD_CHANGED_EVENT, onChanged, { once: true })
  chooseTab('Security')
  await type('New Password', 'abcd')
  await type('Confirm Password', 'abcd')
  await press('Change Password')
  await screen.findByText('Current password is required.')
  await type('Current Password', 'old')
  vi.mocked(api.app.password.verify).mockResolvedValueOnce({ valid: false, retryAfterSeconds: 8 })
  await press('Change Password')
  await screen.findByText('Too many failed attempts. Try again in 8 seconds.')
  expect(api.app.password.set).not.toHaveBeenCalled()
  vi.mocked(api.app.password.verify).mockResolvedValueOnce({ valid: true })
  await press('Change Password')
  await screen.findByText('Password set successfully.')
  expect(api.app.password.set).toHaveBeenCalledExactlyOnceWith('abcd', 'old')
  expect(onChanged).toHaveBeenCalledOnce()
})

test('a button that goes with its work hands the focus to the one before it, never to a dangerous one', async () => {
  chooseTab('Security')
  await type('Current Password', 'old')
  vi.mocked(api.app.password.isSet).mockResolvedValue({ isSet: false })
  screen.getByRole('button', { name: 'Remove Password' }).focus()
  await press('Remove Password')
  await waitFor(() => expect(document.activeElement?.textContent).toBe('Set Password'))

  chooseTab('Finance')
  await screen.findByText('Card')
  screen.getAllByRole('button', { name: 'Edit' })[1]!.focus()
  await press('Edit', rowOf('Card'))
  within(rowOf('Card')).getByRole('button', { name: 'Cancel' }).focus()
  await press('Cancel', rowOf('Card'))
  expect(document.activeElement?.textContent).toBe('Edit')
})

test('an unusual idle time stays to be seen, and a refused choice turns back', async () => {
  chooseTab('Security')
  const list = (await screen.findByLabelText('Lock after')) as HTMLSelectElement
  await waitFor(() => expect(list.selectedOptions[0]?.text).toBe('120 minutes'))
  vi.mocked(api.app.idleLock.set).mockRejectedValue(new Error(''))
  fireEvent.change(list, { target: { value: '5' } })
  await screen.findByText('Could not save the auto-lock setting.')
  expect(list.value).toBe('120')
})

test('what the core has yet to answer is not shown as off, not set or not connected', () => {
  const requests = [api.app.getDatabaseStatus, api.app.idleLock.get, api.backup.status]
  for (const request of requests) vi.mocked(request as () => unknown).mockReturnValue(new Promise(() => {}))
  for (const tab of ['Security', 'General', 'Backup & Data']) {
    chooseTab(tab)
    expect(screen.getByRole('tabpanel').textContent).not.toMatch(/Off|Not connected|Not set/)
  }
})

test('a restore brings back currency and idle time; a declined one is silent, a failed one is not', async () => {
  const onIdleChange = vi.fn()
  window.addEventListener(IDLE_LOCK_CHANGED_EVENT, onIdleChange, { once: true })
  chooseTab('Backup & Data')
  await screen.findByText('3.00 MB')
  screen.getByText('As stored')
  expect(screen.getAllByRole('button', { name: 'Restore' })).toHaveLength(1)
  const restore = async () => {
    await press('Restore', rowOf('3.00 MB'))
    await press('Restore', screen.getByRole('dialog'))
  }

  vi.mocked(api.backup.restore).mockRejectedValueOnce(new Error(t('errSystem.backup_restore_cancelled')))
  await restore()
  await waitFor(() =>
    expect((screen.getByRole('button', { name: 'Create Backup' }) as HTMLButtonElement).disabled).toBe(false),
  )
  expect(screen.queryByRole('alert')).toBeNull()

  vi.mocked(api.backup.restore).mockRejectedValueOnce(new Error('The disk is full.'))
  await restore()
  await screen.findByText('The disk is full.')

  vi.mocked(api.backup.restore).mockResolvedValueOnce({ success: true, message: '' })
  vi.mocked(api.app.currency.get).mockResolvedValue({ symbol: '₺', code: 'TRY', isDefault: false })
  await restore()
  await screen.findByText('Restore from backup completed successfully.')
  await waitFor(() => expect(getCurrencySymbol()).toBe('₺'))
  expect(onIdleChange).toHaveBeenCalledOnce()
})

test('while a backup is restored no other work can begin, and only the pressed button is marked', async () => {
  vi.mocked(api.backup.list).mockResolvedValue([
    { id: 2, backup_type: 'auto', status: 'success', message: 'Tuesday' },
    { id: 1, backup_type: 'auto', status: 'success', message: 'Monday' },
  ] as BackupRecord[])
  vi.mocked(api.backup.restore).mockReturnValue(new Promise(() => {}))
  chooseTab('Backup & Data')
  await screen.findByText('Monday')
  await press('Restore', rowOf('Monday'))
  await press('Restore', screen.getByRole('dialog'))

  const [monday] = within(rowOf('Monday')).getAllByRole('button')
  await waitFor(() => expect(screen.getAllByRole('button', { busy: true })).toEqual([monday]))
  const names = ['Create Backup', 'Restore from Backup File…', 'Reset Data', 'Restore']
  const buttons = names.flatMap(name => screen.getAllByRole<HTMLButtonElement>('button', { name }))
  expect(buttons.map(button => button.disabled)).toEqual(Array(5).fill(true))
})

test('an answer that refuses the extra folder is shown word for word', async () => {
  const message = t('errSystem.backup_extra_dir_invalid')
  vi.mocked(api.backup.chooseExtraFolder).mockResolvedValue({ success: false, message })
  chooseTab('Backup & Data')
  await press('Choose Extra Folder')
  await screen.findByText(message)
})

test('all data is deleted only after two steps, and the warnings show no markup', async () => {
  vi.mocked(api.backup.create).mockResolvedValue({ success: true, message: '' })
  vi.mocked(api.backup.resetAllData).mockResolvedValue({ success: true, message: '' })
  chooseTab('Backup & Data')
  await press('Create Backup')
  await screen.findByText('Backup created successfully.')
  await press('Reset Data')
  expect(screen.getByText('permanently delete all your records').tagName).toBe('STRONG')
  await press('Continue →')
  expect(api.backup.resetAllData).not.toHaveBeenCalled()
  await press('Yes, Delete All Data')
  await screen.findByText('All data deleted. Backup was created and backups are preserved.')
  expect(screen.queryByText('Final Confirmation')).toBeNull()

  // Of what was done one after the other, only the last is reported.
  expect(screen.getAllByRole('status')).toHaveLength(1)
  await press('Create Backup')
  await screen.findByText('Backup created successfully.')
  expect(screen.getAllByRole('status')).toHaveLength(1)
})
