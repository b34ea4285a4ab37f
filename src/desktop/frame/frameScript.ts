import type { RelayGlobals } from '../page/bridgeScript'
import type { createMenus } from './menus'
import type { createMessageBox } from './messageBox'
import type { createPicker } from './picker'
import type { FrameFunctions, FrameKit } from './types'

/**
 * Runs in the isolated world of the outer frame: builds the window's content around the program's page. Its parts come
 * as arguments, since the whole travels as text (see `pageScript`).
 */
export function startFrame(
  origin: string,
  menusPart: typeof createMenus,
  messageBoxPart: typeof createMessageBox,
  pickerPart: typeof createPicker,
): void {
  if (location.origin !== origin) return
  const { relay } = globalThis as unknown as RelayGlobals
  let focusedInBox: HTMLElement | null = null

  const kit: FrameKit = {
    element(tag, properties = {}, ...children) {
      const element = Object.assign(document.createElement(tag), properties)
      element.append(...children)
      return element
    },
    ask: relay.ask,
    async restoreFocus() {
      await relay.ask('restoreFocus')
      // A box that has opened meanwhile keeps the focus.
      if (focusedInBox?.isConnected) focusedInBox.focus()
    },
    modal,
  }
  const page = kit.element('iframe', { id: 'page' })
  page.setAttribute('sandbox', 'allow-scripts allow-same-origin allow-forms')
  const menus = menusPart(kit, page)
  // The page decides about the language, so the menu waits for it rather than change its words before the user's eyes.
  menus.bar.style.visibility = 'hidden'

  const functions: FrameFunctions = {
    showPage(url) {
      page.src = url
    },
    setZoom(factor) {
      page.style.zoom = String(factor)
    },
    setPageState({ title, language, theme }) {
      if (title) document.title = title
      page.title = document.title
      document.documentElement.lang = language
      if (theme) document.documentElement.dataset.theme = theme
      else delete document.documentElement.dataset.theme
      menus.bar.style.visibility = ''
    },
    setMenu: menus.setMenu,
    menuKey: letter => {
      if (!document.querySelector('dialog[open]')) menus.menuKey(letter)
    },
    contextMenu: menus.contextMenu,
    messageBox: messageBoxPart(kit),
    cancelBox(name) {
      for (const dialog of document.querySelectorAll('dialog')) if (dialog.ariaLabel === name) dialog.close()
    },
    picker: pickerPart(kit),
    copyText(text) {
      const fill = (event: ClipboardEvent) => {
        event.clipboardData!.setData('text/plain', text)
        event.preventDefault()
      }
      document.addEventListener('copy', fill, { once: true })
      return document.execCommand('copy')
    },
    focusPage: () => page.contentWindow?.focus(),
    async hiddenHeight() {
      await document.fonts.ready
      const box = document.querySelector('dialog')
      return box ? box.scrollHeight - box.clientHeight : 0
    },
  }
  Object.assign(globalThis, functions)

  // Always asked for, so that the program can put its own question before a window closes.
  addEventListener('beforeunload', event => event.preventDefault())
  let resizing: ReturnType<typeof setTimeout>
  addEventListener('resize', () => {
    clearTimeout(resizing)
    resizing = setTimeout(() => relay.ask('resized', screen.availWidth, screen.availHeight), 150)
  })
  document.addEventListener('visibilitychange', () => relay.ask('minimized', document.hidden))
  addEventListener('DOMContentLoaded', () => {
    document.body.append(menus.bar, page)
    relay.ask('ready')
  })

  function modal<T>(cancelled: T, fill: (dialog: HTMLDialogElement, finish: (answer: T) => void) => void): Promise<T> {
    menus.close()
    return new Promise(resolve => {
      const dialog = kit.element('dialog')
      const finish = (answer: T) => {
        if (!dialog.isConnected) return
        dialog.remove()
        if (!document.querySelector('dialog')) kit.restoreFocus()
        resolve(answer)
      }
      fill(dialog, finish)
      document.body.append(dialog)
      dialog.addEventListener('close', () => finish(cancelled))
      dialog.addEventListener('focusin', event => {
        focusedInBox = event.target as HTMLElement
      })
      dialog.addEventListener('keydown', event => {
        // A key that was held down before the box came is no answer to it.
        if (event.repeat && ['Enter', 'Escape'].includes(event.key)) return event.preventDefault()
        // The browser's own Escape does nothing while a text field has the focus.
        if (event.key !== 'Escape' || event.defaultPrevented) return
        event.preventDefault()
        finish(cancelled)
      })
      dialog.showModal()
      dialog.querySelector<HTMLElement>('[data-first]')?.focus()
    })
  }
}
