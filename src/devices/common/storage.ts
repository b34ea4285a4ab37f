/** The device's own choices. Where the browser refuses its storage, they last until the page is loaded again. */

export function readStored(key: string): string | null {
  try {
    return localStorage.getItem(key)
  } catch {
    return null
  }
}

export function store(key: string, value: string): void {
  try {
    localStorage.setItem(key, value)
  } catch {
    // A private window, or a full one.
  }
}
