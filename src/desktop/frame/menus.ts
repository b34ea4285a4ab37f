import type { FrameKit, MenuItemView, MenuView } from './types'

/** The menu bar and the context menu. They share one list that opens where it is needed. */
export function createMenus(kit: FrameKit, page: HTMLIFrameElement) {
  const bar = kit.element('nav', { role: 'menubar' })
  const list = kit.element('div', { className: 'menu', role: 'menu', popover: 'manual', tabIndex: -1 })
  let titles: HTMLElement[] = []
  let menus: MenuView[] = []
  let openIndex = -1

  bar.addEventListener('keydown', onBarKey)
  list.addEventListener('keydown', onListKey)
  addEventListener('blur', close)
  addEventListener('mousedown', event => {
    if (isOpen() && !list.contains(event.target as Node) && !bar.contains(event.target as Node)) leave()
  })

  return { bar, setMenu, menuKey, contextMenu, close }

  function setMenu(next: MenuView[]): void {
    close()
    menus = next
    titles = next.map((menu, index) => {
      const title = kit.element('div', { className: 'title', role: 'menuitem', tabIndex: -1 }, menu.label)
      title.ariaHasPopup = 'menu'
      title.addEventListener('mousedown', event => {
        event.preventDefault()
        if (openIndex === index) leave()
        else openMenu(index, false)
      })
      title.addEventListener('mouseenter', () => {
        if (openIndex >= 0 && openIndex !== index) openMenu(index, false)
      })
      return title
    })
    bar.replaceChildren(...titles)
  }

  function menuKey(letter: string): void {
    const isActive = isOpen() || bar.contains(document.activeElement)
    const index = titles.findIndex(title => startsWith(title, letter))
    if (!letter && isActive) leave()
    else if (index >= 0) {
      window.focus()
      if (letter) openMenu(index, true)
      else titles[index]!.focus()
    }
  }

  function contextMenu(items: MenuItemView[], x: number, y: number): void {
    close()
    const { left, top } = page.getBoundingClientRect()
    const zoom = Number(page.style.zoom || 1)
    window.focus()
    openList(items, left + x * zoom, top + y * zoom, true)
  }

  function openMenu(index: number, focusFirst: boolean): void {
    close()
    const title = titles[index]!
    const { left, bottom } = title.getBoundingClientRect()
    openIndex = index
    title.ariaExpanded = 'true'
    openList(menus[index]!.items, left, bottom, focusFirst)
  }

  function openList(items: MenuItemView[], x: number, y: number, focusFirst: boolean): void {
    list.replaceChildren(...items.map(menuItem))
    document.body.append(list)
    list.showPopover()
    list.style.left = `${Math.max(4, Math.min(x, innerWidth - list.offsetWidth - 4))}px`
    list.style.top = `${Math.max(4, Math.min(y, innerHeight - list.offsetHeight - 4))}px`
    if (focusFirst)
      choices()
        .find(item => !item.ariaDisabled)
        ?.focus()
    else list.focus()
  }

  function menuItem(item: MenuItemView): HTMLElement {
    if (!item.role) return kit.element('hr')
    const { role } = item
    const row = kit.element(
      'div',
      { role: 'menuitem', tabIndex: -1 },
      kit.element('span', {}, item.label),
      kit.element('small', {}, item.shortcut),
    )
    row.dataset.role = role
    if (item.disabled) row.ariaDisabled = 'true'
    // A menu that opens under a resting mouse is entered by it, but not chosen from.
    row.addEventListener('mousemove', () => row.focus())
    row.addEventListener('mousedown', event => event.preventDefault())
    row.addEventListener('click', () => {
      if (item.disabled) return
      leave()
      kit.ask('role', role)
    })
    return row
  }

  function isOpen(): boolean {
    return list.matches(':popover-open')
  }

  function close(): void {
    if (isOpen()) list.hidePopover()
    if (openIndex >= 0) titles[openIndex]!.ariaExpanded = null
    openIndex = -1
  }

  function leave(): void {
    close()
    kit.restoreFocus()
  }

  function choices(): HTMLElement[] {
    return [...list.querySelectorAll<HTMLElement>('[role=menuitem]')]
  }

  function startsWith(item: HTMLElement, letter: string): boolean {
    const { language } = navigator
    return (item.textContent ?? '').toLocaleLowerCase(language).startsWith(letter.toLocaleLowerCase(language))
  }

  /** Moves the focus by the usual keys of a list; answers false for a key that does something else. */
  function moveIn(items: HTMLElement[], key: string, back: string, forward: string): boolean {
    const now = items.indexOf(document.activeElement as HTMLElement)
    const at = (index: number) => items[(index + items.length) % items.length]
    let next: HTMLElement | undefined
    if (key === forward) next = at(now + 1)
    else if (key === back) next = at(now < 0 ? -1 : now - 1)
    else if (key === 'Home') next = at(0)
    else if (key === 'End') next = at(-1)
    else if (key.length === 1) next = [...items.slice(now + 1), ...items].find(item => startsWith(item, key))
    next?.focus()
    return next !== undefined
  }

  function onBarKey(event: KeyboardEvent): void {
    const index = titles.indexOf(document.activeElement as HTMLElement)
    if (index < 0) return
    if (['ArrowDown', 'ArrowUp', 'Enter', ' '].includes(event.key)) openMenu(index, true)
    else if (event.key === 'Escape') leave()
    else if (!moveIn(titles, event.key, 'ArrowLeft', 'ArrowRight')) return
    event.preventDefault()
  }

  function onListKey(event: KeyboardEvent): void {
    const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key]
    if (step && openIndex >= 0) openMenu((openIndex + step + titles.length) % titles.length, true)
    else if (event.key === 'Enter' || (event.key === ' ' && list !== document.activeElement)) {
      ;(document.activeElement as HTMLElement).click()
    } else if (event.key === 'Escape') {
      const title = titles[openIndex]
      close()
      if (title) title.focus()
      else kit.restoreFocus()
    } else if (!moveIn(choices(), event.key, 'ArrowUp', 'ArrowDown')) return
    event.preventDefault()
  }
}
