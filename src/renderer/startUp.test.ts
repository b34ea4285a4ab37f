// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { api, logger } from './api'
import {
  ignoreAccidentalPresses,
  keepClicksOnTheirButton,
  loadCurrencyWithRetry,
  logUnhandledRejections,
} from './startUp'
import { applyStoredTheme } from './theme'
import { getCurrencyCode, setCurrencyOverride } from './utils/money'
import { registerUnsavedForm, syncUnsavedFormFlag } from './windowEvents'

vi.mock('./api', () => import('./testing/fakeApi'))

beforeEach(() => vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.clearAllMocks()
  setCurrencyOverride()
})

test('the currency is asked for until the core answers, and given up after 21 attempts', async () => {
  const get = vi.mocked(api.app.currency.get)
  get.mockRejectedValue(new Error('not yet'))
  loadCurrencyWithRetry()
  await vi.advanceTimersByTimeAsync(100_000)
  expect(get).toHaveBeenCalledTimes(21)

  get.mockReset().mockRejectedValueOnce(new Error('not yet'))
  get.mockResolvedValue({ symbol: '€', code: 'EUR', isDefault: false })
  loadCurrencyWithRetry()
  await vi.advanceTimersByTimeAsync(100_000)
  expect(get).toHaveBeenCalledTimes(2)
  expect(getCurrencyCode()).toBe('EUR')
})

test('a failure that nobody handles is logged once, whatever it is', () => {
  logUnhandledRejections()
  for (const reason of ['plain text', undefined]) {
    window.dispatchEvent(Object.assign(new Event('unhandledrejection'), { reason }))
  }
  expect(vi.mocked(logger.error).mock.calls.map(([entry]) => entry)).toEqual([
    { message: 'plain text', stack: null, source: 'unhandledrejection' },
    { message: 'undefined', stack: null, source: 'unhandledrejection' },
  ])
})

test('a double click and a held Enter press one button once, and never the one that comes in its place', () => {
  ignoreAccidentalPresses()
  document.body.innerHTML = '<button></button><button></button><button type="submit"></button><textarea></textarea>'
  const [first, next, submit] = document.querySelectorAll('button')
  const clicked = vi.fn()
  document.body.addEventListener('click', event => clicked(event.target))
  const click = (button: Element, detail: number) => {
    for (const type of ['mousedown', 'click']) {
      button.dispatchEvent(new MouseEvent(type, { detail, bubbles: true, cancelable: true }))
    }
  }
  click(first!, 1)
  click(next!, 2)
  click(submit!, 1)
  click(submit!, 2)
  // Going on quickly where the button stays, as through the pages of a list.
  click(next!, 1)
  click(next!, 2)
  expect(clicked.mock.calls.flat()).toEqual([first, submit, next, next])

  const holdEnter = (element: Element) =>
    element.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', repeat: true, bubbles: true, cancelable: true }))
  expect(holdEnter(first!)).toBe(false)
  expect(holdEnter(document.querySelector('textarea')!)).toBe(true)
})

test('a click counts where its button stood when it was pressed, though that has moved away since', () => {
  keepClicksOnTheirButton()
  document.body.innerHTML = '<form><button type="button">Save</button></form>'
  const form = document.querySelector('form')!
  const button = document.querySelector('button')!
  button.getBoundingClientRect = () => new DOMRect(100, 100, 80, 20)
  button.onclick = vi.fn()
  const pressAndRelease = (x: number, y: number) => {
    button.dispatchEvent(new MouseEvent('mousedown', { detail: 1, bubbles: true }))
    // Pressed and released on two elements, a click belongs to what holds both.
    form.dispatchEvent(new MouseEvent('click', { detail: 1, clientX: x, clientY: y, bubbles: true }))
  }
  pressAndRelease(300, 110)
  expect(button.onclick).not.toHaveBeenCalled()
  pressAndRelease(150, 110)
  expect(button.onclick).toHaveBeenCalledOnce()
})

test.each([
  ['dark', 'dark'],
  ['light', 'light'],
  ['system', undefined],
])('the stored theme "%s" sets data-theme to %s', (stored, attribute) => {
  localStorage.setItem('theme', stored)
  applyStoredTheme()
  expect(document.documentElement.dataset.theme).toBe(attribute)
})

test('the core hears of unsaved forms once per change, and again after a message that was lost', async () => {
  const send = vi.mocked(api.app.setUnsavedForm).mockResolvedValue(undefined)
  const remove = [registerUnsavedForm(() => true), registerUnsavedForm(() => true)]
  remove[0]!()
  expect(send.mock.calls).toEqual([[true]])
  send.mockRejectedValueOnce(new Error('busy'))
  remove[1]!()
  await vi.advanceTimersByTimeAsync(0)
  expect(logger.warn).toHaveBeenCalledWith('setUnsavedForm: busy')
  syncUnsavedFormFlag()
  expect(send.mock.calls).toEqual([[true], [false], [false]])
})
