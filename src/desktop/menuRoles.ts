import type { MenuRole } from './types'

/** Keys as the page names them; the first one is shown in the menu. */
export const SHORTCUTS: Record<MenuRole, string[]> = {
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

/** The browser does these itself when their key is pressed in a text; from the menu they are commands to it. */
export const EDIT_COMMANDS: Partial<Record<MenuRole, string>> = {
  undo: 'undo',
  redo: 'redo',
  cut: 'cut',
  copy: 'copy',
  paste: 'paste',
  selectAll: 'selectAll',
}

/** The shortcuts that the program carries out, as opposed to the browser. */
export function programShortcuts(): Record<string, MenuRole> {
  const roles = Object.keys(SHORTCUTS) as MenuRole[]
  return Object.fromEntries(
    roles.filter(role => !EDIT_COMMANDS[role]).flatMap(role => SHORTCUTS[role].map(key => [key, role])),
  )
}

export function shortcutText(role: MenuRole): string {
  const [key = ''] = SHORTCUTS[role]
  return process.platform === 'darwin' ? key.replace('Ctrl+', '⌘').replace('Shift+', '⇧') : key
}
