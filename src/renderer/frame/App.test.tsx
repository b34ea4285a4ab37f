// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { api } from '../api'
import { setLanguage } from '../i18n'
import { useForm } from '../kit/useForm'
import { useRequest } from '../kit/useRequest'
import { press, pressInDialog } from '../testing/user'
import { todayStr } from '../utils/dates'
import { notifyPasswordChanged } from '../windowEvents'
import { App } from './App'

vi.mock('../api', () => import('../testing/fakeApi'))
vi.mock('../kasa/recurring/RecurringPrompt', () => ({
  RecurringPrompt: ({ onGenerated }: { onGenerated: () => void }) => (
    <button type="button" onClick={onGenerated}>
      Post the rent
    </button>
  ),
}))
vi.mock('../rapor/dashboard/Dashboard', () => ({
  Dashboard: function NoteOfTheDay() {
    useRequest(api.dashboard.summary, [], 'dashboard.load_error')
    const form = useForm({ initial: { note: '', date: todayStr() }, save: async () => {} })
    const { value, onChange } = form.field('note')
    return (
      <>
        <input aria-label="Note" value={value} onChange={event => onChange(event.target.value)} />
        {form.values.date}
      </>
    )
  },
}))

const MINUTE = 60_000

beforeEach(() => {
  vi.useFakeTimers()
  setLanguage('en')
  vi.mocked(api.app.password.isSet).mockResolvedValue({ isSet: false })
  vi.mocked(api.app.setup.isCompleted).mockResolvedValue(true)
  vi.mocked(api.app.idleLock.get).mockResolvedValue(5)
  vi.mocked(api.app.lock).mockResolvedValue({ locked: true })
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
  vi.clearAllMocks()
})

const settle = () => act(() => vi.advanceTimersByTimeAsync(0))
const start = async () => {
  render(<App />)
  await settle()
}
/** A password that is set now, in a program that is open. */
const startWithPassword = async () => {
  await start()
  vi.mocked(api.app.password.isSet).mockResolvedValue({ isSet: true })
  act(() => notifyPasswordChanged(true))
}
const note = () => screen.getByLabelText('Note') as HTMLInputElement
const typeNote = () => fireEvent.change(note(), { target: { value: 'typed' } })
const answer = (button: string) => {
  pressInDialog(button)
  return settle()
}

test('a core that does not answer the first questions leaves no empty window', async () => {
  vi.mocked(api.app.password.isSet).mockRejectedValue(new Error('busy'))
  vi.mocked(api.app.setup.isCompleted).mockRejectedValue(new Error('busy'))
  await start()
  expect(note()).toBeTruthy()
})

test('once the due templates are posted, the page behind them asks again and keeps what is typed', async () => {
  await start()
  typeNote()
  press('Post the rent')
  expect(api.dashboard.summary).toHaveBeenCalledTimes(2)
  expect(note().value).toBe('typed')
})

test('typed text is lost only after a yes: on the way to a page, to the same page and when locking', async () => {
  await startWithPassword()
  const ways = [
    ['Dashboard', 'Yes, Leave'],
    ['Lock now', 'Lock'],
  ] as const
  for (const [button, yes] of ways) {
    typeNote()
    press(button)
    await answer('Cancel')
    expect(note().value).toBe('typed')
    press(button)
    await answer(yes)
    expect(screen.queryByDisplayValue('typed')).toBeNull()
  }
  expect(api.app.lock).toHaveBeenCalledOnce()
  expect(screen.getByPlaceholderText('Password')).toBe(document.activeElement)
})

test('Ctrl+L locks, other keys with L do not, and without a password there is nothing to lock', async () => {
  await start()
  fireEvent.keyDown(window, { key: 'l', ctrlKey: true })
  expect(screen.queryByRole('button', { name: 'Lock now' })).toBeNull()
  act(() => notifyPasswordChanged(true))
  fireEvent.keyDown(window, { key: 'l', metaKey: true })
  fireEvent.keyDown(window, { key: 'L', ctrlKey: true, shiftKey: true })
  await settle()
  expect(api.app.lock).not.toHaveBeenCalled()
  fireEvent.keyDown(window, { key: 'l', ctrlKey: true })
  await settle()
  expect(screen.getByPlaceholderText('Password')).toBeTruthy()
})

test('the idle lock counts from the last touch, drops what was typed, and holds after a sleep', async () => {
  await startWithPassword()
  typeNote()
  await act(() => vi.advanceTimersByTimeAsync(4 * MINUTE))
  fireEvent.mouseMove(window)
  await act(() => vi.advanceTimersByTimeAsync(4 * MINUTE))
  expect(api.app.lock).not.toHaveBeenCalled()
  press('Dashboard')
  screen.getByRole('dialog')

  // Asleep, the computer's clock goes on while no timer runs; the hand on the mouse comes first.
  vi.setSystemTime(Date.now() + 60 * MINUTE)
  fireEvent.mouseMove(window)
  await settle()
  expect(api.app.lock).toHaveBeenCalledOnce()
  expect(screen.getByPlaceholderText('Password')).toBeTruthy()

  // What was asked about is gone, and so is the question.
  vi.mocked(api.app.password.verify).mockResolvedValueOnce({ valid: true })
  fireEvent.change(screen.getByPlaceholderText('Password'), { target: { value: 'right' } })
  press('Log In')
  await settle()
  expect(note().value).toBe('')
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('without a password an idle hour only starts the next one', async () => {
  await start()
  await act(() => vi.advanceTimersByTimeAsync(5 * MINUTE))
  expect(api.app.idleLock.get).toHaveBeenCalledTimes(2)
  expect(note()).toBeTruthy()
})

test('in a window that is never closed, an untouched form takes the new day and a typed one stays as it is', async () => {
  vi.setSystemTime(new Date(2026, 11, 31, 18))
  await start()
  const comeBackTomorrow = () => {
    vi.setSystemTime(Date.now() + 24 * 60 * MINUTE)
    fireEvent.mouseMove(window)
    return settle()
  }
  await comeBackTomorrow()
  screen.getByText('2027-01-01')
  typeNote()
  await comeBackTomorrow()
  screen.getByText('2027-01-01')
  expect(note().value).toBe('typed')
  expect(api.dashboard.summary).toHaveBeenCalledTimes(3)
})

test('the lock screen tells a wrong password from a wait', async () => {
  vi.mocked(api.app.password.isSet).mockResolvedValue({ isSet: true })
  await start()
  const password = screen.getByPlaceholderText('Password') as HTMLInputElement
  const attempt = async () => {
    fireEvent.change(password, { target: { value: 'guess' } })
    press('Log In')
    await settle()
  }
  vi.mocked(api.app.password.verify).mockResolvedValueOnce({ valid: false })
  await attempt()
  expect(screen.getByRole('alert').textContent).toBe('Incorrect password. Please try again.')
  expect([password.value, document.activeElement]).toEqual(['', password])
  vi.mocked(api.app.password.verify).mockResolvedValueOnce({ valid: false, retryAfterSeconds: 8 })
  await attempt()
  expect(screen.getByRole('alert').textContent).toBe('Too many failed attempts. Try again in 8 seconds.')
  vi.mocked(api.app.password.verify).mockResolvedValueOnce({ valid: true })
  await attempt()
  expect(note()).toBeTruthy()
})
