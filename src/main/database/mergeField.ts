/** What a column holds after a partial update: the given value, null included, else the stored one. */
export function mergeField<Row extends object, Key extends keyof Row>(
  data: Partial<Row>,
  existing: Row,
  key: Key,
): Row[Key] {
  return key in data ? (data[key] as Row[Key]) : existing[key]
}

/** For nullable columns in which an empty text, 0 and false mean "not given". */
export function mergeNullable<Row extends object, Key extends keyof Row>(
  data: Partial<Row>,
  existing: Row,
  key: Key,
): Row[Key] | null {
  return key in data ? data[key] || null : existing[key]
}
