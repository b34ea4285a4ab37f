// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { CashAccount } from '../../shared/api/kasa'
import { api } from '../api'
import { setLanguage } from '../i18n'
import { ignoreAccidentalPresses } from '../startUp'
import { clickWithMouse, press, type } from '../testing/user'
import { LanSettings } from './LanSettings'

// Vitest moves this call above the imports, so the components under test receive the fake api as
// well. The factory imports its module itself because the file's own imports are not ready at that
// point.
vi.mock('../api', () => import('../testing/fakeApi'))

/**
 * Changes the type and nothing else: this is the same object the components call, so answers set
 * on it reach them.
 */
const lan = vi.mocked(api.lan, { deep: true })
const KITCHEN = { enabled: false, port: 3939, pin: '', weak_pin: false }
const STOPPED = { running: false, port: null, clients: 0, error: null }
const RUNNING = { ...STOPPED, running: true, port: 3939 }
const field = (label: string) => screen.getByLabelText<HTMLInputElement>(label)

beforeAll(ignoreAccidentalPresses)
// The reset has to come first, as it would also wipe the default answers set below it. The
// language is fixed because the tests find elements by their English texts.
beforeEach(() => {
  vi.resetAllMocks()
  setLanguage('en')
  lan.status.mockResolvedValue(STOPPED)
  lan.kitchen.getSettings.mockResolvedValue(KITCHEN)
  lan.kitchen.setSettings.mockResolvedValue({ settings: KITCHEN, status: STOPPED })
  lan.waiter.getSettings.mockResolvedValue({ enabled: false, pin: '' })
  lan.shop.getSettings.mockResolvedValue({ enabled: false, pin: '', cash_account_id: null })
  for (const role of [lan.kitchen, lan.waiter, lan.shop]) role.listAddresses.mockResolvedValue([])
})
// Real timers are restored here rather than at the end of the one test that fakes them, so a
// failure there cannot leave later tests with a stopped clock.
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

/**
 * The awaited act() lets the first answers arrive and be rendered, so a test can look for the
 * fields right away.
 */
async function show(): Promise<void> {
  await act(async () => render(<LanSettings />))
}

test('Start saves the form first, starts only if that succeeded, and then shows the PIN that was drawn', async () => {
  await show()
  lan.kitchen.setSettings.mockRejectedValueOnce(new Error('The port must be a number between 1024 and 65535.'))
  type('Port', '')
  type('Access PIN', '12a34 567890')
  press('Start Server')
  await screen.findByText('The port must be a number between 1024 and 65535.')
  expect(lan.start).not.toHaveBeenCalled()

  // The status and settings answers change along with the start, because both are read again after
  // it. With the old status answer, the next read would show the server as stopped.
  lan.start.mockImplementation(async () => {
    lan.status.mockResolvedValue(RUNNING)
    lan.kitchen.getSettings.mockResolvedValue({ ...KITCHEN, enabled: true, pin: '004711' })
    return RUNNING
  })
  type('Port', '3939')
  type('Access PIN', '')
  clickWithMouse(screen.getByRole('button', { name: 'Start Server' }), 1)
  await screen.findByText('Kitchen display settings saved.')
  // The first call shows the clean-up of the input: '' became port 0, and '12a34 567890' lost its
  // letter and space and was cut to eight digits. The second has no pin property because the field
  // was empty.
  expect(lan.kitchen.setSettings.mock.calls).toEqual([[{ port: 0, pin: '12345678' }], [{ port: 3939 }]])
  expect(field('Access PIN').value).toBe('004711')

  // The core answers within a double click, whose second half must not stop the server again.
  clickWithMouse(screen.getByRole('button', { name: 'Stop Server' }), 2)
  expect(lan.stop).not.toHaveBeenCalled()
})

// The typed 4000 is never saved, so the message still has to name 3939.
test('a busy port is named as it is stored, not as it is typed', async () => {
  lan.status.mockResolvedValue({ ...STOPPED, error: 'EADDRINUSE' })
  await show()
  type('Port', '4000')
  screen.getByText('Could not start')
  screen.getByText(/^Port 3939 is in use/)
})

test('the status follows the server every five seconds, and stays when a refresh fails', async () => {
  // Set before rendering, so that the polling timer is created on the fake clock. Each step of
  // 5000 ms then brings one refresh: the first answers two clients, the second fails.
  vi.useFakeTimers()
  await show()
  lan.status.mockResolvedValue({ ...RUNNING, clients: 2 })
  await act(() => vi.advanceTimersByTimeAsync(5000))
  lan.status.mockRejectedValue(new Error('Locked'))
  await act(() => vi.advanceTimersByTimeAsync(5000))
  screen.getByText('Connected devices: 2')
  expect(screen.queryByRole('alert')).toBeNull()
})

test('a role that is switched on shows its masked PIN, and two quick clicks draw one new PIN', async () => {
  await show()
  lan.waiter.setSettings.mockResolvedValue({ settings: { enabled: true, pin: '222222' }, status: STOPPED })
  fireEvent.click(field('Enable waiter access'))
  await screen.findByText(/^The kitchen screen server is stopped/)
  expect(field('Waiter PIN')).toMatchObject({ type: 'password', value: '222222' })
  press('Show PIN')
  expect(field('Waiter PIN').type).toBe('text')

  // The enabling save has finished by now, so the button is there and not disabled. The expected
  // calls hold one regenerate for the two presses.
  press('Generate new PIN')
  press('Generate new PIN')
  await screen.findByText('Waiter setting saved.')
  expect(lan.waiter.setSettings.mock.calls).toEqual([[{ enabled: true }], [{ regenerate: true }]])
})

test("the till's account that is gone shows as the default entry, and the picker follows each save", async () => {
  const settings = { enabled: true, pin: '333333', cash_account_id: 9 }
  lan.shop.getSettings.mockResolvedValue(settings)
  lan.shop.setSettings.mockImplementation(async data => ({ settings: { ...settings, ...data }, status: STOPPED }))
  vi.mocked(api.kasa.accounts.list).mockResolvedValue([{ id: 2, name: 'Deli' } as CashAccount])
  await show()
  const picker = field('Cash account for sales')
  // Account 9 is stored but the list offers only 2, so the picker falls back to the empty value.
  expect(picker.value).toBe('')
  for (const value of ['2', '']) {
    type('Cash account for sales', value)
    // Waiting for the picker to be enabled again matters as much as its value: it is disabled
    // during a save, and the next change must not come before that ends.
    await waitFor(() => expect(picker).toMatchObject({ value, disabled: false }))
  }
  expect(lan.shop.setSettings.mock.calls).toEqual([[{ cash_account_id: 2 }], [{ cash_account_id: null }]])
})
