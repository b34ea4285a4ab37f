import type { MenuItemView, MenuView } from './frame/types'
import type { Menu, MenuItem, MenuRole } from './types'

/** Keys as the page names them; the first one is shown in the menu. */
const SHORTCUTS: Record<MenuRole, string[]> = {
  quit: ['Ctrl+Q'],
  undo: ['Ctrl+Z'],
  redo: process.platform === 'win32' ? ['Ctrl+Y'] : ['Ctrl+Shift+Z'],
  cut: ['Ctrl+X'],
  copy: ['Ctrl+C'],
  paste: ['Ctrl+V'],
  selectAll: ['Ctrl+A'],
  reload: ['Ctrl+R', 'F5'],
  forceReload: ['Ctrl+Shift+R'],
  devTools: ['Ctrl+Shift+I', 'F12'],
  resetZoom: ['Ctrl+0'],
  zoomIn: ['Ctrl++', 'Ctrl+='],
  zoomOut: ['Ctrl+-'],
  fullscreen: ['F11'],
  minimize: ['Ctrl+M'],
  close: ['Ctrl+W'],
  about: [],
}

const EDIT_ROLES = ['undo', 'redo', 'cut', 'copy', 'paste', 'selectAll'] as const
export type EditRole = (typeof EDIT_ROLES)[number]

/** The browser does these itself when their key is pressed; from the menu they are commands to it, of the same name. */
export function isEditRole(role: MenuRole): role is EditRole {
  return (EDIT_ROLES as readonly MenuRole[]).includes(role)
}

/** The keys that the layer must carry out, as opposed to the browser. */
export function programShortcuts(): Record<string, MenuRole> {
  const roles = (Object.keys(SHORTCUTS) as MenuRole[]).filter(role => !isEditRole(role))
  return Object.fromEntries(roles.flatMap(role => SHORTCUTS[role].map(key => [key, role])))
}

export function hasRole(menus: Menu[], role: MenuRole): boolean {
  return itemsOf(menus).some(item => item.role === role)
}

export function viewMenus(menus: Menu[]): MenuView[] {
  return menus.map(({ label, items }) => ({ label, items: items.map(viewItem) }))
}

/** The menu of a right click: what the Edit menu offers for a text, with the same words. */
export function viewContextMenu(menus: Menu[], isField: boolean, hasSelection: boolean): MenuItemView[] {
  const roles: MenuRole[] = isField ? ['cut', 'copy', 'paste', 'selectAll'] : ['copy']
  return itemsOf(menus)
    .filter(item => roles.includes(item.role))
    .map(item => ({ ...viewItem(item), disabled: !hasSelection && (item.role === 'cut' || item.role === 'copy') }))
}

function itemsOf(menus: Menu[]) {
  return menus.flatMap(menu => menu.items.filter(item => item !== 'separator'))
}

function viewItem(item: MenuItem): MenuItemView {
  if (item === 'separator') return { role: null, label: '', shortcut: '', disabled: false }
  const [key = ''] = SHORTCUTS[item.role]
  const shortcut = process.platform === 'darwin' ? key.replace('Ctrl+', '⌘').replace('Shift+', '⇧') : key
  return { ...item, shortcut, disabled: false }
}
