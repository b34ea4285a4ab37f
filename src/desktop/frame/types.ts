import type { MessageBoxOptions, OpenDialogOptions } from '../types'

/** What the core can call in the outer frame. Every function is global in the frame's isolated world. */
export interface FrameFunctions {
  showPage(url: string): void
  setZoom(factor: number): void
  setPageState(state: PageState): void
  setMenu(menus: MenuView[]): void
  /** Alt or F10 give an empty text, Alt with a letter that letter. */
  menuKey(letter: string): void
  /** Where the program's page was clicked. */
  contextMenu(items: MenuItemView[], x: number, y: number): void
  messageBox(box: MessageBoxView): Promise<number>
  /** By its title, or its message when it has none. */
  cancelBox(name: string): void
  picker(picker: PickerView): Promise<string[] | null>
  copyText(text: string): boolean
  focusPage(): void
  /** How much of a box standing alone is out of sight. */
  hiddenHeight(): Promise<number>
}

export interface PageState {
  title: string
  language: string
  theme: string | null
}

export interface MenuItemView {
  /** Null is a line between groups. */
  role: string | null
  label: string
  shortcut: string
  disabled: boolean
}

export interface MenuView {
  label: string
  items: MenuItemView[]
}

export type MessageBoxView = Required<Omit<MessageBoxOptions, 'until'>>

export interface PickerView extends OpenDialogOptions {
  startFolder: string
  places: { name: string; path: string }[]
  texts: Record<string, string>
}

export interface FolderEntry {
  name: string
  path: string
  isFolder: boolean
  modified: string
}

export interface Folder {
  path: string
  parent: string | null
  entries: FolderEntry[]
}

/** The few helpers that all parts of the frame share. */
export interface FrameKit {
  element<K extends keyof HTMLElementTagNameMap>(
    tag: K,
    properties?: Partial<Omit<HTMLElementTagNameMap[K], 'style'>>,
    ...children: (Node | string)[]
  ): HTMLElementTagNameMap[K]
  ask(name: string, ...args: unknown[]): Promise<unknown>
  /** Gives the focus back to where the user was in the program's page. */
  restoreFocus(): void
  /** Shows a modal dialog until `finish` is called; Escape and a closed dialog answer `cancelled`. */
  modal<T>(cancelled: T, fill: (dialog: HTMLDialogElement, finish: (answer: T) => void) => void): Promise<T>
}
