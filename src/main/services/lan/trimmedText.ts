/** All that is no text counts as an empty one. */
export function trimmedText(value: unknown): string {
  return typeof value === 'string' ? value.trim() : ''
}
