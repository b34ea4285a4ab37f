/** Ends a switch over a stored value: a new value that nobody handles does not compile. */
export function assertNever(value: never): never {
  throw new Error(`Unhandled value: ${JSON.stringify(value)}`)
}
