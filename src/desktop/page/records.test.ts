/*
 * Sends values through packing, JSON text and unpacking, and compares the result with a plain JSON
 * round trip. The last two tests look at the packed text itself, to see that names and common
 * values are not repeated.
 */
import { expect, test } from 'vitest'
import { packValue, unpackValue } from './records'

const travel = (value: unknown) => unpackValue(JSON.parse(JSON.stringify(packValue(value))))
/**
 * Thirty records are enough to be packed, as lists under 20 travel unchanged. `note` is the same
 * everywhere, while dates count as different because they are objects.
 */
const rows = Array.from({ length: 30 }, (_, id) => ({ id, name: `Ürün ${id}`, date: new Date(0), note: null }))

test('what arrives is what plain JSON would bring', () => {
  // In the third answer record 3 lacks its name, the second of three varying fields, so its gap is
  // 3 * 3 + 1 = 10, which unpacking turns back into row 3, field 1.
  const answers: unknown[] = [
    rows,
    { rows, total: 5, lines: [{ a: 1 }], none: undefined },
    rows.map(row => (row.id % 3 ? row : { ...row, name: undefined })),
    rows.map(row => (row.id % 3 ? row : { id: row.id })),
    rows.map(() => ({ note: null })),
    rows.map(row => (row.id === 7 ? { ...row, extra: 1 } : row)),
    rows.map(row => (row.id === 7 ? { ...row, extra: 1 } : { ...row, name: row.id % 4 ? row.name : undefined })),
    rows.map(row => (row.id === 7 ? null : row)),
    rows.map(row => row.id),
    rows.map(() => JSON.parse('{"__proto__": 1}')),
    [],
    null,
    'text',
  ]
  for (const answer of answers) expect(travel(answer)).toStrictEqual(JSON.parse(JSON.stringify(answer)))
  // Apart from the others, since `JSON.parse` cannot read what `JSON.stringify` gives for
  // undefined.
  expect(travel(undefined)).toBeUndefined()
})

test('the names of the fields travel once, and so does what is the same in every record', () => {
  const text = JSON.stringify(packValue({ rows }))
  expect([text.match(/"name"/g)?.length, text.match(/null/g)?.length]).toEqual([1, 1])
})

test('one record with a field of its own does not make all others carry their names', () => {
  const text = JSON.stringify(packValue(rows.map(row => (row.id === 7 ? { ...row, extra: 1 } : row))))
  // Once in the list of names and once in record 7, which travels whole.
  expect(text.match(/"name"/g)).toHaveLength(2)
})
