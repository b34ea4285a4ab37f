/*
 * Feeds made-up key events to the guard's keydown handler and checks which ones it leaves to the
 * browser, once for each system. No DOM is needed, since the listeners land in a map and the event
 * is a plain object.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { installGuard } from './guardScript'

afterEach(() => vi.unstubAllGlobals())

/** Whether the browser gets to act on a key like "ctrl+shift+C". */
function reachesBrowser(system: string, keys: string): boolean {
  const listeners = new Map<string, (event: object) => void>()
  // The guard adds two keydown listeners and the map keeps the later one, so the tests reach
  // `onKeyDown` and not `keepLoading`.
  vi.stubGlobal('addEventListener', (type: string, listener: never) => listeners.set(type, listener))
  installGuard({}, system === 'mac')
  const held = keys.split('+')
  const preventDefault = vi.fn()
  listeners.get('keydown')!({
    key: held.at(-1),
    ...Object.fromEntries(['ctrl', 'shift', 'alt', 'meta'].map(name => [`${name}Key`, held.includes(name)])),
    // `AltGraph` in the list makes the guard return early, so Ctrl+Alt+AltGraph+@ still types its
    // sign.
    getModifierState: (name: string) => held.includes(name),
    preventDefault,
  })
  return preventDefault.mock.calls.length === 0
}

test.each([
  ['pc', ['ctrl+c', 'ctrl+shift+Z', 'ctrl+shift+V', 'ctrl+shift+ArrowLeft', 'ctrl+Backspace', 'ctrl+alt+AltGraph+@']],
  ['mac', ['meta+c', 'alt+@', 'alt+₺', 'alt+€', 'alt+Dead', 'alt+ArrowLeft']],
])('%s: the keys for writing work', (system, keys) => {
  expect(keys.filter(key => !reachesBrowser(system, key))).toEqual([])
})

test.each([
  ['pc', ['ctrl+shift+C', 'ctrl+shift+J', 'ctrl+shift+A', 'ctrl+shift+Delete', 'ctrl+u', 'F12', 'alt+ArrowLeft']],
  ['mac', ['meta+shift+C', 'meta+alt+ç', 'meta+alt+Dead']],
])("%s: the browser's own keys do not", (system, keys) => {
  expect(keys.filter(key => reachesBrowser(system, key))).toEqual([])
})
