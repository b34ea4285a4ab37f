const TRANSPORT_WRAPPER = /^Error invoking remote method '[^']*': (?:Error: )?/
const TECHNICAL = /^(?:SQLITE_|ENOENT|EACCES|EPERM|ERR_|Cannot |Unexpected |SyntaxError|TypeError|ReferenceError)/

/** The core's refusals are written for the user and pass through; a technical text never reaches the screen. */
export function userErrorMessage(error: unknown, fallback: string): string {
  const message = (error as { message?: unknown } | null | undefined)?.message
  if (typeof message !== 'string') return fallback
  const text = message.replace(TRANSPORT_WRAPPER, '').trim()
  return text === '' || TECHNICAL.test(text) ? fallback : text
}
