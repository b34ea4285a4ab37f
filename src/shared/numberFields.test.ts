// @vitest-environment happy-dom
import { beforeAll, expect, test, vi } from 'vitest'
import { selectEnteredNumbers, shortenPastedNumbers } from './numberFields'
import { catchStrayScans } from './strayScans'

const insert = vi.fn()

beforeAll(() => {
  Object.assign(document, { execCommand: insert })
  catchStrayScans()
  selectEnteredNumbers()
  shortenPastedNumbers()
})

function show(): HTMLInputElement {
  document.body.innerHTML = '<button>Edit</button><input inputmode="decimal" value="12.50">'
  return document.querySelector('input')!
}

test('what is typed after the first click takes the place of a number; the next click places the cursor', () => {
  const price = show()
  const selectedAfterClick = () => {
    const press = new MouseEvent('mousedown', { bubbles: true, cancelable: true })
    // As the browser does, which places the cursor at the press.
    if (price.dispatchEvent(press)) {
      price.focus()
      price.setSelectionRange(1, 1)
    }
    price.click()
    return [price.selectionStart, price.selectionEnd]
  }
  expect([selectedAfterClick(), selectedAfterClick()]).toEqual([
    [0, 5],
    [1, 1],
  ])
  price.blur()
  // A form brings the focus along when it opens, in the midst of that click.
  const edit = document.querySelector('button')!
  edit.onclick = () => price.focus()
  edit.click()
  expect([selectedAfterClick(), selectedAfterClick()]).toEqual([
    [0, 5],
    [1, 1],
  ])
})

test.each([
  ['a drag marks a part of a selected number', 12, 'input', 3, [3, 5]],
  ['a hurried hand that moves while it clicks marks none', 4, 'input', 3, [0, 5]],
  ['a hurried hand beside the digits marks none either', 12, 'input', 5, [0, 5]],
  ['nor does one that lets go beside the field', 12, 'body', 5, [0, 5]],
])('%s', (_case, movedPx, clicked, from, selection) => {
  const price = show()
  price.focus()
  price.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, clientX: 40 }))
  // Else the browser would drag it away.
  expect(price.selectionEnd).toBe(0)
  price.setSelectionRange(from, 5)
  document.querySelector(clicked)!.dispatchEvent(new MouseEvent('click', { bubbles: true, clientX: 40 + movedPx }))
  expect([price.selectionStart, price.selectionEnd]).toEqual(selection)
})

test.each([
  ['typed after Enter', 'of a refused number', new KeyboardEvent('keydown', { key: 'Enter', bubbles: true })],
  ['pasted by a right click', 'of a number', new MouseEvent('contextmenu', { bubbles: true })],
])('what is %s takes the place %s', (_case, _place, event) => {
  const price = show()
  price.focus()
  price.setSelectionRange(5, 5)
  price.dispatchEvent(event)
  expect([price.selectionStart, price.selectionEnd]).toEqual([0, 5])
})

test('a click into a number that a form has refused lets the next typing replace it', () => {
  const price = show()
  price.focus()
  price.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
  document.body.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  price.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
  price.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
  expect([price.selectionStart, price.selectionEnd]).toEqual([0, 5])
})

test('a scan into a number leaves the focus in the field for codes, where the next one may be typed by hand', () => {
  const quantity = show()
  document.body.insertAdjacentHTML('beforeend', '<input data-codes="all">')
  quantity.focus()
  // In a browser it brings the focus along.
  const select = vi.spyOn(quantity, 'select')
  for (const key of [...'8690000000028', 'Enter']) {
    quantity.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  }
  expect([select.mock.calls.length, document.activeElement]).toEqual([0, document.querySelector('[data-codes]')])
})

test.each([
  ['83.33333333333333', '83.3333'],
  ['49,4059405940594 ', '49,4059'],
  ['12.50', undefined],
  ['8690000000028', undefined],
])('a pasted %s is taken as %s', (pasted, taken) => {
  const event = Object.assign(new Event('paste', { bubbles: true, cancelable: true }), {
    clipboardData: { getData: () => pasted },
  })
  show().dispatchEvent(event)
  expect([event.defaultPrevented, insert.mock.calls[0]?.[2]]).toEqual([taken !== undefined, taken])
  insert.mockClear()
})
