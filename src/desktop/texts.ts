/** The few words of the layer's own boxes. The program replaces them with those of its language. */
export interface DesktopTexts {
  /** The language of dates and of sorting. */
  language: string
  ok: string
  cancel: string
  open: string
  choose: string
  name: string
  newFolder: string
  home: string
  desktop: string
  documents: string
  downloads: string
  drives: string
  computer: string
  parentFolder: string
  opening: string
  emptyFolder: string
  cannotRead: string
  cannotCreate: string
  version: string
  browserMissing: string
  browserFailed: string
}

/**
 * One object shared by all importers and changed in place. Read a text at the moment it is shown:
 * a copy taken earlier, such as `const { ok } = texts`, keeps the English word after a
 * replacement.
 */
export const texts: DesktopTexts = {
  language: 'en',
  ok: 'OK',
  cancel: 'Cancel',
  open: 'Open',
  choose: 'Choose',
  name: 'Name',
  newFolder: 'New folder',
  home: 'Home',
  desktop: 'Desktop',
  documents: 'Documents',
  downloads: 'Downloads',
  drives: 'Drives',
  computer: 'Computer',
  parentFolder: 'Parent folder',
  opening: 'Opening the folder…',
  emptyFolder: 'This folder is empty.',
  cannotRead: 'This folder could not be opened.',
  cannotCreate: 'The folder could not be created. Try another name.',
  version: 'Version',
  browserMissing:
    'The program shows its window with an installed browser, and none was found. Install Google Chrome, Microsoft Edge or Chromium, then start the program again.',
  browserFailed:
    "The browser that shows the program's window could not be started. Restart the computer and try again. If that doesn't help, install another one: Google Chrome, Microsoft Edge or Chromium. On a company's computer, ask its administrator to let programs control the browser.",
}

/**
 * Replaces only the keys that are given: after `{ ok: 'Tamam' }`, `cancel` is still `Cancel`. A
 * second call builds on the first and doesn't bring the English words back. A key that is present
 * with the value undefined does overwrite its text, so leave such keys out.
 */
export function setTexts(replacements: Partial<DesktopTexts>): void {
  Object.assign(texts, replacements)
}
