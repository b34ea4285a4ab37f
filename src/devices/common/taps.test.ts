// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { buttonPart } from './dom'
import { keepTapsOnTheirButton, showEntries } from './taps'

test('a tap right after the entries have moved counts for nothing, one that is repeated impatiently gets through', () => {
  vi.useFakeTimers({ toFake: ['performance'] })
  keepTapsOnTheirButton()
  const list = document.createElement('div')
  document.body.append(list)
  const paid = vi.fn()
  const show = (...names: string[]) =>
    showEntries(
      list,
      names.map(name => buttonPart('', name, () => paid(name))),
    )
  const tap = (place: number) =>
    list.children[place]!.dispatchEvent(new MouseEvent('click', { detail: 1, clientY: place * 50, bubbles: true }))

  show('Ali', 'Ayşe', 'Can')
  show('Ayşe', 'Can')
  tap(1)
  expect(paid.mock.calls).toEqual([])
  vi.advanceTimersByTime(400)
  tap(1)
  expect(paid.mock.calls).toEqual([['Can']])

  // In the place of the first button stands another one, which a double tap must not reach.
  show('Ayşe', 'Veli')
  for (const pause of [250, 250]) {
    vi.advanceTimersByTime(pause)
    tap(1)
  }
  expect(paid.mock.calls).toEqual([['Can'], ['Veli']])
})
