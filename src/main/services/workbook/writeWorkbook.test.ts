/*
 * Writes workbooks into the test data folder and checks them by reading them back with a separate
 * library, so that the finished file counts and not its XML. The helper takes a sheet definition
 * through styling, writing and reading; cells are then looked up as "row,column", both counted
 * from 0. A few tests call the style part, the sheet names or the file suffix directly.
 */
import fs from 'node:fs'
import path from 'node:path'
import { readXlsx } from 'hucre/xlsx'
import { afterEach, expect, test } from 'vitest'
import { dataFolder } from '../../../desktop/paths'
import { setLanguage } from '../../i18n'
import { useTestDatabase } from '../../testing/testDatabase'
import { todayFileSuffix } from '../../utils/dateUtils'
import { setCompany } from '../settings/companySettings'
import { buildHeaderRows, buildStyledWorksheet, money, qty, type SheetDef } from './sheet'
import { workbookParts } from './sheetXml'
import { appendSheet, sanitizeSheetName, type Workbook, writeSheets, writeWorkbook } from './writeWorkbook'

useTestDatabase()
// The language is shared state, and the expected texts are Turkish unless a test switches it.
afterEach(() => setLanguage('tr'))

/**
 * Four header rows come first, so the column headings are row 4 and the total is row 6.
 */
const LIST: SheetDef = {
  headerRowIndex: 4,
  labelRows: [6],
  rows: [
    ...buildHeaderRows('Cari Listesi', 'Tür: Müşteri'),
    ['Cari', 'Borç (TL)', 'Miktar'],
    ['Banka (TL)', money(1234.5), qty(1.25)],
    ['Toplam', money(-0.1), null],
  ],
}

async function writeAndRead(sheet: SheetDef & { letterhead?: boolean }) {
  const folder = path.join(dataFolder(), 'exports', 'cari')
  const answer = await writeWorkbook(buildStyledWorksheet(sheet), { folder, fileName: 'a.xlsx', sheetName: 'Cari' })
  expect(answer).toEqual({ success: true, fileName: 'a.xlsx', filePath: path.join(folder, 'a.xlsx') })
  // A temporary file left beside the finished one would fail here.
  expect(fs.readdirSync(folder)).toEqual(['a.xlsx'])
  return (await readXlsx(fs.readFileSync(answer.filePath), { readStyles: true })).sheets[0]!
}

test('on a sheet of small tables, headings stand over their numbers', async () => {
  const rows = [
    ['Kategori', 'Tutar (TL)', 'Not'],
    ['Kira', money(1234.5), 'Ocak'],
  ]
  // Row 0 is a label row, so its second text is aligned like the amount below it, while the third
  // stands over a text and gets no alignment.
  const { cells } = await writeAndRead({ rows, labelRows: [0] })
  const alignments = [0, 1, 2].map(column => cells!.get(`0,${column}`)?.style?.alignment?.horizontal)
  expect(alignments).toEqual([undefined, 'right', undefined])
})

test('a list opens with its title on top, numbers as numbers and columns as wide as their texts', async () => {
  // A letterhead is asked for, but with no company set nothing stands above the title.
  const { name, rows, cells, columns } = await writeAndRead({ ...LIST, letterhead: true })
  expect(name).toBe('Cari')
  expect(rows.map(row => row.filter(value => value !== null))).toEqual([
    ['Cari Listesi'],
    [expect.stringMatching(/^Oluşturulma Tarihi: \d/)],
    ['Filtre: Tür: Müşteri'],
    [],
    ['Cari', 'Borç (TL)', 'Miktar'],
    ['Banka (TL)', 1234.5, 1.25],
    ['Toplam', -0.1],
  ])
  expect(cells!.get('5,1')!.style!.numFmt).toBe('#,##0.00')
  expect(cells!.get('5,2')!.style?.numFmt).toBeUndefined()
  const bold = ['0,0', '1,0', '4,2', '5,0', '6,0'].map(cell => cells!.get(cell)!.style?.font?.bold ?? false)
  expect(bold).toEqual([true, false, true, false, true])
  // A width is the longest text plus 2: the 9 characters of "Borç (TL)" give 11, while "Miktar"
  // falls below the minimum of 8 and gives 10. The first column depends on how the time of writing
  // is spelled.
  expect(columns!.map(column => column.width)).toEqual([expect.any(Number), 11, 10])
})

test('a column is wide enough for its amounts as they show, or they would read "###"', async () => {
  const { columns } = await writeAndRead({ rows: [[money(12_500_000), money(-1_250_000.5)]] })
  expect(columns!.map(column => column.width)).toEqual(['12,500,000.00'.length + 2, '-1,250,000.50'.length + 2])
})

test('the letterhead moves everything down and widens nothing; only catalog texts follow the currency', async () => {
  setCompany({ name: 'Öz Işık', address: `${'x'.repeat(80)}\nKadıköy` })
  setLanguage('en')
  const { rows, cells, columns } = await writeAndRead({ rows: LIST.rows.slice(4), headerRowIndex: 0, letterhead: true })
  // Three letterhead lines and a blank push the header from row 0 to row 4.
  expect(rows.map(row => row[0])).toEqual(['Öz Işık', 'x'.repeat(80), 'Kadıköy', null, 'Cari', 'Banka (TL)', 'Toplam'])
  expect(rows[4]![1]).toBe('Borç ($)')
  expect(cells!.get('4,1')!.style!.font!.bold).toBe(true)
  // "Banka (TL)" has 10 characters, plus 2; the address line of 80 is not measured.
  expect(columns![0]!.width).toBe(12)
})

test('no text of a user can spoil the file or become a formula', async () => {
  const { rows, cells } = await writeAndRead({
    rows: [
      ['a\u0001b\uD800c', '<&>"', '=1+1', '_x0041_', ' satır\r\niki ', '00123', 'x'.repeat(40_000), money(Number.NaN)],
    ],
  })
  // The amount that is not a number leaves no cell, so the row ends after seven values.
  expect(rows).toEqual([['abc', '<&>"', '=1+1', '_x0041_', ' satır\niki ', '00123', 'x'.repeat(32_767)]])
  expect(cells!.get('0,4')!.style!.alignment!.wrapText).toBe(true)
})

test('a workbook has the default style, without which other programs warn', () => {
  const [styles] = workbookParts([], 'TL')['xl/styles.xml']!
  expect(styles).toMatch(/<\/cellXfs>\s*<cellStyles count="1"><cellStyle name="Normal" xfId="0"/)
})

test('a list that is longer than a sheet is refused, and one that just fits is written', async () => {
  const folder = path.join(dataFolder(), 'exports')
  const write = (length: number) =>
    writeWorkbook(buildStyledWorksheet({ headerRowIndex: 0, rows: Array(length).fill([]) }), {
      folder,
      fileName: 'a.xlsx',
    })
  await expect(write(1_048_577)).rejects.toThrow('en fazla 1.048.576 satır')
  // The refusal comes before the folder is made.
  expect(fs.existsSync(folder)).toBe(false)
  await expect(write(1_048_576)).resolves.toMatchObject({ success: true })
})

test('a failed export leaves the earlier file as it was', async () => {
  const folder = path.join(dataFolder(), 'exports')
  // A folder that already bears the file's name makes the export fail.
  fs.mkdirSync(path.join(folder, 'a.xlsx'), { recursive: true })
  const workbook: Workbook = []
  appendSheet(workbook, buildStyledWorksheet(LIST), '')
  await expect(writeSheets(workbook, { folder, fileName: 'a.xlsx' })).rejects.toThrow()
  expect(fs.readdirSync(folder)).toEqual(['a.xlsx'])
})

// The third name has 32 characters; cut to 31 it ends in a blank and an apostrophe, which go as
// well and leave 29.
test.each([
  ['A/B: [C]', undefined, 'A-B- -C-'],
  ["'Report'", undefined, 'Report'],
  [`${'x'.repeat(29)} 'y`, undefined, 'x'.repeat(29)],
  ['', "'Özet", 'Özet'],
  [null, '', 'Sheet1'],
])('the tab for %o, else %o, is named "%s"', (name, fallback, tab) => {
  expect(sanitizeSheetName(name, fallback)).toBe(tab)
})

test('file names end in the local date and time', () => {
  // Date counts months from 0, so 2 is March.
  expect(todayFileSuffix(new Date(2026, 2, 7, 9, 5, 2))).toBe('2026-03-07_09-05-02')
})
