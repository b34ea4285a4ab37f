let locked = false

/** The screen lock of the core: while it is on, requests of the page are refused. The data is not enciphered. */
export function isLocked(): boolean {
  return locked
}

export function setLocked(value: unknown): void {
  locked = Boolean(value)
}
