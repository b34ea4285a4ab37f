import { EventEmitter } from 'node:events'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { AppWindow, Dialogs } from '../../desktop/types'
import { holdRequests, whenReleased } from '../database/heldRequests'
import { t } from '../i18n'
import { attachCloseGuard, hasUnsavedForm, setUnsavedForm } from './closeGuard'
import { configureNavigationPolicy, isAppUrl } from './navigationPolicy'

vi.mock('../utils/logService', () => ({ log: { error: vi.fn() } }))

describe('the own page', () => {
  const indexPath = path.resolve('/opt/program/renderer/index.html')
  const program = pathToFileURL(path.resolve('/opt/program')).href

  test.each([
    [`${program}/renderer/index.html`, true],
    [`${program}/renderer/index.html?a=1#b`, true],
    [`${program}/x/../renderer/index.html`, true],
    [`${program}/renderer/other.html`, false],
    ['file://server/opt/program/renderer/index.html', false],
    ['https://example.com/opt/program/renderer/index.html', false],
    ['index.html', false],
    [null, false],
  ])('%s: %s', (address, isOwn) => {
    configureNavigationPolicy({ isDev: false, devOrigin: '', indexPath })
    expect(isAppUrl(address)).toBe(isOwn)
  })

  test('comes from the development server alone while that serves it', () => {
    configureNavigationPolicy({ isDev: true, devOrigin: 'http://127.0.0.1:5173', indexPath: '/index.html' })
    const addresses = ['http://127.0.0.1:5173/a?b', 'http://127.0.0.1:51733/', 'file:///index.html']
    expect(addresses.map(isAppUrl)).toEqual([true, false, false])
  })
})

describe('a window that closes', () => {
  const LEAVE = 0
  const STAY = 1
  let answer: (button: number) => void
  let showMessageBox: ReturnType<typeof vi.fn<Dialogs['showMessageBox']>>

  beforeEach(() => {
    setUnsavedForm(true)
    showMessageBox = vi.fn(() => new Promise<number>(resolve => (answer = resolve)))
  })

  test('asks once, stays by default, and closes without a second question', async () => {
    const window = openWindow()
    window.close()
    window.close()
    expect(showMessageBox).toHaveBeenCalledOnce()
    expect(showMessageBox.mock.lastCall).toMatchObject([{ defaultId: STAY, cancelId: STAY }, window])

    answer(STAY)
    await vi.waitFor(() => {
      window.close()
      expect(showMessageBox).toHaveBeenCalledTimes(2)
    })
    expect([window.isOpen, hasUnsavedForm()]).toEqual([true, true])

    answer(LEAVE)
    await vi.waitFor(() => expect(window.isOpen).toBe(false))
    expect(hasUnsavedForm()).toBe(false)
    expect(showMessageBox).toHaveBeenCalledTimes(2)
  })

  test('stays when the question cannot be shown, and asks again', async () => {
    const window = openWindow()
    showMessageBox.mockRejectedValueOnce(new Error('no box'))
    window.close()
    await vi.waitFor(() => {
      window.close()
      expect(showMessageBox).toHaveBeenCalledTimes(2)
    })
    expect(window.isOpen).toBe(true)
  })

  test.each<[string, (window: TestWindow) => void]>([
    ['nothing is unsaved', () => setUnsavedForm('true')],
    ['the page is frozen', window => window.emit('unresponsive')],
    ['the page has crashed', window => (window.hasCrashed = true)],
    ['the session ends', window => window.emit('sessionEnd')],
  ])('asks nothing when %s', (_case, prepare) => {
    const window = openWindow()
    prepare(window)
    window.close()
    expect([window.isOpen, showMessageBox.mock.calls]).toEqual([false, []])
  })

  test.each([
    ['closes after it', true],
    ['stays for the message when it fails', false],
  ])('during a restore says so and %s', async (_, success) => {
    setUnsavedForm(false)
    const window = openWindow()
    let finish = (_outcome: { success: boolean }) => {}
    holdRequests(() => new Promise<{ success: boolean }>(resolve => (finish = resolve)))
    window.close()
    window.close()
    expect([window.isOpen, showMessageBox.mock.calls.length]).toEqual([true, 1])
    finish({ success })
    await whenReleased()
    await vi.waitFor(() => expect(window.isOpen).toBe(!success))
  })

  function openWindow(): TestWindow {
    const window = new TestWindow()
    attachCloseGuard({ window: window as unknown as AppWindow, dialog: { showMessageBox } as unknown as Dialogs, t })
    return window
  }
})

class TestWindow extends EventEmitter {
  isOpen = true
  hasCrashed = false

  close(): void {
    let isPrevented = false
    this.emit('close', { preventDefault: () => (isPrevented = true) })
    if (isPrevented) return
    this.isOpen = false
    this.emit('closed')
  }

  isDestroyed = () => !this.isOpen
  isCrashed = () => this.hasCrashed
}
