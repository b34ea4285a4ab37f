import { expect, test } from 'vitest'
import { findWholeHeaderIndex } from './importCells'
import { findImportTable } from './importTable'
import type { SheetValue } from './readWorkbook'

/** A list of names and phones, whose own list also shows a status. */
function tableOf(...rows: SheetValue[][]) {
  const table = findImportTable<'name' | 'phone'>(
    { name: 'A', rows, rowNumbers: rows.map((_, index) => index + 1), percentColumns: rows.map(() => []) },
    {
      find: header => ({
        name: header.findIndex(heading => heading.startsWith('name')),
        phone: findWholeHeaderIndex(header, ['phone number']),
      }),
      required: ['name'],
      listOnly: ['status'],
    },
  )
  return table && { ...table, rows: table.rows.map(row => [row.text('name'), row.text('phone')]) }
}

test('a title that begins like a heading is none, a heading may be broken, and each row is accounted for', () => {
  expect(
    tableOf(
      ['NAMES AND PHONES', '', '2026'],
      ['Ay Gıda'],
      ['No', 'Name', 'Phone\n\u00a0number', 'Tel', 'Fax'],
      [1, 'Ali', '0532', 5, ' ', 'a note'],
      ['', ' '],
      [2, 'Veli'],
      ['', 'TOTAL', '', 5],
      ['', 'Can', 'Not imported'],
    ),
  ).toMatchObject({
    totalRows: 5,
    rows: [
      ['Ali', '0532'],
      ['Veli', ''],
    ],
    leftOut: { rows: { samples: [8], totals: [7], blank: [5] }, columns: ['Tel', 'F (başlıksız)'] },
  })
})

test('a list of names alone has a header too', () => {
  expect(tableOf(['Names'], ['Ali'], ['Veli'])).toMatchObject({
    rows: [
      ['Ali', ''],
      ['Veli', ''],
    ],
  })
  const letterhead = [['Ay Gıda'], ['Street 5'], [], ['Page 1']]
  expect(tableOf(['Names and more'], ...letterhead, ['Name', 'Tel'], ['Ali', 5])?.rows).toEqual([['Ali', '']])
  expect(tableOf(['Ali'], ['Veli'])).toBeNull()
})

test("the program's own list brings no column in vain, unlike a stranger's", () => {
  expect(tableOf(['Name', 'Phone number', 'Status'], ['Ali', '', 'on'])?.leftOut.columns).toEqual([])
  expect(tableOf(['Name', 'Status'], ['Ali', 'on'])?.leftOut.columns).toEqual(['Status'])
})
