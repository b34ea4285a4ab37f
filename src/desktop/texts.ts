/** The few words of the layer's own boxes. The program replaces them with those of its language. */
export interface DesktopTexts {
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
  computer: string
  emptyFolder: string
  cannotRead: string
  version: string
  browserMissingTitle: string
  browserMissing: string
}

export const texts: DesktopTexts = {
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
  computer: 'Computer',
  emptyFolder: 'This folder is empty.',
  cannotRead: 'This folder cannot be opened.',
  version: 'Version',
  browserMissingTitle: 'A browser is missing',
  browserMissing:
    'The program shows its window with an installed browser, and none was found. Install Google Chrome, Microsoft Edge or Chromium, then start the program again.',
}

export function setTexts(replacements: Partial<DesktopTexts>): void {
  Object.assign(texts, replacements)
}
