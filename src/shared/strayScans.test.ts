// @vitest-environment happy-dom
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { catchStrayScans } from './strayScans'

const CODE = '8690000000028'
const send = vi.fn()
const press = vi.fn()
const scanned = vi.fn()

beforeAll(catchStrayScans)
beforeEach(() => vi.clearAllMocks())

let clock = 0

/** As a browser sends a key and does what it stands for, `pause` milliseconds after the last one. */
function key(name: string, pause: number): void {
  const target = document.activeElement as HTMLInputElement
  const event = new KeyboardEvent('keydown', { key: name, bubbles: true, cancelable: true })
  clock += pause
  Object.defineProperty(event, 'timeStamp', { value: clock })
  if (!target.dispatchEvent(event)) return
  if (name !== 'Enter') target.value += name
  else if (target.matches('button')) target.click()
  else target.form?.requestSubmit()
}

function type(text: string): void {
  for (const character of text) key(character, 100)
}

function scan(pauseBeforeEnter = 5): void {
  clock += 300
  for (const [place, digit] of [...CODE].entries()) key(digit, place === 5 ? 75 : 5)
  key('Enter', pauseBeforeEnter)
}

function show(fields: string): void {
  document.body.innerHTML = `<form>${fields}</form>`
  const form = document.querySelector('form')!
  form.onsubmit = event => {
    event.preventDefault()
    send()
  }
  const scanField = form.querySelector<HTMLInputElement>('[data-codes="all"]')
  scanField?.addEventListener('keydown', event => {
    event.preventDefault()
    if (event.key === 'Enter') scanned(scanField.value)
  })
  for (const button of form.querySelectorAll('button')) button.onclick = press
  form.querySelector<HTMLElement>('#focused')!.focus()
}

const value = () => document.querySelector<HTMLInputElement>('#focused')!.value

test.each([
  ['an amount', '<input id="focused" inputmode="decimal">', '2.5', 0],
  ['a text', '<input id="focused">', `2.5${CODE}`, 0],
  ['a search', '<input id="focused" type="search">', `2.5${CODE}`, 1],
  ['a password', '<input id="focused" type="password">', `2.5${CODE}`, 1],
  ['a new PIN', '<input id="focused" inputmode="numeric" data-codes="own">', `2.5${CODE}`, 1],
  ['the question for a PIN', '<input id="focused" type="password" inputmode="numeric">', '2.5', 0],
])('a code that is scanned into %s', (_case, field, left, sent) => {
  show(field)
  type('2.5')
  scan(120)
  // Some scanners end with two Enters.
  key('Enter', 20)
  expect([value(), send.mock.calls.length]).toEqual([left, sent])
  key('Enter', 900)
  expect(send).toHaveBeenCalledTimes(sent + 1)
})

test.each([
  ['in place of what was left in it', 1500, CODE],
  ['whole, though a digit comes late', 150, `86${CODE}`],
  ['with its letters', 5, `AB${CODE}`],
])('the field for every scan takes a code %s', (_case, pause, taken) => {
  show('<input id="focused">')
  const field = document.querySelector<HTMLInputElement>('#focused')!
  field.dataset.codes = 'all'
  for (const character of taken.slice(0, 2)) key(character, pause)
  for (const [place, digit] of [...CODE].entries()) key(digit, place === 0 ? pause : 5)
  key('Enter', 5)
  expect(value()).toBe(taken)
})

test('a scanner that ends with two Enters is heard once, also after a pause', () => {
  show('<input id="focused">')
  const field = document.querySelector<HTMLInputElement>('#focused')!
  field.dataset.codes = 'all'
  field.onkeydown = event => {
    if (event.key !== 'Enter' || !field.value) return
    scanned(field.value)
    field.value = ''
  }
  clock += 1500
  scan()
  key('Enter', 20)
  expect(scanned.mock.calls).toEqual([[CODE]])
})

test('in a search the next code takes the place of the last one', () => {
  show('<input id="focused" type="search">')
  // The second one as after a click, which has placed the cursor in the first.
  for (const _ of [1, 2]) scan()
  const { selectionStart, selectionEnd } = document.activeElement as HTMLInputElement
  expect([value(), selectionStart, selectionEnd]).toEqual([CODE, 0, CODE.length])
})

test.each([
  ['an amount', '<input id="focused" inputmode="decimal">'],
  ['a text', '<input id="focused">'],
  ['a picker', '<input id="focused" role="combobox">'],
])('on a page with a scan field the code goes there, and %s is as before', (_case, field) => {
  show(`${field}<input data-codes="all">`)
  type('2.5')
  scan()
  expect([value(), scanned.mock.calls, send.mock.calls]).toEqual(['2.5', [[CODE]], []])
})

test('under a dialog the scan field takes nothing, and the focused button is not pressed', () => {
  show('<input data-codes="all"><button id="focused" type="button">Cancel the sale</button>')
  document.body.insertAdjacentHTML('beforeend', '<div aria-modal="true"></div>')
  scan()
  key('Enter', 20)
  expect([press.mock.calls, scanned.mock.calls]).toEqual([[], []])
  key('Enter', 900)
  expect(press).toHaveBeenCalledOnce()
})

test('a number that is typed by hand is sent, however long', () => {
  show('<input id="focused" inputmode="decimal">')
  type('12500000')
  key('Enter', 100)
  expect([value(), send.mock.calls.length]).toEqual(['12500000', 1])
})
