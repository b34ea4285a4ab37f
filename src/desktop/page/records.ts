/**
 * Long lists of records travel as one list of field names and one list of values for each record. Answers are mostly
 * such lists, and repeated names would be more than half of their text.
 */
export interface PackedList {
  /** Where the list belongs: a field of the answer, or null when the list is the answer itself. */
  field: string | null
  names: string[]
  rows: unknown[][]
  /** Fields that a record lacks, counted through all rows. */
  absent: number[]
}

export interface PackedValue {
  value?: unknown
  lists?: PackedList[]
}

type PlainRecord = Record<string, unknown>

const WORTH_PACKING = 20

export function packValue(value: unknown): PackedValue {
  if (Array.isArray(value)) {
    const list = packList(null, value)
    return list ? { lists: [list] } : { value }
  }
  if (!isPlainRecord(value)) return { value }

  const rest: PlainRecord = {}
  const lists: PackedList[] = []
  for (const [field, content] of Object.entries(value)) {
    const list = Array.isArray(content) && packList(field, content)
    if (list) lists.push(list)
    else rest[field] = content
  }
  return lists.length ? { value: rest, lists } : { value }
}

/** Runs in the page: see `pageScript`. */
export function unpackValue({ value, lists = [] }: PackedValue): unknown {
  let result = value
  for (const { field, names, rows, absent } of lists) {
    const records = rows.map(row => {
      const record: Record<string, unknown> = {}
      for (let i = 0; i < names.length; i++) record[names[i]!] = row[i]
      return record
    })
    for (const gap of absent) delete records[Math.floor(gap / names.length)]![names[gap % names.length]!]
    if (field === null) result = records
    else (result as Record<string, unknown>)[field] = records
  }
  return result
}

/** Answers null for a list that is short, or whose records differ. */
function packList(field: string | null, list: unknown[]): PackedList | null {
  if (list.length < WORTH_PACKING || !isPlainRecord(list[0])) return null
  const names = Object.keys(list[0])
  // Assigning this name would set the prototype of the record.
  if (!names.length || names.includes('__proto__')) return null

  const known = new Set(names)
  const absent: number[] = []
  const rows: unknown[][] = []
  for (const record of list) {
    if (!isPlainRecord(record)) return null
    for (const name in record) if (!known.has(name)) return null
    const row = names.map(name => record[name])
    for (let i = 0; i < row.length; i++) if (row[i] === undefined) absent.push(rows.length * names.length + i)
    rows.push(row)
  }
  return { field, names, rows, absent }
}

function isPlainRecord(value: unknown): value is PlainRecord {
  if (typeof value !== 'object' || value === null || 'toJSON' in value) return false
  const prototype = Object.getPrototypeOf(value)
  return prototype === Object.prototype || prototype === null
}
