/**
 * Long lists of records travel as one list of field names and one list of values for each record. Answers are mostly
 * such lists, and repeated names would be more than half of their text. What is left empty everywhere travels once.
 */
interface PackedList {
  /** Where the list belongs: a field of the answer, or null when the list is the answer itself. */
  field: string | null
  /** The fields that have the same value in every record. */
  common: PlainRecord
  /** The other fields, in the order of each row. */
  names: string[]
  /** A record that has a field which the first one lacks travels as it is. */
  rows: (unknown[] | PlainRecord)[]
  /** Fields that a record lacks, counted through all rows. */
  absent: number[]
}

type PlainRecord = Record<string, unknown>

export interface PackedValue {
  value?: unknown
  lists?: PackedList[]
}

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
  for (const { field, common, names, rows, absent } of lists) {
    // Copies of one record that has every field are made much faster than records that grow field by field.
    const model = { ...common, ...Object.fromEntries(names.map(name => [name, null as unknown])) }
    const records = rows.map(row => {
      if (!Array.isArray(row)) return row
      const record: Record<string, unknown> = { ...model }
      for (let i = 0; i < names.length; i++) record[names[i]!] = row[i]
      return record
    })
    for (const gap of absent) delete records[Math.floor(gap / names.length)]![names[gap % names.length]!]
    if (field === null) result = records
    else (result as Record<string, unknown>)[field] = records
  }
  return result
}

/** Answers null for a list that is short, or holds anything but records. */
function packList(field: string | null, list: unknown[]): PackedList | null {
  if (list.length < WORTH_PACKING || !isPlainRecord(list[0])) return null
  const first = list[0]
  const known = new Set(Object.keys(first))
  // Assigning this name would set the prototype of the record.
  if (!known.size || known.has('__proto__')) return null

  const common: PlainRecord = {}
  for (const name of known) if (isSameEverywhere(list, name)) common[name] = first[name]
  const names = [...known].filter(name => !Object.hasOwn(common, name))
  const absent: number[] = []
  const rows: PackedList['rows'] = []
  for (const record of list) {
    if (!isPlainRecord(record)) return null
    if (hasOtherFields(record, known)) {
      rows.push(record)
      continue
    }
    const row = names.map(name => record[name])
    for (let i = 0; i < row.length; i++) if (row[i] === undefined) absent.push(rows.length * names.length + i)
    rows.push(row)
  }
  return { field, common, names, rows, absent }
}

function hasOtherFields(record: PlainRecord, known: Set<string>): boolean {
  for (const name in record) if (!known.has(name)) return true
  return false
}

function isSameEverywhere(list: unknown[], name: string): boolean {
  const value = (list[0] as PlainRecord)[name]
  if (typeof value === 'object' && value !== null) return false
  return list.every(record => (record as PlainRecord | null)?.[name] === value)
}

function isPlainRecord(value: unknown): value is PlainRecord {
  if (typeof value !== 'object' || value === null || 'toJSON' in value) return false
  const prototype = Object.getPrototypeOf(value)
  return prototype === Object.prototype || prototype === null
}
