/** A refusal carries a text for the user. A full disk or a broken assertion is none. */
export function isRefusal(error: unknown): error is Error {
  return error instanceof Error && error.constructor === Error && !('code' in error)
}
