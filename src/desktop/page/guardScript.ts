import type { MenuRole } from '../types'
import type { RelayGlobals } from './bridgeScript'

/**
 * Runs in the isolated world of both frames: makes a browser's page behave like a program's window. The browser's own
 * shortcuts, context menu and ways to open another page are off; the keys of the menu work everywhere.
 */
export function installGuard(shortcuts: Record<string, MenuRole>, isMac: boolean): void {
  const { relay } = globalThis as unknown as RelayGlobals

  // What text fields need; everything else with Ctrl belongs to the menu or the page. With Shift, most of these keys are
  // the browser's: Ctrl+Shift+C opens its developer tools.
  const textKeys = /^Ctrl\+([acxy]|backspace|delete|insert|(Shift\+)?([vz]|home|end|arrow\w+|enter))$/i

  addEventListener('keydown', keepLoading)
  addEventListener('keydown', onKeyDown, true)
  addEventListener('keyup', onKeyUp, true)
  addEventListener('click', onLink, true)
  addEventListener('auxclick', onLink, true)
  // Last, since the page selects a number first.
  addEventListener('contextmenu', onContextMenu)
  for (const type of ['dragover', 'drop']) addEventListener(type, onDrag as EventListener, true)

  let altAlone = false

  function onKeyDown(event: KeyboardEvent): void {
    altAlone = event.key === 'Alt' && !event.repeat
    // These type signs like @ and ₺.
    const isOption = isMac && event.altKey && !event.ctrlKey && !event.metaKey
    if (isOption || event.getModifierState('AltGraph')) return
    const key = keyName(event)
    const role = shortcuts[key]
    if (role) {
      stop(event)
      relay.ask('shortcut', role)
    } else if (key === 'F10' || /^Alt\+.$/.test(key)) {
      stop(event)
      relay.ask('menuKey', key === 'F10' ? '' : event.key)
    } else if (!textKeys.test(key) && /^(Ctrl\+|Alt\+.|Shift\+escape|F\d+|browser)/i.test(key)) {
      // The page still receives the key and may use it; only the browser does not.
      event.preventDefault()
    }
  }

  /** The browser's own Escape would stop the page while it loads. The frame is complete before its page is. */
  function keepLoading(event: KeyboardEvent): void {
    const mayLoad = window === window.top || document.readyState !== 'complete'
    if (event.key === 'Escape' && mayLoad) event.preventDefault()
  }

  function onKeyUp(event: KeyboardEvent): void {
    if (event.key === 'Alt' && altAlone && !isMac) {
      stop(event)
      relay.ask('menuKey', '')
    }
    altAlone = false
  }

  function keyName(event: KeyboardEvent): string {
    const key = event.key.length === 1 ? event.key.toUpperCase() : event.key
    // On many keyboards signs like + need Shift, so it says nothing there.
    const isLetter = event.key.toLowerCase() !== event.key.toUpperCase()
    return [
      event.ctrlKey || event.metaKey ? 'Ctrl+' : '',
      event.shiftKey && isLetter ? 'Shift+' : '',
      event.altKey && event.key !== 'Alt' ? 'Alt+' : '',
      key,
    ].join('')
  }

  /** A link opened with a modifier or the middle button would ask for a second window. */
  function onLink(event: MouseEvent): void {
    const link = event.composedPath().find(node => node instanceof HTMLAnchorElement && node.href)
    if (link && (event.button === 1 || event.ctrlKey || event.metaKey || event.shiftKey)) stop(event)
  }

  function onContextMenu(event: MouseEvent): void {
    event.preventDefault()
    if (window === window.top) return
    const field = editable(event.composedPath()[0])
    const selected =
      field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement
        ? field.selectionStart !== field.selectionEnd
        : !getSelection()?.isCollapsed
    if (field || selected) relay.ask('contextMenu', event.clientX, event.clientY, field !== null, selected)
  }

  /** A file dropped on the window would replace the page. */
  function onDrag(event: DragEvent): void {
    if (event.dataTransfer?.types.includes('Files') || !editable(event.composedPath()[0])) event.preventDefault()
  }

  function editable(target: EventTarget | undefined): HTMLElement | null {
    if (!(target instanceof HTMLElement)) return null
    const notText = '[type=checkbox], [type=radio], [type=button], [type=submit], [type=file], [type=range]'
    return target.isContentEditable || target.matches(`textarea, input:not(${notText})`) ? target : null
  }

  function stop(event: Event): void {
    event.preventDefault()
    event.stopImmediatePropagation()
  }
}

/** Runs in the isolated world of the program's page: tells the frame what it must show of it. */
export function installPageReports(): void {
  if (window === window.top) return
  const { relay } = globalThis as unknown as RelayGlobals
  const world = globalThis as unknown as { restoreFocus(): void }

  const report = () =>
    relay.ask('pageState', {
      title: document.title,
      language: document.documentElement.lang,
      theme: document.documentElement.dataset.theme ?? null,
    })
  addEventListener('DOMContentLoaded', () => {
    report()
    const observer = new MutationObserver(report)
    observer.observe(document.head, { subtree: true, childList: true, characterData: true })
    observer.observe(document.documentElement, { attributes: true, attributeFilter: ['data-theme', 'lang'] })
  })

  // The menu takes the focus out of this frame; afterwards the same field must have it, with the same selection.
  let last: HTMLElement | null = null
  let left: HTMLElement | null = null
  addEventListener('focusin', event => (last = event.target as HTMLElement), true)
  addEventListener('blur', event => {
    if (event.target === window) left = last
  })
  addEventListener('pointerdown', () => (left = null), true)
  world.restoreFocus = () => {
    window.focus()
    if (left?.isConnected && document.activeElement === document.body) left.focus({ preventScroll: true })
    left = null
  }
}
